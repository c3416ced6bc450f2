"""The skins of the dice: the kind's frame, with another emblem or other colours."""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parent))
from UIDice import *


def painted(emblem, fill):
    """An emblem in another colour than cream."""
    return emblem.replace("url(#emblem)", fill)


GLOW = "#FFF07A"

# skin: kind that it belongs to, colour of the die, emblem
SKINS = {
    "Skin_1": (1, "blue", painted(EMBLEMS["Dice_1"], "#8FE4FF").replace("url(#main)", "#FFFFFF")),  # Blue Flame
    "Skin_2": (
        7,
        "red",
        cream(("M44 58V96M84 54V94", 6))
        + lit(disc(44, 46, 18))
        + lit(disc(84, 42, 18))
        + stroke("M33 44C34 38 38 35 43 34M73 40C74 34 78 31 83 30", 5, "#FFF")
        + main("M27 52C34 66 54 66 61 52C54 58 34 58 27 52ZM67 48C74 62 94 62 101 48C94 54 74 54 67 48Z"),
    ),  # Candied Cherry
    "Skin_3": (
        29,
        "green",
        cream("M26 50L46 22L58 38L74 18L80 42L104 58L98 70L66 72L78 94L40 84Z")
        + main("M46 22L58 38L48 56ZM74 18L80 42L66 40Z")
        + cut("M48 56L80 42M48 56L66 72M48 56L40 84M80 58L98 70", 3.5)
        + hole(disc(80, 54, 3.8)),
    ),  # Paper Dragon
    "Skin_4": (
        44,
        "ice",
        painted(EMBLEMS["Dice_20"], "#FFFFFF")
        + cream(disc(36, 46, 7) + disc(92, 46, 7) + disc(50, 40, 8) + disc(78, 40, 8) + disc(64, 38, 8)),
    ),  # Snow Top
    "Skin_4_1": (44, "ice", painted(EMBLEMS["Dice_20_1"], "#FFFFFF") + cream(disc(40, 28, 5)) + cream(disc(96, 70, 5))),
    "Skin_4_2": (
        44,
        "ice",
        painted(EMBLEMS["Dice_20_2"], "#FFFFFF")
        + cream(disc(32, 66, 5))
        + cream(disc(98, 70, 6))
        + cream(disc(38, 88, 4)),
    ),
    "Skin_5": (
        2,
        "night",
        stroke("M73 19L37 62L58 64L50 97L92 50L70 48L80 21Z", 17, GLOW, 0.3)
        + stroke("M73 19L37 62L58 64L50 97L92 50L70 48L80 21Z", 9, GLOW)
        + stroke("M73 19L37 62L58 64L50 97L92 50L70 48L80 21Z", 3.5, "#FFFFFF"),
    ),  # Neon Spark
    "Skin_6": (
        3,
        "pink",
        around(
            cream("M64 57C50 44 48 22 64 18C70 24 72 22 80 22C90 36 78 52 64 57Z")
            + main("M64 52C58 44 57 34 62 28C67 34 69 44 64 52Z"),
            5,
            64,
            57,
        )
        + cream(disc(64, 57, 6)),
    ),  # Petal Wheel
    "Skin_7": (
        5,
        "cocoa",
        lit(star(64, 57, 40, 12, 0.9)) + around(stroke("M64 57V29M64 40L56 33M64 40L72 33", 6, "#FFFFFF"), 6, 64, 57),
    ),  # Sugar Flake
    "Skin_8": (
        4,
        "orange",
        cream(("M64 40C64 30 68 26 76 24", 8))
        + cream("M40 40C22 50 22 88 48 94H80C106 88 106 50 88 40C80 36 74 40 64 40C54 40 48 36 40 40Z")
        + hole("M42 62L52 52L58 66ZM86 62L76 52L70 66ZM40 74L50 78L56 73L64 79L72 73L78 78L88 74C84 90 44 90 40 74Z"),
    ),  # Pumpkin Brew
    "Skin_9": (
        15,
        "yellow",
        painted(EMBLEMS["Dice_15"], "#FFE27A") + stroke("M38 50C41 44 46 41 52 39", 5, "#FFF"),
    ),  # Golden Piggy
    "Skin_10": (
        20,
        "red",
        cream(box(46, 46, 36, 49, 4))
        + main("M47 48H81V58C78 66 74 56 70 62C66 74 62 74 60 62C56 56 52 70 47 60Z")
        + lit(flame(64, 42, 24))
        + cream(("M36 93H92", 8)),
    ),  # Candle Tower
    "Skin_11": (
        34,
        "orange",
        flat(disc(64, 57, 41), GLOW, 0.45)
        + lit(star(64, 57, 40, 16, 0.8))
        + flat(disc(64, 57, 27), "#1C153D")
        + stroke("M43 46C46 40 51 36 57 34", 5, "#FFF"),
    ),  # Eclipse
    "Skin_12": (
        27,
        "night",
        painted(EMBLEMS["Dice_27"], "#9489C4").replace("url(#main)", GLOW) + flat(disc(40, 64, 5), GLOW),
    ),  # Night Express
    "Skin_13": (
        48,
        "blue",
        EMBLEMS["Dice_49"]
        + main("M64 56C72 56 78 62 78 68C78 76 72 82 64 82C56 82 50 76 50 68C50 62 56 56 64 56Z")
        + flat(star(64, 69, 9, 6, 0.45), "#FFF"),
    ),  # Porcelain Tea
    "Skin_13_1": (48, "ice", EMBLEMS["Dice_49_1"] + main(disc(64, 74, 12)) + flat(star(64, 74, 9, 6, 0.45), "#FFF")),
    "Skin_14": (41, "blue", EMBLEMS["Dice_41"]),  # Blue Orbit
    "Skin_15": (
        41,
        "ice",
        EMBLEMS["Dice_41"]
        + flat(disc(64, 68, 19), "#FFFBEF")
        + around(stroke("M64 68V52M64 60L59 56M64 60L69 56", 4.5, "#35B4F7"), 6, 64, 68),
    ),  # Frost Orbit
    "Skin_16": (
        41,
        "red",
        EMBLEMS["Dice_41"]
        + flat(disc(64, 68, 20), "#FFFBEF")
        + stroke(
            "M64 68C66 64 70 68 67 72C62 76 56 70 59 64C64 56 76 62 74 72C70 84 52 82 50 68C50 58 58 52 66 52",
            5,
            "#F9493F",
        ),
    ),  # Rose Orbit
}

if __name__ == "__main__":
    grades = {int(kind["kind"]): int(kind["grade"]) for kind in kinds()}
    save({name: die(colour, grades[kind], emblem) for name, (kind, colour, emblem) in SKINS.items()})
