#!/usr/bin/env python3
"""Writes the generated sheets of resources/CSV from the curves and the tables in this folder.

  balance.py           write every sheet whose content has changed
  balance.py --check   change nothing; fail when a sheet differs from what would be written
  balance.py --maps FOLDER  write the battle maps; the build does this
  balance.py --report PROGRAM  a free player's year, chapter by chapter; the target `report` of the build does this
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
import year
from curves import *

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


def report(program):
    """When a free player finishes each chapter, and how strong he is by then."""
    odd = []
    ends = {100 * chapter + campaign.chapter_size(chapter, False): row for chapter, row in campaign.chapters.items()}
    print("chapter  day  planned  level  planned  fight power  recommended  even fight  gold a day  valour a day")
    for day_, player, power in year.days(year.ask_game(program)):
        for end in [end for end in ends if end <= player.story[player.won - 1]]:
            row, strong = ends.pop(end), year.recommended(end)
            level, planned = player.level, row["last"]
            if row["chapter"] > 3 and abs(level - planned) > 4 or not 60 <= even_fight(planned) <= 90:
                odd.append(str(row["chapter"]))
            print(f"{row['chapter']:7}{day_:5}{day(planned):9.0f}{level:7}{planned:9}{power:13}{strong:13}"
                  f"{even_fight(planned):10.0f} s{gold_a_day(planned):12}{valour_a_day(planned):14}")
    odd += [f"{row['chapter']} (not finished)" for row in ends.values()]
    print("Out of line: chapters " + ", ".join(odd) if odd else "Every chapter ends when it should.")
    return len(odd)


def main(arguments):
    if "--maps" in arguments:
        print(maps.write_maps(Path(arguments[-1])), "battle maps and rules")
        return 0
    return report(arguments[-1]) if "--report" in arguments else write("--check" in arguments)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
