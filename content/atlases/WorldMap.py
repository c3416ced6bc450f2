"""The map of the town's surroundings, drawn at half its size, and the places on it."""
import math
import random
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path[:0] = [str(HERE.parent), str(HERE)]
from brush import *
from BackgroundResource import LOCK, house, lamp, pine, tree

LEAVES = "#2F9A86", "#6FD08A"
WIDTH, HEIGHT = 860, 1700


def ground():
    r = random.Random(7)
    road = "M430 1700C430 1560 200 1480 260 1320C320 1180 640 1240 640 1080C640 900 230 1020 230 870C230 720 620 780 620 630C620 480 210 560 210 420"
    far = lambda wide: f"M{210 - wide} 424C{210 - wide} 350 310 330 320 282H326C330 340 {210 + wide} 360 {210 + wide} 424Z"  # to the crest of a hill
    edges = sorted((r.uniform(250, HEIGHT - 40), r.choice([r.uniform(20, 140), r.uniform(720, 840)])) for _ in range(56))
    plants = "".join((tree if r.random() < 0.5 else pine)(x, y, r.uniform(0.5, 0.85), *LEAVES) for y, x in edges)
    tufts = "".join(f"M{x} {y}l-7 -14 9 8 3 -15 5 15 9 -8 -6 14Z" for x, y in ((r.randint(0, WIDTH), r.randint(240, HEIGHT)) for _ in range(90)))
    hills = "".join(
        flat(f"M0 {y}C{WIDTH * 0.25} {y - dy} {WIDTH * 0.6} {y + dy} {WIDTH} {y - dy / 2}V{HEIGHT}H0Z", colour)
        for y, dy, colour in [(210, 60, "#4FA9B8"), (270, -50, "#49BFA5"), (620, 70, "#52C79F"), (980, -70, "#5DCF98"), (1330, 60, "#6FD692")]
    )
    return svg(
        WIDTH / 2,
        HEIGHT / 2,
        moved(
            linear("dusk", (0, "#3A2080"), (0.07, "#8A4AC0"), (0.12, "#F58FB4"), (0.16, "#FFD9A8"))
            + flat(f"M0 0H{WIDTH}V{HEIGHT}H0Z", "dusk")
            + hills + flat(tufts, LEAVES[0], 0.4)
            + stroke(road, 74, "#A8663F", 0.45) + flat(far(37), "#A8663F", 0.45)
            + stroke(road, 64, "#F7D9A4") + flat(far(32), "#F7D9A4") + plants,
            0, 0, 0.5,
        ),
    )


def wall(x, y, width, height, stone):
    """A battlement."""
    teeth = "".join(f"h{width / 9:g}v10h{width / 9:g}v-10" for _ in range(4))
    return shape(f"M{x} {y}{teeth}h{width / 9:g}V{y + height}H{x}Z", stone, 4)


def fort():
    tower = wall(22, 58, 48, 108, "night") + shape("M16 58L46 14L76 58Z", "violet", 4) + flat(box(39, 84, 14, 22, 7), "#FFD34E")
    gate = shape("M78 166V126Q100 96 122 126V166Z", "cocoa", 4) + stroke("M100 112V164M86 140H114", 4, "#421E10")
    flag = line("M100 62V22", 4, "cocoa", 2) + shape("M102 22L134 32L102 44Z", "red", 3)
    return feet(100, 170, 92, 16) + flag + wall(56, 84, 88, 82, "steel") + gate + both(tower, 100) + both(tree(14, 176, 0.55, *LEAVES), 100)


def hall():
    great = drawn(HERE / "Main/great_hall.svg")
    return feet(100, 172, 84, 14) + moved(great, 18, 4, 0.84) + moved(drawn(HERE / "Main/icon_trophy.svg"), 140, 112, 0.6)


