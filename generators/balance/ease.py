"""Weakens the levels before which a player of `./check days` has stood for too long although he had their might, by what
he told of his days there."""
import csv
import re
from pathlib import Path

here = Path(__file__).parent
logs = here.parent.parent / "build" / "play"
STAND = re.compile(r"(\d+) (?:days )?before +(\d+)")
PATIENCE_BY_DAY, PATIENCE_BY_NIGHT = 3, 5  # days


def days_too_many(log):
    """For each level, how many days the player stood there beyond his patience."""
    visits = 3 if "lazy" in log.name else 1  # the lazy one plays a third of a day
    levels = {}
    for days, level in STAND.findall(log.read_text()):
        allowed = PATIENCE_BY_NIGHT if int(level) > 10000 else PATIENCE_BY_DAY
        levels[level] = max(levels.get(level, 0), int(days) / visits - allowed)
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
