"""Small shapes for the effects of battles.

Pictures that begin with fx_ are white, so that effects can tint them. Shots have their front on the left. All others are
weapons, traps and marks in their own colours.
"""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

WHITE, SHADE = "#FFFFFF", "#D5DBEF"
BLOCK = "M64 22C112 22 118 28 118 74V82C118 128 112 132 64 132C16 132 10 128 10 82V74C10 28 16 22 64 22Z"  # a die, on its canvas of 128 x 144
FLAME = "M34 3C37 20 58 28 58 52C58 68 47 77 32 77C17 77 6 68 6 52C6 40 13 34 16 24C22 28 25 32 27 38C33 30 36 18 34 3Z"


def fading(name, *stops):
    """White that fades along a radius; a stop is (offset, opacity)."""
    return (
        f'<radialGradient id="{name}">'
        + "".join(f'<stop offset="{o}" stop-color="#FFF" stop-opacity="{a}"/>' for o, a in stops)
        + "</radialGradient>\n"
    )


def across(name, *stops, upright=False):
    """White that fades from left to right, or from top to bottom."""
    return (
        f'<linearGradient id="{name}" x2="{0 if upright else 1}" y2="{1 if upright else 0}">'
        + "".join(f'<stop offset="{o}" stop-color="#FFF" stop-opacity="{a}"/>' for o, a in stops)
        + "</linearGradient>\n"
    )


def ray(angle, start, end, width, x=64, y=64):
    """A long thin wedge that points outwards."""
    return turned(
        flat(f"M{x - width / 2:g} {y - start}L{x} {y - end}L{x + width / 2:g} {y - start}Z", WHITE), angle, x, y
    )


def two_tone(d, lower):
    """A white shape with a shaded part, which keeps its depth when it is tinted."""
    return flat(d, WHITE) + flat(lower, SHADE)


# --- white particles (name: width, height, body, definitions) ------------------------------------------------------

