"""The land of the trophy road: for each page of three acts a sky, a strip of land and its foreground, and the heap of gold
that collects there.

The screen shows these pictures at twice their size: scenery has no fine lines, and textures can't be much wider.
"""
import random
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

CASTLE = drawn(Path(__file__).resolve().parent / "Main/castle.svg")
GOLD, CHEST = (drawn(Path(__file__).resolve().parent / f"Main/{name}.svg") for name in ("icon_gold", "chest"))
WIDTH, HEIGHT, ACT = 3771, 760, 1257
CASTLES = [946, ACT + 963, 2 * ACT + 871]  # each is in the middle of the view while its act is the newest
ROAD = 600  # the middle of the road on which monsters walk

# sky from top to horizon, hills from far to near, leaves, roofs
LANDS = [
    ("2C1B78 5A35B0 B065C8 F58FB4 FFC79A", "9A72CC 5F86C8 3F9FB2 45B59C 6FCB86", "2F9A86 54C28C", "FF7364 FFB84A 57B8F5 A56BFF"),
    ("16205C 2C4A9E 4F86C6 8FC7D8 E4EFC8", "5A7FC0 3F7FA8 2F8C93 2E9A80 55B56C", "1F7A6C 3FA878", "F58A4A FFC93A 6FD0C0 E06FB0"),
    ("3A1650 7A2C7C D0567C FF9A6C FFD98C", "A5588E B56A68 C78248 D99A48 EDB65C", "C2542E F08A3C", "7C4FEB 3D66EE C63A4A 3FA878"),
    ("10245E 2F55A8 6F9BE0 B8D4F7 F2F0FF", "7F9AD8 9DB8E8 B8D2F2 D2E6FA EDF7FF", "4A78B0 8FB8DC", "F0506A 3D9BE8 FFB84A 9A6BE8"),
    ("2A1A66 7A3A96 E0648C FFA070 FFE0A0", "B0669A D07C74 E09A68 EDB872 F7D58C", "3F9A78 78C286", "2FA8B8 F5704A 7C4FEB F0B030"),
    ("120A3C 2E1A78 5E36B0 9A5FD8 E0A0F0", "5A3FA0 63409E 6F4AAE 7F5AC0 9A74D6", "3F6AD0 7FA0F5", "F54FAA 4FD0D8 FFC93A FF8B63"),
    ("0E1E48 1E4A78 2F8098 6FC0B0 F0F0A8", "3F6A9A 3A8098 3F9A94 55B08A 86C87C", "2F7A5A 8FB84A", "FFC93A F0506A 57B8F5 F0F0FF"),
]


def wave(y, swing, seed):
    """Returns a function for a ridge over the whole width, which gives its height at x."""
    r = random.Random(seed)
    parts = [(r.uniform(0.5, 1) / n, n * r.uniform(1.6, 2.2), r.uniform(0, 6.3)) for n in (1, 2, 3)]
    return lambda x: y + swing * sum(a * math.sin(2 * math.pi * f * x / WIDTH + p) for a, f, p in parts)


def hill(ridge, colour, light, name):
    line = "L".join(f"{x} {ridge(x):.0f}" for x in range(0, WIDTH + 40, 30))
    return (
        linear(name, light, colour)
        + flat(f"M{line}V{HEIGHT}H0Z", name)
        + stroke(f"M{line}", 5, mix(light, "#FFFFFF", 0.35), 0.55)
    )


def pine(x, y, size, dark, light):
    def tier(top, bottom, half):
        return f"M0 {-top}L{half} {-bottom}Q0 {-bottom + 12} {-half} {-bottom}Z"

    tiers = [tier(64, 14, 34), tier(92, 44, 28), tier(118, 76, 21)]
    return moved(
        flat(disc(0, 0, 30, 7), INK, 0.16)
        + flat(box(-5, -18, 10, 18, 3), "#6E4A58")
        + "".join(flat(t, dark) + flat(t.replace("L", "L", 1), light, 0.35) for t in tiers[:1])
        + "".join(flat(t, mix(dark, light, 0.3 * i)) for i, t in enumerate(tiers[1:], 1))
        + flat("M0 -118L-21 -76Q-10 -70 -4 -72Z", light, 0.7),
        round(x), round(y), size,
    )


