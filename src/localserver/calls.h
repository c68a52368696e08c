// How calls are answered. Each has one function, which finds the player as he is now, changes him and fills in the
// response; a call it refuses it leaves by throwing Refused before it changes anything. What many responses tell alike
// (balances, energy, level, quests that moved) is filled in afterwards, wherever the response has such a field.
//
//   void EquipHero(Account& account, const HeroEquip::request& request, HeroEquip::response& response);
//   CallList HeroCalls() { return {On<HeroEquip>(EquipHero), ...}; }
#pragma once
#include "localserver/accounts.h"
#include "localserver/holdings.h"
#include "localserver/quests.h"
#include "proto/sproto.h"

namespace localserver {

using Handler = std::function<proto::AnyRecord(Account&, std::string_view request)>;
using CallList = std::vector<std::pair<std::int64_t, Handler>>;  // by tag

// All of them: the table of the game server. Logging in is its own affair.
const std::unordered_map<std::int64_t, Handler>& Handlers();

CallList ArenaCalls();
CallList ExploreCalls();
CallList HeroCalls();
CallList LevelCalls();
CallList MailCalls();
CallList PeopleCalls();
CallList QuestCalls();
CallList RewardCalls();
CallList ShopCalls();
CallList TutorialCalls();

inline constexpr auto Nothing = [](auto&...) {};  // answers with an empty response

template <class Response>
void TellChanges(Account& account, Response& response) {
  const QuillornSprotoType::Player& player = *account.player;
  if constexpr (requires { response.energyRegenFrom; }) {
    response.energy = player.energy;
    response.energyRegenFrom = player.energyRegenFrom;
  }
  if constexpr (requires { response.playerExp; }) {
    response.playerLevel = player.level;
    response.playerExp = player.exp;
  }
  if constexpr (requires { response.goldBalance; }) response.goldBalance = player.gold;
  if constexpr (requires { response.gemBalance; }) response.gemBalance = player.gem;
  if constexpr (requires { response.battleSoulBalance; }) response.battleSoulBalance = player.battleSoul;
  if constexpr (requires { response.updatedDailyQuests; }) {
    MeasureQuests(account);
    response.updatedDailyQuests = std::exchange(account.changedDailyQuests, {});
  }
  if constexpr (requires { response.updatedMainQuests; })
    if (!response.HasUpdatedMainQuests()) response.updatedMainQuests = std::exchange(account.changedMainQuests, {});
}

template <class Call>
std::pair<std::int64_t, Handler> On(void (*answer)(Account&, const typename Call::request&, typename Call::response&)) {
  return {Call::Tag, [answer](Account& account, std::string_view bytes) {
            typename Call::request request;
            proto::Decode(bytes, request);
            const auto response = proto::Make<typename Call::response>();
            Regenerate(*account.player);
            answer(account, request, *response);
            TellChanges(account, *response);
            return proto::AnyRecord{&Call::response::Type, response};
          }};
}

}  // namespace localserver
