"""Bosses, monsters' steps, bonus monsters, guardians, star rows and some scenery. The rest of the atlas is drawn by hand.

Each monster has a simple body, one prop and amber eyes. Guardians are lanterns.
"""
import random
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

HAND_DRAWN = Path(__file__).resolve().parent / "Battle"


# Animated pictures contain named groups: "left" and "right" for feet, "wing", and "body" for everything except the shadow.
# A pose moves these groups.


def part(name, piece):
    return f'<g class="{name}">\n{piece}</g>\n'


def legs(piece, middle):
    return part("left", piece) + part("right", mirrored(piece, middle))


def posed(picture, **parts):
    for name, move in parts.items():
        picture = picture.replace(f'<g class="{name}">', f'<g class="{name}" transform="{move}">')
    return picture


def sized(x, y, across, up):
    """A transform that scales around a point."""
    return f"translate({x} {y}) scale({across} {up}) translate({-x} {-y})"


def waddle(x, y, lift=11, tilt=8):
    """Lifts one foot, then the other. The body leans towards the foot on the ground."""
    weight = sized(x, y, 0.97, 0.95)
    return (
        dict(left=f"translate(0 {-lift})", body=f"rotate({tilt} {x} {y}) {weight}"),
        dict(right=f"translate(0 {-lift})", body=f"rotate({-tilt} {x} {y}) {weight}"),
    )


def flap(x, y, body=5):
    """Moves the body down when the wings go up, and up when they go down."""
    return (
        dict(wing=f"rotate(20 {x} {y})", body=f"translate(0 {body / 2})"),
        dict(wing=f"rotate(-16 {x} {y}) " + sized(x, y, 0.78, 1), body=f"translate(0 {-body})"),
    )


def crawl(x, y):
    return dict(body=sized(x, y, 1.03, 0.86)), dict(body=sized(x, y, 0.88, 1.05))


OPEN_EYE = re.compile(
    r'<(?:circle|ellipse)[^>]*/>\s*<(?:circle|ellipse) cx="([\d.]+)" cy="([\d.]+)" rx?="([\d.]+)"[^>]*url\(#[\w-]*eye\)"/>'
    r"\s*<ellipse[^>]*/>\s*<circle[^>]*/>"
)


def hurt(picture, x, y):
    """Shuts the eyes and pushes the body down."""

    def shut(found):
        cx, cy, r = map(float, found.groups())
        side = 1 if cx < x else -1
        lid = f"M{cx - side * r * .7:.4g} {cy - r * .7:.4g}L{cx + side * r * .6:.4g} {cy:g}L{cx - side * r * .7:.4g} {cy + r * .7:.4g}"
        return flat(disc(cx, cy, r + 4), INK) + stroke(lid, round(r * 0.42, 1), "#FFE86E")

    return posed(OPEN_EYE.sub(shut, picture), body=sized(x, y, 1.03, 0.88), pupil="scale(0)")


def moving(name, picture, gait, x, y):
    """Returns a monster's pictures: standing, its two steps, and being hit."""
    first, second = gait
    return {
        name: picture,
        name + "_step1": posed(picture, **first),
        name + "_step2": posed(picture, **second),
        name + "_hurt": hurt(picture, x, y),
    }


def fang(x, y, size=8):
    return shape(f"M{x - size * .6:g} {y}L{x} {y + size * 1.6:g}L{x + size * .6:g} {y}Z", "#FFFBEF", 1.8)