def tree(x, y, size, dark, light):
    return moved(
        flat(disc(0, 0, 34, 7), INK, 0.16)
        + flat(box(-6, -34, 12, 34, 4), "#6E4A58")
        + flat(disc(0, -66, 40, 42), dark)
        + flat(disc(-6, -74, 31, 31), light, 0.75)
        + flat(disc(-17, -88, 9, 7), "#FFFFFF", 0.35),
        round(x), round(y), size,
    )


def house(x, y, size, roof):
    window = "".join(flat(box(dx, -38, 18, 18, 3), "#FFD34E") + stroke(f"M{dx + 9} -38v18M{dx} -29h18", 3, "#B0713A") for dx in (-40, 22))
    return moved(
        flat(disc(0, 0, 62, 9), INK, 0.18)
        + flat(box(22, -108, 14, 34, 2), mix(roof, INK, 0.35))
        + flat(box(-48, -52, 96, 52, 4), "#FFEBD2")
        + flat(box(10, -52, 38, 52, 4), "#E8C0B8", 0.6)
        + window
        + flat("M-10 0V-24Q0 -36 10 -24V0Z", "#8A4A54")
        + flat("M-36 -96H30L60 -46H-60Z", roof)
        + flat("M-36 -96H-8L-26 -46H-60Z", "#FFFFFF", 0.22),
        round(x), round(y), size,
    )


def lamp(x, y, size=1):
    return moved(
        flat(disc(0, -92, 56), "lamp", 0.85)
        + flat(box(-4, -74, 8, 76, 2), "#4C2F86")
        + flat("M-13 -104H13L9 -76H-9Z", "#FFE27A")
        + flat("M-17 -104L0 -122L17 -104Z", "#4C2F86")
        + flat(box(-11, -78, 22, 6, 2), "#4C2F86"),
        round(x), round(y), size,
    )


def way(points, near, far):
    """A path that gets narrower from the road to the hills."""
    steps = 40
    left, right = [], []
    for i in range(steps + 1):
        t = i / steps
        (a, b, c, d), u = points, 1 - t
        x, y = (u**3 * a[k] + 3 * u * u * t * b[k] + 3 * u * t * t * c[k] + t**3 * d[k] for k in (0, 1))
        half = (near + (far - near) * t**0.6) / 2
        left.append((round(x - half), round(y)))
        right.append((round(x + half), round(y)))
    body = poly(*left, *reversed(right))
    return flat(poly(*[(x - 5, y + 3) for x, y in left], *[(x + 5, y + 3) for x, y in reversed(right)]), "#A8663F", 0.45) + flat(body, "#F7D9A4")


def road():
    stones = random.Random(5)
    return (
        linear("road", "#FFE3B0", "#F0C084")
        + flat(f"M0 {ROAD - 46}H{WIDTH}V{ROAD + 54}H0Z", "#A8663F", 0.5)
        + flat(f"M0 {ROAD - 46}H{WIDTH}V{ROAD + 46}H0Z", "road")
        + "".join(
            flat(disc(x + stones.randint(-12, 12), ROAD + dy, stones.randint(10, 17), 6), "#DFA468", 0.55)
            for dy in (-30, -8, 14, 35)
            for x in range(20, WIDTH, 58)
        )
    )


def hides(tree, house):
    """True if the tree covers most of a house behind it."""
    (x, y, size), (left, behind, width) = tree, house
    return behind < y < behind + 80 * size and abs(x - left) < 30 * size + 35 * width


