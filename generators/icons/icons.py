#!/usr/bin/python3
"""Draws the sprites that sheets and code name, from icons.txt: icons.py <icons.json> <output folder>

Each section of icons.txt is a way of drawing, a function of the same name below; each line is one thing to draw. The
shapes come from the package @iconify-json/game-icons. Files are written only when they change.
"""
import json
import pathlib
import re
import sys

COLOURS = {
    "white": "#D8D8D2", "green": "#5BBF5A", "blue": "#4A90D9", "purple": "#A063C9", "orange": "#E9963A",
    "cream": "#F7EBD3", "gold": "#F2C14E", "red": "#B5443A", "slate": "#4A6785", "dark": "#2A3440",
    "silver": "#C9D2DA", "bronze": "#C98B52", "wood": "#A9744A", "gem": "#6FD0E8", "grey": "#8A8F96",
    "sky": "#8FC7E8", "leaf": "#8DBB4F", "violet": "#B79BE0", "rose": "#E58FA6", "ember": "#E5653A"}
INK = "#1A120B"  # outlines


def colour(name):
    if name not in COLOURS and not re.fullmatch("#[0-9A-Fa-f]{6}", name):
        raise ValueError(f"there is no colour {name}")
    return COLOURS.get(name, name)


def mix(one, other, share):
    """A colour on the way from one to the other."""
    a, b = (bytes.fromhex(colour(c)[1:]) for c in (one, other))
    return "#" + bytes(round(x + (y - x) * share) for x, y in zip(a, b)).hex().upper()


def darker(name, share=0.4):
    return mix(name, "#0D0B0A", share)


def lighter(name, share=0.35):
    return mix(name, "#FFFFFF", share)


def gradient(name, top, bottom):
    return (f'<linearGradient id="{name}" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{top}"/>'
            f'<stop offset="1" stop-color="{bottom}"/></linearGradient>')


def svg(body, width=96, height=None, view=None):
    height = height or width
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
            f'viewBox="{view or f"0 0 {width} {height}"}">\n{body}\n</svg>\n')


class Shapes:
    icons = {}

    @classmethod
    def put(cls, name, x, y, size, fill="cream", outline=34):
        """A shape in a square whose upper left corner is (x, y), in one colour, with a dark outline."""
        if name not in cls.icons:
            raise ValueError(f"there is no shape {name}")
        body = cls.icons[name]["body"]
        fill = colour(fill)
        edge = body.replace('fill="currentColor"', f'fill="{INK}" stroke="{INK}" stroke-width="{outline}" stroke-linejoin="round"')
        face = body.replace('fill="currentColor"', f'fill="{fill}"')
        place = f'transform="translate({x:g} {y:g}) scale({size / 512:g})"'
        return (f"<g {place}>{edge}</g>\n" if outline else "") + f"<g {place}>{face}</g>"


# Ways of drawing: each takes what follows the sprite's name in its line.

def shapes(shape, fill="cream"):
    """A shape alone, to lie on a quality frame or beside a number."""
    return svg(Shapes.put(shape, 8, 8, 80, fill))


def holders(shape, fill, sign, sign_fill="cream"):
    """A vessel with a small sign of what is in it. The lower right corner stays free for a count."""
    return svg(Shapes.put(shape, 14, 14, 74, fill) + "\n" + Shapes.put(sign, 7, 7, 42, sign_fill, 70))


def stud(x, y, size, fill):
    return (f'\n<circle cx="{x:g}" cy="{y + 0.4:g}" r="{size:g}" fill="{darker(fill, 0.75)}"/>'
            f'\n<circle cx="{x:g}" cy="{y:g}" r="{size * 0.68:g}" fill="{lighter(fill, 0.7)}"/>')


def pieces(shape, fill="cream", steps="0"):
    """A piece of kit, with a stud for each step within its quality."""
    return svg(Shapes.put(shape, 8, 8, 80, fill) + "".join(stud(11 + i * 15, 84, 8, "gold") for i in range(int(steps))))


