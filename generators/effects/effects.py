#!/usr/bin/python3
"""Makes the templates of effects and projectiles and the models of their props: effects.py <resources> <output folder>

families.txt explains the form of the three tables beside this file. Files are written only when they change.
"""
import csv
import json
import pathlib
import sys
import types
from contextlib import contextmanager

SHAPES = {"sprite", "streak", "decal", "ring", "wall", "dome", "lane", "beam", "bolt", "solid"}
PICTURES = {"sprite", "streak", "decal"}
PAIRS = {"life", "out", "up", "lob", "size", "grow"}  # values with two numbers; a single one stands for both
FLAGS = {"loop", "brakes", "trail", "ground", "taper", "outward", "heroic"}
PLACES = {"disc", "rim", "box", "row"}


@contextmanager
def told_at(place):
    """Tells a mistake in the tables with its place. One in a family's line has the places of all that use it before."""
    try:
        yield
    except (ArithmeticError, AttributeError, LookupError, SyntaxError, SystemExit, TypeError, ValueError) as error:
        sys.exit(f"{place}: {error}")


class Colour:
    """A colour of the tables: `gold*.5` is half transparent, `+gold` lighter and `-gold` darker."""

    def __init__(self, rgb, alpha=1.0):
        self.rgb, self.alpha = tuple(rgb), alpha

    def __mul__(self, share):
        return Colour(self.rgb, self.alpha * share)

    def __pos__(self):
        red, green, blue = self.rgb
        lightest = (255, 240, 110) if red - blue > 150 else (255, 255, 255)  # fire turns yellow, not pink
        return Colour((part + (goal - part) * 0.55 for part, goal in zip(self.rgb, lightest)), self.alpha)

    def __neg__(self):
        return Colour((part * 0.6 for part in self.rgb), self.alpha)

    def __str__(self):
        return "#" + bytes(round(part) for part in (*self.rgb, self.alpha * 255)).hex().upper()


class Word(str):
    """A flag, a sprite or a prop. Whoever shades it has misspelt a colour."""

    def shade(self, *_):
        raise ValueError(f"there is no colour {self}")

    __mul__ = __pos__ = __neg__ = shade


class Names(dict):
    """A word that is neither a parameter, a colour nor a settings file stands for itself."""

    def __missing__(self, word):
        return Word(word)


def read_table(path):
    """Gives {section: {name: (the other words of its head, [(place, words of a line)])}}."""
    sections = {}
    for number, line in enumerate(path.read_text().splitlines(), 1):
        words = line.split("#")[0].split()
        if not words:
            continue
        if line.startswith("["):
            section = sections.setdefault(words[0].strip("[]"), {})
        elif line[0] != " ":
            lines = []
            section[words[0]] = (words[1:], lines)
        else:
            lines.append((f"{path.name}:{number}", words))
    return sections


def arguments(words, names):
    """The values of a line: those without a key in order, and those with one."""
    value = lambda text: eval(text, {"__builtins__": {}}, names)
    pairs = [word.split("=", 1) for word in words if "=" in word]
    return [value(word) for word in words if "=" not in word], {key: value(text) for key, text in pairs}


def listed(value):
    return list(value) if isinstance(value, tuple) else [value]


def code_of(colour):
    if not isinstance(colour, Colour):
        raise ValueError(f"{colour} is neither a colour nor a flag")
    return str(colour)


def shape_layer(shape, plain, keyed):
    layer = {"shape": shape.capitalize()}
    if shape in PICTURES:
        layer["sprite"] = "fx_" + plain.pop(0)
    if shape == "solid":
        layer["prop"] = plain.pop(0)
    for value in plain:
        if value == "figure":
            layer["place"] = "Figure"
        elif value in FLAGS:
            layer[value] = True
        else:
            layer["colours"] = [code_of(colour) for colour in listed(value)]
    for key, value in keyed.items():
        if key in PLACES:
            layer.update(place=key.capitalize(), area=(listed(value) + [0, 0])[:3])
        else:
            layer[key] = (listed(value) * 2)[:2] if key in PAIRS else round(value) if key == "count" else value
    return layer