PARTICLES = {
    "dot": (32, 32, flat(disc(16, 16, 14), WHITE)),
    "glow": (128, 128, flat(disc(64, 64, 64), "soft"), fading("soft", (0, 1), (0.3, 0.6), (0.65, 0.18), (1, 0))),
    "spark": (64, 64, flat(sparkle(32, 32, 31, 0.17), WHITE)),
    "star": (
        64,
        64,
        two_tone(
            star(32, 33, 29, 5, 0.52), "M32 33L49 56.500L32 48Z M32 33L15 56.500L32 48Z M32 33L59.600 24L46.300 37.600Z"
        ),
    ),
    "ring": (128, 128, stroke(disc(64, 64, 57), 8, WHITE)),
    "ring_thin": (128, 128, stroke(disc(64, 64, 60), 4, WHITE)),
    "shockwave": (
        160,
        160,
        flat(disc(80, 80, 79), "wave"),
        fading("wave", (0, 0), (0.62, 0), (0.9, 0.85), (0.94, 1), (1, 0)),
    ),
    "burst": (
        160,
        160,
        "".join(ray(30 * i, 26, 78 if i % 2 else 62, 15, 80, 80) for i in range(12)) + flat(disc(80, 80, 30), WHITE),
    ),
    "rays": (
        256,
        256,
        "".join(turned(flat("M128 128L112 2H144Z", "away"), 45 * i, 128, 128) for i in range(8)),
        across("away", (0, 0), (0.4, 0.35), (1, 0.9), upright=True),
    ),
    "smoke": (
        96,
        96,
        two_tone(
            "M24 72C8 72 4 54 16 46C12 28 32 18 44 26C54 10 80 18 78 38C94 42 92 66 76 68C70 84 48 86 42 76C36 80 28 78 24 72Z",
            "M24 72C20 72 16 70 13 67C26 70 36 66 42 60C50 70 66 70 74 58C82 58 86 54 88 50C92 60 86 68 76 68C70 84 48 86 42 76C36 80 28 78 24 72Z",
        ),
    ),
    "flame": (
        64,
        80,
        two_tone(FLAME, "M33 40C36 50 46 54 46 64C46 72 40 77 32 77C24 77 18 72 18 64C18 54 29 50 33 40Z"),
    ),
    "flake": (64, 64, around(stroke("M32 32V5M32 15L24 8M32 15L40 8", 6, WHITE), 6, 32, 32)),
    "leaf": (64, 64, two_tone("M6 58C2 26 22 4 60 4C62 42 40 64 6 58Z", "M6 58L60 4C62 42 40 64 6 58Z")),
    "petal": (48, 48, two_tone("M6 42C2 22 18 4 42 6C48 26 30 48 6 42Z", "M6 42C18 36 32 24 42 6C48 26 30 48 6 42Z")),
    "feather": (48, 80, two_tone("M24 2C42 16 44 44 27 66V78H21V66C4 44 6 16 24 2Z", "M24 2C42 16 44 44 27 66V78H24Z")),
    "drop": (
        48,
        64,
        two_tone(
            "M24 2C30 18 44 28 44 42C44 54 36 62 24 62C12 62 4 54 4 42C4 28 18 18 24 2Z",
            "M12 46C13 52 18 56 25 57C34 57 40 50 41 40C46 52 36 62 24 62C12 62 4 54 4 42C4 38 5 35 7 32C8 36 10 41 12 46Z",
        ),
    ),
    "bolt": (64, 96, flat("M42 2L6 52H28L18 94L58 38H36L50 2Z", WHITE)),
    "bubble": (
        64,
        64,
        flat(disc(32, 32, 26), WHITE, 0.35)
        + stroke(disc(32, 32, 27), 5, WHITE)
        + stroke("M17 30C18 23 22 19 28 17", 5, WHITE),
    ),
    "shard": (48, 64, two_tone("M26 2L44 26L30 62L6 40Z", "M26 2L28 36L30 62L44 26Z")),
    "pebble": (48, 48, two_tone("M16 5L36 6L45 22L36 42L14 43L3 26Z", "M3 26L22 30L45 22L36 42L14 43Z")),
    "heart": (64, 64, flat("M32 58C14 44 4 34 4 21C4 4 26 2 32 16C38 2 60 4 60 21C60 34 50 44 32 58Z", WHITE)),
    "note": (
        48,
        64,
        flat(
            "M18 4H24C26 14 42 18 38 34C36 26 30 24 24 24V50C24 58 16 62 10 60C2 57 4 45 14 44C16 44 17 44 18 45Z",
            WHITE,
        ),
    ),
    "plus": (48, 48, stroke("M24 8V40M8 24H40", 13, WHITE)),
    "cross": (48, 48, stroke("M10 10L38 38M38 10L10 38", 11, WHITE)),
    "arrow": (64, 64, flat("M30 6L60 32L30 58V43H6V21H30Z", WHITE)),
    "chevron": (64, 64, stroke("M22 10L44 32L22 54", 13, WHITE)),
    "streak": (
        160,
        32,
        flat("M2 16C2 6 12 2 22 2C70 4 120 12 158 16C120 20 70 28 22 30C12 30 2 26 2 16Z", "tail"),
        across("tail", (0, 1), (0.25, 0.8), (1, 0)),
    ),
    "beam": (
        64,
        64,
        flat("M0 0H64V64H0Z", "band"),
        across("band", (0, 0), (0.25, 0.25), (0.4, 1), (0.6, 1), (0.75, 0.25), (1, 0), upright=True),
    ),
    "pillar": (
        96,
        256,
        "".join(
            flat(box(48 - width / 2, 0, width, 250, width / 3), "column", opacity)
            for width, opacity in [(92, 0.35), (58, 0.5), (26, 1)]
        ),
        across("column", (0, 0), (0.5, 0.6), (0.9, 0.9), (1, 0.5), upright=True),
    ),
    "lightning": (
        256,
        64,
        stroke("M0 32L34 14L58 42L92 20L120 50L152 12L184 44L214 18L256 32", 9, WHITE, 0.3)
        + stroke("M0 32L34 14L58 42L92 20L120 50L152 12L184 44L214 18L256 32", 3, WHITE),
    ),
    "slash": (160, 96, flat("M4 90C20 14 104 -16 156 34C112 22 56 40 4 90Z", WHITE)),
    "claw": (
        128,
        128,
        flat(
            "M14 12C30 46 46 80 76 120C36 100 10 58 14 12ZM46 4C58 36 74 70 102 108C62 88 40 46 46 4ZM82 6C90 32 102 56 122 84C88 70 74 38 82 6Z",
            WHITE,
        ),
    ),
    "crack": (
        160,
        96,
        flat(
            "M80 40L92 22L100 34L122 14L118 36L154 36L124 50L140 72L108 62L98 90L84 62L62 82L60 60L22 74L44 50L4 40L44 36L34 12L62 30Z",
            WHITE,
        ),
    ),
    "fissure": (
        320,
        192,
        stroke("M160 96L128 78L98 84L60 52L30 56M98 84L70 110L22 118M160 96L190 68L228 74L262 38L300 34", 9, WHITE)
        + stroke("M160 96L146 130L112 146L96 180M160 96L206 118L236 112L270 142L306 138M206 118L214 160L240 182", 9, WHITE)
        + stroke("M190 68L182 34L200 10M60 52L56 22M262 38L256 12M128 78L120 40L136 16M236 112L290 92", 5, WHITE)
        + flat("M160 74L190 92L182 118L150 124L132 98Z", WHITE),
    ),
    "web": (
        128,
        128,
        around(stroke("M64 64V6", 4, WHITE), 8, 64, 64)
        + "".join(
            around(
                stroke(f"M64 {64 - r}Q{64 + r * .3:g} {64 - r * .78:g} {64 + r * .707:g} {64 - r * .707:g}", 4, WHITE),
                8,
                64,
                64,
            )
            for r in (22, 40, 57)
        ),
    ),
    "target": (
        160,
        160,
        stroke(disc(80, 80, 62), 9, WHITE)
        + around(stroke("M80 4V36", 9, WHITE), 4, 80, 80)
        + flat(disc(80, 80, 9), WHITE),
    ),
    "area": (
        256,
        256,
        flat(disc(128, 128, 122), WHITE, 0.22)
        + stroke(disc(128, 128, 123), 7, WHITE, 0.9)
        + f'<circle cx="128" cy="128" r="104" fill="none" stroke="#FFF" stroke-width="5" stroke-linecap="round" stroke-dasharray="28 26.450" opacity=".8"/>\n',
    ),
    "glyph": (
        160,
        160,
        stroke(disc(80, 80, 74), 6, WHITE)
        + stroke(disc(80, 80, 58), 4, WHITE)
        + stroke(star(80, 80, 56, 4, 0.42), 5, WHITE)
        + around(flat(disc(80, 14, 7), WHITE), 8, 80, 80),
    ),
    "frame": (
        128,
        128,
        stroke("M64 10C110 10 118 18 118 64C118 110 110 118 64 118C18 118 10 110 10 64C10 18 18 10 64 10Z", 9, WHITE),
    ),
    "halo": (156, 172, moved("".join(stroke(BLOCK, width, WHITE, 0.3) for width in range(10, 49, 6)), 14, 14)),
    "cover": (
        128,
        128,
        flat("M64 6C114 6 122 14 122 64C122 114 114 122 64 122C14 122 6 114 6 64C6 14 14 6 64 6Z", WHITE),
    ),
    "swirl": (
        128,
        128,
        around(flat("M64 8C100 12 118 44 106 72C104 46 90 28 64 24C56 22 56 8 64 8Z", WHITE), 3, 64, 64),
    ),
    "dust": (
        128,
        48,
        flat(
            "M10 40C2 32 14 22 22 26C24 10 46 8 52 20C60 6 84 8 86 22C96 14 110 22 108 32C120 30 124 40 116 42H14Z",
            WHITE,
        ),
    ),
    "bite": (
        96,
        96,
        both(flat("M48 10C30 10 14 18 6 34L16 42L22 30L32 42L40 28L48 40Z", WHITE), 48)
        + both(flat("M48 86C30 86 14 78 6 62L16 54L22 66L32 54L40 68L48 56Z", WHITE), 48),
    ),
}