def land(page):
    _, hills, leaves, roofs = ([f"#{c}" for c in part.split()] for part in LANDS[page])
    dark, light = leaves
    r = random.Random(page + 1)
    ridges = [wave(y, swing, 10 * page + i) for i, (y, swing) in enumerate([(150, 42), (215, 36), (300, 30), (395, 24), (500, 10)])]
    plant = [tree, pine, tree, pine, tree, tree, pine][page]
    other = pine if plant is tree else tree
    body, houses = "", []
    for depth, ridge in enumerate(ridges):
        colour, size = hills[depth], [0.3, 0.42, 0.6, 0.82, 1][depth]
        body += hill(ridge, mix(colour, INK, 0.1), mix(colour, "#FFFFFF", 0.12), f"hill{depth}")
        if depth == 2:
            gates = [(x, round(ridge(x)) + 6) for x in CASTLES]
            body += "".join(moved(CASTLE, x - 82, y - 162, 0.85) for x, y in gates)
        if depth == 4:
            body += "".join(way([(x - 290, 570), (x + 330, 500), (x - 330, 400), (x, y)], 110, 18) for x, y in gates)
        things = []
        for _ in range([22, 34, 40, 34, 22][depth]):
            x = r.uniform(0, WIDTH)
            aside = min((x - castle for castle in CASTLES), key=abs)
            if depth >= 2 and -250 < aside < [0, 0, 110, 190, 120][depth]:
                continue  # keeps the way to the castle free
            y = ridge(x) + r.uniform(8, [24, 40, 56, 62, 18][depth])
            kind = r.random()
            tint = [mix(c, colour, [0.6, 0.4, 0.2, 0.05, 0][depth]) for c in (dark, light)]
            if kind < 0.2 and depth in (1, 2, 3):
                houses.append((x, y, size))
                things.append((None, y, house(x, y, size * 0.95, r.choice(roofs))))
            else:
                grown = size * r.uniform(0.85, 1.2)
                things.append(((x, y, grown), y, (plant if kind < 0.75 else other)(x, y, grown, *tint)))
        shown = [thing for thing in things if not thing[0] or not any(hides(thing[0], behind) for behind in houses)]
        body += "".join(picture for _, _, picture in sorted(shown, key=lambda thing: thing[1]))
    near = mix(hills[4], INK, 0.1)
    body += road() + "".join(lamp(x, ROAD - 46) for x in range(200, WIDTH, 419))
    body += linear("near", mix(hills[4], "#FFFFFF", 0.08), near) + flat(f"M0 {ROAD + 50}H{WIDTH}V{HEIGHT}H0Z", "near")
    tufts = "".join(
        f"M{x} {y}l-7 -14 9 8 3 -15 5 15 9 -8 -6 14Z"
        for x, y in ((r.randint(0, WIDTH), r.randint(ROAD + 76, HEIGHT - 28)) for _ in range(90))
    )
    flowers = "".join(
        flat(disc(r.randint(0, WIDTH), r.randint(ROAD + 70, HEIGHT - 32), 5), colour, 0.9) for colour in ["#FFF7E4", "#FFC93A", "#FF9AD2"] * 26
    )
    return svg(WIDTH / 2, HEIGHT / 2, moved(body + flat(tufts, dark, 0.5) + flowers, 0, 0, 0.5))


def below(page):
    ground = mix("#" + LANDS[page][1].split()[4], INK, 0.1)
    r = random.Random(page)
    tufts = "".join(
        f"M{x} {y}l-7 -14 9 8 3 -15 5 15 9 -8 -6 14Z" for x, y in ((r.randint(0, 1700), r.randint(20, 420)) for _ in range(60))
    )
    return svg(
        850,
        350,
        linear("ground", ground, mix(ground, INK, 0.35), mix(ground, INK, 0.75))
        + flat("M0 0H850V350H0Z", "ground")
        + moved(flat(tufts, INK, 0.12), 0, 0, 0.5),
    )


