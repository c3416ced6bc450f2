"""Runes: a frame for each colour and grade, and the symbols on it."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

SMALL = "M48 7C84 7 89 12 89 48C89 84 84 89 48 89C12 89 7 84 7 48C7 12 12 7 48 7Z"
BIG = "M32 6H64L90 32V64L64 90H32L6 64V32Z"
RIMS = ["", "silver", "gold", "gold", "paper", "night"]  # by grade; the first has the rune's own colour


def frame(colour, grade, big=False):
    """A rune's frame. Better grades have studs on their rims."""
    form, studs = (
        (BIG, [(48, 8), (8, 48), (88, 48), (48, 88)]) if big else (SMALL, [(15, 15), (81, 15), (15, 81), (81, 81)])
    )
    return (
        shape(form, RIMS[grade] or colour + "-deep", 4.5)
        + moved(flat(form, colour), 48 * 0.22, 48 * 0.2, 0.78)
        + moved(stroke(form, 4, "#FFF", 0.45), 48 * 0.36, 48 * 0.34, 0.64)
        + "".join(shape(disc(x, y, 6), "pink" if grade == 5 else "gold", 3.5) for x, y in studs if grade >= 3)
        + (flat(disc(48, 46, 30), "glow", 0.7) if grade >= 4 else "")
        + shine(21, 24, 0.55)
    )


def glyph(lines, width=9):
    return stroke(lines, width + 7, INK, 0.55) + stroke(lines, width, "#FFF")


SYMBOLS = {
    "RuneAttack": glyph("M32 66L64 30M64 30L50 32M64 30L62 44M36 54L46 64"),
    "RuneCritical": glyph("M48 24L54 42L72 48L54 54L48 72L42 54L24 48L42 42Z", 7),
    "RuneSpeed": glyph("M28 30L46 48L28 66M50 30L68 48L50 66"),
    "BigRuneRed": glyph(
        "M52 20C54 34 71 42 71 58C71 70 60 77 48 77C36 77 25 70 25 58C25 49 32 44 33 34C39 38 42 42 44 48C49 42 52 32 52 20Z",
        8,
    ),
    "BigRuneYellow": glyph("M54 20L32 50H48L42 76L66 44H50Z", 7),
    "BigRuneBlue": glyph("M48 22C54 36 70 46 70 58C70 70 60 76 48 76C36 76 26 70 26 58C26 46 42 36 48 22Z"),
    "RuneFire": glyph("M34 28C34 44 39 56 46 66M49 27C50 42 55 54 62 64M64 30C64 38 66 44 70 50", 8),
    "RuneLight": glyph("M28 46L48 28L68 46M28 66L48 48L68 66"),
    "RuneWind": glyph("M48 24C54 38 68 46 68 58C68 68 60 74 48 74C36 74 28 68 28 58C28 46 42 38 48 24Z"),
}

COLOURS = {"red": "red", "yellow": "yellow", "blue": "ice"}
FRAMES = {
    f"{size}Runedia_{name}_a0{grade + 1}": frame(colour, grade, bool(size))
    for size in ("", "Big")
    for name, colour in COLOURS.items()
    for grade in range(6)
}
FRAMES |= {
    f"Runedia_{kind}Normal_Rank{rank}": frame(colour, max(rank - 1, 0), bool(kind))  # a rune of a random colour
    for kind, colour in (("", "steel"), ("vio_", "violet"))
    for rank in range(7)
}
GLINT = {"rune_glint": shape(sparkle(48, 48, 42, 0.2), "#FFFFFF", 5)}  # on the rims of the best runes
ANY = {"Runedia_Normal": frame("steel", 1), "Runedia_vio_Normal": frame("violet", 2, True)}

if __name__ == "__main__":
    save({name: svg(96, 96, body) for name, body in (FRAMES | SYMBOLS | GLINT | ANY).items()})
