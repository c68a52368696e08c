"""What a skill does, once for each of its levels. skills.csv holds the sentences; {p1} and {p2} are the level's own
values, every other name is a setting in resources/SkillConfigFiles.
"""
import csv
from pathlib import Path

from read import by_key, skill_settings


def descriptions():
    with open(Path(__file__).with_suffix(".csv"), encoding="utf-8", newline="") as file:
        patterns = list(csv.DictReader(file))
    for pattern in patterns:
        skill = by_key("Skill")[pattern["skill"]]
        settings = skill_settings(skill["ConfigFile"])
        for place, key in enumerate(skill["DesKey"]):
            values = settings | {"p1": skill["Parameter1"][place], "p2": skill["Parameter2"][place]}
            yield key, pattern["en"].format(**values), pattern["cn"].format(**values)