# --- shots ---------------------------------------------------------------------------------------------------------


def tail(colour, opacity=0.75):
    """The trail behind a shot."""
    light, main = RAMPS[colour][:2]
    return (
        f'<linearGradient id="tail"><stop stop-color="{light}"/><stop offset=".5" stop-color="{main}" stop-opacity="{opacity}"/>'
        f'<stop offset="1" stop-color="{main}" stop-opacity="0"/></linearGradient>\n'
    )


def shot(colour, head, trail="M30 10C56 12 76 24 94 33C76 42 56 54 30 54Z"):
    return 96, 64, flat(trail, "tail") + head, tail(colour)


SHOTS = {
    "fire": shot(
        "orange",
        shape(
            "M92 20C74 22 74 30 60 30C68 18 56 8 32 9C16 10 6 20 6 32C6 45 17 55 32 55C54 56 62 46 66 40C76 42 86 36 92 20Z",
            "orange",
            4,
        )
        + flat("M56 32C46 32 46 20 32 21C23 21 17 26 17 33C17 40 23 45 32 45C44 45 48 36 56 32Z", "#FFE98A"),
    ),
    "spark": shot("yellow", shape("M6 34L40 8L38 24L66 14L90 30L58 36L62 52L30 38L34 56Z", "yellow", 4)),
    "wind": shot(
        "teal",
        around(shape("M32 32C28 18 34 8 46 8C52 18 46 28 32 32Z", "teal", 4), 4, 32, 32) + flat(disc(32, 32, 5), WHITE),
    ),
    "poison": shot(
        "green",
        shape(disc(32, 32, 21), "green-ball", 4)
        + shine(19, 22, 0.7)
        + shape(disc(64, 22, 8), "green-ball", 3.5)
        + shape(disc(74, 42, 6), "green-ball", 3.5),
    ),
    "ice": shot(
        "ice",
        shape("M4 32L30 10L62 14L84 32L62 50L30 54Z", "ice", 4)
        + flat("M4 32L30 24L84 32L62 50L30 54Z", "#1770CF", 0.45)
        + stroke("M14 28L32 16", 4.5, "#FFF"),
    ),
    "blade": shot(
        "silver",
        shape("M4 32L20 22H58V42H20Z", "silver", 4)
        + stroke("M16 32H54", 3, "#9AA9D2")
        + shape(box(56, 14, 9, 36, 4), "gold", 4)
        + shape(box(65, 27, 18, 10, 4), "cocoa", 4),
    ),
    "pellet": shot("red", shape(disc(28, 32, 18), "red-ball", 4) + shine(17, 25, 0.65)),
    "arrow": shot(
        "gold",
        line("M26 32H80", 6, "cocoa", 4)
        + shape("M4 32L30 16L26 32L30 48Z", "silver", 4)
        + shape("M70 32L78 18H92L84 32L92 46H78Z", "red", 4),
    ),
    "stone": shot(
        "cocoa",
        shape("M8 28L22 9L46 8L60 26L52 50L26 56L10 46Z", "cocoa-ball", 4)
        + stroke("M34 20L40 32L34 42M40 32L52 30", 4, "#421E10"),
    ),
    "light": shot(
        "gold",
        flat(disc(32, 32, 31), "glow")
        + shape(star(32, 32, 24, 5, 0.52, -90), "gold", 4)
        + flat(disc(28, 30, 4), WHITE),
    ),
    "dusk": shot(
        "violet",
        shape(
            "M42 8C18 6 6 20 6 34C6 48 18 58 34 56C46 55 54 47 56 38C42 44 28 38 28 26C28 16 34 10 42 8Z", "violet", 4
        )
        + flat(sparkle(48, 24, 10), "#FFF3A0"),
    ),
    "juice": shot(
        "red",
        shape("M90 32C68 28 52 12 30 12C17 12 8 21 8 32C8 43 17 52 30 52C52 52 68 36 90 32Z", "red-ball", 4)
        + shine(17, 25, 0.75),
    ),
    "card": shot(
        "pink",
        turned(
            shape(box(14, 8, 36, 48, 7), "cream", 4)
            + flat("M32 47C20 38 16 32 18 26C21 18 30 20 32 26C34 20 43 18 46 26C48 32 44 38 32 47Z", "#F54FAA"),
            -14,
            32,
            32,
        ),
    ),
    "potion": shot(
        "green",
        shape("M8 32C8 18 20 10 32 10C44 10 50 18 54 24H76V40H54C50 46 44 54 32 54C20 54 8 46 8 32Z", "cream", 4)
        + flat("M13 32C22 26 34 38 52 32C48 42 42 49 32 49C22 49 13 42 13 32Z", "#62C62F")
        + shape(box(74, 21, 10, 22, 3), "cocoa", 4),
    ),
    "cat": shot(
        "pink",
        shape(
            "M50 32C50 44 42 52 34 50C30 46 30 42 24 38C22 34 22 30 24 26C30 22 30 18 34 14C42 12 50 20 50 32Z",
            "pink",
            4,
        )
        + shape(disc(28, 10, 6) + disc(14, 23, 6.5) + disc(14, 41, 6.5) + disc(28, 54, 6), "pink", 4),
    ),
    "chain": shot(
        "silver",
        shape(disc(26, 32, 18), "steel-ball", 4)
        + shine(15, 25, 0.6)
        + stroke(disc(56, 32, 9, 6), 12)
        + stroke(disc(56, 32, 9, 6), 4.5, "#D5DEF5")
        + stroke(disc(76, 32, 9, 6), 12)
        + stroke(disc(76, 32, 9, 6), 4.5, "#D5DEF5"),
    ),
    "beam": shot(
        "pink",
        flat(disc(32, 32, 31), "glow")
        + shape("M4 32C14 20 50 20 88 32C50 44 14 44 4 32Z", "pink", 3.5)
        + flat("M12 32C22 26 40 26 62 32C40 38 22 38 12 32Z", WHITE),
    ),
}


