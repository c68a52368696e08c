#include "features/boards/rank_rows.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_arena.h"
#include "features/guild/main/guild_rules.h"
#include "features/profile/player_details.h"
#include "proto/leaderboards.sproto.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;
using Of = boards::Kind::Of;

COMPONENT(features::WidgetRankTeamMember, engine::Component)
COMPONENT(features::WidgetRankUnit, engine::Component)
COMPONENT(features::WidgetRankPlayerRankInfo, features::WidgetRankUnit)
COMPONENT(features::WidgetRankContent, engine::Component)

// "Level: 12". A Chinese colon brings its own space.
template <class Value>
static std::string Captioned(int caption, const Value& value) {
  const std::string words = Loc::Str(caption);
  return fmt::format("{}{}{}", words, words.ends_with(':') ? " " : "", value);
}

static std::string OrNothing(const std::string& name) { return name.empty() ? boards::Nothing : name; }

void WidgetRankTeamMember::SetInfo(const boards::wire::GuildTeamPlayer& member) {
  Show(true);
  head->SetInfo(int(member.head), int(member.frame));
  labelLevel->text = std::to_string(member.level);
  buttonIcon->click.Set(this, [this, id = +member.id] { Run(ViewPlayerDetailsInfo::Open(id)); });
}

void WidgetRankUnit::SetInfo(const boards::Kind& kind, const boards::Entry& entry) {
  if (head) head->Show(false);
  if (spriteGuildIcon) spriteGuildIcon->Show(false);
  for (const auto& member : players) member->Show(false);
  std::visit([this](const auto& who) { ShowWho(who); }, entry.who);
  if (entry.fightPower)
    labelAbout->text += "   " + Captioned(LOC_WIDGET_RANK_PERSON_LIST_TOTAL_BP_COLONE, *entry.fightPower);

  labelRank->text = boards::RankText(entry.rank);
  if (spriteRankBG) SetSpriteRank(entry.rank);
  labelScoreTitle->text = Loc::Str(kind.scoreTitle);
  spriteScore->name = kind.scoreIcon;
  labelScore->text = std::holds_alternative<std::monostate>(entry.who) ? boards::Nothing : std::to_string(entry.score);
}

void WidgetRankUnit::SetSpriteRank(std::int64_t rank) {
  const bool hasMedal = 1 <= rank && rank <= 3;
  spriteRankBG->Show(hasMedal);
  labelRank->Show(!hasMedal);
  if (!hasMedal) return;
  labelMedal->text = labelRank->text;
  spriteRankBG->name = ui::UIHelper::GetRankIcon(int(rank));
  spriteBand->name = fmt::format("RollBand{}", rank);
}

void WidgetRankUnit::ShowPlayer(const std::string& name, std::int64_t level, int headId, int frameId) {
  head->Show(true);
  head->SetInfo(headId, frameId);
  labelName->text = name;
  labelAbout->text = Captioned(LOC_WIDGET_RANK_PERSON_LIST_LEVEL_COLONE, level);
}

void WidgetRankUnit::ShowWho(std::monostate) {
  labelName->text = boards::Nothing;
  labelAbout->text = Loc::Str(LOC_RANK_NOT_LISTED);
}

void WidgetRankUnit::ShowWho(const boards::wire::PlayerBaseInfo& player) {
  ShowPlayer(player.name, player.level, int(player.head), int(player.frame));
}

void WidgetRankUnit::ShowWho(const boards::wire::ArenaPlayer& player) {
  ShowPlayer(player.name, player.level, int(player.head), int(player.frame));
}

void WidgetRankUnit::ShowWho(const boards::wire::GuildBaseInfo& guild) {
  spriteGuildIcon->Show(true);
  spriteGuildIcon->name = ui::UIHelper::GetGuildIcon(int(guild.head));
  labelName->text = OrNothing(guild.name);
  labelAbout->text = Captioned(LOC_WIDGET_RANK_PERSON_LIST_MEMBER_NUM_COLONE, guild::MemberCount(guild.count));
}

void WidgetRankUnit::ShowWho(const boards::wire::GuildTeamTeamBaseInfo& team) {
  const auto members = boards::MembersOf(team);
  for (size_t i = 0; i < std::min(members.size(), players.size()); ++i) players[i]->SetInfo(*members[i]);
  labelName->text = OrNothing(team.name);
  labelAbout->text = OrNothing(team.guildName);
}

void WidgetRankPlayerRankInfo::ShowOwn(const boards::Kind& kind, const boards::Entry& own) {
  SetInfo(kind, own);
  // The client knows the player himself, whether he is ranked or not.
  if (kind.of == Of::Players)
    ShowPlayer(GameData::Player.Name, GameData::Player.Level, GameData::GetPlayerHead(), GameData::GetPlayerFrame());
  if (own.fightPower) labelAbout->text = Captioned(LOC_WIDGET_RANK_PERSON_LIST_TOTAL_BP2_COLONE, *own.fightPower);
  const float inset = std::holds_alternative<boards::wire::GuildTeamTeamBaseInfo>(own.who) ? teamInset : 0;
  const float shift = inset - std::exchange(mInset, inset);
  words->SetPosition(words->Position() + engine::Vec3(shift, 0, 0));
  for (engine::Label* label : {labelName.Get(), labelAbout.Get()}) label->SetWidth(label->GetObject().Size().x - shift);

  rankChange->SetActive(kind.hasLastRank);
  const boards::RankChange change = boards::ChangeOf(own.rank, own.lastRank);
  spriteArrowChangeRank->name = change.up ? "ui_UpgradeArrow_s" : "ui_DownArrow_s";
  spriteArrowChangeRank->grey = change.text == boards::Nothing;
  labelChangeRankYesterday->text = change.text;
}

void WidgetRankContent::SetInfo(const boards::Kind& kind, boards::Standings standings,
                                engine::Callback<const boards::Entry&> tapped) {
  mStandings = std::move(standings);
  empty->SetActive(mStandings.entries.empty());
  gridPerson->Show(!mStandings.entries.empty());
  gridPerson->row = kind.of == Of::Players ? playerRow : kind.of == Of::Guilds ? guildRow : teamRow;
  gridPerson->Fill<WidgetRankUnit>(mStandings.entries, [&](WidgetRankUnit& row, const boards::Entry& entry) {
    row.SetInfo(kind, entry);
    row.buttonDetail->click.Set(this, [tapped, &entry] { tapped(entry); });
  });
}

}  // namespace features
