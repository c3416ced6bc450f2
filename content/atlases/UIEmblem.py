"""The emblems of guilds: a die's sign on a shield."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parent))
from UIDice import *

SHIELDS = {
    "plain": "M64 8C80 18 98 20 114 18C118 66 102 104 64 120C26 104 10 66 14 18C30 20 48 18 64 8Z",
    "round": disc(64, 64, 54),
    "tower": "M14 12H34V22H50V12H78V22H94V12H114V72C114 96 92 112 64 120C36 112 14 96 14 72Z",
}
# sign, colour and shield; first the free ones, then those for diamonds
EMBLEMS_OF_GUILDS = [
    ("Dice_62", "orange", "plain"),
    ("Dice_34", "violet", "plain"),
    ("Dice_35", "blue", "plain"),
    ("Dice_14", "green", "plain"),
    ("Dice_1", "red", "round"),
    ("Dice_5", "ice", "round"),
    ("Dice_77", "pink", "round"),
    ("Dice_30", "night", "round"),
    ("Dice_60", "pink", "plain"),
    ("Dice_55", "red", "plain"),
    ("Dice_63", "violet", "round"),
    ("Dice_57", "teal", "round"),
    ("Dice_40", "night", "plain"),
    ("Dice_64", "cocoa", "round"),
    ("Dice_75", "yellow", "tower"),
    ("Dice_71", "teal", "tower"),
    ("Dice_38", "violet", "tower"),
    ("Dice_51", "orange", "tower"),
    ("Dice_78", "steel", "tower"),
    ("Dice_48", "red", "tower"),
]


def emblem(sign, colour, form, number):
    rim = "silver" if number <= 8 else "gold"
    field = moved(flat(SHIELDS[form], colour), 64 * 0.16, 64 * 0.16, 0.84)
    return svg(
        128,
        128,
        shape(SHIELDS[form], rim, 5.5)
        + field
        + moved(inked(colour, EMBLEMS[sign]), 64 - 64 * 0.74, 62 - 57 * 0.74, 0.74)
        + shine(22, 34, 0.8),
        emblem_fills(colour),
    )


if __name__ == "__main__":
    save({f"Emblem{number}": emblem(*look, number) for number, look in enumerate(EMBLEMS_OF_GUILDS, 1)})
