"""Chests and card boxes. The pass shows them in front of a sun."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parent))
from UIWindow import CROWN, FLAME, GOODS, MAIN, PLUS, STAR, SUN, TOWER, UP, chest, little_die, rune
from brush import *


def card_box(colour, count):
    """A box from which cards look out; the better, the more."""
    cards = "".join(
        turned(
            shape(box(33, 8, 30, 48, 5), "cream", 4) + flat(star(48, 26, 8), RAMPS[colour][1]),
            (i - (count - 1) / 2) * 17,
            48,
            84,
        )
        for i in range(count)
    )
    return (
        cards
        + shape("M8 46H88L82 86C82 89 80 91 76 91H20C16 91 14 89 14 86Z", colour, 4.5)
        + flat("M12 54H84L83 62H13Z", "#FFF", 0.35)
        + shape(disc(48, 72, 12), "gold", 4)
        + flat(star(48, 72, 7), "#9A4C0A")
    )


BOXES = {"ChestBox": drawn(MAIN / "chest.svg")}
BOXES |= {
    f"CardBox{size}": card_box(colour, min(size, 4))
    for size, colour in enumerate(["cocoa", "steel", "ice", "violet", "red"], 1)
}
BOXES |= {
    name: chest(colour, mark)
    for name, colour, mark in [
        ("SilverBox", "steel", STAR),
        ("GoldBox", "yellow", STAR),
        ("HeroBox", "violet", FLAME),
        ("LegendBox", "red", CROWN),
        ("RoyalBox", "orange", CROWN),
        ("ClassBox", "blue", UP),
        ("StarterBox", "green", PLUS),
        ("FestivalBox", "pink", STAR),
        ("RoadBox1", "green", TOWER),
        ("RoadBox2", "teal", TOWER),
        ("RoadBox3", "violet", TOWER),
        ("RoadBox4", "night", TOWER),
    ]
}
BOXES["DiceBox"] = chest("ice", "") + moved(little_die("red", STAR), 31, 33, 0.36)
BOXES["RuneBox"] = chest("cocoa", "") + moved(rune("ice", "silver"), 31, 33, 0.36)
BOXES["GiftBox"] = GOODS["IconPackage"]
BOXES |= {f"R{name}": SUN + moved(body, 11, 11, 0.77) for name, body in BOXES.items()}

if __name__ == "__main__":
    save({name: svg(96, 96, body) for name, body in BOXES.items()})