# --- things in their own colours -----------------------------------------------------------------------------------


def yoyo(colour):
    return (
        shape(disc(40, 40, 33), colour + "-ball", 5)
        + flat(disc(40, 40, 20), "#FFF7E4")
        + flat(disc(40, 40, 10), colour)
        + shine(15, 26, 0.9)
    )


def rocket():
    return (
        flat("M70 24C104 14 126 28 158 48C126 68 104 82 70 72Z", "tail")
        + shape("M100 26L122 8L130 26L112 40ZM100 70L122 88L130 70L112 56Z", "orange", 5)
        + shape("M6 48C20 26 50 20 84 20H112V76H84C50 76 20 70 6 48Z", "red", 5)
        + flat("M6 48C14 36 26 29 40 25V71C26 67 14 60 6 48Z", "#FFF7E4")
        + shape(disc(70, 48, 12), "ice-ball", 4.5)
        + stroke("M48 32C60 28 72 27 84 27", 5, "#FFF", 0.8)
    )


def bomb(colour, fuse):
    return (
        stroke("M58 24C62 12 72 10 80 16", 11)
        + stroke("M58 24C62 12 72 10 80 16", 4.5, "#DDA983")
        + shape(star(82, 15, 12, 7, 0.5), fuse, 3.5)
        + shape(disc(46, 56, 33), colour + "-ball", 5)
        + shape("M52 18L72 28L67 38L47 29Z", "steel", 4)
        + shine(22, 42, 1)
    )