def sky(page):
    top, *others = [f"#{c}" for c in LANDS[page][0].split()]
    r = random.Random(page)
    stars = "".join(sparkle(r.randint(0, 1700), r.randint(0, 800), r.choice([3, 4, 5, 8])) for _ in range(90))

    def cloud(x, y, size, opacity):
        return moved(flat("M-90 20Q-96 -6 -62 -6Q-52 -40 -16 -32Q6 -56 34 -28Q66 -34 66 -4Q96 0 90 20Z", "#FFFFFF", opacity), x, y, size)

    return svg(
        850,
        550,
        linear("sky", (0, top), (0.35, top), (0.55, others[0]), (0.72, others[1]), (0.88, others[2]), (1, others[3]))
        + flat("M0 0H850V550H0Z", "sky")
        + moved(
            flat(stars, "#FFFFFF", 0.75)
            + flat(disc(1065, 720, 150), "glow", 0.35)
            + flat(disc(1065, 720, 42), "#FFF9E3")
            + flat(disc(1053, 712, 7), "#F0DDBB") + flat(disc(1078, 731, 10), "#F0DDBB")
            + cloud(560, 700, 1.1, 0.28) + cloud(900, 770, 0.9, 0.3) + cloud(1220, 790, 1.2, 0.26)
            + cloud(240, 690, 1.3, 0.24) + cloud(1500, 680, 1.3, 0.24),
            0, 0, 0.5,
        ),
    )


SHACKLE = stroke("M-26 -6V-30A26 26 0 0 1 26 -30V-6", 26) + stroke("M-26 -6V-30A26 26 0 0 1 26 -30V-6", 13, "silver")
BODY = shape(box(-44, -10, 88, 72, 16), "gold", 6) + flat(disc(0, 18, 10) + "M-5 20H5L9 44H-9Z", INK) + shine(-34, 6)
LOCK = SHACKLE + BODY


def locked():
    """The edge of the next act, which is still locked and dark."""
    night = "#1C0F45"
    hills = "".join(
        flat("M" + "L".join(f"{x} {wave(y, 16, i)(x * 5):.0f}" for x in range(0, 221, 10)) + f"V{HEIGHT}H0Z", mix("#43309A", night, i / 3))
        for i, y in enumerate([190, 300, 420, 530])
    )
    trees = "".join(pine(x, y, size, mix(night, INK, 0.4), night) for x, y, size in [(40, 330, 0.7), (120, 350, 0.9), (180, 470, 1), (60, 510, 1.2), (150, 590, 1.3)])
    eyes = "".join(flat(disc(x + dx, y, 5, 7), "#FFE86E") for x, y in [(100, 420), (48, 560), (170, 640)] for dx in (-9, 9))
    return svg(110, HEIGHT / 2, moved(hills + trees + eyes, 0, 0, 0.5))


def heap(coins):
    places = [(48 + (i % 5 - 2) * 15 + i // 5 % 2, 76 - (i // 5) * 13) for i in range(coins)]
    return svg(96, 96, "".join(moved(GOLD, x - 17, y - 17, 0.36) for x, y in places))


NIGHT = (
    '<radialGradient id="night"><stop stop-color="#1C0F45" stop-opacity=".5"/><stop offset="1" stop-color="#1C0F45" stop-opacity="0"/>'
    "</radialGradient>"
)
fog = "".join(flat(disc(40, y, 26, 20), "night") for y in range(44, 440, 3))
pictures = {"LandLocked": locked(), "LandFog": svg(40, HEIGHT / 2, fog, NIGHT)}
pictures |= {"LockShackle": svg(80, 80, moved(SHACKLE, 40, 70)), "LockBody": svg(96, 80, moved(BODY, 48, 14))}
for page in range(len(LANDS)):
    number = page + 1
    pictures |= {f"Sky_a0{number}": sky(page), f"LandTile_a0{number}": land(page), f"Below_a0{number}": below(page)}
    pictures |= {
        f"BootyLittle{number}": svg(96, 96, CHEST),
        f"BootySmallGold{number}": heap(5),
        f"BootyMiddleGold{number}": heap(10),
        f"BootyBigGold{number}": heap(15),
    }

if __name__ == "__main__":
    save(pictures)
