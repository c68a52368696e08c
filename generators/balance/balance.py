#!/usr/bin/env python3
"""Writes the generated sheets of resources/CSV from the curves and the tables in this folder.

  balance.py           write every sheet whose content has changed
  balance.py --check   change nothing; fail when a sheet differs from what would be written
  balance.py --maps FOLDER  write the battle maps; the build does this
  balance.py --report  what a free player earns and can beat, by chapter
"""
import sys
from math import log
from pathlib import Path

import army
import campaign
import challenges
import economy
import maps
import sheet
from curves import *
from sheet import keys

MODULES = (army, economy, campaign, challenges)  # each registers its sheets when it is imported


def write(check):
    stale = []
    for name in sorted(sheet.writers):
        path = sheet.RESOURCES / "CSV" / (name + ".csv")
        text = sheet.render(name)
        if path.read_text(encoding="utf-8") != text:
            stale.append(name)
            if not check:
                path.write_text(text, encoding="utf-8")
    print(f"{len(sheet.writers)} sheets, {len(stale)} changed" + (": " + ", ".join(stale) if stale else ""))
    return 1 if check and stale else 0


# What a fight between equals looks like: seconds until the lines meet, share of the soldiers who reach an enemy, share
# of the damage that skills do, and what is left of a side when it breaks.
MARCH, ENGAGED, BY_SKILLS, BROKEN = 12, 0.4, 0.4, 0.2


def even_fight(level):
    """Estimated seconds of a fight between two equal armies of spearmen."""
    armour = soldier(level, SOLDIER_ARMOUR, SOLDIER_ARMOUR_GROWTH)
    duel = army.troops["CHARA_SWORDMAN"]["interval"] * soldier_hp(level) / (soldier_attack(level) * let_through(armour))
    return MARCH + duel / ENGAGED * log(1 / BROKEN) * (1 - BY_SKILLS)


def report():
    odd = []
    print("chapter   levels      days  enemy power  own power  even fight  gold a day  valour a day")
    for chapter, row in campaign.chapters.items():
        last = max(level for level in keys("MapLevel").values() if level // 100 == chapter)
        level, enemy = row["last"], maps.power(*maps.level_plan(str(last), last)[:3])
        own = maps.HEROES_FIELDED * army.group_power(level)
        days = f"{day(row['first']):.0f}-{day(level):.0f}"
        if enemy > own or not 60 <= even_fight(level) <= 90:
            odd.append(str(chapter))
        print(f"{chapter:7} {row['first']:5}-{level:<3} {days:>8} {enemy:12} {own:10} {even_fight(level):9.0f} s"
              f" {gold_a_day(level):11} {valour_a_day(level):13}")
    print("Out of line: chapters " + ", ".join(odd) if odd else "Every chapter can be won by who arrives in time.")
    return len(odd)


def main(arguments):
    if "--maps" in arguments:
        print(maps.write_maps(Path(arguments[-1])), "battle maps and rules")
        return 0
    return report() if "--report" in arguments else write("--check" in arguments)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
