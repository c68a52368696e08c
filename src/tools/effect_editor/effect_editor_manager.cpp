/*
 * Runs the effect editor's scene: it loads the tables and sounds, lists the effect ids and takes
 * over the input. Clicks and right drags reach PlayAt through the input handler, while steps, the
 * auto play and the test scatter their effects through PlayAround; both end in
 * EffectsManager::Play. Started must have filled the list before anything asks for the selected
 * id. Destroyed resets the game clock and stores the selection and speed that Restore reads in the
 * next run.
 */
#include "tools/effect_editor/effect_editor_manager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "battlefield/effects/effects_manager.h"
#include "data/csv_manager.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/input.h"
#include "engine/draw/renderer.h"
#include "tools/playground/tool_camera.h"
#include "ui/sound/sfx_manager.h"

COMPONENT(tools::EffectEditorManager, engine::Component)

namespace tools {
namespace {

using battlefield::EffectsManager;
using core::FVector2;
using data::EffectsCsvData;
using engine::Touch;
using engine::Vec2;

// A click plays, the left button pans, and the right one plays along its way.
class EffectEditorOperatorHandler : public ToolInputHandler {
 public:
  EffectEditorOperatorHandler() : ToolInputHandler(Touch::MouseLeft) {}

  void OnClick(int, Vec2 screenPos, int) override {
    EffectEditorManager* const editor = EffectEditorManager::Find();
    const std::optional<FVector2> mapPos = ui::ScreenToMap(screenPos);
    if (!editor || !mapPos) return;
    // Kept also for the steps and the auto play, which scatter around this point; the click itself
    // plays exactly on it.
    editor->lastClickPos = *mapPos;
    editor->PlayAt(*mapPos);
  }