def stomp():
    """A boss with a street lamp as a club."""
    foot = shape("M26 178C18 178 16 170 18 162C22 142 72 142 76 162C78 170 76 178 68 178Z", "teal", 5.5) + "".join(
        shape(f"M{x} 179C{x} 166 {x + 14} 166 {x + 14} 179Z", "horn", 2) for x in (24, 40, 56)
    )
    return (
        feet(96, 178, 84, 12)
        + part("body", line("M167 56V132", 9, "steel")
        + shape("M153 54L149 28H185L181 54Z", "gold", 5)
        + shape("M145 29C149 12 185 12 189 29Z", "steel", 4.5)
        + stroke("M167 50V32", 3.5, "#9A4C0A")
        + shape(
            "M96 44C142 44 168 74 166 114C166 152 140 170 96 170C52 170 26 152 26 114C24 74 50 44 96 44Z",
            "teal-ball",
            6,
        )
        + flat(disc(96, 146, 46, 22), "#BDF7E2", 0.5)
        + both(stroke("M40 132C46 138 54 140 62 140", 5, "#0B5566", 0.5), 96)
        + both(
            shape("M60 58C46 60 36 52 34 40C46 36 62 40 70 50Z", "teal", 5)
            + flat("M54 53C47 52 43 48 42 44C49 44 56 46 60 50Z", "#FF9AD2", 0.8),
            96,
        )
        + shape("M74 52C76 36 86 38 88 44C92 32 102 34 104 44C110 36 118 40 118 52C106 58 86 58 74 52Z", "red", 4.5)
        + both(eye(66, 82, 14, 0.28) + shape("M44 66L86 78V67C74 58 56 58 44 66Z", "#0A8A8C", 3), 96)
        + shape("M58 110C58 92 134 92 134 110C134 128 118 134 96 134C74 134 58 128 58 110Z", "#A9F2DC", 5)
        + both(flat(disc(84, 122, 4, 5), INK), 96)
        + shape("M82 112C84 94 90 78 96 66C102 78 108 94 110 112C104 118 88 118 82 112Z", "horn", 5)
        + stroke("M87 104C92 107 100 107 105 104M90 92C94 94 98 94 102 92", 4, "#A8603A")
        + legs(foot, 96)
        + shape(disc(168, 122, 18, 17), "teal-ball", 5.5)
        + shape(disc(28, 128, 19, 18), "teal-ball", 5.5)
        + stroke("M162 116V128M172 114V128M24 122V134M34 122V134", 4, "#0B5566", 0.6))
    )


def rustblade():
    return (
        feet(96, 178, 78, 12)
        + part("body", line("M164 26V140", 15, "silver")
        + flat("M164 12L156 30H172Z", "#FFF")
        + stroke("M164 12L156 30M164 12L172 30", 5)
        + legs(shape("M46 158C34 158 28 168 30 177H80C82 166 74 158 62 158Z", "night", 5), 96)
        + shape(
            "M96 92C142 92 156 114 154 142C152 164 128 172 96 172C64 172 40 164 38 142C36 114 50 92 96 92Z",
            "steel-ball",
            6,
        )
        + stroke("M96 112V168M44 140C62 152 130 152 148 140", 5, "#333F72")
        + shape("M92 30C78 4 118 -4 154 16C142 18 142 26 152 38C132 34 116 34 104 36Z", "red", 5)
        + shape(
            "M44 94V66C44 36 68 24 96 24C124 24 148 36 148 66V94C148 108 122 114 96 114C70 114 44 108 44 94Z",
            "silver",
            6,
        )
        + flat("M44 88C60 102 132 102 148 88V94C148 108 122 114 96 114C70 114 44 108 44 94Z", "steel", 0.8)
        + flat("M52 58C66 50 126 50 140 58V84C126 92 66 92 52 84Z", INK)
        + both(eye(76, 70, 11, 0.25), 96)
        + both(flat("M54 52L94 64V54C82 48 66 48 54 52Z", "#9AA9D2"), 96)
        + stroke("M96 26V52M96 90V110", 7, "#566B9F")
        + both(flat(disc(76, 100, 3) + disc(64, 97, 3), INK), 96)
        + shine(56, 34, 1.2)
        + shape(box(144, 118, 40, 11, 5), "gold", 4)
        + shape(disc(164, 140, 15, 14), "steel-ball", 5)
        + shape("M8 112C24 112 32 106 40 100C48 106 56 112 72 112C74 142 58 162 40 170C22 162 6 142 8 112Z", "red", 5)
        + shape(
            "M41 118C43 127 54 131 54 142C54 151 48 156 40 156C32 156 26 151 26 142C26 136 30 133 31 128C34 130 36 131 37 134C40 130 42 124 41 118Z",
            "#7C1238",
            0,
        )
        + stroke("M24 154L56 122", 7, "#FFF7E4"))
    )