def cactus():
    """Seen from above, because it lies on the path at any angle."""
    return (
        shape(disc(80, 40, 30), "green-ball", 5)
        + around(stroke("M80 30V18", 5, "#FFF7E4"), 7, 80, 40)
        + shape(star(80, 40, 11, 5, 0.55), "pink", 3.5)
    )


def rune_tile(main, deep):
    """The tile under a rune's sign."""
    edge = "M50 5C89.560 5 96 11.020 96 48V53C96 89.980 89.560 96 50 96C10.440 96 4 89.980 4 53V48C4 11.020 10.440 5 50 5Z"
    face = "M50 5C89.560 5 96 11.020 96 48C96 84.980 89.560 91 50 91C10.440 91 4 84.980 4 48C4 11.020 10.440 5 50 5Z"
    frame = "M50 15C80.530 15 85.500 19.620 85.500 48C85.500 76.380 80.530 81 50 81C19.470 81 14.500 76.380 14.500 48C14.500 19.620 19.470 15 50 15Z"
    return shape(edge, deep, 2.5) + flat(face, main) + flat(disc(50, 46, 44), "glow", 0.7) + stroke(frame, 3.5, WHITE, 0.6)


def link(step):
    """Lights that run around a die, in a loop of five pictures."""
    return (
        '<path d="M64 10C110 10 118 18 118 64C118 110 110 118 64 118C18 118 10 110 10 64C10 18 18 10 64 10Z" fill="none"'
        f' stroke="#FF8B63" stroke-width="8" stroke-linecap="round" pathLength="400" stroke-dasharray="30 70"'
        f' stroke-dashoffset="{-20 * step}"/>\n'
    )


