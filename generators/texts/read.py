"""What the patterns of this folder read: the sheets, and the names that people wrote."""
import csv
import json
import sys
from functools import cache
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "balance"))
from sheet import RESOURCES, by_key, making, records, table, tell_maker  # the families take them from here


@cache
def written():
    """All texts as they stand: {key: (English, Chinese)}."""
    found = {}
    for path in sorted((RESOURCES / "Localization").glob("*.csv")):
        with open(path, encoding="utf-8-sig", newline="") as file:
            found.update({row["key"]: (row["en"], row["cn"]) for row in csv.DictReader(file)})
    return found


def skill_settings(name):
    """The settings that a skill's behaviour reads; some have none."""
    return json.loads((RESOURCES / "SkillConfigFiles" / (name + ".json")).read_text()) if name else {}


def times(number):
    return {1: "once", 2: "twice"}.get(number, f"{number} times")


def level(level_id):
    """203 -> 2-3, as the map shows it."""
    return f"{level_id // 100}-{level_id % 100}"


def fill(pattern, **values):
    """Puts the values into a pattern. "{n} day|{n} days": the first is for n = 1."""
    one, _, many = pattern.partition("|")
    return (many if many and values["n"] != 1 else one).format(**values)