def glare():
    def stalk(x, y, r):
        return (
            line(f"M{96 + (x - 96) * .5:g} 70Q{96 + (x - 96) * .9:g} {y + 34} {x} {y + 6}", 11, "pink")
            + shape(disc(x, y, r + 5), "pink-ball", 4)
            + eye(x, y, r - 3, (96 - x) / 300)
        )

    return (
        feet(96, 180, 52, 8)
        + part("body", both(part("wing", stalk(24, 54, 12) + stalk(54, 24, 13)), 96)
        + stalk(96, 18, 14)
        + both(line("M62 148C58 160 64 166 58 174M82 158C80 168 86 170 84 178", 10, "pink-deep"), 96)
        + shape(disc(96, 104, 62, 58), "pink-ball", 6)
        + flat(
            "M36 116C46 150 74 160 96 160C118 160 146 150 156 116C152 148 128 162 96 162C64 162 40 148 36 116Z",
            "#77115F",
            0.5,
        )
        + both(flat(disc(48, 122, 6) + disc(58, 136, 4), "#FF9AD2", 0.7), 96)
        + eye(96, 90, 31, 0)
        + part(
            "pupil",
            flat(disc(96, 91, 13, 20), INK) + flat(disc(88, 78, 7), "#FFF") + flat(disc(107, 100, 3.5), "#FFF"),
        )
        + shape("M56 90C50 46 142 46 136 90C122 72 70 72 56 90Z", "pink", 4)
        + stroke("M46 82C47 74 50 68 55 62", 6, "#FFF", 0.85)
        + shape("M60 132C76 140 116 140 132 132C130 152 112 158 96 158C80 158 62 152 60 132Z", "#5A1147", 4)
        + both(fang(72, 136, 8) + fang(88, 138, 6), 96))
    )


def mumble():
    return (
        feet(96, 177, 80, 12)
        + part("body", line("M168 56V174", 8, "cocoa")
        + flat(disc(168, 34, 32), "lamp")
        + shape(disc(168, 34, 14), "ice-ball", 5)
        + line("M154 50C152 58 184 58 182 50", 5, "gold", 4)
        + shine(160, 27, 0.5)
        + shape("M96 78C134 82 156 146 166 170C142 180 50 180 26 170C36 146 58 82 96 78Z", "blue-ball", 6)
        + flat("M30 162C60 172 132 172 162 162L166 170C142 180 50 180 26 170Z", "gold")
        + flat(sparkle(54, 146, 9) + sparkle(136, 140, 8) + sparkle(44, 126, 5) + sparkle(118, 158, 5), "#FFE27A")
        + moved(
            shape(
                "M96 62C126 62 132 84 128 104C124 118 112 122 96 122C80 122 68 118 64 104C60 84 66 62 96 62Z",
                "violet-ball",
                5,
            )
            + both(eye(80, 94, 12.5, 0.25), 96)
            + both(stroke("M66 80L90 88", 7, "#9AA9D2"), 96)
            + shape(
                "M62 106C74 114 86 108 96 112C106 108 118 114 130 106C132 134 112 152 96 160C80 152 60 134 62 106Z",
                "silver",
                5,
            )
            + stroke("M82 126C84 136 88 142 92 148M110 126C108 136 106 138 103 144", 4, "#9AA9D2")
            + shape("M90 101C94 96 100 96 104 101C107 111 101 117 96 117C91 117 85 111 90 101Z", "violet", 3),
            0,
            11,
        )
        + mirrored(
            shape("M48 68C68 56 66 28 96 14C116 6 142 12 150 28C136 26 128 30 130 40C133 54 138 62 146 68Z", "blue", 6)
            + flat("M54 62C64 56 66 50 68 45C88 52 112 52 132 46C134 54 138 60 143 66Z", "gold"),
            96,
        )
        + shape("M24 70C34 56 62 64 96 64C130 64 158 56 168 70C166 86 128 86 96 86C64 86 26 86 24 70Z", "blue", 6)
        + stroke("M36 70C52 74 72 74 92 74", 4, "#8FB0FF")
        + shape(disc(160, 126, 14, 13), "violet-ball", 5)
        + shape(disc(42, 134, 14, 13), "violet-ball", 5))
    )


