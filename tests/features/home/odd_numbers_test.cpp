// A server that sends nonsense. Each number of a login and of every answer becomes absent or odd, one at a time, and
// the home base still finds all that it asks for.
#include "net/game_client.h"
#include "proto/tutorial.sproto.h"
#include "state/heroes/fight_power.h"
#include "state/levels/crusade.h"
#include "state/quests/quest_data.h"
#include "tests/features/home/home_test.h"

namespace features {
namespace {

using namespace state::wire;
using state::GameData;

using Value = std::optional<int64_t>;  // none: the number is absent
constexpr Value OddValues[] = {{}, 0, -1, 99, int64_t{1} << 31, int64_t{1} << 40, INT64_MAX, INT64_MIN};

struct Number {
  std::string name;
  Value own;
  std::function<void(Value)> set;
};

// Collects all numbers of a record, and of the first record in each list.
void CollectNumbers(const std::string& path, const proto::RecordType& type, void* record,
                    std::vector<Number>& numbers) {
  for (const proto::FieldType& field : type.fields) {
    void* const place = static_cast<char*>(record) + field.offset;
    const std::string name = path + "." + std::string(field.name);
    if (field.kind == proto::Kind::Integer) {
      auto& number = *static_cast<proto::Integer*>(place);
      numbers.push_back({name, number.Has() ? Value(number) : Value(),
                         [&](Value value) { number = value ? proto::Integer(*value) : proto::Integer(); }});
    }
    if (field.kind == proto::Kind::Integers) {
      auto& list = *static_cast<proto::List<int64_t>*>(place);
      if (!list.empty()) numbers.push_back({name, list[0], [&](Value value) { list[0] = value.value_or(0); }});
    }
    if (field.record && field.inside->count(place) > 0)
      CollectNumbers(name, *field.record, const_cast<void*>(field.inside->at(place, 0)), numbers);
  }
}

// An encoded example of each type of record, taken from a real login.
using Samples = std::map<const proto::RecordType*, std::string>;

void CollectSamples(proto::RecordRef record, Samples& samples) {
  samples.try_emplace(&record.type, proto::Encode(record));
  for (const proto::FieldType& field : record.type.fields) {
    const void* const place = static_cast<const char*>(record.data) + field.offset;
    if (field.record && field.inside->count(place) > 0)
      CollectSamples({*field.record, field.inside->at(place, 0)}, samples);
  }
}

// Fills a record: every number with 1, and every list with one entry.
void Fill(const proto::RecordType& type, void* record, const Samples& samples) {
  for (const proto::FieldType& field : type.fields) {
    void* const place = static_cast<char*>(record) + field.offset;
    if (field.kind == proto::Kind::Integer) *static_cast<proto::Integer*>(place) = 1;
    if (field.kind == proto::Kind::Integers) *static_cast<proto::List<int64_t>*>(place) = {1};
    if (!field.record || field.name == "error") continue;
    void* const inner = field.inside->make(place, 1);
    const auto sample = samples.find(field.record);
    if (sample != samples.end())
      proto::Decode(sample->second, *field.record, inner);
    else
      Fill(*field.record, inner, samples);
  }
}

struct Answer {
  const proto::RecordType& type;
  std::function<void(const void* response)> apply;
};

template <class Call, class... Values>
Answer With(Values... values) {
  return {Call::response::Type, [=](const void* response) {
            GameData::Update(*static_cast<const typename Call::response*>(response), values()...);
          }};
}
template <class Call>
Answer WithRequest(typename Call::request request = {}) {
  return With<Call>([request] { return request; });
}
template <class... Call>
std::vector<Answer> Alone() {
  return {With<Call>()...};
}

std::vector<Answer> AllAnswers() {
  const auto one = [] { return 1; };
  const auto hero = []() -> state::HeroData& { return *GameData::GetHeroes().at(0); };
  const auto pieces = [] { return GameData::GetHeroes().at(0)->GetAllEquipments(); };
  const auto quest = [] { return state::QuestData{.Id = 1}; };
  std::vector<Answer> answers =
      Alone<ArenaBuyTicket, ArenaCheckedNewWeekRank, ArenaRefreshOpponents, ArenaStartBattle, BadgeUpgrade,
            BuyEliteLevel, BuyEnergy, BuyGold, CorpsChallengeClaimDailyBonus, CorpsChallengeStartBattle,
            CrusadeChallengeReset, CrusadeChallengeReward, DailyQuestRewardAll, GetGuildTeamRobot, GetGuildTeamsInfo,
            GetHeadFrame, GuildArenaStartBattle, GuildCreate, GuildSign, GuildSignReward, GuildTeamBattleCleanOut,
            GuildTeamOpenRewardBox, HeroSummon, HomeClaimPromotePlayerReward, HomeTopArenaPlayers, LeaveGuildTeam,
            LevelStartBattle, MainQuestBuyTicket, ReceiveContinousLoginReward, ReceiveFirst50RechargeReward,
            ReceiveGiftPackage, ReceiveGoldMine, ReceiveLoginRewards, ReceiveLoveHeroHeart, ReceiveLoveHeroReward,
            ReceiveVIPPackage, RedeemCode, ReplenishLogin, SevenDayQuestReward, ShopBuyItem, ShopRefresh, SoulBoxBuy,
            SoulBoxRefresh, SparDrawOpen, SparDrawUnlock, SparEmbed, SparReplace, SparUnload, SparUpgrade, TreasureBuy,
            TreasureBuyTicket, TreasureOpen, TreasureReceiveTicket, TroopsChallengeStartBattle>();
  for (Answer& answer : std::vector<Answer>{
           With<BuyRunePackage>(one),
           With<CompleteTutorial>(one),
           With<CorpsChallengeOpenTreasure>(one, [] { return true; }),
           With<DailyQuestReward>(quest),
           With<EquipmentEvolve>(pieces, hero),
           With<EquipmentUpgrade>(pieces, hero),
           With<GuildTeamBattleRefreshBuff>(one),
           With<HeroBreak>(hero),
           With<HeroEquip>(hero),
           With<HeroEvolve>(hero),
           With<HeroUpgrade>(hero),
           WithRequest<ArenaEndBattle>(),
           WithRequest<CorpsChallengeEndBattle>(),
           WithRequest<CrusadeChallengeEndBattle>(),
           WithRequest<GuildArenaEndBattle>(),
           WithRequest<GuildTeamEndBattle>(),
           WithRequest<LevelEndBattle>({.levelId = 101, .star = 1}),
           WithRequest<TroopsChallengeEndBattle>({.id = 1, .level = 1, .win = true}),
           With<MailReceiveAttachments>(one),
           With<MainQuestAccept>(quest),
           With<MainQuestReward>(quest),
           With<PlayerChangeName>([] { return std::string("Wick"); }),
           With<ReceiveFreeEnergy>(one),
           With<ReceiveLevelupRewards>(one),
           With<ReceiveMapChest>(one),
           With<RushLevel>([] { return 101; }),
           With<SellItem>(one, one),
           With<ShowedChapter>(one),
           With<ShowedDialog>(one),
           With<SkillTreeEvolve>(one),
           With<SkillTreeUpgrade>(one, one),
           With<SparDecompose>([] { return std::vector<int64_t>{1}; }),
       })
    answers.push_back(std::move(answer));
  return answers;
}

struct OddNumbersTest : HomeTest {
  void SetUp() override {
    net::GameClient::Instance().OnReceiveEvent.Add(&mListener, [this](uint32_t, proto::RecordRef answer) {
      if (&answer.type == &PlayerLogin::response::Type)
        login = proto::Copy(*static_cast<const PlayerLogin::response*>(answer.data));
    });
    LogIn();
  }

