"""Nothing of the content may be a copy: no hero, no item's look, no chapter's plan, no elite level."""
from collections import defaultdict

from campaign import chapter_size, chapters
from maps import PLAIN, layouts, level_plan
from sheet import making, records

LEAST_LINES = 5  # different sets of enemy positions in a chapter of twenty levels


def copies(things):
    """The groups of names that have the same value, from {name: value}."""
    names = defaultdict(list)
    for name, value in things.items():
        names[value].append(str(name))
    return [" and ".join(group) for group in names.values() if len(group) > 1]


def plans_of(chapter, elite):
    first, plans = 10000 * elite + 100 * chapter + 1, {}
    for level in range(first, first + chapter_size(chapter, elite)):
        with making("MapLevel", f"LEVEL_{level}", level):
            plans[level] = level_plan(str(level), level)
    return plans


def lines_of(plans):
    return frozenset(frozenset(point for _, _, point in plan.groups) for plan in plans.values())


def hero_faults():
    traits = ("CharacterType", "Skill", "Cmd_Base", "Str_Base", "Int_Base")
    for names in copies({row["_ID"]: tuple(row[trait] for trait in traits) for row in records("Heroes")}):
        yield f"{names} have the same troop, skill and stats"
    for names in copies({row["_ID"]: row["Skill"] for row in records("Heroes") if row["IsForPlayer"]}):
        yield f"{names} of the roster have the same skill"


def item_faults():
    for names in copies({row["_ID"]: (row["UISpriteIcon"], row["Rarity"]) for row in records("Item")}):
        yield f"{names} look the same"


def chapter_faults():
    days = {chapter: plans_of(chapter, False) for chapter in chapters}
    planned = {chapter: plans for chapter, plans in days.items() if chapter > 3 and len(plans) > 1}
    for names in copies({chapter: lines_of(plans) for chapter, plans in planned.items()}):
        yield f"chapters {names} have the same lines"
    for names in copies({chapter: tuple(plans[100 * chapter + 1].free) for chapter, plans in planned.items()}):
        yield f"chapters {names} open the same cells"
    for chapter, plans in planned.items():
        if len(lines_of(plans)) < LEAST_LINES:
            yield f"chapter {chapter} has only {len(lines_of(plans))} lines"
        if layouts.get(chapter, PLAIN)["formation"] == layouts.get(chapter - 1, {}).get("formation"):
            yield f"chapter {chapter} keeps the formation of the one before"
    for chapter, plans in days.items():
        enemies = [set(plan.groups) for plan in plans.values()]
        for level, night in plans_of(chapter, True).items():
            if set(night.groups) in enemies:
                yield f"level {level} has the enemies of a day level, in the same places"


def faults():
    return [*hero_faults(), *item_faults(), *chapter_faults()]
