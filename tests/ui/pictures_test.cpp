#include "pictures.h"

#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevelChest.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/widgets/images.h"
#include "engine/widgets/layout.h"
#include "every_view.h"
#include "state/game_data.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/boxes/workable.h"
#include "ui/roots.h"
#include "ui/view_fight_power.h"
#include "ui/view_manager.h"
#include "ui/view_player_levelup.h"
#include "ui/view_rewards.h"

namespace ui {
namespace {

using namespace engine;

// All icons, a page at a time.
TEST_F(PictureTest, Icons) {
  const LogCapture faults;
  std::vector<std::string> names;
  for (const std::string& path : Resources::List("Sprites/Icons", Resources::Kind::Picture))
    names.push_back(path.substr(path.rfind('/') + 1));
  ASSERT_GT(names.size(), 300u);
  constexpr size_t PerPage = 14 * 7;
  for (size_t first = 0; first < names.size(); first += PerPage) {
    Object& page = Object::Make("page", &Roots::Scene());
    Camera::Interface()->clear = Colour::Parse("#4C5E70");
    Grid& grid = page.Add<Grid>();
    grid.cell = {80, 90}, grid.perLine = 14, grid.pivot = {0.5f, 0.5f};
    for (size_t i = first; i < std::min(first + PerPage, names.size()); ++i) {
      Sprite& sprite = Object::Make(names[i], &page).Add<Sprite>();
      sprite.name = names[i];
      const Vec2 size = Sprites::Find(names[i])->size;
      sprite.SetSize(size * (72 / std::max(size.x, size.y)));
    }
    Save("icons_" + std::to_string(first / PerPage));
    page.DestroyNow();
  }
  for (const LogEntry& fault : faults.entries) ADD_FAILURE() << fault.text;
}

TEST_F(PictureTest, EveryViewIsComplete) { CheckEveryView(); }

state::PlayerData Player(int level, int exp) {
  state::PlayerData player = state::GameData::Player;
  player.Level = level, player.Exp = exp;
  return player;
}
Items Gains(int count) {
  Items items;
  const int all[] = {1, 14, 4, 16, 34, 100100, 7, 8, 36, 38};
  for (int id : all)
    if (data::ItemCsvData::Data.contains(id) && int(items.size()) < count)
      items.push_back({.id = id, .count = 10 * id % 977 + 1});
  return items;
}
void GiveRewards(int count, int exp) {
  Items items = Gains(count);
  items.push_back({.id = data::ERId::ITEM_KNIGHTS_EXP, .count = exp});
  ViewManager::Show<ViewRewards>().SetInfo(items, Player(9, 5));
}

// Each popup, filled, in two languages.
TEST_F(PictureTest, Popups) {
  state::GameData::Player = Player(9, 60);
  const std::pair<const char*, std::function<void()>> popups[] = {
      {"ok", [] { ViewManager::ShowMsgBox("The goose has brought a letter. It has also eaten half of it.", {}); }},
      {"question", [] { ViewManager::ShowMsgBox("队长，真的要把这只鹅卖给关税同盟吗？它会记仇的。", {}, {}); }},
      {"consume",
       [] {
         ViewManager::Show<MessageBoxConsume>().SetInfo(14, 50, "Wake the smith and sharpen all blades at once?", {},
                                                        {});
       }},
      {"consume_times",
       [] {
         ViewManager::Show<MessageBoxConsume>().SetTimesInfo(14, 50, true, "Three more tries are left today.", {}, {});
       }},
      {"use_over",
       [] {
         ViewManager::Show<MessageBoxConsume>().SetUseOver(
             "No tries are left today. The ring keeper opens again at five.", {});
       }},
      {"gem",
       [] {
         ViewManager::Show<MessageBoxGem>().SetInfo(100, 25000, 14, 1, "The pedlar gives a fair price, for once.", {},
                                                    {});
       }},
      {"gem_times",
       [] { ViewManager::Show<MessageBoxGem>().SetTimesInfo(50, 14, 1, "The ring is ready when you are.", {}, {}); }},
      {"rewards", [] { GiveRewards(9, 150); }},
      {"rewards_few", [] { GiveRewards(3, 0); }},
      {"level_up", [] { ViewManager::Show<ViewPlayerLevelup>().SetInfo(Player(8, 40)); }},
      {"feature",
       [] { ViewManager::Show<ViewNewFeatureUnlock>().SetInfo(data::Loc::Str(data::ERId::LOC_FEATURE_ARENA), false); }},
      {"preview",
       [] {
         ViewManager::Show<ViewRewardsPreview>().SetChestInfo(data::MapLevelChestCsvData::RecordIdValue.begin()->id);
       }},
      {"popup", [] { ViewManager::Show<ViewRewardsPopup>().SetInfo(Gains(5), Player(9, 0)); }},
      {"power", [] { ViewFightPower::Show(1200, 1350); }},
      {"tooltip",
       [] {
         GiveRewards(7, 10);
         for (int i = 0; i < 8; ++i) Step(0.1f);
         ViewManager::GetView<ViewRewards>()->rewards->GetObject().Children()[6]->Get<WidgetItemInfo>()->OnClick({});
       }},
      {"system", [] { SystemMsgBox::Show(data::ERId::LOC_PLAYER_KICKOFF, data::ERId::LOC_NETWORK_RECONNECT); }},
      {"busy", [] { SystemIndicator::Show(); }},
      {"toast", [] { ViewManager::GreenMessage("Anker has joined the fort!"); }}};
  for (const auto& [name, open] : popups)
    for (data::Language::Type language : {data::Language::EN, data::Language::CN}) {
      ChangeLanguage(language);
      Object& scene = Roots::Scene();
      Camera::Interface()->clear = Colour::Parse("#6F8FA8");
      open();
      Save(std::string(name) + (language == data::Language::EN ? "_en" : "_cn"));
      while (SystemIndicator::IsShown()) SystemIndicator::Hide();
      scene.DestroyNow();
    }
}

}  // namespace
}  // namespace ui
