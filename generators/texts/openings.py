"""When features open. openings.csv names the feature behind each text: {n} is its player or VIP level, {level} the
level to win.
"""
from pathlib import Path

from read import by_key, level, making, table


def openings():
    for row in table("openings", Path(__file__).parent):
        with making("texts/openings.csv,", row["key"]):
            feature = by_key("Feature")["FEATURE_" + row["feature"]]
            gate = feature["IdParam"]
            values = {"n": feature["Param"], "level": gate and level(int(gate.removeprefix("LEVEL_")))}
            yield row["key"], row["en"].format(**values), row["cn"].format(**values)