  void OnDrag(int fingerId, Vec2 screenPos, Vec2 deltaPos, int touchCount) override {
    EffectEditorManager* const editor = EffectEditorManager::Find();
    // Starts the operator only while none is at work, so one drag creates one. The base call below
    // follows in either case.
    if (editor && fingerId == Touch::MouseRight && touchCount == 1 && CurrentAs<ui::EmptyOperator>()) {
      const engine::Callback<FVector2> play = {editor, &EffectEditorManager::PlayAt};
      _currentOperator = std::make_unique<ui::DragPlayEffect>(
          fingerId, screenPos,
          ui::DragPlayEffect::Settings{editor->dragPlayKind, editor->dragPlayDistance, editor->autoPlayRate, play});
    }
    ToolInputHandler::OnDrag(fingerId, screenPos, deltaPos, touchCount);
  }
};

// The value itself is not used. Its initialiser registers the handler under the kind that Started
// asks for.
const bool effectInputIsKnown =
    ui::PlayerInputHandler::Provide<EffectEditorOperatorHandler>(ui::EInputOperatorHandlerKind::EffectEditor);

// Picks a point in a square: around (100, 50), x lies between 70 and 130 and y between 20 and 80.
void PlayAround(int rid, FVector2 middle) {
  constexpr float Scatter = 30;
  const core::FInt x(engine::Random::Float(-Scatter, Scatter));
  const core::FInt y(engine::Random::Float(-Scatter, Scatter));
  EffectsManager::Instance().Play({.rid = rid, .mapPos = middle + FVector2{x, y}});
}

}  // namespace

std::filesystem::path EffectEditorManager::HistoryFile() {
  return engine::Files::DataDir() / "cache" / "EffectEditorManager.temp";
}

void EffectEditorManager::Started() {
  data::CsvManager::Init();
  ui::SFXManager::Instance().Init();
  for (const auto& [rid, keyName] : EffectsCsvData::RecordIdValue) effectsRidList.push_back(rid);
  // Looks up the stored id in the list, so the list has to be filled first.
  Restore();
  EffectsManager::Instance().OnInitMap();
  ui::CameraHandler::Current->Init({0, 0, 0}, 100, 55, -90);
  ui::PlayerInputHandler::Instance().isActive = true;
  ui::PlayerInputHandler::Instance().ChangeHandler(ui::EInputOperatorHandlerKind::EffectEditor);
  engine::Renderer::drawPanels.Add(this, &EffectEditorManager::DrawPanel);
}

void EffectEditorManager::Restore() {
  const std::optional<std::string> stored = engine::Files::Read(HistoryFile());
  if (!stored) {
    selIndex = 0;
    engine::Files::WriteWhole(HistoryFile(), "");
    return;
  }
  // The stored form tells 1 from 1.0: the record's id is whole, and the speed is not.
  const auto json = nlohmann::json::parse(*stored, nullptr, false);
  // Broken text does not throw here but gives a discarded value, for which contains() is false.
  // The empty file written above thus leads to the defaults. Each key is tested before it is read,
  // as a const json must not be indexed with a missing one.
  if (!json.contains("startRid") || !json["startRid"].is_number_integer() || !json.contains("timeScale") ||
      !json["timeScale"].is_number_float()) {
    selIndex = 0;
    timeScale = 1;
    return;
  }
  timeScale = std::clamp(json["timeScale"].get<float>(), SlowestSpeed, FastestSpeed);
  // The id is stored, not the index, so the selection survives a change in the table's order. An
  // id that is gone leaves selIndex alone.
  const auto found = std::ranges::find(effectsRidList, json["startRid"].get<int>());
  if (found != effectsRidList.end()) selIndex = static_cast<int>(found - effectsRidList.begin());
}

void EffectEditorManager::Destroyed() {
  if (effectsRidList.empty()) return;  // it never started
  engine::Time::scale = 1;
  // Find instead of Instance, since these singletons may already be gone.
  if (ui::PlayerInputHandler* const input = ui::PlayerInputHandler::Find()) input->Init();
  if (ui::SFXManager* const sounds = ui::SFXManager::Find()) sounds->ClearQueue();
  // A speed of 1 is written as 1.0, so Restore accepts it as a float.
  const nlohmann::json stored{{"startRid", SelectedRid()}, {"timeScale", timeScale}};
  engine::Files::WriteWhole(HistoryFile(), stored.dump());
}

void EffectEditorManager::Update() {
  if (autoPlay && autoPlayRate > 0) {
    // Catches up after a long frame: at 4 effects a second, a timer at 0 and a delta of 0.5 give
    // -0.5, then -0.25, then 0, which is two plays. The rate must be above 0, or the timer would
    // never climb back.
    for (mAutoPlayTimer -= engine::Time::delta; mAutoPlayTimer < 0; mAutoPlayTimer += 1 / autoPlayRate)
      PlayAround(SelectedRid(), lastClickPos);
  }
  engine::Time::scale = timeScale;
  if (engine::Input::WentUp(engine::Key::Space)) SetPause(!mIsPause);
}

void EffectEditorManager::FixedUpdate() { ui::SFXManager::Instance().GameUpdate(); }

void EffectEditorManager::SelectNext(int steps) {
  const int count = static_cast<int>(effectsRidList.size());
  // The remainder keeps the sign of `steps`, so count is added before the last one: from index 0
  // of 5, -7 steps give 0 - 2 + 5 = 3. The list must not be empty.
  selIndex = (selIndex + steps % count + count) % count;
  PlayAround(SelectedRid(), lastClickPos);
}

void EffectEditorManager::PlayAt(FVector2 mapPos) {
  battlefield::BaseEffect* const effect = EffectsManager::Instance().Play({.rid = SelectedRid(), .mapPos = mapPos});
  // SetPause tells the manager only at the moment of the change, so an effect started later is
  // paused here.
  if (effect && mIsPause) effect->Pause(true);
}

void EffectEditorManager::SetPause(bool paused) {
  mIsPause = paused;
  EffectsManager::Instance().OnPause(paused);
}

void EffectEditorManager::TestAll() {
  for (const auto& [rid, record] : EffectsCsvData::Data) {
    // Caught inside the loop, so that one failing record does not end the test.
    try {
      PlayAround(rid, {});
    } catch (const std::exception&) {
      engine::Log::Error("播放特效失败：{}", record.Prefab);
    }
  }
}

std::string EffectInfoOf(int rid) {
  const data::EffectsRecord& record = EffectsCsvData::At(rid);
  return fmt::format(
      "Name           : {}\nRId            : {}\nLive Time      : {}\nStart Delay    : {}\nDestory Delay  : {}\n"
      "Max Pool Count : {}\nPrefab Name    : {}\n",
      record.Name, rid, record.LiveTime == 0 ? "Infinite" : fmt::format("{}", record.LiveTime), record.StartDelay,
      record.DestoryDelay, record.MaxCount, record.Prefab);
}

}  // namespace tools
