"""The curves that every number of the game comes from. docs/balance.md draws them.

Levels run from 1 to 100 for the player and for heroes. "A day" is the day of a free player who spends all his
rations, finishes the daily quests and works the mine. Prices are shares of what such a day brings in, so a changed
income moves every price with it.
"""
from functools import lru_cache

LEVELS = 100
STARS = 8
BREAKS = 9  # promotions a hero can make
EQUIPMENT_TOP = 80  # last equipment level; the equipment page counts on it

# Hero levels from which the kit of promotion b can be worn; the last is out of reach on purpose.
BREAK_LEVELS = [1, 10, 18, 26, 34, 42, 50, 60, 70, LEVELS + 1]
# Equipment levels at which a piece is usually refined to stage e. Prices, quests and enemies go by these.
EVOLVE_LEVELS = [1, 10, 18, 26, 34, 42, 50, 60, 70, EQUIPMENT_TOP]
# Levels at which the player may do it. The first is a newcomer's cap, so that the gear's tutorial can teach refining.
EVOLVE_REQUIRES = [1, 5] + EVOLVE_LEVELS[2:]
# Hero levels at which a free player's usual five have their next star.
STAR_LEVELS = [1, 12, 30, 50, 70, 88, LEVELS + 1, LEVELS + 1]

STAR_GROWTH = [1, 1.25, 1.5, 1.78, 2.06, 2.36, 2.66, 3]
STAR_POPULATION = [20, 22, 24, 28, 32, 36, 42, 50]
STAR_PENNANTS = [10, 20, 50, 150, 300, 500, 800, 1200]

HEROES_RAISED = 6  # heroes that a player keeps at his own level


def nice(value, digits=2):
    """Rounds to a number that people remember: 2 significant digits."""
    value = max(0, value)
    step = 10 ** max(0, len(str(int(value))) - digits)
    return int(round(value / step) * step)


def ramp(level, low, high):
    """Rises evenly from 0 at one level to 1 at the other."""
    return min(1, max(0, (level - low) / (high - low)))


def smooth_days(level):
    return 365 * (((level + 1) / LEVELS) ** 2.6 - (level / LEVELS) ** 2.6)


def days_to_next(level):
    """Days that a level takes. Heroes can't outgrow their player, so in his first hundred days none takes three."""
    return min(smooth_days(level), 2.8 + 0.35 * max(0, level - 65))


def day(level):
    """Day on which a free player reaches the level: 20 on day 6, 50 after two months, 100 within a year."""
    return sum(days_to_next(lower) for lower in range(level))


def settled(level):
    """How much of a full day is open to a player: nothing more than the story in his first hours, all by level 20."""
    return ramp(level, 10, 20)


def renown_a_day(level):
    """Player experience of a day: one for each ration, the rest from quests. Errands and the guild's rations come on
    top once he has settled."""
    return 510 + 240 * settled(level)


def renown_to_next(level):
    """Player experience that fills a level."""
    return max(6, nice(renown_a_day(level) * days_to_next(level)))


def valour_to_next(level):
    """Valour for a hero's next level. Beyond the first chapter it grows faster than the days that a level takes, and so
    does what a day pays."""
    return nice(20 * level ** 1.6 * max(1, level / 8) ** 0.8 * days_to_next(level) / smooth_days(level))


def valour_a_day(level):
    return nice(1.2 * HEROES_RAISED * valour_to_next(level) / max(0.1, days_to_next(level)))


def gold_a_day(level):
    """Gold that battles, quests and chests pay in a day."""
    return nice(4000 * level ** 0.9)


def mine_a_day(power):
    """Gold of the mine for two long shifts that meet one of their three conditions. The formula is the mine's own, see
    its screen."""
    return (power / 1000 + 180) ** 0.75 * 5250


def income_a_day(level):
    """All the gold of a day, which prices go by."""
    return gold_a_day(level) + settled(level) * mine_a_day(usual_power(level))


@lru_cache(None)
def gold_between(low, high):
    """Gold that comes in while the player grows from one level to another."""
    return sum(income_a_day(level) * days_to_next(level) for level in range(low, min(high, LEVELS)))


def price(low, high, share, pieces):
    """Gold price of one of `pieces` steps that together take a share of the income between two levels."""
    return max(10, nice(gold_between(low, high) * share / pieces))


def reached(level, thresholds):
    """How many of the ascending thresholds a level has reached."""
    return sum(level >= threshold for threshold in thresholds)


def usual_star(level):
    return reached(level, STAR_LEVELS)


def usual_break(level):
    """Promotions of a hero of this level: collecting the kit takes about five levels."""
    return reached(level - 5, BREAK_LEVELS)


def usual_power(level):
    """Fight power of a free player's five heroes at this level: a smooth line through what year.py gives him.
    Drills, river glass and crests add up to a quarter; late in the year they near their tops and fall behind."""
    extras = 0.24 * ramp(level, 16, 36) - 0.105 * ramp(level, 70, LEVELS)
    return (300 + 23.5 * level ** 1.875) * (1 + extras)


# --- Fighting ---------------------------------------------------------------------------------------------------
# A spearman is the yard stick. Equal spearmen trade BLOWS blows at every level, which makes a fight of equal fight
# power last 60 to 90 seconds, marching and skills included.

SOLDIER_HP = 130
SOLDIER_HP_GROWTH = 10  # per level and star factor
SOLDIER_ARMOUR = 40
SOLDIER_ARMOUR_GROWTH = 3.5
BLOWS = 24


def soldier(level, base, growth):
    return base + (level - 1) * growth * STAR_GROWTH[usual_star(level) - 1]


def soldier_hp(level):
    return soldier(level, SOLDIER_HP, SOLDIER_HP_GROWTH)


def let_through(armour):
    """Share of a blow that armour lets through, as the battle computes it."""
    return max(0.25, 1 - armour / (armour + 1600))


def soldier_attack(level):
    return soldier_hp(level) / BLOWS / let_through(soldier(level, SOLDIER_ARMOUR, SOLDIER_ARMOUR_GROWTH))


def growth_to(value, level):
    """Growth per level and star factor of a value that starts at value(1) and must meet value(level)."""
    return (value(level) - value(1)) / ((level - 1) * STAR_GROWTH[usual_star(level) - 1])
