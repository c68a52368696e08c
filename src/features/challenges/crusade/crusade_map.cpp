#include "features/challenges/crusade/crusade_map.h"

#include "data/localisation.h"
#include "data/tables/CrusadeChallenge.h"
#include "engine/scene/tween.h"
#include "state/game_data.h"
#include "ui/items/icons.h"

namespace features {

COMPONENT(features::WidgetCrusadeLevelNode, engine::Component)
COMPONENT(features::CrusadeMap, engine::Component)

constexpr int LastCrusadeLevel = 12;

CrusadeStage StageOf(const state::CursadeChallengeData& crusade, int level) {
  using enum CrusadeStage;
  if (level > crusade.CurrentLevel + 1 || level > std::ssize(crusade.LevelsData)) return Hidden;
  if (level > crusade.CurrentLevel) return Next;
  const auto& data = crusade.LevelsData[level - 1];
  return data.TreasureOpened ? Done : data.HasWin ? Won : ToFight;
}

std::string CrusadeChestSprite(int level, bool open) {
  if (level < 1 || level > LastCrusadeLevel) return {};
  const char* kind = level <= 4 ? "Bronze_" : level <= 8 ? "Silver_" : level < LastCrusadeLevel ? "" : "Large_";
  return fmt::format("ui_Crusade_TreasureBox_{}{}", kind, open ? "Open" : "Close");
}

void WidgetCrusadeLevelNode::SetInfo(int level, CrusadeStage stage) {
  using enum CrusadeStage;
  const bool reached = stage >= ToFight;
  Show(stage != Hidden);
  labelIndex->text = fmt::format("[{}]{}[-]",
                                 reached                     ? "ffffff"
                                 : level == LastCrusadeLevel ? "ff623b"
                                                             : "adaa97",
                                 level);
  labelName->text = data::Loc::Str(data::CrusadeChallengeCsvData::NameKey(level - 1));
  namePlate->SetActive(stage == ToFight || stage == Won);
  sprite->name = reached ? "Map_Crusade_Spot2_Unlocked" : "Map_Crusade_Spot2_locked";
  point->SetActive(stage == ToFight);
  spritePlayerHead->name = ui::UIHelper::GetPlayerHead(state::GameData::GetPlayerHead());
  buttonTreasure->Show(reached);
  spriteTreasure->name = CrusadeChestSprite(level, stage == Done);
  spriteTreasure->GetObject().SetScale(level == LastCrusadeLevel ? 1.3f : 1);
  checkL->SetActive(stage == Done);
  tweenAlphaLignt->SetActive(stage == Won);
  chestHop->Reset();
  if (stage == Won) chestHop->Play();
  treasureNew->SetActive(false);
}

void CrusadeMap::PlaceOnLand() {
  const auto place = [this](const engine::Object& parent) {
    for (const auto& child : parent.Children())
      child->SetPosition({diorama->Project(engine::Vec2(child->Position())), 0});
  };
  place(*PointParent);
  for (const auto& line : LineParent->Children()) place(*line);
}

WidgetCrusadeLevelNode& CrusadeMap::Node(int level) const {
  return *PointParent->Children()[level - 1]->Get<WidgetCrusadeLevelNode>();
}

void CrusadeMap::ShowLevel(int level, CrusadeStage stage) {
  Node(level).SetInfo(level, stage);
  for (const auto& dot : Line(level).Children()) {
    dot->SetActive(stage >= CrusadeStage::ToFight);
    dot->Get<engine::Sprite>()->colour = stage == CrusadeStage::ToFight ? red : green;
  }
}

engine::Routine<> CrusadeMap::DrawLine(int level, bool won) {
  constexpr float LineTime = 0.6f;  // seconds
  const auto dots = Line(level).Children();
  for (const auto& dot : dots) {
    dot->SetActive(won);
    dot->Get<engine::Sprite>()->colour = red;
  }
  for (const auto& dot : dots) {
    co_await engine::Seconds(LineTime / float(dots.size()));
    dot->SetActive(true);
    dot->Get<engine::Sprite>()->colour = won ? green : red;
    engine::ScaleTo(*dot, 1, 0.25f).From(engine::Vec3(1.8f));
  }
}

}  // namespace features
