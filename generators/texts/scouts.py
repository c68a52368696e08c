"""A scout's report names only captains, troops and towers that stand on its level."""
import re

from read import written  # comes first: it shows the way to the modules of generators/balance

from campaign import chapters
from maps import level_plan
from sheet import keys

# Words for the enemy, each with a part of his key. Riders, spears and arrows may be the player's own.
WORDS = {"spearmen": "SWORDMAN", "archers": "ARCHER", "longbows": "ARCHER", "crossbows": "CROSSBOWMAN",
         "shieldwalls": "HEAVY_WARRIOR", "wolves": "WAR_WOLF", "monks": "NECROMANCE", "cairns": "STONE_ELEMENTAL",
         "scarecrows": "SKELETON", "bolt carts": "BALLISTA", "towers?": "TOWER", "cannon": "TOWER_CANNON"}


def captains():
    """Names of the enemy's captains as reports call them: "Hasp" for Madam Hasp."""
    heroes = {hero for row in chapters.values() for hero in row["captains"].split("|")}
    return {written()["LOC_HEROES_NAMECN_" + hero][0].split()[-1]: hero for hero in heroes}


def faults():
    words = WORDS | captains()
    for key, level_id in keys("MapLevel").items():
        report = written().get("LOC_MAPLEVEL_DES_" + key, ("", ""))[0]
        standing = str(level_plan(key.removeprefix("LEVEL_"), level_id).groups)
        for word, who in words.items():
            if re.search(rf"\b{word}\b", report, re.IGNORECASE) and who not in standing:
                yield f"{key} has no {who}: {report}"