  static void ExpectSoundHome() {
    HomeHUD& hud = Hud();
    EXPECT_NO_THROW(hud.CheckAvailableButtons());
    EXPECT_NO_THROW(hud.CheckHints());
    EXPECT_NO_THROW(hud.CheckBuildPoint());
    EXPECT_NO_THROW(hud.UpdateInfo());
    EXPECT_NO_THROW(GameData::GetQuestTicket());
    EXPECT_NO_THROW(GameData::GetMaxQuestAvailableBuyCount());
    EXPECT_NO_THROW(state::FightPowerHelper::CalculateTotalFightPower());
    for (const auto& hero : GameData::GetHeroes()) EXPECT_NO_THROW(hero->CanUpgrade());
  }
  // Gives each number each odd value in turn, and then its own again. Stops at the first fault.
  static void TryAll(const proto::RecordType& type, void* record, const std::function<void()>& apply) {
    std::vector<Number> numbers;
    CollectNumbers(std::string(type.name), type, record, numbers);
    for (const Number& number : numbers) {
      for (const Value& odd : OddValues) {
        SCOPED_TRACE(fmt::format("{} is {}", number.name, odd ? std::to_string(*odd) : "absent"));
        number.set(odd);
        EXPECT_NO_THROW(apply());
        ExpectSoundHome();
        if (HasFailure()) return;
      }
      number.set(number.own);
    }
  }

