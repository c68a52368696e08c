// Names that players must no longer read, each with the one that replaced it. docs/glossary.md lists all names in use.
#pragma once
#include "engine/base/strings.h"
#include "report.h"

struct FormerName {
  std::string_view former, name;  // the former one in small letters
};
inline constexpr FormerName FormerNames[] = {
    {"corps shop", "Medal shop"},
    {"drill yard", "Training Yard"},
    {"equipment", "gear"},
    {"league of tolls", "Toll League"},
    {"levels by night", "night levels"},
    {"month card", "monthly card"},
    {"patron gift", "VIP gift"},
    {"patron level", "VIP level"},
    {"patron point", "VIP point"},
    {"ring's keeper", "Ring Keeper"},
    {"shieldwall soldier", "Shieldwalls"},
    {"striking speed", "attack speed"},
    {"vip礼物", "VIP礼包"},
    {"vip经验", "VIP点数"},
    {"主线战役", "出征"},
    {"兑宝券", "兑换券"},
    {"军团商店", "勋章商店"},
    {"扫荡", "速战"},
    {"挂钟树", "铃铛树"},
    {"擂台看守", "擂台管事"},
    {"收费桥", "收费大桥"},
    {"礼品码", "兑换码"},
    {"琉璃", "河璃"},
    {"移动速度", "移速"},
    {"高级精炼石", "上等精炼石"},
};

inline void CheckNames(const Report::Place& place, std::string_view text, Report& report) {
  const std::string lower = engine::LowerCase(text);
  for (const FormerName& row : FormerNames) {
    if (lower.find(row.former) == lower.npos) continue;
    report.Error(place, fmt::format("\"{}\" is now \"{}\"", row.former, row.name));
  }
}
