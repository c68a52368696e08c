// Players as others see them. Besides those who play here there are three thousand invented ones, one for each rank of
// the arena; whoever asks for the same one again finds him unchanged.
#pragma once
#include "localserver/accounts.h"
#include "proto/arena.sproto.h"

namespace localserver {

struct Person {
  static constexpr std::int64_t Invented = 3000;

  static Person OfRank(std::int64_t rank);  // from 1; beyond the last it is the last
  static Person Of(const Account& account);
  static Person Find(const Account& me, std::int64_t id);  // the caller himself or an invented one

  std::int64_t FightPower() const;
  std::shared_ptr<QuillornSprotoType::ArenaPlayer> InArena() const;

  std::int64_t id, level, vip, head, frame, arenaRank, arenaPoint;
  std::string name;
  proto::Records<QuillornSprotoType::Hero> heroes;
  proto::Records<QuillornSprotoType::SkillTree> skillTree;
};

std::string NameForPlayer();  // by chance, as the name screen proposes them

std::shared_ptr<QuillornSprotoType::HeroBase> Summary(const QuillornSprotoType::Hero& hero,
                                                      const proto::Records<QuillornSprotoType::SkillTree>& trees);

}  // namespace localserver
