"""Emoticons: small lantern people with strong feelings."""
import sys
from pathlib import Path
from typing import NamedTuple

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

BODY = "M64 26C104 26 110 34 110 70C110 108 104 116 64 116C24 116 18 108 18 70C18 34 24 26 64 26Z"
DROP = "M0 -12C3 -4 9 2 9 8C9 14 5 18 0 18C-5 18 -9 14 -9 8C-9 2 -3 -4 0 -12Z"
HEART = "M0 14C-11 6 -15 0 -15 -6C-15 -15 -4 -16 0 -8C4 -16 15 -15 15 -6C15 0 11 6 0 14Z"


class Folk(NamedTuple):
    colour: str
    face: str
    behind: str = ""  # moves separately, behind the body
    before: str = ""  # the same in front of the body


def placed(piece):
    return svg(128, 128, moved(piece, 5, 10, 0.92))


def folk(colour, face, behind="", before=""):
    return placed(
        behind
        + shape(BODY, colour + "-ball", 5.5)
        + flat(
            "M64 40C94 40 97 46 97 72C97 98 94 102 64 102C34 102 31 98 31 72C31 46 34 40 64 40Z",
            mix(RAMPS[colour][0], "#FFFFFF", 0.7),
        )
        + both(flat(disc(42, 84, 6, 4), "#FF7364", 0.55), 64)
        + face
        + before
        + shine(25, 44, 0.8)
    )


def eyes(d=disc(50, 68, 5.5, 8)):
    return both(flat(d, INK) + flat(disc(48.5, 65, 2), "#FFF"), 64)


def closed(d, width=5):
    return both(stroke(d, width), 64)


GRIN = shape("M46 78H82C82 98 46 98 46 78Z", "red", 2.5) + flat("M50 79H78V83H50Z", "#FFF")
FLAME = shape(
    "M66 2C68 13 82 18 82 30C82 39 75 43 64 43C53 43 46 39 46 30C46 24 51 20 52 13C56 16 58 18 59 21C63 15 66 9 66 2Z",
    "orange",
    5,
)

EMOTICONS = {
    "Angry": Folk(
        "red",
        both(stroke("M40 54L58 62", 6), 64)
        + eyes(disc(51, 70, 5, 6))
        + shape("M48 84C52 78 76 78 80 84L78 92C70 88 58 88 50 92Z", "white", 3)
        + stroke("M64 81V89M56 82V89M72 82V89", 2.5),
        FLAME,
    ),
    "Laugh": Folk(
        "pink",
        closed("M42 70C46 60 54 60 58 70") + GRIN + both(moved(shape(DROP, "ice", 4), 34, 72, 0.7), 64),
        both(shape("M64 34C54 12 36 4 16 16C26 20 28 28 30 40Z", "violet", 5) + shape(disc(16, 18, 7), "gold", 4), 64),
    ),
    "Shine": Folk(
        "yellow",
        eyes() + stroke("M54 90C62 94 72 92 78 86", 5),
        before=shape("M34 58H94L90 76C84 82 72 82 68 72H60C56 82 44 82 38 76Z", "night", 3.5)
        + stroke("M44 64L52 74M76 64L84 74", 4, "#FFF", 0.7),
    ),
    "Cry": Folk(
        "green",
        closed("M40 64C46 70 52 70 58 64")
        + both(flat("M44 70H54V104C54 110 44 110 44 104Z", "#35B4F7", 0.85), 64)
        + shape("M54 88C58 78 70 78 74 88C74 96 54 96 54 88Z", "red", 2.5),
        shape("M64 30C62 12 76 4 92 6C94 20 82 30 64 30Z", "green", 4.5),
    ),
    "GoodGame": Folk(
        "ice",
        closed("M42 68C46 60 54 60 58 68") + stroke("M52 82C58 90 70 90 76 82", 5),
        before=shape(
            "M76 92C76 84 82 82 86 76L90 62C92 54 102 56 102 64L100 76H114C122 76 122 86 116 88C122 92 118 100 113 101C116 106 112 111 107 111H90C80 111 76 104 76 92Z",
            "cream",
            4.5,
        ),
    ),
    "Love": Folk(
        "orange",
        both(moved(flat(HEART, "#EE3A52"), 49, 68, 0.8), 64) + GRIN,
        both(shape(disc(30, 30, 13), "orange", 5) + flat(disc(30, 30, 7), "#FF9AD2"), 64),
    ),
    "Hello": Folk(
        "blue",
        eyes() + GRIN,
        both(stroke("M6 30C2 38 2 46 6 54", 5, "#FFF", 0.9), 64),
        before=turned(
            shape(
                "M92 96C84 90 82 80 86 76L92 78V56C92 50 100 50 101 56C102 50 110 50 110 56C112 52 119 54 118 60V82"
                "C118 94 104 102 92 96Z",
                "cream",
                4.5,
            )
            + stroke("M101 58V72M110 60V72", 3.5, "#A98450"),
            14,
            104,
            80,
        ),
    ),
    "Wow": Folk(
        "steel",
        both(flat(disc(48, 66, 10), "#FFF") + stroke(disc(48, 66, 10), 4) + flat(disc(49, 67, 3), INK), 64)
        + flat(disc(64, 91, 7, 8), INK),
        before=moved(shape(DROP, "ice", 4), 100, 36, 1.1),
    ),
    "Fireworks": Folk(
        "violet",
        eyes() + GRIN,
        shape("M64 0L86 34H42Z", "gold", 5) + stroke("M55 18L75 24", 5, "#F54FAA"),
        before=flat(star(14, 22, 8), "#FFC93A")
        + flat(star(112, 20, 7), "#7FE9FF")
        + flat(disc(28, 10, 4), "#FF7364")
        + flat(disc(102, 6, 4), "#7FDB3C")
        + flat(disc(8, 46, 4), "#7FE9FF")
        + flat(disc(120, 44, 4), "#FF9AD2"),
    ),
    "Sleepy": Folk(
        "night",
        closed("M42 68C46 74 54 74 58 68") + flat(disc(64, 88, 5, 6), INK),
        shape("M104 4C92 6 88 18 94 26C100 34 114 32 118 22C110 24 102 16 104 4Z", "gold", 4),
        shape(disc(84, 84, 13), "ice", 3.5) + stroke("M77 80C78 77 80 75 83 74", 3.5, "#FFF"),
    ),
}

# The character of the tutorial: a lit lantern with a lamplighter's pole.
LAMPLIGHTER = folk(
    "gold",
    eyes() + GRIN,
    shape("M30 34C34 12 94 12 98 34Z", "violet", 5) + shape("M44 18C46 2 82 2 84 18Z", "violet", 5) + stroke("M44 18H84", 4, "#FFC93A"),
    before=stroke("M112 122V30", 7, "#6E381F") + moved(FLAME, 72, -8, 0.62),
)

if __name__ == "__main__":
    pictures = {name: folk(*parts) for name, parts in EMOTICONS.items()}
    for name, one in EMOTICONS.items():
        pictures[name + "Body"] = folk(one.colour, one.face)
        if one.behind:
            pictures[name + "Behind"] = placed(one.behind)
        if one.before:
            pictures[name + "Before"] = placed(one.before)
    save(pictures | {"Lamplighter": LAMPLIGHTER})
