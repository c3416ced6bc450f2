"""The 78 dice: one glazed block in twelve colours and six frames, and an emblem for each kind.

Colour and grade come from content/tables/dice_kinds.tsv. An emblem is cream with a dark edge and at most one detail
in the die's main colour. Its silhouette alone must be unique: compare a new one with all others in black at
24 pixels.
"""
import csv
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

FRAMES = {  # by grade; grade 1 has the die's own colour
    2: linear("frame", (0, "#FFFFFF"), (0.4, "#C9D6F2"), (1, "#95A4CF")),
    3: linear("frame", (0, "#FFF7C2"), (0.4, "#FFC93A"), (1, "#E4921A")),
    4: linear("frame", (0, "#FFF7C2"), (0.4, "#FFC93A"), (1, "#E4921A")),
    5: linear("frame", (0, "#FFFFFF"), (0.35, "#FFE3B8"), (0.7, "#FF9FB0"), (1, "#E2557F")),
    6: linear("frame", (0, "#8C7BEA"), (0.35, "#4A3596"), (0.7, "#2C1B63"), (1, "#43C9E8")),
}


def squircle(x, y, width, height, upper, lower=None):
    """A rounded block; `upper` and `lower` are the heights at which its sides are straight."""
    lower = lower or upper
    right, bottom, middle = x + width, y + height, x + width / 2
    side, rise = width / 2 * 0.93, (upper - y) * 0.93
    return (
        f"M{middle:g} {y}C{middle + side:g} {y} {right} {upper - rise:g} {right} {upper}V{lower}"
        f"C{right} {lower + rise:g} {middle + side:g} {bottom} {middle:g} {bottom}"
        f"C{middle - side:g} {bottom} {x} {lower + rise:g} {x} {lower}V{upper}"
        f"C{x} {upper - rise:g} {middle - side:g} {y} {middle:g} {y}Z"
    )


BLOCK = squircle(10, 19, 108, 111, 68, 81)

SUN = (
    "M36 31"
    + "".join(
        f"L{64 + r * math.sin(math.radians(a)):.1f} {31 - r * math.cos(math.radians(a)):.1f}"
        for a, r in [(-90 + 15 * i, 18 if i % 2 else 25) for i in range(13)]
    )
    + "Z"
)
CROWNS = {
    4: (
        shape("M44 28L40 12L53 18L64 6L75 18L88 12L84 28Z", "crown")
        + shape("M64 15L70 21L64 27L58 21Z", "#FF5C8A", 1.3)
    ),
    5: (shape(SUN, "crown") + shape("M49 31A15 15 0 0 1 79 31Z", "gold", 2)),  # a rising sun
    6: (
        shape("M45 8C45 19 53 25 64 25C75 25 83 19 83 8C88 20 82 34 64 34C46 34 40 20 45 8Z", "crown")  # a lying moon
        + shape(star(64, 13, 8.5), "#FFF3A0", 3.5)
    ),
}
CROWN_FILLS = {
    4: linear("crown", "#FFF7C2", "#FFC93A", "#E08A10"),
    5: linear("crown", "#FFFFFF", "#FFD9C2", "#FF8FA6"),
    6: linear("crown", "#D8F6FF", "#5FD6F2", "#3B7BE0"),
}


def emblem_fills(colour):
    """The gradients for an emblem on a die of this colour."""
    light, main = RAMPS[colour][:2]
    return (
        f'<linearGradient id="emblem" gradientUnits="userSpaceOnUse" x1="0" y1="18" x2="0" y2="98"><stop stop-color="#FFF"/>'
        f'<stop offset=".6" stop-color="#FFFBEF"/><stop offset="1" stop-color="{mix("#FFFBEF", light, .55)}"/></linearGradient>\n'
        f'<linearGradient id="main" gradientUnits="userSpaceOnUse"><stop stop-color="{main}"/></linearGradient>\n'
        f'<linearGradient id="tint" gradientUnits="userSpaceOnUse"><stop stop-color="{mix(light, "#FFFFFF", .3)}"/></linearGradient>\n'
    )


def inked(colour, emblem):
    """An emblem with a dark edge that matches the die's colour."""
    return f'<g color="{mix(RAMPS[colour][3], INK)}">\n{emblem}</g>\n'


