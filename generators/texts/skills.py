"""What a skill does, once for each of its levels. skills.csv holds the sentences; {p1} and {p2} are the level's own
values, every other name is a setting in resources/SkillConfigFiles.
"""
from pathlib import Path

from read import by_key, making, skill_settings, table


def descriptions():
    for pattern in table("skills", Path(__file__).parent):
        with making("texts/skills.csv,", pattern["skill"]):
            skill = by_key("Skill")[pattern["skill"]]
            settings = skill_settings(skill["ConfigFile"])
            for place, key in enumerate(skill["DesKey"]):
                values = settings | {"p1": skill["Parameter1"][place], "p2": skill["Parameter2"][place]}
                yield key, pattern["en"].format(**values), pattern["cn"].format(**values)