  PlayerLogin::response login;

 private:
  engine::Referable mListener;
};

TEST_F(OddNumbersTest, OfALoginHarmOnlyTheirOwnEntry) {
  // The state keeps parts of the record and changes them, so it gets a copy.
  TryAll(PlayerLogin::response::Type, &login, [&] { GameData::Update(proto::Copy(login)); });
}

TEST_F(OddNumbersTest, OfAnAnswerHarmOnlyTheirOwnEntry) {
  // Lucky and unlucky charms of the guild's tower that no table has.
  for (const char* error : {"TeamTournamen has no record", "There is no rule", "buffindex"}) ExpectError(error);
  Samples samples;
  CollectSamples(login, samples);
  for (const Answer& answer : AllAnswers()) {
    GameData::Update(proto::Copy(login));
    const std::shared_ptr<void> response = answer.type.make();
    Fill(answer.type, response.get(), samples);
    TryAll(answer.type, response.get(), [&] { answer.apply(response.get()); });
    if (HasFailure()) return;
  }
}

// These change the state by what the player has asked for, whatever their answer names.
const std::set<const proto::RecordType*> ChangeByThemselves = {&ArenaEndBattle::response::Type,
                                                               &CompleteTutorial::response::Type,
                                                               &CorpsChallengeOpenTreasure::response::Type,
                                                               &CorpsChallengeClaimDailyBonus::response::Type,
                                                               &CrusadeChallengeEndBattle::response::Type,
                                                               &DailyQuestReward::response::Type,
                                                               &MainQuestReward::response::Type,
                                                               &ReceiveLoginRewards::response::Type,
                                                               &SellItem::response::Type,
                                                               &SparDecompose::response::Type};

TEST_F(OddNumbersTest, AnAnswerThatNamesNothingTakesNothingAway) {
  std::vector<Number> numbers;
  Player& player = *login.player;
  CollectNumbers("day", DailyInfo::Type, player.dailyInfo.get(), numbers);
  CollectNumbers("inn", ExploreTreasure::Type, player.exploreTreasure.get(), numbers);
  for (const Number& number : numbers)
    if (number.own.value_or(0) == 0) number.set(1);
  player.recordInfo->receivedVIPPackage = {1};
  for (const Answer& answer : AllAnswers()) {
    if (ChangeByThemselves.contains(&answer.type)) continue;
    GameData::Update(proto::Copy(login));
    const std::set<std::string> before = state::ClientState();
    answer.apply(answer.type.make().get());
    EXPECT_THAT(state::Differences(before, state::ClientState()), testing::IsEmpty()) << answer.type.name;
  }
}

}  // namespace
}  // namespace features
