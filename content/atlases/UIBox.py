"""Boxes. Each is a chest with its own colour and mark, both as an icon and as the parts of the opening animation. For the
pass, boxes are in front of a sun."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parent))
from UIWindow import CROWN, FLAME, GOODS, MAIN, PLUS, STAR, SUN, TOWER, UP, little_die, rune
from brush import *


def small(goods):
    """An icon at half size, as a box's mark."""
    return moved(goods, -24, -24, 0.5)


CARD = shape(box(-12, -16, 24, 32, 5), "cream", 3.5) + flat(star(0, 0, 9), RAMPS["gold"][2])
BOXES = {
    "ChestBox": ("violet", ""),
    "SilverBox": ("steel", STAR),
    "GoldBox": ("yellow", STAR),
    "HeroBox": ("violet", FLAME),
    "LegendBox": ("red", CROWN),
    "RoyalBox": ("orange", CROWN),
    "ClassBox": ("blue", UP),
    "StarterBox": ("green", PLUS),
    "FestivalBox": ("pink", STAR),
    "RoadBox1": ("green", TOWER),
    "RoadBox2": ("teal", TOWER),
    "RoadBox3": ("violet", TOWER),
    "RoadBox4": ("night", TOWER),
    "DiceBox": ("ice", small(little_die("red", STAR))),
    "RuneBox": ("cocoa", small(rune("ice", "silver"))),
    "GiftBox": ("pink", small(GOODS["IconPackage"])),
}
BOXES |= {f"CardBox{size}": (colour, CARD) for size, colour in enumerate(["cocoa", "steel", "ice", "violet", "red"], 1)}


def icon(colour, mark):
    light, main, dark, deep = RAMPS[colour]
    chest = drawn(MAIN / "chest.svg")
    for violet, own in zip(("B58CFF", "8357EA", "5F35C9", "7A4FE3", "4322A0"), (light, main, dark, main, dark)):
        chest = chest.replace("#" + violet, own)
    return chest + moved(mark, 48, 24, 0.52)


def part(height, body, coarse=4):
    """A part behind the gold of Main/box_..., which covers its edges, so that a low resolution is enough."""
    return svg(360, height, body).replace(
        f'width="360" height="{height}"', f'width="{360 // coarse}" height="{height // coarse}"', 1
    )


def parts(name, colour, mark):
    base = flat("M30 44H330V184C330 206 318 218 296 218H64C42 218 30 206 30 184Z", colour)
    base += flat("M30 196C34 212 44 218 64 218H296C316 218 326 212 330 196V184C330 202 318 206 296 206H64C42 206 30 202 30 184Z", RAMPS[colour][3])
    lid = flat("M22 146V104C22 46 62 16 122 16H238C298 16 338 46 338 104V146Z", colour)
    inside = flat("M44 190V100C44 56 74 32 124 32H236C286 32 316 56 316 100V190Z", colour + "-deep")
    return {f"{name}_base": part(230, base), f"{name}_lid": part(170, lid + moved(mark, 180, 72, 1.9), 2),
            f"{name}_inside": part(200, inside)}


if __name__ == "__main__":
    icons = {name: icon(*look) for name, look in BOXES.items()}
    icons |= {f"R{name}": SUN + moved(body, 11, 11, 0.77) for name, body in icons.items()}
    pictures = {name: svg(96, 96, body) for name, body in icons.items()}
    for name, look in BOXES.items():
        pictures |= parts(name, *look)
    save(pictures)