def coins(metal, sign):
    """A coin with a sign struck into it."""
    return svg(f'<defs>{gradient("face", lighter(metal), darker(metal, 0.15))}</defs>\n'
               f'<circle cx="48" cy="48" r="41" fill="{INK}"/>\n<circle cx="48" cy="48" r="37" fill="url(#face)"/>\n'
               f'<circle cx="48" cy="48" r="30" fill="none" stroke="{darker(metal)}" stroke-width="3" stroke-dasharray="0.1,6.18" '
               f'stroke-linecap="round"/>\n' + Shapes.put(sign, 26, 26, 44, darker(metal, 0.7), 0))


def plate(fill):
    """A square of one colour with a darker frame."""
    return (f'<defs>{gradient("edge", lighter(fill, 0.15), darker(fill, 0.35))}{gradient("face", colour(fill), darker(fill, 0.3))}</defs>\n'
            f'<rect width="96" height="96" rx="18" fill="{darker(fill, 0.75)}"/>\n'
            f'<rect x="2.5" y="2.5" width="91" height="91" rx="16" fill="url(#edge)"/>\n'
            f'<rect x="8" y="8" width="80" height="80" rx="11" fill="{darker(fill, 0.6)}"/>\n'
            f'<rect x="9.5" y="9.5" width="77" height="77" rx="10" fill="url(#face)"/>')


def tiles(shape, fill):
    """A shape on its colour, framed."""
    return svg(plate(fill) + "\n" + Shapes.put(shape, 18, 18, 60, "cream", 26))


def frames(fill, steps="0"):
    """What lies behind items and heroes: their quality, with a stud for each step within it."""
    count = int(steps)
    studs = "".join(stud(48 + (i - (count - 1) / 2) * 15, 5.6, 5.6, fill) for i in range(count))
    return svg(plate(fill) + studs)


def rings(fill):
    """The rim of a round slot."""
    return svg(f'<defs>{gradient("edge", lighter(fill), darker(fill, 0.25))}</defs>\n'
               f'<circle cx="48" cy="48" r="41" fill="none" stroke="{darker(fill, 0.75)}" stroke-width="12"/>\n'
               f'<circle cx="48" cy="48" r="41" fill="none" stroke="url(#edge)" stroke-width="7.5"/>')


def borders(fill, inlay="", dashes="", sign="", sign_fill="cream"):
    """A frame for a player's head, open in the middle: a material, what is let into it, an ornament in a corner."""
    band = '<rect x="7" y="7" width="82" height="82" rx="14" fill="none" stroke="{}" stroke-width="{}"{}/>\n'
    return svg(f'<defs>{gradient("edge", lighter(fill), darker(fill, 0.25))}</defs>\n'
               + band.format(darker(fill, 0.7), 13, "") + band.format("url(#edge)", 9, "")
               + (band.format(inlay, 4, f' stroke-linecap="round" stroke-dasharray="{dashes}"') if inlay else "")
               + (Shapes.put(sign, 1, 67, 27, sign_fill, 52) if sign else ""))


def coats(shape, left, right):
    """A guild's coat of arms: a shield in two colours with a charge."""
    shield = "M12 10H84V46C84 68 68 82 48 91C28 82 12 68 12 46Z"
    return svg(f'<path d="{shield}" fill="{colour(left)}"/>\n'
               f'<path d="M48 10H84V46C84 68 68 82 48 91Z" fill="{colour(right)}"/>\n'
               f'<path d="{shield}" fill="none" stroke="{INK}" stroke-width="9" stroke-linejoin="round"/>\n'
               f'<path d="{shield}" fill="none" stroke="#D9B468" stroke-width="5" stroke-linejoin="round"/>\n'
               + Shapes.put(shape, 23, 18, 50, "cream", 30))