def portrait(body):
    """A boss's face in a disc, for the boss frame."""
    clip = '<clipPath id="disc"><circle cx="48" cy="48" r="46"/></clipPath>\n'
    return svg(
        96,
        96,
        f'<g clip-path="url(#disc)"><g transform="translate(48 48) scale(.62) translate(-96 -84)">\n{body}</g></g>\n',
        clip,
    )


def letter(grade, friendly):
    """A bonus monster: a letter with wings; its colour and its stars show the grade."""
    colour = ["steel", "green", "ice", "violet", "orange", "red"][grade - 1]
    paper, back = ("cream", "paper") if friendly else ("night", "night-deep")
    mouth = stroke("M56 78C59 83 69 83 72 78", 4.5) if friendly else stroke("M55 84C59 78 69 78 73 84", 4.5, "#FFE86E")
    stars = "".join(shape(star(64 + (i - (grade - 1) / 2) * 14, 107, 6.5), "gold", 3) for i in range(grade))
    return svg(
        128,
        128,
        feet(64, 118, 40, 7)
        + part("body", both(part("wing", shape("M28 62C14 62 4 50 4 34C14 38 18 34 20 28C26 36 32 40 38 50Z", colour, 5)), 64)
        + shape(box(20, 42, 88, 58, 11), back, 5)
        + shape("M23 46C40 34 88 34 105 46L74 70C68 75 60 75 54 70Z", paper, 3.5)
        + flat("M24 96L50 74L64 84L78 74L104 96Z", paper, 0.6)
        + both(eye(46, 62, 10, 0.2), 64)
        + mouth
        + shape("M64 18C72 18 78 24 78 32C78 40 72 45 64 45C56 45 50 40 50 32C50 24 56 18 64 18Z", colour + "-ball", 4)
        + shine(57, 25, 0.45)
        + stars),
    )


LANTERNS = {  # guardian: colour, and the light on its head
    "Ember": (
        "red",
        shape(
            "M66 2C68 15 84 20 84 34C84 44 76 49 64 49C52 49 44 44 44 34C44 27 49 23 51 16C55 19 57 21 58 25C63 18 66 10 66 2Z",
            "orange",
        ),
    ),
    "Gale": (
        "teal",
        line("M64 44C64 26 88 34 86 20C84 8 66 10 68 22M64 44C56 32 38 38 40 26C42 18 52 20 50 28", 9, "teal"),
    ),
    "Terra": ("cocoa", shape("M34 46L40 22L50 30L60 6L76 26L84 18L94 46Z", "cocoa")),
    "Volt": ("yellow", shape("M74 2L48 28H62L54 50L86 20H70L80 2Z", "yellow")),
    "Frost": ("ice", shape("M64 2L76 22L64 48L52 22ZM40 16L50 28L46 48L34 32ZM88 16L78 28L82 48L94 32Z", "ice")),
    "Lumen": ("gold", shape(star(64, 30, 29, 10, 0.68), "gold")),
    "Umbra": (
        "violet",
        shape("M34 8C34 30 48 40 64 40C80 40 94 30 94 8C104 34 90 54 64 54C38 54 24 34 34 8Z", "violet"),
    ),
    "Aegis": (
        "steel",
        shape("M36 10C50 12 58 8 64 3C70 8 78 12 92 10C94 32 82 46 64 52C46 46 34 32 36 10Z", "silver")
        + stroke("M64 14V40M50 24H78", 7, "#566B9F"),
    ),
    "Nova": ("pink", shape(sparkle(64, 27, 27, 0.2), "pink") + flat(sparkle(64, 27, 12, 0.2), "#FFF")),
}


