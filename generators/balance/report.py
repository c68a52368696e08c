"""The report on a free player's year, and the aims that it holds him to. docs/balance.md states them."""
import re
from pathlib import Path
from statistics import median_low
from typing import NamedTuple

import year
from campaign import LAST_CHAPTER, is_boss, strength
from curves import *
from sheet import by_key

EARLY_DAYS = 100
LONGEST_EARLY_WAIT, LONGEST_WAIT = 3, 10  # days from one new level to the next
MOST_LEVELS_OFF = 4  # from the planned level at a chapter's end
LEAST_GROWTH = 1.05  # of what a level pays, from chapter to chapter
LARGEST_HOARD = 4  # gold in hand at the end of a day, in days of income
EXTRAS = Path(__file__).with_name("extras.csv")  # the survey's heroes get these, see tests/battle/survey/lineups.cpp
LEVELS_OF_EXTRAS = 5  # player levels that share a row of extras.csv


class Day(NamedTuple):
    number: int
    level: int
    power: int
    won: list  # the new levels
    wait: int  # days since the last new level before this day
    gold: int  # in hand at its end
    income: float  # gold; the average of the last seven days
    quest: dict  # the open one of the story; None after the last
    extras: tuple  # what his heroes have besides their level


def extras_of(player):
    """The stars and promotions that all of his heroes have, his lessons, and the middle one's glass and crest."""
    star, promotions = (min(getattr(hero, what) for hero in player.heroes) for what in ("star", "promotions"))
    glass = median_low((hero.stones, hero.quality, hero.polish) for hero in player.heroes)
    return star, promotions, player.lessons, *glass, median_low(hero.crest for hero in player.heroes)


def extras_table(days):
    """The lines of extras.csv: from each row's level on, what the player has when he is halfway to the next row."""
    lines = ["level,star,promotions,lessons,stones,quality,polish,crest"]
    for level in range(0, LEVELS, LEVELS_OF_EXTRAS):
        halfway = level + LEVELS_OF_EXTRAS // 2
        star, promotions, *others = next((each for each in days if each.level >= halfway), days[-1]).extras
        promotions = min(promotions, reached(halfway, BREAK_LEVELS))  # his first day ends far above the first rows
        lines.append(",".join(map(str, (level, star, promotions, *others))))
    return "\n".join(lines) + "\n"


def is_stale(written, now):
    """Whether a number of extras.csv is off by more than one: the last glass or lesson hangs on a few coins."""
    old, new = ([int(number) for number in re.findall(r"\d+", lines)] for lines in (written, now))
    return any(abs(before - after) > 1 for before, after in zip(old, new, strict=True))


def write_extras(program):
    EXTRAS.write_text(extras_table(live(program)[0]))


def live(program):
    """The days of the year, and the player at its end."""
    days, won, last_win, earned = [], 0, 0, [0]
    for number, player, power in year.days(year.ask_game(program)):
        earned.append(player.earned[year.GOLD])
        week = earned[-8:]
        days.append(Day(number, player.level, power, player.story[won:player.won], number - last_win,
                        int(player.bag[year.GOLD]), (week[-1] - week[0]) / (len(week) - 1),
                        next(iter(player.quests), None), extras_of(player)))
        if player.won > won:
            won, last_win = player.won, number
    return days, player


def pay_of(chapter):
    """Valour and gold for the chapter's last level."""
    number = next(number for number in range(100 * chapter + 1, 100 * chapter + 100) if is_boss(number))
    row = by_key("MapLevel")[f"LEVEL_{number}"]
    return row["OutputBattleSoul"], row["OutputHeroGold"]


def print_chapters(days):
    print("chapter  day  planned  level  planned   power  recommended  longest wait  valour, gold of a level"
          "  gold a day  most in hand")
    start = 0
    for end in days:
        for finale in filter(is_boss, end.won):
            chapter, span = finale // 100, days[min(start, end.number - 1):end.number]
            planned, start = strength(finale), end.number
            valour, gold = pay_of(chapter)
            print(f"{chapter:7}{end.number:5}{day(planned):9.0f}{end.level:7}{planned:9}{end.power:8}"
                  f"{year.recommended(finale):13}{max(each.wait for each in span):14}{valour:8}{gold:6}"
                  f"{end.income:23,.0f}{max(each.gold for each in span):14,}")
    if after := days[start:]:
        print(f"  after{after[-1].number:5}{after[-1].level:16}{after[-1].power:17}{after[-1].income:64,.0f}"
              f"{max(each.gold for each in after):14,}")


def pacing_faults(days, story):
    wins = [each for each in days if each.won]
    for each in wins:
        is_early = each.number - each.wait < EARLY_DAYS
        if each.wait > (LONGEST_EARLY_WAIT if is_early else LONGEST_WAIT):
            yield f"he waits {each.wait} days for level {each.won[0]}, until day {each.number}"
        for finale in filter(is_boss, each.won):
            planned = strength(finale)
            if finale // 100 > 3 and abs(each.level - planned) > MOST_LEVELS_OFF:
                yield f"chapter {finale // 100} ends at level {each.level}, not {planned}"
    if wins[-1].won[-1] != story[-1]:
        yield f"he never gets past level {wins[-1].won[-1]}"


def quest_faults(days):
    for each in days:
        for finale in filter(is_boss, each.won):
            if each.quest and each.quest["Chapter"] <= finale // 100:
                yield f"he ends chapter {finale // 100} and still can't do {each.quest['_ID']}"


def reward_faults(days):
    for chapter in range(2, LAST_CHAPTER + 1):
        for what, before, now in zip(("valour", "gold"), pay_of(chapter - 1), pay_of(chapter)):
            if now < before * LEAST_GROWTH:
                yield f"chapter {chapter} pays {now} {what} a level, the one before it {before}"
    if hoards := [each for each in days if each.gold > LARGEST_HOARD * each.income]:
        yield f"gold piles up on {len(hoards)} days, first on day {hoards[0].number}: {hoards[0].gold:,}"


def run(program):
    """Prints the report, and returns the number of aims missed."""
    days, player = live(program)
    print_chapters(days)
    wins = [each for each in days if each.won]
    early = [each for each in wins if each.number <= EARLY_DAYS]
    print(f"He wins new levels on {len(early)} of his first {EARLY_DAYS} days, and on {len(wins)} days in all.")
    total = player.earned[year.GOLD]
    shares = [f"{purpose} {gold / total:.0%}" for purpose, gold in player.spent.most_common() if gold]
    print(f"His {total:,.0f} gold went into {', '.join(shares)}.")
    faults = [*pacing_faults(days, player.story), *quest_faults(days), *reward_faults(days)]
    if is_stale(EXTRAS.read_text(), extras_table(days)):
        faults.append("the levels were tuned for heroes raised otherwise than his: run scripts/tune")
    for fault in faults:
        print("Out of line:", fault)
    return len(faults)
