#!/usr/bin/python3
"""Writes the generated sheets of resources/CSV from the curves and the tables in this folder.

  balance.py           write every sheet whose content has changed
  balance.py --check   change nothing; fail when a sheet differs from what would be written
    Both also fail when an item lacks a source or a use (supply.py), and when something is a copy (variety.py).
  balance.py --maps FOLDER  write the battle maps; the build does this
  balance.py --report PROGRAM  a free player's year, chapter by chapter; the target `report` of the build does this
  balance.py --extras PROGRAM  write extras.csv, how that player's heroes are raised; scripts/tune does this
"""
import sys
from pathlib import Path

import army
import campaign
import challenges
import economy
import maps
import report
import sheet
import supply
import variety

MODULES = (army, economy, campaign, challenges)  # each registers its sheets when it is imported


def write(check):
    stale = 0
    # First those that a table fills, so that a mistake in it is told by its row, not by whatever else follows from it.
    for name in sorted(sheet.writers, key=lambda name: (name not in sheet.sources, name)):
        path = sheet.RESOURCES / "CSV" / (name + ".csv")
        text = sheet.render(name)
        if path.read_text(encoding="utf-8-sig") != text:
            stale += 1
            table, _ = sheet.sources.get(name, ("", {}))
            sheet.tell_maker(f"CSV/{name}.csv", sheet.writers[name], "balance.py" if check else "", table)
            if not check:
                path.write_text(text, encoding="utf-8")
    sheet.forget()
    if not check:
        print(f"{len(sheet.writers)} sheets, {stale} changed")
    faults = [*supply.faults(), *variety.faults()]
    for fault in faults:
        print("Out of line:", fault)
    return 1 if faults or check and stale else 0


def main(arguments):
    if "--maps" in arguments:
        print(maps.write_maps(Path(arguments[-1])), "battle maps and rules")
        return 0
    if "--extras" in arguments:
        return report.write_extras(arguments[-1])
    return report.run(arguments[-1]) if "--report" in arguments else write("--check" in arguments)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
