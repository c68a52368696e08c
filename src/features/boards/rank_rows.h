// The row of every leaderboard, a page of such rows, and the bar with the player's own.
#pragma once
#include "engine/widgets/list.h"
#include "features/boards/boards.h"
#include "features/profile/player_icons.h"

namespace features {

// A head with its level, in the row of a team.
class WidgetRankTeamMember : public engine::Component {
 public:
  PART(WidgetPlayerHead, head);
  PART(engine::Label, labelLevel);
  PART(engine::Button, buttonIcon);  // opens the member's profile

  void SetInfo(const boards::wire::GuildTeamPlayer& member);
};

// A template has only the pictures that its boards need: a head, a guild's arms, or the members of a team.
class WidgetRankUnit : public engine::Component {
 public:
  PART(engine::Label, labelRank, labelName, labelAbout, labelScoreTitle, labelScore);
  PART(engine::Sprite, spriteScore);
  OPTIONAL_PART(engine::Sprite, spriteRankBG, spriteBand);  // medal and background; the player's own row has neither
  OPTIONAL_PART(engine::Label, labelMedal);
  OPTIONAL_PART(engine::Sprite, spriteGuildIcon);
  OPTIONAL_PART(WidgetPlayerHead, head);
  std::vector<engine::Ref<WidgetRankTeamMember>> FIELD(players);
  OPTIONAL_PART(engine::Button, buttonDetail);

  void SetInfo(const boards::Kind& kind, const boards::Entry& entry);

 protected:
  void ShowPlayer(const std::string& name, std::int64_t level, int headId, int frameId);

 private:
  void SetSpriteRank(std::int64_t rank);
  void ShowWho(std::monostate);
  void ShowWho(const boards::wire::PlayerBaseInfo& player);
  void ShowWho(const boards::wire::ArenaPlayer& player);
  void ShowWho(const boards::wire::GuildBaseInfo& guild);
  void ShowWho(const boards::wire::GuildTeamTeamBaseInfo& team);
};

// Where the player, his guild or his team stands on the board in view.
class WidgetRankPlayerRankInfo : public WidgetRankUnit {
 public:
  PART(engine::Object, rankChange, words);
  PART(engine::Sprite, spriteArrowChangeRank);
  PART(engine::Label, labelChangeRankYesterday);
  float FIELD(teamInset);  // how far ShowOwn() moves `words` aside for the heads of a team

  void ShowOwn(const boards::Kind& kind, const boards::Entry& own);

 private:
  float mInset = 0;  // how far `words` is moved aside now
};

// One board, made when its answer has come and kept until the screen closes.
class WidgetRankContent : public engine::Component {
 public:
  PART(engine::List, gridPerson);
  PART(engine::Object, empty);
  engine::Template FIELD(playerRow), FIELD(guildRow), FIELD(teamRow);

  void SetInfo(const boards::Kind& kind, boards::Standings standings, engine::Callback<const boards::Entry&> tapped);
  const boards::Entry& Own() const { return mStandings.own; }

 private:
  boards::Standings mStandings;
};

}  // namespace features
