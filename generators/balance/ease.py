"""Weakens the levels before which a player of `./check days` has stood for too long, by what he told of his days there."""
import csv
import re
from pathlib import Path

here = Path(__file__).parent
logs = here.parent.parent / "build" / "play"
DAY = re.compile(r"day +(\d+):.*; +(\d+) days before level +(\d+)")


def days_too_many(log):
    """For each level, how many days the player stood there beyond what the year's test allows."""
    patience = 3 if "lazy" in log.name else 1  # the lazy one plays a third of a day
    levels = {}
    for day, stood, level in DAY.findall(log.read_text()):
        allowed = 3 if int(day) - int(stood) < 100 else 10
        levels[level] = max(levels.get(level, 0), int(stood) / patience - allowed)
    return levels


table = here / "tuned.csv"
rows = list(csv.reader(table.open()))
stands = [days_too_many(log) for log in logs.glob("days-*.log")]
for row in rows[1:]:
    days = max((levels.get(row[0], 0) for levels in stands), default=0)
    if days > 0:
        row[1] = round(int(row[1]) * max(0.9, 0.97 - 0.015 * days))
        print(f"level {row[0]}: {days:g} days too many, now {row[1]} %")
csv.writer(table.open("w"), lineterminator="\n").writerows(rows)
