// The rows of the guild arena's two lists, and what they share with the logs. The view binds their buttons.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "features/guild/arena/ring_rules.h"

namespace features {

// A tag that tells who has marked whom. It is hidden while nobody has.
class WidgetEnemyStatus : public engine::Component {
 public:
  PART(engine::Label, labelStatus);
  PART(engine::Object, myEnemy, theirEnemy);

  void SetInfo(int relation);  // a guild_arena::Relation
  int Relation() const { return mRelation; }

 private:
  int mRelation = guild_arena::None;
};

// A player's head and name, with the details that the template has parts for.
class WidgetGuildArenaCaptain : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteFrame);
  PART(engine::Label, labelName);
  OPTIONAL_PART(engine::Label, labelLevel, labelVIP, labelRole, labelGuildName);
  OPTIONAL_PART(engine::Sprite, spriteFlag);
  OPTIONAL_PART(engine::Button, buttonDetail);  // opens his line-ups

  void SetCaptain(const state::wire::GuildArenaEnemyBase& card);
  void SetCaptain(const state::wire::GuildArenaPlayerBase& player);
};

class WidgetGuildArenaOpponentGuild : public engine::Component {
 public:
  PART(engine::Label, labelRank, labelGuildName, labelGuildPoint);
  PART(engine::Sprite, spriteRank, spriteGuildHead);
  PART(engine::Button, buttonSetEnemy, buttonBattle);
  PART(WidgetEnemyStatus, enemyStatus);
  int64_t Id = 0;

  void SetInfo(const state::wire::GuildArenaGuildBase& guild, bool isOwner);
  void SetRelation(int relation, bool mayBeMarked);
};

class WidgetGuildArenaOpponentPlayer : public WidgetGuildArenaCaptain {
 public:
  PART(engine::Label, labelBattlePower, labelPoint, labelEarnPoint, labelEarnCoin);
  PART(engine::Button, buttonBattle);
  PART(WidgetEnemyStatus, enemyStatus);
  std::shared_ptr<state::wire::GuildArenaPlayerBase> data;

  void SetInfo(std::shared_ptr<state::wire::GuildArenaPlayerBase> player);
};

}  // namespace features
