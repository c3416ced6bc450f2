"""Large banners for offers, with the goods in front of the town at night."""
import random
import sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path[:0] = [str(HERE.parent), str(HERE)]
from BackgroundResource import house, lamp, pine, tree
from brush import *
from UIBox import BOXES, icon
from UIWindow import MAIN

GEM, GOLD = drawn(MAIN / "icon_gem.svg"), drawn(MAIN / "icon_gold.svg")
ROOFS = "#FF7364", "#FFB84A", "#57B8F5", "#A56BFF"


def sky(width, height, colours, seed):
    r = random.Random(seed)
    stars = "".join(flat(disc(r.randint(8, width - 8), r.randint(8, height * 2 // 3), r.uniform(1, 2.6)), "#FFF", 0.7) for _ in range(60))
    return linear("sky", *colours) + flat(box(0, 0, width, height, 30), "sky") + stars


def hills(width, height, colours, top):
    return "".join(
        flat(f"M0 {y}C{width * 0.3} {y - swing} {width * 0.6} {y + swing} {width} {y - swing / 2}V{height - 30}q0 30 -30 30H30q-30 0 -30 -30Z", colour)
        for colour, y, swing in zip(colours, (top, top + 70, top + 150), (46, -40, 26))
    )


def town(width, ground, houses, seed):
    r = random.Random(seed)
    places = [(width * (i + 0.5) / houses, ground + r.randint(-16, 16)) for i in range(houses)]
    return "".join(
        house(x, y, r.uniform(0.8, 1.05), r.choice(ROOFS)) + (tree if i % 2 else pine)(x + 62, y + 4, 0.55, "#1F6F78", "#3FA58E")
        for i, (x, y) in enumerate(places)
    )


def lanterns(width, y, count):
    """A line of lights from edge to edge."""
    lights = ""
    for i in range(count):
        x = width * (i + 0.5) / count
        hang = y + 46 * (1 - ((x / width - 0.5) * 2) ** 2)
        lights += flat(disc(x, hang + 18, 42), "lamp", 0.8) + shape(disc(x, hang + 18, 13, 16), ("red", "gold", "ice", "pink")[i % 4], 3)
    return stroke(f"M0 {y}Q{width / 2} {y + 92} {width} {y}", 4, "#4C2F86") + lights


def firework(x, y, size, colour):
    light, main = RAMPS[colour][:2]
    ray = stroke(f"M{x} {y - size * 0.35}V{y - size * 0.8}", 6, main) + flat(disc(x, y - size, 6), light)
    return flat(disc(x, y, size * 1.2), "lamp", 0.35) + around(ray, 12, x, y) + flat(star(x, y, size * 0.2), light)


def package(place, colours, ground):
    width, height = 600, 640
    scene = (
        sky(width, height, colours, place)
        + flat("M554 317A40 40 0 1 1 516 256A36 36 0 0 0 554 317Z", "#FFF3CF")  # the moon
        + firework(110, 190, 60, "pink") * (place > 2)
        + firework(330, 150, 46, "ice") * (place > 3)
        + hills(width, height, ground, 330)
        + town(width, 400, 3 + place // 2, place)
        + lanterns(width, 40, 5 + place)
        + lamp(64, 560, 1.2)
        + lamp(536, 560, 1.2)
        + flat(disc(300, 430, 230), "lamp", 0.9)
        + flat(disc(300, 566, 170, 22), INK, 0.3)
        + moved(icon(*BOXES["FestivalBox"]), 160, 286, 2.9)
        + "".join(moved(GEM, x, y, s) for x, y, s in [(94, 470, 1), (428, 462, 1.1), (470, 520, 0.7)][: place if place < 3 else 3])
        + "".join(moved(GOLD, x, y, s) for x, y, s in [(148, 520, 0.7), (400, 530, 0.7), (60, 540, 0.6)][:place])
    )
    return svg(width, height, scene + stroke(box(4, 4, width - 8, height - 8, 28), 8, INK) + stroke(box(11, 11, width - 22, height - 22, 22), 3, "#FFF", 0.35))


def fireworks():
    width, height = 612, 300
    scene = (
        sky(width, height, ("#1C1450", "#45308F", "#C0669C"), 7)
        + firework(120, 110, 66, "red")
        + firework(300, 84, 52, "gold")
        + firework(490, 116, 70, "ice")
        + hills(width, height, ("#3D3488", "#33307A", "#2B2466"), 216)
        + town(width, 272, 6, 5)
    )
    return svg(width, height, scene)


def rocket():
    """The symbol of the fireworks offer."""
    return turned(
        line("M48 62V90", 5, "cocoa", 4)
        + shape("M34 66V36Q34 20 48 8Q62 20 62 36V66Z", "red", 4.5)
        + flat(box(34, 42, 28, 10), "#FFF7E4")
        + flat("M34 36Q34 20 48 8Q62 20 62 36Z", "#FFC93A"),
        28, 48, 48,
    ) + "".join(shape(star(x, y, r), "gold", 3.5) for x, y, r in [(20, 24, 12), (80, 66, 10), (24, 58, 7)])


pictures = {
    f"PackageBanner_{place}": package(place, *look)
    for place, look in enumerate(
        [
            (("#2C1B78", "#7A45B8", "#F58FB4"), ("#5A49A8", "#4B3E98", "#3D3488")),
            (("#102A5E", "#2F6FA5", "#9BE0C8"), ("#2F8C93", "#267A86", "#1F6678")),
            (("#3A1650", "#A83A6C", "#FFB07C"), ("#A63A6A", "#8C3160", "#7C2A58")),
            (("#120A3C", "#4A2FA0", "#E0A0F0"), ("#5A3FA0", "#4C3592", "#3B2A7C")),
        ],
        1,
    )
}
pictures["Fireworks"] = fireworks()
pictures["IconFirework"] = svg(96, 96, rocket())

if __name__ == "__main__":
    save(pictures)