def die(colour, grade, emblem):
    light, main, dark, deep = RAMPS[colour]
    edge = mix(deep, INK)
    frame = FRAMES.get(grade) or linear("frame", (0, light), (0.55, main), (1, mix(main, dark, 0.35)))
    definitions = "\n".join(
        [
            emblem_fills(colour),
            f'<linearGradient id="block" gradientUnits="userSpaceOnUse" x1="0" y1="68" x2="0" y2="130">'
            f'<stop stop-color="{dark}"/><stop offset="1" stop-color="{deep}"/></linearGradient>',
            frame,
            '<linearGradient id="light" x2="0" y2="1"><stop stop-color="#FFF" stop-opacity=".9"/>'
            '<stop offset=".5" stop-color="#FFF" stop-opacity=".15"/><stop offset="1" stop-color="#FFF" stop-opacity="0"/></linearGradient>',
            f'<radialGradient id="pane" gradientUnits="userSpaceOnUse" cx="64" cy="61" r="52"><stop stop-color="{mix(light, main, .46)}"/>'
            f'<stop offset=".5" stop-color="{main}"/><stop offset="1" stop-color="{mix(main, dark, .75)}"/></radialGradient>',
            f'<linearGradient id="shade" x2="0" y2="1"><stop stop-color="{deep}" stop-opacity=".6"/>'
            f'<stop offset=".4" stop-color="{deep}" stop-opacity="0"/></linearGradient>',
            CROWN_FILLS.get(grade, ""),
            "",
        ]
    )
    body = (
        faded(moved(flat(BLOCK, INK) + stroke(BLOCK, 6), 0, 5), 0.28)
        + stroke(BLOCK, 11)
        + flat(BLOCK, "block")
        + flat(squircle(10, 19, 108, 98, 68), "frame")
        + stroke(squircle(12, 21.5, 104, 94, 68.5), 3, "light")
        + flat(squircle(18.5, 27.5, 91, 81, 68), "pane")
        + stroke(squircle(18.5, 27.5, 91, 81, 68), 3, edge if grade > 1 else mix(main, dark, 0.8))
        + stroke(squircle(21, 31.5, 86, 76, 69.5), 4, "shade")
        + CROWNS.get(grade, "")
        + f'<g transform="translate(64 67) scale(.93) translate(-64 -57)">\n{inked(colour, emblem)}</g>\n'
    )
    return svg(128, 144, body, definitions)


# --- emblems ----------------------------------------------------------------------------------------------------
# Drawn inside 26..102 x 19..95, middle at 64, 57. A part is a closed path or (path, width) for a thick line.


def cream(*parts, fill="emblem"):
    """Parts that share one outline."""
    parts = [part if isinstance(part, tuple) else (part, 0) for part in parts]
    return "".join(
        flat(d, "currentColor") * (not width) + stroke(d, width + 10.4, "currentColor") for d, width in parts
    ) + "".join(stroke(d, width, fill) if width else flat(d, fill) for d, width in parts)


def lit(*parts):
    """A part tinted with the die's light colour."""
    return cream(*parts, fill="tint")


def main(d):
    return flat(d, "main")


def cut(d, width=5):
    """A line of the outline's colour across a part."""
    return stroke(d, width, "currentColor")


def hole(d):
    return flat(d, "currentColor")


def flame(x, y, size):
    """A candle flame that stands on x, y."""
    return (
        f"M{x:g} {y - size:g}C{x + size * .1:g} {y - size * .65:g} {x + size * .42:g} {y - size * .5:g} {x + size * .42:g} {y - size * .3:g}"
        f"C{x + size * .42:g} {y - size * .1:g} {x + size * .2:g} {y:g} {x:g} {y:g}C{x - size * .2:g} {y:g} {x - size * .42:g} {y - size * .1:g} "
        f"{x - size * .42:g} {y - size * .3:g}C{x - size * .42:g} {y - size * .5:g} {x - size * .1:g} {y - size * .65:g} {x:g} {y - size:g}Z"
    )


def ray(angle, start, end, x=64, y=57):
    """A straight line from the middle outwards."""
    a = math.radians(angle)
    return "M%.1f %.1fL%.1f %.1f" % (
        x + start * math.sin(a),
        y - start * math.cos(a),
        x + end * math.sin(a),
        y - end * math.cos(a),
    )


def petals(count, d, x, y, start=0, step=None):
    return "".join(turned(d, start + i * (step or 360 / count), x, y) for i in range(count))


