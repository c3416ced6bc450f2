"""The castles at their five stages, card backs, and other pictures that tables expect in this atlas."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parent))
from UIRune import ANY
from UIWindow import CROWN, GOODS, MARKS, MOON, QUESTION, STAR
from brush import *

HAND_DRAWN = Path(__file__).resolve().parent / "Main"
FLAG = stroke("M0 0V-30", 8) + shape("M2 -32L26 -24L2 -14Z", "gold", 4)
LIGHTS = "".join(shape(disc(x, 112 + 14 * (1 - ((x - 96) / 50) ** 2), 5), "gold", 3.5) for x in range(56, 140, 16))


def castle(name, roof, stage):
    """Each stage has a new roof, and adds flags, lights or golden stars to the previous one."""
    text = (HAND_DRAWN / f"{name}.svg").read_text()
    for old, new in zip(re.search(r'id="rf".*?#(\w+).*?#(\w+).*?#(\w+)', text, re.S).groups(), RAMPS[roof]):
        text = text.replace("#" + old, new)
    more = (
        (moved(FLAG, 150, 66) + mirrored(moved(FLAG, 150, 66), 96)) * (stage >= 2)
        + LIGHTS * (stage >= 3)
        + shape(star(96, 16, 15), "gold", 5) * (stage >= 4)
        + both(shape(star(40, 186, 10), "gold", 4), 96) * (stage >= 5)
    )
    return text.replace("</defs>", gradient("gold") + "</defs>").replace("</svg>", more + "</svg>")


def tent(colour):
    text = (HAND_DRAWN / "tent.svg").read_text()
    return text.replace("#FFF7E4", RAMPS[colour][0]).replace("#E9CF9D", RAMPS[colour][1]).replace("#FF7364", "#FFF7E4").replace("#EE3A52", "#E9CF9D")


def card(colour, mark):
    return (
        shape(box(14, 5, 68, 86, 12), colour, 4.5)
        + stroke(box(22, 13, 52, 70, 8), 3, "#FFF", 0.6)
        + flat(disc(48, 48, 21), RAMPS[colour][3], 0.35)
        + moved(mark, 48, 48, 1.1)
        + shine(23, 20, 0.5)
    )


BRUSH = moved(GOODS["IconSkin"], -22, -22, 0.46)
CARDS = {
    "Card": ("violet", STAR),
    "Card1": ("cocoa", QUESTION),
    "Card2": ("steel", STAR),
    "Card3": ("ice", STAR),
    "Card4": ("violet", STAR),
    "Card5": ("orange", CROWN),
    "Card6": ("night", MOON),
    "Card7": ("pink", CROWN),
    "Card8": ("night", MOON),
}

pictures = {name: svg(96, 96, card(*look)) for name, look in CARDS.items()}
pictures |= {f"Card{rank}Skin": svg(96, 96, card(CARDS[f"Card{rank}"][0], BRUSH)) for rank in range(2, 6)}
pictures["Cards"] = svg(
    96,
    96,
    turned(moved(card(*CARDS["Card2"]), 2, 14, 0.78), -14, 48, 60)
    + moved(card(*CARDS["Card4"]), 11, 11, 0.78)
    + turned(moved(card(*CARDS["Card5"]), 20, 14, 0.78), 14, 48, 60),
)  # cards of all kinds
pictures["dusk"] = (HAND_DRAWN / "land_act1.svg").read_text().replace('width="720" height="1060"', 'width="360" height="530"', 1)
pictures |= {
    name: svg(96, 96, body)
    for name, body in (ANY | {"IconKey": GOODS["IconKey"], "IconYoutube": MARKS["IconYoutube"]}).items()
}
pictures |= {
    f"castle{stage}": castle("castle", roof, stage)
    for stage, roof in enumerate(["red", "orange", "pink", "violet", "blue"], 1)
}
pictures |= {
    f"GreatHall{stage}": castle("great_hall", roof, stage)
    for stage, roof in enumerate(["blue", "ice", "teal", "green", "red"], 1)
}
pictures |= {"tent_" + colour: tent(colour) for colour in ("gold", "red", "green", "blue", "violet", "teal")}
# Covers the tent's entrance while its owner is offline.
pictures["tent_dark"] = svg(96, 96, shape("M48 42C50 58 56 72 62 84Q48 86 34 84C40 72 46 58 48 42Z", "night", 4))
pictures["GreatHall"] = pictures["GreatHall1"]

if __name__ == "__main__":
    save(pictures)