def guardian(colour, flame):
    light = RAMPS[colour][0]
    return svg(
        128,
        144,
        moved(
            feet(64, 135, 46, 8)
            + flame
            + shape("M34 118H94L102 134H26Z", "steel", 5)
            + shape(
                "M64 42C94 42 104 58 102 82C100 106 88 122 64 122C40 122 28 106 26 82C24 58 34 42 64 42Z",
                colour + "-ball",
                5.5,
            )
            + shape(
                "M64 56C84 56 90 66 89 82C88 100 80 108 64 108C48 108 40 100 39 82C38 66 44 56 64 56Z",
                mix(light, "#FFFFFF", 0.6),
                3,
            )
            + flat(disc(64, 84, 22), "glow")
            + both(flat(disc(53, 80, 5, 7.5), INK) + flat(disc(51.5, 77, 2), "#FFF"), 64)
            + stroke("M57 93C60 97 68 97 71 93", 4)
            + both(flat(disc(44, 91, 4, 3), "#FF7364", 0.6), 64)
            + shape(box(38, 42, 52, 11, 5), "gold", 4)
            + shine(34, 62, 0.8),
            4,
            9,
            0.94,
        ),
    )


def star_row(count):
    """The stars along a die's lower edge, on the die's own canvas."""
    size, step = [(44, 0), (40, 30), (36, 27), (33, 25), (30, 22), (28, 19), (27, 17)][count - 1]
    body = re.search(r"</defs>\n(.*)</svg>", (HAND_DRAWN / "star.svg").read_text(), re.S).group(1)
    places = [(i - (count - 1) / 2) * step for i in range(count)]
    fill = linear("s", "#FFFBD0", "#FFD23F", "#F59A12") + "\n"
    return svg(
        128,
        144,
        "".join(
            moved(body, round(64 + dx - size / 2, 1), round(125 - 0.0042 * dx * dx - size / 2, 1), round(size / 32, 3))
            for dx in places
        ),
        fill,
    )


def bush(x, y, size=1):
    """A bush without an outline, like all scenery."""
    leaves = ((-12, 10, 9), (12, 10, 9), (0, 5, 12))
    return moved(
        "".join(flat(disc(bx, by + 4, r + 1.5), "#1E6E7C") for bx, by, r in leaves)
        + "".join(
            flat(disc(bx, by, r), "#3DAF98") + flat(disc(bx - r / 3, by - r / 3, r / 2, r / 3), "#8FE6B4", 0.75)
            for bx, by, r in leaves
        ),
        x,
        y,
        size,
    )


def fir():
    """A fir for the opponent's side."""
    tiers = ((22, 20, "#7E2F74"), (12, 16, "#A94886"), (3, 12, "#A94886"))
    return flat(disc(32, 46, 17, 4.5), "#7E2F74", 0.5) + "".join(
        flat(f"M32 {y}C35 {y + 9} {32 + w * 0.7} {y + 17} {32 + w} {y + 23}C{32 + w / 2} {y + 27} {32 - w / 2} {y + 27} {32 - w} {y + 23}"
             f"C{32 - w * 0.7} {y + 17} 29 {y + 9} 32 {y}Z", colour)
        + flat(f"M32 {y}C29 {y + 9} {32 - w * 0.7} {y + 17} {32 - w} {y + 23}C{32 - w / 2} {y + 26} 30 {y + 26} 31 {y + 26}Z", "#D9739B", 0.45)
        for y, w, colour in tiers
    )


def cobbles(along, end):
    """The stones of a road that is 70 wide and leads to the right from 0."""
    draw = random.Random(along)
    stones = ""
    for row in (-20, 0, 20):
        x = along + (18 if row == 0 else 0) + draw.randrange(6)
        while x < end - 34:
            width, height = draw.randrange(24, 31), draw.randrange(15, 18)
            stones += box(x, row - height / 2, width, height, 6)
            x += width + 8
    return stones