EMBLEMS = {
    # Ember: flame
    "Dice_1": cream(
        "M66 20C70 37 94 46 94 70C94 86 81 95 64 95C47 95 34 86 34 70C34 58 41 51 44 41C50 45 53 49 55 55C63 46 67 34 66 20Z"
    )
    + main("M65 61C68 69 77 72 77 81C77 87 71 91 64 91C57 91 51 87 51 80C51 72 61 70 65 61Z"),
    # Spark: lightning bolt
    "Dice_2": cream("M73 19L37 62L58 64L50 97L92 50L70 48L80 21Z"),
    # Pinwheel
    "Dice_3": cream(
        *[
            "M64 57L88.63 25.48C100.37 36 101.86 53.69 87.48 61.99Z",
            "M64 57L95.52 81.63C85 93.37 67.31 94.86 59.01 80.48Z",
            "M64 57L39.37 88.52C27.63 78 26.14 60.31 40.52 52.01Z",
            "M64 57L32.48 32.37C43 20.63 60.69 19.14 68.99 33.52Z",
        ]
    )
    + around(main("M64 57L87.48 61.99C91 57 89.23 50.71 81.98 48.23Z"), 4, 64, 57)
    + hole(disc(64, 57, 7))
    + flat(disc(64, 57, 4), "emblem"),
    # Bubblebrew: cauldron on feet with bubbles
    "Dice_4": cream(("M46 86L41 95M82 86L87 95", 9), "M40 48C20 62 28 92 64 92C100 92 108 62 88 48Z")
    + cream(box(32, 40, 64, 12, 6))
    + cream(disc(55, 27, 8))
    + cream(disc(74, 24, 5))
    + main("M37 66C36 78 44 85 56 87C48 81 44 74 45 66Z"),
    # Frostflake: snowflake
    "Dice_5": cream(
        ("M64 94L64 20M31.96 75.5L96.04 38.5M31.96 38.5L96.04 75.5", 9),
        (
            "M52.97 84.62L64 76L75.03 84.62M34.56 61.26L47.55 66.5L45.6 80.36M45.6 33.64L47.55 47.5L34.56 52.74"
            "M75.03 29.38L64 38L52.97 29.38M93.44 52.74L80.45 47.5L82.4 33.64M82.4 80.36L80.45 66.5L93.44 61.26",
            8,
        ),
    ),
    # Slingshot
    "Dice_6": lit(("M40 30C44 46 56 50 64 50C72 50 84 46 88 30", 6))
    + cream(("M64 90V70C48 66 40 52 40 28M64 70C80 66 88 52 88 28", 14))
    + cut("M33 37H47M81 37H95", 4),
    # Twin Cherry: pair of cherries
    "Dice_7": cream(("M45 66C48 46 58 34 72 25C76 38 82 48 84 60", 7))
    + cream("M70 24C78 15 92 17 98 28C88 34 76 33 70 24Z")
    + cream(disc(44, 76, 17))
    + cream(disc(84, 73, 17))
    + main("M33 79C34 87 42 91 50 88C42 88 37 84 33 79ZM73 76C74 84 82 88 90 85C82 85 77 81 73 76Z"),
    # Lucky Shoe: horseshoe
    "Dice_8": cream(("M46 86C28 62 32 30 64 30C96 30 100 62 82 86", 18), ("M40 88H50M78 88H88", 14))
    + cut("M42 72V72M38 54V54M46 38V38M86 72V72M90 54V54M82 38V38M64 30V30", 6.5),
    # Padlock
    "Dice_9": cream(("M46 54V42C46 18 82 18 82 42V54", 11))
    + cream(box(32, 51, 64, 44, 12))
    + hole(disc(64, 68, 7))
    + cut("M64 70V82", 7),
    # Firefly Jar
    "Dice_10": cream(box(34, 36, 60, 59, 18)) + cream(box(40, 21, 48, 15, 6)) + main(sparkle(64, 66, 24, 0.2)),
    # Metronome: its arm to one side
    "Dice_11": cream("M52 30H76L94 93H34Z")
    + main("M41 76H87L90 88H38Z")
    + cream(("M62 74L92 22", 7))
    + cream("M78 36L90 43L85 52L73 45Z"),
    # Pricklepot: potted cactus
    "Dice_12": cream(("M62 58H40V42M66 50H89V34", 12), ("M64 74V33", 22))
    + cream("M42 74H86L80 95H48Z")
    + cut("M60 38V38M68 48V48M60 58V58", 5),
    # Keen Lens: magnifying glass
    "Dice_13": cream(("M76 69L92 87", 15))
    + cream(disc(55, 47, 29))
    + main(disc(55, 47, 18.5))
    + stroke("M44 46C45 40 49 37 54 36", 6, "#FFF"),
    # Clover: four leaves
    "Dice_14": cream(("M64 56C66 76 72 86 84 92", 8))
    + cream(
        *[
            "M64 54C40 62 26 54 28 42C29 34 36 32 42 34C40 28 42 21 50 20C62 18 70 32 64 54Z",
            "M64 54C88 62 102 54 100 42C99 34 92 32 86 34C88 28 86 21 78 20C66 18 58 32 64 54Z",
            "M64 54C88 46 102 54 100 66C99 74 92 76 86 74C88 80 86 87 78 88C66 90 58 76 64 54Z",
            "M64 54C40 46 26 54 28 66C29 74 36 76 42 74C40 80 42 87 50 88C62 90 70 76 64 54Z",
        ]
    )
    + cut("M53 44L46 37M75 44L82 37M53 64L46 71M75 64L82 71", 4),
    # Piggy Bank
    "Dice_15": cream(
        ("M46 80V90M78 80V90", 13),
        ("M31 54C25 54 24 47 28 45", 6),
        "M60 32C72 32 80 35 85 41L96 34L95 49C98 52 98 53 102 54V70L93 72C86 80 74 84 60 84C40 84 29 73 29 58C29 43 40 32 60 32Z",
    )
    + cut("M50 42H66", 6)
    + hole(disc(85, 56, 4))
    + main("M34 66C40 78 54 80 68 78C56 82 36 82 34 66Z"),
    # Gift Box
    "Dice_16": cream(("M64 40C54 20 34 20 38 32C40 40 54 40 64 40C74 40 88 40 90 32C94 20 74 20 64 40Z", 8))
    + cream(box(36, 56, 56, 39, 5))
    + cream(box(29, 42, 70, 17, 6))
    + main("M56 42H72V95H56Z")
    + cut("M55 42V95M73 42V95", 3.5),
    # Waltz: two joined notes
    "Dice_17": cream(
        ("M52 80V36L92 27V70", 8),
        "M48 26L96 15V36L48 47Z",
        "M52 81C54 92 44 97 36 94C26 90 28 76 42 74C48 73 52 76 52 81Z",
        "M92 71C94 82 84 87 76 84C66 80 68 66 82 64C88 63 92 66 92 71Z",
    ),
    # Snip: open scissors
    "Dice_18": cream(("M50 74L86 20M78 74L42 20", 11))
    + cream((disc(43, 83, 10), 8))
    + cream((disc(85, 83, 10), 8))
    + hole(disc(64, 53, 4)),
    # Boomerang
    "Dice_19": cream(
        "M26 82C30 52 42 24 58 22C78 20 98 46 104 72C106 84 92 86 87 76C78 58 66 48 59 50C52 52 48 70 44 86C41 97 24 95 26 82Z"
    )
    + main("M29 72L47 75L45 83L27.500 80ZM101 61L84 69L88 77L104 70Z"),
    # Lighthouse with a short beam
    "Dice_44": cream("M58 40L104 20V58Z")
    + cream("M40 50H66L74 96H32Z")
    + cream(box(35, 36, 36, 14, 3))
    + cream("M33 36C36 16 70 16 73 36Z")
    + main("M37.500 62H68.500L70.500 75H35.500Z")
    + cut("M53 96V88", 9),
    # Puzzle: jigsaw piece
    "Dice_21": cream(
        "M34 40H52C46 30 50 20 60 20C70 20 74 30 68 40H86V57C96 51 104 56 104 65C104 74 96 79 86 73V94H68C74 84 68 78 60 78C52 78 46 84 52 94H34V73C44 79 50 73 50 65C50 57 44 51 34 57Z"
    ),
    # Puffcap: broad mushroom
    "Dice_22": cream("M52 58H76C74 72 78 82 82 90C76 97 52 97 46 90C50 82 54 72 52 58Z")
    + cream("M26 62C24 36 44 22 64 22C84 22 104 36 102 62C90 70 38 70 26 62Z")
    + main(disc(46, 49, 7) + disc(68, 38, 8.5) + disc(87, 53, 6)),
    # Stormcloud: cloud with a bolt
    "Dice_23": cream("M66 62L48 82H60L56 98L80 76H67L72 62Z")
    + cream(
        "M42 64C28 64 24 54 26 46C28 38 35 36 40 37C42 25 52 19 62 20C72 21 78 27 80 34C92 31 102 39 102 50C102 59 96 64 86 64Z"
    ),
    # Slurp: cup with a bent straw
    "Dice_24": cream(("M66 44L72 22L90 20", 8))
    + cream("M42 52H86L80 95H48Z")
    + cream(box(36, 42, 56, 13, 6))
    + main("M45 66H83L81.500 79H46.500Z"),
    # Moonflower: a closed bud, and wide open
    "Dice_43": cream(("M64 58C65 72 63 84 62 95", 9), "M62 92C76 94 90 88 94 72C78 70 66 78 62 92Z")
    + cream("M64 18C74 26 86 36 84 50C82 62 74 66 64 66C54 66 46 62 44 50C42 36 54 26 64 18Z")
    + cut("M64 18C56 32 56 48 64 64M64 18C72 32 72 48 64 64", 4),
    "Dice_43_1": petals(8, cream("M64 50C52 42 52 26 64 18C76 26 76 42 64 50Z"), 64, 57)
    + cream(disc(64, 57, 12))
    + main(disc(64, 57, 9)),
    # Masquerade: eye mask
    "Dice_26": cream(
        "M24 34C38 38 54 40 64 46C74 40 90 38 104 34C106 58 98 80 80 80C70 80 68 68 64 68C60 68 58 80 48 80C30 80 22 58 24 34Z"
    )
    + hole("M36 56C42 48 52 50 56 60C48 66 40 64 36 56ZM92 56C86 48 76 50 72 60C80 66 88 64 92 56Z"),
    # Tiny Train
    "Dice_27": cream("M36 34L32 22H56L52 34V46H70V26H100V36H96V78H30V58C30 50 34 46 36 46Z")
    + main("M78 36H89V50H78Z")
    + cream(disc(44, 82, 12))
    + cream(disc(80, 80, 14))
    + hole(disc(44, 82, 4) + disc(80, 80, 4)),
    # Paper Dart
    "Dice_28": cream("M24 52L104 22L78 92L58 74L46 90L44 66Z")
    + main("M44 66L90 34L58 74L46 90Z")
    + cut("M44 66L98 27M58 74L98 27", 3.5),
    # Skyrocket
    "Dice_29": turned(
        cream(("M64 70V106", 8)) + cream("M50 78V34H78V78Z") + cream("M64 6L84 36H44Z") + main("M50 50H78V64H50Z"),
        36,
        64,
        57,
    ),
    # Fizzbomb
    "Dice_30": cream(("M74 36C78 24 86 22 92 28", 7))
    + lit(star(95, 27, 10, 6, 0.5))
    + cream("M66 30L84 41L78 52L60 42Z")
    + cream(disc(58, 67, 28))
    + stroke("M42 64C43 56 48 51 55 50", 6, "main"),
    # Honeypot
    "Dice_31": cream("M42 38C12 54 20 96 46 96H82C108 96 116 54 86 38Z")
    + cream(box(34, 26, 60, 14, 7))
    + main(
        "M40 43H88C97 49 102 56 102 63C98 70 89 68 88 60C86 54 79 54 78 62V72C77 80 67 80 66 72V63C65 56 57 56 56 62C54 69 44 69 42 62C40 57 32 62 27 60C28 53 32 47 40 43Z"
    ),
    # Musical Chair
    "Dice_32": cream(("M43 92V26M85 92V26", 11))
    + cream("M38 22C50 15 78 15 90 22V44C78 38 50 38 38 44Z")
    + cream(box(32, 58, 64, 16, 6)),
    # Tin Sword
    "Dice_33": turned(
        cream(("M64 82V98", 10))
        + cream("M51 72V22L64 6L77 22V72Z")
        + cream(box(38, 70, 52, 12, 6))
        + main("M61 20L64 16L67 20V66H61Z"),
        42,
        64,
        56,
    ),
    # Lullaby: moon with a star
    "Dice_34": cream(
        "M72 20C58 17 30 28 30 58C30 82 50 95 68 94C82 93 93 85 97 74C80 80 58 74 56 52C55 38 62 26 72 20Z",
        "M84 28L88.41 35.93L97.31 37.67L91.13 44.32L92.23 53.33L84 49.5L75.77 53.33L76.87 44.32L70.69 37.67L79.59 35.93Z",
    ),
    # Anchor
    "Dice_35": cream(
        ("M64 44V88M46 48H82", 10),
        ("M33 68C36 84 48 91 64 91C80 91 92 84 95 68", 11),
        "M24 74L34 58L46 72Z",
        "M104 74L94 58L82 72Z",
    )
    + cream((disc(64, 30, 8), 8)),
    # Snow Globe
    "Dice_36": cream(box(30, 84, 68, 12, 4), box(40, 72, 48, 16, 2))
    + cream(disc(64, 50, 29))
    + main("M64 29L76 47H71L81 64H69V70H59V64H47L57 47H52Z"),
    # Wonder Egg
    "Dice_37": cream("M64 18C82 18 94 44 94 62C94 82 82 95 64 95C46 95 34 82 34 62C34 44 46 18 64 18Z")
    + cut("M34 58L45 50L54 63L64 50L74 63L83 50L94 58", 5.5),
    # Top Hat
    "Dice_38": cream("M38 26C50 20 78 20 90 26L84 80H44Z")
    + main("M41.200 58C54 64 74 64 86.800 58L85 74H43Z")
    + cream("M24 74C36 82 92 82 104 74C108 88 88 95 64 95C40 95 20 88 24 74Z"),
    # Candelabra
    "Dice_39": cream(("M36 56C36 76 92 76 92 56M64 56V88", 8), "M44 95C46 86 82 86 84 95Z")
    + cream(box(29, 48, 14, 12, 2), box(57, 44, 14, 14, 2), box(85, 48, 14, 12, 2))
    + lit(flame(36, 46, 21), flame(64, 41, 24), flame(92, 46, 21)),
    # Magpie with a star in its beak
    "Dice_40": cream("M22 92L48 56C54 40 66 30 78 32C88 33 94 40 92 50C90 70 74 82 56 80L32 98Z")
    + cream("M52 58C60 48 72 50 78 58C70 70 58 72 48 70Z")
    + lit(star(99, 38, 10))
    + hole(disc(81, 43, 3.8)),
    # Yo-yo
    "Dice_41": cream(("M64 44C64 34 48 32 50 24C52 16 72 16 74 24C76 32 64 34 64 44", 6))
    + cream(disc(64, 68, 27))
    + main(disc(64, 68, 16))
    + flat(disc(64, 68, 6.5), "emblem"),
    # Dandelion clock
    "Dice_42": cream(("M64 50C63 70 64 84 58 96", 7))
    + cream(
        *[(ray(i * 36, 10, 28, 64, 48), 4) for i in range(10)],
        *[(ray(i * 36, 29, 29.1, 64, 48), 11) for i in range(10)],
        disc(64, 48, 9),
    )
    + main(disc(64, 48, 6)),
    # Night Mail: sealed envelope
    "Dice_25": cream(box(26, 32, 76, 54, 7))
    + cut("M29 36L64 62L99 36M29 83L50 62M99 83L78 62", 4.5)
    + lit(disc(64, 60, 9)),
    # Whirligig: standing still, tilted, a whirlwind
    "Dice_20": cream(("M64 22V42", 11))
    + cream("M30 46C30 36 98 36 98 46C98 64 78 74 68 93C66 97 62 97 60 93C50 74 30 64 30 46Z")
    + main("M33 56C46 64 82 64 95 56C92 62 88 66 84 70C72 74 56 74 44 70C40 66 36 62 33 56Z"),
    "Dice_20_1": cream(("M26 70C22 86 58 92 92 76", 7))
    + turned(
        cream(("M64 18V36", 11))
        + cream("M32 42C32 32 96 32 96 42C96 58 78 68 68 85C66 89 62 89 60 85C50 68 32 58 32 42Z")
        + main("M35 52C48 60 80 60 93 52C90 58 86 62 82 65C72 69 56 69 46 65C42 62 38 58 35 52Z"),
        20,
        64,
        57,
    ),
    "Dice_20_2": cream(
        ("M32 28C46 38 82 38 96 28", 15),
        ("M40 49C52 56 76 56 88 47", 13),
        ("M50 67C58 72 72 72 80 66", 11),
        ("M60 83C64 86 70 86 76 92", 9),
    ),
    # Balloon with a curled string
    "Dice_45": cream(("M64 72C74 78 54 84 64 96", 6))
    + cream("M64 16C82 16 92 28 92 42C92 58 76 72 64 72C52 72 36 58 36 42C36 28 46 16 64 16Z", "M56 78L64 68L72 78Z")
    + stroke("M46 42C46 34 51 28 58 27", 6, "main"),
    # Moonbow: drawn bow with its arrow
    "Dice_46": cream(("M62 20L36 57L62 94", 4))
    + cream(("M60 20C94 30 94 84 60 94", 11))
    + cream(("M34 57H92", 7), "M88 44L106 57L88 70Z", "M24 47H38L44 57L38 67H24L30 57Z"),
    # Drumroll
    "Dice_47": cream(("M42 28L70 50M86 28L58 50", 9))
    + cream("M30 56V83C30 99 98 99 98 83V56Z")
    + main("M33 66L47 88L64 73L81 88L95 66V82C94 93 34 93 33 82Z")
    + cream(disc(64, 56, 34, 11)),
    # Tea Party: teapot, and with a steaming star
    "Dice_49": cream(("M88 50C104 46 104 74 86 76", 8), ("M42 70C30 70 34 50 24 48", 10))
    + cream("M40 44H88C98 60 96 92 64 92C32 92 30 60 40 44Z")
    + cream(disc(64, 27, 6.5))
    + cream("M42 45C44 32 84 32 86 45Z")
    + main("M41 66C42 78 50 85 60 86C52 81 48 74 48 66Z"),
    "Dice_49_1": moved(
        cream(("M88 50C104 46 104 74 86 76", 8), ("M42 70C30 70 34 50 24 48", 10))
        + cream("M40 44H88C98 60 96 92 64 92C32 92 30 60 40 44Z")
        + cream("M42 45C44 36 84 36 86 45Z")
        + main("M41 66C42 78 50 85 60 86C52 81 48 74 48 66Z"),
        0,
        4,
    )
    + lit(star(64, 26, 14)),
    # Silk Fan
    "Dice_48": cream("M64 94L22 58C30 32 46 22 64 22C82 22 98 32 106 58Z")
    + main("M40 72C46 58 54 54 64 54C74 54 82 58 88 72L64 92Z")
    + cut("M64 90L41 32M64 90L64 24M64 90L87 32M64 90L27 50M64 90L101 50", 3.5)
    + cream(disc(64, 90, 5)),
    # Big Mallet
    "Dice_50": turned(
        cream(("M64 52V102", 11)) + cream(box(32, 16, 64, 38, 8)) + main("M42 16H50V54H42ZM78 16H86V54H78Z"), 35, 64, 57
    ),
    # Comet
    "Dice_51": cream(
        "M38 54C58 48 80 40 102 26C96 38 92 42 86 48C92 48 96 48 102 46C94 56 88 60 82 64C86 66 90 66 96 66C84 77 72 84 58 90Z"
    )
    + cream(star(48, 71, 25)),
    # Jack-in-a-Box
    "Dice_52": cream(("M52 80L76 73L52 66L74 59", 7))
    + cream(box(32, 76, 64, 20, 4))
    + main("M59 77H69V95H59Z")
    + cream("M47 40C44 20 74 12 94 30C84 28 80 32 81 40Z", disc(95, 31, 6))
    + main("M47 38C46 20 72 16 90 28C82 28 79 32 80 38Z")
    + cream(disc(64, 43, 15))
    + hole(disc(58, 42, 3) + disc(70, 42, 3))
    + cut("M58 49C61 52 67 52 70 49", 3),
    # Royal Hive
    "Dice_53": cream(("M56 27H72", 17), ("M46 45H82", 18), ("M39 64H89", 19), ("M37 84H91", 18))
    + cut("M48 36H80M38 54.500H90M32 74H96", 4)
    + hole("M54 93V82C54 70 74 70 74 82V93Z"),
    # Carousel horse on its pole
    "Dice_54": cream(("M56 16V98", 6))
    + cream(
        ("M40 70L28 78L34 88M52 72L46 84M76 70L90 74L86 86", 9),
        ("M34 56C24 58 22 68 24 76", 8),
        "M36 50C46 44 58 50 66 46C70 34 76 24 88 22L92 16L96 27C100 34 104 40 104 46C102 52 94 52 90 46C86 48 88 62 82 72C74 80 44 80 36 72C30 66 30 54 36 50Z",
    )
    + main("M48 48H66V62C60 68 54 68 48 62Z")
    + hole(disc(92, 33, 3)),
    # Dawnblade: two crossed swords
    "Dice_55": both(
        turned(
            cream(("M64 84V100", 9)) + cream("M56 74V14L64 4L72 14V74Z") + cream(box(46, 72, 36, 10, 5)), 45, 64, 57
        ),
        64,
    ),
    # Dreamcatcher
    "Dice_56": cream(
        ("M42 62V78M64 66V84M86 62V78", 5),
        "M42 68C51 75 49 88 42 94C35 88 33 75 42 68Z",
        "M64 74C73 81 71 92 64 99C57 92 55 81 64 74Z",
        "M86 68C95 75 93 88 86 94C79 88 77 75 86 68Z",
    )
    + cream((disc(64, 44, 21), 9))
    + cream(sparkle(64, 44, 17, 0.24)),
    # Old Helm: ship's wheel
    "Dice_57": cream(*[(ray(i * 45, 0, 37), 8) for i in range(8)], (disc(64, 57, 22), 9))
    + cream(disc(64, 57, 10))
    + main(disc(64, 57, 5.5)),
    # Old Winter: snowman with a scarf
    "Dice_58": cream(("M40 62L26 50M88 62L102 50", 7))
    + cream(disc(64, 74, 23))
    + cream(disc(64, 36, 18))
    + lit("M48 48C56 56 72 56 80 48L84 55C80 58 78 59 76 60L80 74L70 76L67 62C58 63 50 60 44 55Z")
    + hole(disc(57, 33, 3) + disc(71, 33, 3))
    + hole("M62 38L76 42L62 44Z"),
    # Hatchling: chick in half an eggshell
    "Dice_59": cream(("M62 24C60 18 66 14 70 18", 5))
    + cream("M64 22C80 22 88 34 88 48V68H40V48C40 34 48 22 64 22Z")
    + hole(disc(54, 43, 4) + disc(74, 43, 4))
    + main("M56 49H72L64 58Z")
    + cream("M30 60L42 70L53 58L64 70L75 58L86 70L98 60C98 84 84 96 64 96C44 96 30 84 30 60Z"),
    # White Rabbit
    "Dice_60": cream(
        "M46 58C34 44 36 14 46 14C56 14 60 38 60 54Z", "M82 58C94 44 92 14 82 14C72 14 68 38 68 54Z", disc(64, 72, 24)
    )
    + main("M47 46C43 36 44 24 47 24C50 24 53 36 53 46ZM81 46C85 36 84 24 81 24C78 24 75 36 75 46Z")
    + hole(disc(54, 70, 4) + disc(74, 70, 4) + disc(64, 79, 4.5, 3.5)),
    # Chandelier
    "Dice_61": cream((disc(64, 27, 5), 6), ("M64 34V84M28 62C28 88 100 88 100 62", 9), disc(64, 90, 7))
    + cream(box(20, 57, 16, 9, 3), box(92, 57, 16, 9, 3))
    + cream(box(40, 68, 12, 10, 2), box(76, 68, 12, 10, 2))
    + lit(flame(28, 55, 22), flame(100, 55, 22))
    + lit(flame(46, 66, 18), flame(82, 66, 18)),
    # Sly Fox
    "Dice_62": cream(
        "M28 18L52 34C60 31 68 31 76 34L100 18C102 36 100 46 104 58C92 62 84 72 64 95C44 72 36 62 24 58C28 46 26 36 28 18Z"
    )
    + main("M24 58C40 56 52 62 58 76L64 95C44 72 36 62 24 58ZM104 58C88 56 76 62 70 76L64 95C84 72 92 62 104 58Z")
    + hole(disc(50, 55, 4.5) + disc(78, 55, 4.5) + disc(64, 91, 6)),
    # Little Orbit: ringed planet
    "Dice_63": turned(
        cream((disc(64, 57, 40, 12), 8))
        + cream(disc(64, 57, 25))
        + main("M40 48C50 54 78 54 88 48C90 52 90 56 89 60C78 64 50 64 39 60C38 56 38 52 40 48Z")
        + cream(("M27 52C16 72 112 72 101 52", 8)),
        -24,
        64,
        57,
    ),
    # Quillback: hedgehog
    "Dice_64": cream(("M44 84V91M80 84V91", 10))
    + cream(
        "M26 84L20 72L30 68L24 54L36 52L34 38L47 40L50 28L61 36L70 27L76 38L86 36V50C94 57 98 66 106 72C106 80 98 82 88 84Z"
    )
    + cream("M64 84C60 66 70 54 84 52C92 58 98 66 106 72C106 80 98 82 88 84Z")
    + hole(disc(84, 66, 4) + disc(104, 73, 4.5)),
    # Circus Cannon
    "Dice_65": cream("M34 72C24 62 30 48 42 46L84 24L102 53L60 76C52 82 42 80 34 72Z")
    + cream("M80 21L88 17L108 50L100 55Z")
    + main("M60 36.500L68 32.500L85 62.500L77 66.500Z")
    + cream(disc(56, 78, 17))
    + hole(disc(56, 78, 6)),
    # Airship
    "Dice_67": cream("M40 40L22 24V46L34 52ZM40 56L22 72V50Z")
    + cream(("M54 62L58 82M86 62L82 82", 5), box(52, 76, 36, 17, 7))
    + cream("M26 48C34 28 54 22 72 22C92 22 106 34 106 48C106 62 92 74 72 74C54 74 34 68 26 48Z")
    + cut("M58 24C50 38 50 58 58 72M84 24C92 38 92 58 84 72", 4.5)
    + main("M59 26C67 24 75 24 83 26C90 40 90 56 83 70C75 72 67 72 59 70C52 56 52 40 59 26Z"),
    # Star Quiver
    "Dice_68": turned(
        cream(
            ("M50 52V26M64 52V20M78 52V26", 5),
            "M44 34V16L50 10L56 16V34ZM58 28V10L64 4L70 10V28ZM72 34V16L78 10L84 16V34Z",
        )
        + cream("M44 46H84L80 98C76 106 52 106 48 98Z")
        + main(star(64, 74, 13)),
        26,
        64,
        57,
    ),
    # Fanfare: trumpet with a flag
    "Dice_69": turned(
        lit("M44 56H74V92L59 80L44 92Z")
        + cream(("M26 50H82", 9), "M74 44C88 44 94 36 102 26V74C94 64 88 56 74 56Z")
        + cream(box(20, 42, 9, 16, 3))
        + cream(("M46 46V34M58 46V34", 6)),
        -16,
        64,
        57,
    ),
    # Peacock
    "Dice_71": moved(
        petals(7, cream("M64 84C52 54 50 30 64 18C78 30 76 54 64 84Z") + main(disc(64, 34, 6)), 64, 84, -75, 25)
        + cream(
            "M64 44C72 44 75 51 73 58C72 66 82 74 80 84C78 94 72 97 64 97C56 97 50 94 48 84C46 74 56 66 55 58C53 51 56 44 64 44Z"
        )
        + hole(disc(60, 54, 3) + disc(68, 54, 3))
        + hole("M60 60H68L64 66Z"),
        12,
        15,
        0.82,
    ),
    # Falling Anvil
    "Dice_72": cream("M42 34H104V48C92 50 84 56 82 66L92 82V92H42V82L54 66C52 58 46 54 38 52C30 50 24 46 22 38H42Z")
    + main("M47 83H87V88H47Z"),
    # Night Warden: key ring
    "Dice_73": "".join(turned(cream(("M64 48V92M64 90H73M64 78H73", 7)), angle, 64, 40) for angle in (38, -38, 0))
    + cream((disc(64, 36, 17), 9)),
    # Ironbelly: round stove
    "Dice_74": cream(("M74 40V22H92", 13))
    + cream(("M44 86L38 95M84 86L90 95", 9))
    + cream(disc(64, 62, 29))
    + hole(box(46, 52, 36, 24, 8))
    + main(flame(64, 74, 20) + flame(54, 74, 13) + flame(74, 74, 13)),
    # Midnight Bell
    "Dice_75": cream((disc(64, 24, 6), 6))
    + cream(disc(64, 86, 10))
    + cream("M64 30C84 30 88 46 88 60C88 70 94 74 98 84H30C34 74 40 70 40 60C40 46 44 30 64 30Z")
    + main("M36 75H92L95 81H33Z"),
    # Wishing Well
    "Dice_76": cream(("M40 62V40M88 62V40", 8))
    + cream("M64 17L104 44H24Z")
    + cream(("M64 44V56", 4), "M56 54H72L70 64H58Z")
    + cream("M32 64H96L91 95H37Z")
    + cut("M35 79H93M54 64V79M76 64V79M64 79V95", 4),
    # Soft Paw
    "Dice_77": cream("M64 54C78 54 92 70 88 84C85 96 74 90 64 90C54 90 43 96 40 84C36 70 50 54 64 54Z")
    + cream(disc(33, 54, 9, 11))
    + cream(disc(95, 54, 9, 11))
    + cream(disc(51, 33, 10, 13))
    + cream(disc(77, 33, 10, 13)),
    # Lucky Cat: one paw raised
    "Dice_78": cream(("M88 72C104 74 104 56 96 50", 8))
    + cream("M42 60C30 74 34 96 46 96H82C94 96 96 74 84 60Z")
    + cream(("M42 66C28 62 26 46 30 36", 13))
    + cream(
        "M42 46C40 34 40 24 42 16L56 24C62 22 68 22 74 24L88 16C90 24 90 34 88 46C86 60 76 64 65 64C54 64 44 60 42 46Z"
    )
    + hole(disc(56, 42, 3.8) + disc(74, 42, 3.8))
    + main("M48 66C58 72 72 72 82 66L84 73C72 79 58 79 46 73Z"),
}
def toy(colour, emblem):
    """A die's projectile: its emblem, small and in the die's colour."""
    light, main, dark = RAMPS[colour][:3]
    fills = (
        f'<linearGradient id="emblem" gradientUnits="userSpaceOnUse" x1="0" y1="18" x2="0" y2="98"><stop stop-color="{mix(light, "#FFFFFF", .35)}"/>'
        f'<stop offset=".5" stop-color="{main}"/><stop offset="1" stop-color="{mix(main, dark)}"/></linearGradient>\n'
        '<linearGradient id="main" gradientUnits="userSpaceOnUse"><stop stop-color="#FFF7E4"/></linearGradient>\n'
        '<linearGradient id="tint" gradientUnits="userSpaceOnUse"><stop stop-color="#FFF3A0"/></linearGradient>\n'
    )
    return svg(48, 48, f'<g color="{INK}" transform="translate(24 24) scale(.52) translate(-64 -57)">\n{emblem}</g>\n', fills)


COLOURS = {"Dice_49_1": "violet"}  # a form that changes its colour


def kinds():
    with open(Path(__file__).resolve().parents[1] / "tables/dice_kinds.tsv") as lines:
        return list(csv.DictReader(lines, delimiter="\t"))


def pictures():
    looks = {}
    for number, kind in enumerate(kinds(), 2):
        if kind["colour"] not in RAMPS:
            sys.exit(f"content/tables/dice_kinds.tsv:{number}: there is no colour \"{kind['colour']}\"")
        looks.setdefault(
            kind["icon"], (kind["colour"], int(kind["grade"]))
        )  # if kinds share a picture, the first one decides
    for name, emblem in EMBLEMS.items():
        colour, grade = looks["_".join(name.split("_")[:2])]
        yield name, die(COLOURS.get(name, colour), grade, emblem)
        yield name.replace("Dice", "Toy"), toy(COLOURS.get(name, colour), emblem)


if __name__ == "__main__":
    save(dict(pictures()))