# Letters and digits as lines in a box of 10 x 14.
STROKES = {
    "A": "M0.5 14L5 0L9.5 14M2.4 9H7.6", "S": "M9 2.4C7.5 0.4 1 -0.6 1 3.6C1 8 9.2 6 9.2 10.4C9.2 14.8 2 14.4 0.6 11.4",
    "I": "M5 0V14", "V": "M0.5 0L5 14L9.5 0", "X": "M0.8 0L9.2 14M9.2 0L0.8 14", "+": "M5 3V11M1 7H9", "x": "M1.6 5L8.4 14M8.4 5L1.6 14",
    "1": "M2 3L5.4 0V14", "2": "M1 3C1.6 -1 9 -1 9 3.6C9 7.6 2 10.4 1 14H9.4"}
WIDTHS = {"I": 4}


def written(text, size, top, bottom, width=2.6):
    """A word in thick strokes, `size` high, with its outline; and how wide it is."""
    x, parts = 0, []
    for letter in text:
        room = WIDTHS.get(letter, 10)
        parts.append((x - (10 - room) / 2, STROKES[letter]))
        x += room + 3.4
    scale = size / 19
    lines = "".join(
        f'<g transform="translate({(at + 2.6) * scale:g} {2.6 * scale:g}) scale({scale:g})"><path d="{path}" fill="none" '
        f'stroke="{ink}" stroke-width="{wide}" stroke-linecap="round" stroke-linejoin="round"/></g>\n'
        for ink, wide in ((INK, width + 2.4), (bottom, width), (top, width * 0.45)) for at, path in parts)
    return lines, (x - 3.4 + 5.2) * scale


def words(text, fill, size):
    """Ranks and Roman numbers."""
    body, width = written(text, float(size), lighter(fill, 0.6), colour(fill))
    return svg(body, f"{width:g}", size)


def stars(count, size):
    """A row of stars; the sixth and later ones are red. Small ones overlap rather than outgrow a portrait."""
    count, size = int(count), float(size)
    star = "M12 1.6L15.1 8.3L22.4 9.2L17 14.2L18.4 21.4L12 17.9L5.6 21.4L7 14.2L1.6 9.2L8.9 8.3Z"
    step = 20 if size > 20 or count <= 5 else 90 // (count - 1)
    body = "".join(f'<g transform="translate({i * step} 0)"><path d="{star}" fill="{INK}" stroke="{INK}" stroke-width="3.4" '
                   f'stroke-linejoin="round"/><path d="{star}" fill="{fill}"/></g>\n'
                   for i in range(count) for fill in ["#FFD25A" if i < 5 else "#FF7A4D"])
    width = (count - 1) * step + 24
    return svg(body, f"{width * size / 24:g}", f"{size:g}", f"0 0 {width} 24")


WAYS = {way.__name__: way for way in (shapes, holders, pieces, coins, tiles, frames, rings, borders, coats, words, stars)}


def main(package, output):
    Shapes.icons = json.loads(pathlib.Path(package).read_text())["icons"]
    made, way = {}, None
    for number, line in enumerate(pathlib.Path(__file__).with_name("icons.txt").read_text().splitlines(), 1):
        cells = re.split(r"(?:^|\s)#\s", line)[0].split()
        if not cells:
            continue
        try:
            if cells[0][0] == "[":
                way = WAYS[cells[0].strip("[]")]
                continue
            name, *looks = cells
            if name in made:
                raise ValueError(f"there are two of {name}")
            made[name] = way(*looks)
        except KeyError as error:
            sys.exit(f"icons.txt:{number}: there is no {error}")
        except (TypeError, ValueError) as error:  # a surplus or missing cell is a TypeError
            sys.exit(f"icons.txt:{number}: {error}")

    folder = pathlib.Path(output) / "Sprites/Icons"
    folder.mkdir(parents=True, exist_ok=True)
    for file in folder.glob("*.svg"):
        if file.stem not in made:
            file.unlink()
    for name, text in made.items():
        file = folder / f"{name}.svg"
        if not file.exists() or file.read_text() != text:
            file.write_text(text)


if __name__ == "__main__":
    main(*sys.argv[1:])
