#!/usr/bin/env python3
"""Writes the generated sheets of resources/CSV from the curves and the tables in this folder.

  balance.py           write every sheet whose content has changed
  balance.py --check   change nothing; fail when a sheet differs from what would be written
  balance.py --maps FOLDER  write the battle maps; the build does this
  balance.py --report PROGRAM  a free player's year, chapter by chapter; the target `report` of the build does this
"""
import sys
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


LONGEST_WAIT = 10  # days without a new level


def report(program):
    """When a free player finishes each chapter, how strong he is by then, and how long he waits for new levels."""
    faults, winning_days, waits, won = [], [0], {}, 0
    print("chapter  day  planned  level  planned  fight power  recommended  days with wins  longest wait")
    for day_, player, power in year.days(year.ask_game(program)):
        if player.won == won:
            continue
        new, won = player.story[won:player.won], player.won
        for chapter in {number // 100 for number in new}:
            waits.setdefault(chapter, []).append(day_ - winning_days[-1] if chapter == new[0] // 100 else 0)
        winning_days.append(day_)
        for end in filter(campaign.is_boss, new):
            chapter = end // 100
            planned, longest = campaign.chapters[chapter]["last"], max(waits[chapter])
            print(f"{chapter:7}{day_:5}{day(planned):9.0f}{player.level:7}{planned:9}{power:13}"
                  f"{year.recommended(end):13}{len(waits[chapter]):16}{longest:14}")
            if longest > LONGEST_WAIT:
                faults.append(f"chapter {chapter} makes him wait {longest} days")
            if chapter > 3 and abs(player.level - planned) > 4:
                faults.append(f"chapter {chapter} ends at level {player.level}, not {planned}")
    early = sum(0 < day_ <= 100 for day_ in winning_days)
    print(f"He wins new levels on {early} of his first 100 days, and on {len(winning_days) - 1} days in all.")
    if early < 100 / 3:
        faults.append("that is less than every third day")
    if won < len(player.story):
        faults.append(f"he never wins level {player.story[won]}")
    for fault in faults:
        print("Out of line:", fault)
    return len(faults)


def main(arguments):
    if "--maps" in arguments:
        print(maps.write_maps(Path(arguments[-1])), "battle maps and rules")
        return 0
    return report(arguments[-1]) if "--report" in arguments else write("--check" in arguments)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