class Maker:
    def __init__(self, families, names):
        self.families, self.names = families, names

    def layers(self, lines, parameters):
        made = []
        for place, (word, *words) in lines:
            with told_at(place):
                plain, keyed = arguments(words, Names({**self.names, **parameters}))
                made += [shape_layer(word, plain, keyed)] if word in SHAPES else self.family(word, plain, keyed)
        return made

    def family(self, name, plain, keyed):
        if name not in self.families:
            raise ValueError(f"there is no shape or family {name}")
        head, lines = self.families[name]
        needed, defaults = arguments(head, Names(self.names))
        delay, at = keyed.pop("delay", 0), keyed.pop("at", (0, 0, 0))
        if not len(needed) <= len(plain) <= len(head) or keyed.keys() - defaults.keys():
            raise ValueError(f"{name} takes {' '.join(head)}")
        layers = self.layers(lines, {**defaults, **dict(zip([*needed, *defaults], plain)), **keyed})
        for layer in layers:
            layer["delay"] = layer.get("delay", 0) + delay
            layer["at"] = [own + shift for own, shift in zip(layer.get("at", (0, 0, 0)), at)]
        return layers

    def template(self, name, kind, head, lines):
        """The head of an entry names its component, or None, and that one's fields; numbers in it are parameters."""
        with told_at(name):
            plain, keyed = arguments(head, Names(self.names))
        numbers = {key: value for key, value in keyed.items() if not isinstance(value, (str, bool))}
        owner = {"type": plain[0] if plain else kind, **{key: keyed[key] for key in keyed.keys() - numbers.keys()}}
        painter = {"type": "EffectPainter", "layers": self.layers(lines, numbers)}
        return {"components": [dict(sorted(owner.items())), painter] if owner["type"] else [painter]}

    def prop(self, lines):
        parts = []
        for place, (solid, *words) in lines:
            with told_at(place):
                (size, colour), part = arguments(words, Names(self.names))
                size = (listed(size) * 3)[:3]
                part.setdefault("round", min(size) * (0.5 if solid == "ball" else 0.15))
                parts.append({"solid": "box" if solid == "box" else "round", "size": size, "colour": code_of(colour),
                              **part})
        return {"parts": parts}


def check_sounds(strikes, sheet):
    """Makes sure that each strike has either a sound in the sheet or the word `silent` in its head. Removes that
    word."""
    with sheet.open() as file:
        sounds = {row["Prefab:string"]: row["Sfx:id"] for row in csv.DictReader(file)}
    for name, (head, _) in strikes.items():
        is_silent = "silent" in head
        if is_silent != (sounds.get(name) == "None"):
            sys.exit(f"{name}: name its sound in {sheet.name}, or say `silent` in effects.txt; not both")
        if is_silent:
            head.remove("silent")


def settings(path):
    """The values of a settings file, as attributes."""
    try:
        return types.SimpleNamespace(**json.loads(path.read_text()))
    except ValueError as error:
        sys.exit(f"{path}: {error}")


def write(folder, files):
    folder.mkdir(parents=True, exist_ok=True)
    for old in folder.glob("*.json"):
        if old.stem not in files:
            old.unlink()
    for name, content in files.items():
        path, text = folder / f"{name}.json", json.dumps(content, indent=1) + "\n"
        if not path.exists() or path.read_text() != text:
            path.write_text(text)


def main(resources, output):
    tables = {}
    for name in ("families", "props", "effects"):
        tables.update(read_table(pathlib.Path(__file__).with_name(f"{name}.txt")))
    names = {}
    for name, (head, _) in tables["colours"].items():
        with told_at(name):
            names[name] = Colour(bytes.fromhex(head[0]))
    # The settings are named as skill.Earthquake.DamageRadius and battle.BossAttack1Radius.
    skills = {path.stem: settings(path) for path in (resources / "SkillConfigFiles").glob("*.json")}
    names.update(skill=types.SimpleNamespace(**skills), battle=settings(resources / "-BattleConfig.json"))
    maker = Maker(tables["families"], names)
    strikes = tables.pop("strikes")
    check_sounds(strikes, resources / "CSV/Effects.csv")
    tables["effects"].update(strikes)

    write(output / "Models/Effects", {name: maker.prop(lines) for name, (_, lines) in tables["props"].items()})
    for folder, kind in (("Effects", "BaseEffect"), ("Projectiles", "VisProjectile")):
        entries = tables[folder.lower()].items()
        write(output / "Prefab" / folder, {name: maker.template(name, kind, *entry) for name, entry in entries})


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]), pathlib.Path(sys.argv[2]))
