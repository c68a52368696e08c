"""When features open. openings.csv names the feature behind each text: {n} is its player or VIP level, {level} the
level to win.
"""
import csv
from pathlib import Path

from read import by_key, level


def openings():
    with open(Path(__file__).with_suffix(".csv"), encoding="utf-8", newline="") as file:
        for row in csv.DictReader(file):
            feature = by_key("Feature")["FEATURE_" + row["feature"]]
            gate = feature["IdParam"]
            values = {"n": feature["Param"], "level": gate and level(int(gate.removeprefix("LEVEL_")))}
            yield row["key"], row["en"].format(**values), row["cn"].format(**values)