def pub():
    sign = line("M150 92H182", 5, "cocoa", 3) + shape(box(152, 98, 34, 34, 6), "paper", 3) + stroke("M161 108H177M161 116H177M161 124H171", 3, "#A98450")
    return feet(96, 172, 88, 14) + moved(house(0, 0, 1.45, "#FF7364"), 92, 170) + sign + lamp(22, 174, 0.75)


def cave():
    rock = shape("M12 168C10 120 34 96 52 60C74 22 120 24 142 52C170 86 190 112 188 168Z", "steel", 4)
    mouth = flat("M62 168V122Q64 84 100 82Q136 84 138 122V168Z", "#1C153D") + flat(disc(100, 138, 34), "glow", 0.25)
    rune = shape("M100 104L116 128L100 152L84 128Z", "ice", 3)
    return feet(100, 172, 96, 14) + rock + stroke("M40 112Q56 92 60 74M150 80Q162 100 166 118", 5, "#566B9F", 0.8) + mouth + rune + shine(62, 50, 0.9)


def jungle():
    dark = "#125A58", "#2FA07A"
    eyes = "".join(eye(x + dx, y, 5) for x, y in [(70, 128), (132, 138)] for dx in (-8, 8))
    trees = "".join(tree(x, y, size, *dark) for x, y, size in [(50, 130, 0.9), (150, 128, 0.95), (100, 120, 1.1), (26, 166, 0.9), (176, 166, 0.85), (100, 170, 1.05)])
    return feet(100, 172, 98, 14) + trees + flat(disc(100, 142, 62, 24), "#0E2E40", 0.75) + eyes


def camp():
    """The camp of a guild, with a fire in its middle."""
    r = random.Random(3)
    ring = lambda rx, ry: flat(disc(350, 262, rx, ry), "#F7D9A4")
    pebbles = "".join(
        flat(disc(350 + 322 * math.cos(a), 262 + 208 * math.sin(a), r.uniform(5, 9), r.uniform(4, 6)), r.choice(["#FFEBD2", "#D9B78C"]))
        for a in (2 * math.pi * (i + r.random() * 0.5) / 34 for i in range(34))
    )
    back = "".join((tree if i % 2 else pine)(x, y, 0.62, *LEAVES) for i, (x, y) in enumerate([(40, 106), (98, 62), (600, 58), (662, 104)]))
    lamps = "".join(lamp(x, y, 0.8) for x, y in [(166, 74), (534, 74)])
    return (
        flat(disc(350, 268, 330, 216), "#A8663F", 0.45)
        + ring(324, 210)
        + flat(disc(350, 262, 236, 150), "#FFE7BC", 0.6)
        + pebbles
        + back
        + lamps
    )


def fire():
    stones = "".join(shape(disc(64 + 50 * math.cos(a), 40 + 15 * math.sin(a), 11, 8), "steel", 3.5) for a in (math.pi * i / 4 for i in (5, 6, 7, 4, 8, 3, 1, 2)))
    log = line("M34 44L94 32", 13, "cocoa", 4)
    return feet(64, 46, 62, 14) + stones + log + mirrored(log, 64)


def flame():
    outer = "M48 108C16 108 8 84 14 64C18 50 28 46 28 28C40 34 44 42 46 50C54 38 58 22 52 4C78 18 90 46 86 72C82 96 72 108 48 108Z"
    return shape(outer, "orange", 4.5) + moved(flat(outer, "#FFE27A"), 19, 40, 0.6) + moved(flat(outer, "#FFFCD9"), 32, 68, 0.33)


if __name__ == "__main__":
    places = {"Fort": fort, "Hall": hall, "Pub": pub, "Cave": cave, "Jungle": jungle}
    guild = {"Camp": svg(700, 560, moved(camp(), 0, 70)), "Fire": svg(128, 64, fire()), "Flame": svg(96, 112, flame())}
    save(guild | {"Ground": ground(), "Lock": svg(96, 96, moved(LOCK, 48, 46, 0.68))} | {name: svg(240, 190, moved(draw(), 20)) for name, draw in places.items()})