HONEY = "M80 10C112 2 132 26 142 44C164 58 152 94 128 98C118 124 74 128 60 110C34 118 6 98 16 72C2 46 32 24 50 28C56 16 68 12 80 10Z"
THINGS = {
    "yoyo": (80, 80, yoyo("pink")),
    "yoyo_blue": (80, 80, yoyo("blue")),
    "yoyo_rose": (80, 80, yoyo("red")),
    "keys": (
        96,
        96,
        stroke(disc(48, 24, 14), 17)
        + stroke(disc(48, 24, 14), 7, "#D5DEF5")
        + "".join(turned(line("M48 40V82M48 80H60M48 67H58", 8, "gold", 4.5), a, 48, 26) for a in (-32, 32, 0)),
    ),
    "string": (64, 16, stroke("M2 8H62", 11, INK) + stroke("M2 8H62", 4, "#FFF7E4")),
    "rocket": (160, 96, rocket(), tail("yellow")),
    "comet": (
        192,
        96,
        flat("M50 14C100 10 150 24 190 48C150 72 100 86 50 82Z", "tail")
        + shape(star(48, 48, 42, 5, 0.55, -90), "gold", 5)
        + shine(30, 36, 0.9),
        tail("orange"),
    ),
    "ember_patch": (
        96,
        64,
        flat(disc(48, 50, 44, 11), "#FA7C1C", 0.4)
        + "".join(
            moved(shape(FLAME, "orange", 6), x, y, k) for x, y, k in [(6, 20, 0.45), (56, 18, 0.47), (24, 2, 0.68)]
        ),
    ),
    "bomb": (96, 96, bomb("night", "gold")),
    "bomb_strong": (96, 96, bomb("red", "gold")),
    "cactus_patch": (160, 160, "".join(turned(cactus(), a, 80, 80) for a in (0, 120, 240))),
    "honey_patch": (
        160,
        128,
        shape(HONEY, "gold", 5)
        + flat("M34 50C44 34 60 34 72 28C66 38 52 42 46 58C42 66 30 62 34 50Z", "#FFF", 0.8)
        + flat(disc(110, 76, 12, 8) + disc(74, 88, 7, 5), "#F09A18", 0.7),
    ),
    "anchor_mark": (
        96,
        96,
        line("M48 28V82M32 36H64", 9, "steel")
        + line("M16 58C20 76 34 84 48 84C62 84 76 76 80 58", 9, "steel")
        + stroke(disc(48, 18, 8), 15)
        + stroke(disc(48, 18, 8), 6, "#D5DEF5"),
    ),
    "gas_patch": (
        160,
        112,
        flat("M34 86C8 90 2 60 26 54C22 26 58 14 76 32C92 8 134 18 130 48C158 50 156 86 130 86C122 108 92 108 82 94C70 108 42 106 34 86Z", "#B06BFF", 0.6)
        + flat(disc(54, 62, 14) + disc(98, 56, 17) + disc(78, 80, 9), "#D9B8FF", 0.6),
    ),
    "toy_sword": (
        64,
        160,
        shape("M22 110V26L32 6L42 26V110Z", "silver", 5)
        + stroke("M32 26V102", 4, "#9AA9D2")
        + shape(box(8, 108, 48, 13, 6), "gold", 5)
        + shape(box(26, 121, 12, 26, 5), "blue", 5)
        + shape(disc(32, 149, 7), "gold", 4),
    ),
    "magpie": (
        128,
        96,
        shape("M122 30L84 44C76 30 54 26 42 34L8 44L40 52C44 68 62 74 78 66L124 74L98 54Z", "night", 5)
        + shape("M58 44C66 24 92 8 108 8C104 26 92 46 74 54Z", "night", 5)
        + flat("M58 44C64 34 74 26 84 20C80 34 74 46 68 52Z", "#FFF7E4")
        + flat(disc(40, 42, 4), "#FFE86E"),
    ),
    "plane": (
        192,
        112,
        shape("M98 44L140 8H160L138 48Z", "red", 5)
        + shape("M8 60C10 40 40 34 70 36L160 42L178 16H188L184 66C160 84 60 90 30 84C16 82 6 74 8 60Z", "cream", 5)
        + flat("M12 70C50 80 130 76 184 62V66C160 84 60 90 30 84C20 82 14 77 12 70Z", "#F9493F")
        + shape("M40 42C48 26 72 26 80 40Z", "ice", 4.5)
        + shape("M78 62L140 100H160L128 60Z", "red", 5)
        + stroke("M6 38V84", 9)
        + stroke("M6 38V84", 3, "#A8643E"),
    ),
    "meteor": (
        128,
        160,
        flat("M20 104C26 60 60 24 112 4C104 50 108 80 106 112Z", "tail")
        + shape("M30 84L56 74L88 80L102 106L92 138L62 152L32 140L20 112Z", "cocoa-ball", 5)
        + flat(disc(48, 104, 9) + disc(76, 122, 11) + disc(74, 94, 5), "#421E10", 0.6),
        tail("orange"),
    ),
    "stone": (
        128,
        144,
        shape(BLOCK, "steel", 5)
        + flat("M64 26C106 26 112 32 112 70C112 108 106 112 64 112C22 112 16 108 16 70C16 32 22 26 64 26Z", "#9AA9D2")
        + stroke("M44 28L54 48L44 62L58 82M84 110L78 92L92 78M110 50L96 56", 5, "#333F72")
        + stroke("M26 60C27 46 31 40 42 37", 6, "#FFF", 0.7),
    ),
    "ice1": (
        128,
        128,
        flat("M12 118L20 92L34 104L46 84L60 106L76 88L88 104L104 90L116 118Z", "ice", 0.85)
        + stroke("M24 106L27 100M50 98L53 92M80 98L83 93", 4, "#FFF"),
    ),
    "ice2": (
        128,
        128,
        flat("M8 120L14 70L32 90L44 58L62 92L80 60L92 88L112 66L120 120Z", "ice", 0.8)
        + stroke("M18 96L20 84M46 84L49 72M80 84L82 73M106 92L109 82", 4.5, "#FFF"),
    ),
    "ice3": (
        128,
        128,
        flat("M18 118L6 64L20 28L58 8L102 18L122 58L112 116Z", "ice", 0.6)
        + flat("M6 64L44 48L58 8L20 28ZM44 48L86 66L112 116L60 118Z", "#FFF", 0.3)
        + stroke("M18 118L6 64L20 28L58 8L102 18L122 58L112 116Z", 5, "#D8F6FF", 0.9),
    ),
    "ice_sheet": (
        640,
        384,
        flat("M40 60L140 10L300 34L460 6L600 70L634 200L590 330L430 376L280 350L120 380L24 290L6 160Z", "#8FE4FF", 0.35)
        + stroke(
            "M140 10L190 130L60 220M190 130L340 170L460 6M340 170L300 290L120 380M340 170L480 240L634 200M480 240L430 376M300 290L280 350",
            5,
            "#FFF",
            0.7,
        ),
    ),
    "lock_mark": (
        48,
        48,
        stroke("M15 23V17C15 5 33 5 33 17V23", 11)
        + stroke("M15 23V17C15 5 33 5 33 17V23", 4, "#D5DEF5")
        + shape(box(8, 21, 32, 22, 6), "gold", 3.5)
        + flat(disc(24, 32, 4), INK),
    ),
    "weaken_mark": (
        48,
        48,
        shape("M24 4L42 9C43 26 38 38 24 45C10 38 5 26 6 9Z", "red", 3.5) + stroke("M26 8L19 20L29 27L22 40", 4),
    ),
    "needle_mark": (
        48,
        48,
        "".join(turned(shape("M20 34L24 8L28 34Z", "cream", 3), a, 24, 36) for a in (-64, 64, -32, 32, 0))
        + shape("M12 38C12 24 36 24 36 38Z", "cocoa", 3.5),
    ),
    "silence_mark": (
        64,
        64,
        shape("M32 6C50 6 60 16 60 28C60 42 48 50 34 50L18 60L20 47C10 44 4 37 4 28C4 16 14 6 32 6Z", "cream", 4)
        + stroke("M20 16L44 40M44 16L20 40", 7, "#EE3A52"),
    ),
    "alarm": (
        128,
        128,
        shape("M64 14C70 14 74 17 77 22L118 94C123 104 117 114 106 114H22C11 114 5 104 10 94L51 22C54 17 58 14 64 14Z", "gold", 6)
        + shape("M55 46H73L69 78H59Z" + disc(64, 92, 8), "red", 0.1),
    ),
    "dizzy": (
        96,
        48,
        '<ellipse cx="48" cy="26" rx="38" ry="13" fill="none" stroke="#FFE27A" stroke-width="4" opacity=".7"/>\n'
        + shape(star(14, 24, 12), "gold", 3.5)
        + shape(star(82, 24, 12), "gold", 3.5)
        + shape(star(48, 36, 11), "gold", 3.5),
    ),
    "finger": (
        96,
        112,
        shape(
            "M36 60V16C36 4 54 4 54 16V46C60 42 68 44 70 50C76 47 84 50 84 58V78C84 98 72 107 56 107C42 107 36 100 30 90L14 66C8 56 20 48 28 56Z",
            "cream",
            5,
        )
        + stroke("M55 48V62M70 52V64", 4, "#A98450")
        + stroke("M41 18C41 14 43 12 46 12", 4, "#FFF"),
    ),
    "sp_star": (
        48,
        48,
        shape("M24 4C26 16 32 22 44 24C32 26 26 32 24 44C22 32 16 26 4 24C16 22 22 16 24 4Z", "ice-ball", 4),
    ),
    "coin": (
        48,
        48,
        shape(disc(24, 24, 19), "gold", 4)
        + stroke(disc(24, 24, 12.5), 3, "#F09A18")
        + stroke("M14 21C15 17 17 15 20 14", 3.5, "#FFF"),
    ),
    "paw": (
        64,
        64,
        flat(
            "M32 30C42 30 54 42 51 52C48 62 40 57 32 57C24 57 16 62 13 52C10 42 22 30 32 30Z"
            + disc(10, 29, 7, 8)
            + disc(54, 29, 7, 8)
            + disc(23, 13, 7, 9)
            + disc(41, 13, 7, 9),
            WHITE,
        ),
    ),
}
THINGS |= {
    f"rune_tile_{name}": (100, 100, rune_tile(main, deep))
    for name, main, deep in [("red", "#FF6A55", "#7C1238"), ("yellow", "#FFCF2E", "#8A3D08"), ("blue", "#4CC0FF", "#173E8C")]
}
THINGS |= {f"link_{i}": (128, 128, link(i)) for i in range(1, 6)}
ARROWS = {
    name: turned(flat("M30 6L60 32L30 58V43H6V21H30Z", WHITE), angle, 32, 32)
    for name, angle in [("right", 0), ("down", 90), ("left", 180), ("up", -90)]
}

pictures = {f"fx_{name}": svg(*(*picture, "")[:4]) for name, picture in PARTICLES.items()}
pictures |= {f"fx_arrow_{name}": svg(64, 64, body) for name, body in ARROWS.items()}
pictures |= {f"shot_{name}": svg(*picture) for name, picture in SHOTS.items()}
pictures |= {name: svg(*(*picture, "")[:4]) for name, picture in THINGS.items()}

if __name__ == "__main__":
    save(pictures)
