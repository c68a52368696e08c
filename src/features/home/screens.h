// The screens that the home HUD opens, each as a record of what it is opened with. The HUD tests the locks, makes the
// calls and hides itself; a feature only says, in its view's own file, how the record becomes a view:
//
//   static const bool provided = Screens::Provide<screen::Arena>([](const screen::Arena& asked) {
//     auto& view = ViewManager::Show<ViewArena>();
//     view.SetInfo(*asked.opponents);
//     if (asked.shop) view.afterStart.Add(&view, &ViewArena::OpenShop);
//     return &view;
//   });
//
// Every screen has a provider: to open one that has none throws.
#pragma once
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeinfo>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "state/game_data.h"
#include "ui/view.h"

namespace features {

namespace screen {

namespace wire = state::wire;

// Challenges and the mine.
struct TroopsChallenge {};
struct TroopsDetail {
  int mode = 0;  // row of PlayModeAttackOn
};
struct Corps {
  bool shop = false;
  int level = 0;  // row of CorpsBattle: the screen turns to it and opens its detail; 0: none
};
struct Crusade {
  bool isBackFromGame = false;
  bool shop = false;
};
struct Mine {};

// Heroes.
struct HeroList {};
struct HeroInfo {
  enum class Page { Ability, Equipment, Spar };
  std::shared_ptr<state::HeroData> hero;
  Page page = Page::Ability;
};
struct SkillTree {};

// Other players.
struct Arena {
  std::shared_ptr<wire::ArenaRefreshOpponents::response> opponents;
  bool shop = false;
};
struct ArenaTopRank {};
struct Rank {
  std::shared_ptr<wire::LeaderboardPlayer::response> board;
};
struct PlayerInformation {};
struct PlayerDetails {
  std::shared_ptr<wire::PlayerAllHeroesInfo::response> player;
  std::int64_t id = 0;
};

// Goods.
struct Shop {
  bool travelShop = false;
};
struct ExploreTreasure {
  bool meal = false;
};
struct Bag {};
struct BuyGold {};
struct RechargeShop {};
struct Vip {};
struct FirstPurchaseTip {};

// Quests, events and mail.
struct QuestBoard {};
struct DailyQuest {};
struct SevenDaysTarget {};
struct Events {
  enum class Page { Usual, FirstPurchase, First50Recharge };
  Page page = Page::Usual;
};
struct Mail {};

// The guild.
struct Guild {
  std::shared_ptr<wire::GuildInfo> info;
};
struct GuildNone {};
struct GuildTeam {};
// Asks the open guild view to open the guild arena, after a call to the server. So its provider returns null.
struct GuildArena {
  enum class Page { Usual, Lineup, Shop };
  Page page = Page::Usual;
  engine::Callback<> opened;
};
// The scene "GuildCrusadeTower" must be loaded before. The provider returns null if it has no GuildCrusadeTowerMgr.
struct GuildTower {
  std::shared_ptr<wire::GuildBattleInfo> tour;
};

}  // namespace screen

class Screens {
 public:
  template <class Asked>
  using Opener = std::function<ui::View*(const Asked&)>;

  // Replaces the provider before.
  template <class Asked>
  static bool Provide(Opener<Asked> open) {
    Of<Asked>().open = std::move(open);
    return true;
  }
  template <class Asked>
  static Opener<Asked> ProviderOf() {
    return Of<Asked>().open;
  }

  // Null when no view has opened.
  template <class Asked>
  static ui::View* Open(const Asked& asked) {
    Entry<Asked>& entry = Of<Asked>();
    if (!entry.open) throw std::runtime_error(std::string("nothing provides the screen ") + typeid(Asked).name());
    entry.latest = entry.open(asked);
    return entry.latest.Get();
  }
  // The view that was opened last in this way; null once it has gone.
  template <class Asked>
  static ui::View* Find() {
    return Of<Asked>().latest.Get();
  }

 private:
  template <class Asked>
  struct Entry {
    Opener<Asked> open;
    engine::Ref<ui::View> latest;
  };
  template <class Asked>
  static Entry<Asked>& Of() {
    static Entry<Asked> entry;
    return entry;
  }
};

// What the HUD asks of the mailbox and of the promotion pictures. Each installs itself when the program starts.
class MailPort {
 public:
  virtual ~MailPort() = default;
  virtual void Init() {}  // at each entry
  virtual bool HasUnreadMail() { return false; }
  // Fetches what the server has flagged as new. `done` runs in any case, so that the stored mails can be read.
  virtual void FetchNewMail(engine::Callback<> done) { done(); }

  static inline std::unique_ptr<MailPort> instance = std::make_unique<MailPort>();
};

class PromotionPort {
 public:
  virtual ~PromotionPort() = default;
  // Each runs `done` after its last picture, or at once when it shows none.
  virtual void EnterHomeHud(engine::Callback<> done) { done(); }
  virtual void EnterActivity(engine::Callback<> done) { done(); }

  static inline std::unique_ptr<PromotionPort> instance = std::make_unique<PromotionPort>();
};

}  // namespace features