def shared_board():
    """Two boards with a common road between them, where the monsters of both sides meet."""
    left, lane, top, bottom, end = 55, 525, 90, 960, 665
    road = (
        f"M{left} {top}V{bottom}M{left} {lane}H{end}"
        f"M{left} {lane - 75}Q{left} {lane} {left + 75} {lane}M{left} {lane + 75}Q{left} {lane} {left + 75} {lane}"
    )
    stones = (
        moved(flat(cobbles(50, end - left), "currentColor"), left, lane)
        + moved(flat(cobbles(40, lane - top - 30), "currentColor"), left, top, angle=90)
        + moved(flat(cobbles(30, bottom - lane), "currentColor"), left, lane, angle=90)
    )

    def plate(y, height):
        return (
            flat(box(103.5, y - 2.5, 513, height + 5, 26), INK)
            + flat(box(106, y, 508, height, 24), "plate")
            + faded(stroke(box(109.5, y + 3.5, 501, height - 7, 21), 2.5, "#8F79DC"), 0.6)
        )

    return svg(
        720,
        1000,
        "".join(bush(*place) for place in ((652, 150), (676, 258, 1.3), (646, 368), (682, 640), (656, 742, 1.3), (686, 872)))
        + faded(stroke(road, 92, "#1E6E7C"), 0.42)
        + moved(stroke(road, 78), y=2)
        + moved(stroke(road, 70, "#B06A45"), y=3)
        + moved(stroke(road, 70, "#FFEBC2"), y=-2)
        + stroke(road, 65, "#F7D09A")
        + f'<g color="#D99C66" opacity=".55" transform="translate(0 1.5)">{stones}</g><g color="#FBDDAE">{stones}</g>\n'
        + plate(-40, lane + 40 - 54)
        + plate(lane + 54, 500),
        linear("plate", "#6C54BF", "#55409F") + "\n",
    )


bosses = {"boss_rustblade": rustblade(), "boss_glare": glare(), "boss_mumble": mumble(), "boss_stomp": stomp()}
bosses = {name: moved(body, 5, 10, 0.945) for name, body in bosses.items()}
GAITS = {
    "monster_snuffer": (waddle(64, 112), 64, 112),
    "monster_moth": (flap(56, 62), 64, 110),
    "monster_snail": (crawl(64, 113), 102, 113),
    "boss_hush": (waddle(96, 176, 15, 4), 96, 176),
    "boss_rustblade": (waddle(96, 176, 15, 4), 96, 176),
    "boss_glare": (flap(70, 80, 3), 96, 176),
    "boss_mumble": (waddle(96, 176, 0, 5), 96, 176),
    "boss_stomp": (waddle(96, 176, 15, 2.5), 96, 176),
}
pictures = {}
for name, gait in GAITS.items():
    by_hand = HAND_DRAWN / f"{name}.svg"
    pictures |= moving(name, by_hand.read_text() if by_hand.exists() else svg(192, 192, bosses[name]), *gait)
    if by_hand.exists():
        del pictures[name]
pictures |= {f"Boss_0{i}_Simple": portrait(body) for i, body in enumerate(bosses.values(), 2)}
pictures["Boss_01_Simple"] = (HAND_DRAWN / "portrait_hush.svg").read_text()
for side in ("friend", "enemy"):
    for grade in range(1, 7):
        pictures |= moving(f"summon_{side}{grade}", letter(grade, side == "friend"), flap(30, 50), 64, 112)
pictures |= {name: guardian(*look) for name, look in LANTERNS.items()}
pictures["board_shared"] = shared_board()
pictures |= {"bush": svg(64, 52, bush(32, 22, 1.3)), "fir": svg(64, 52, fir())}
pictures |= {"Star" + (str(count) if count > 1 else ""): star_row(count) for count in range(1, 8)}

if __name__ == "__main__":
    save(pictures)
