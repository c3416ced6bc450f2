"""Icons of goods, marks and class medals. Frames, buttons and bars of windows are drawn by hand.

An icon shows one object, which fills 96 x 96 pixels except for a border of 4, and must be recognisable at 32 pixels.
"""
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1]))
from brush import *

MAIN = Path(__file__).resolve().parent / "Main"
EDGE = 4.5


def thing(d, fill):
    return shape(d, fill, EDGE)


# --- symbols, cream, around 0, 0 and about 30 high ------------------------------------------------------------------


def symbol(d, width=0):
    return stroke(d, width, "#FFF7E4") if width else flat(d, "#FFF7E4")


STAR = symbol(star(0, 1, 17, 5, 0.52))
PLUS = symbol("M0 -13V13M-13 0H13", 9)
HEART = symbol("M0 15C-12 6 -17 0 -17 -7C-17 -17 -4 -18 0 -9C4 -18 17 -17 17 -7C17 0 12 6 0 15Z")
MOON = symbol("M5 -16C-10 -16 -17 -6 -15 4C-13 15 0 20 12 12C2 10 -4 4 -4 -4C-4 -9 0 -14 5 -16Z")
TOWER = symbol("M-14 -15H-7V-9H-3V-15H3V-9H7V-15H14V0H10V16H-10V0H-14Z")
CROWN = symbol("M-15 12L-18 -10L-7 -2L0 -15L7 -2L18 -10L15 12Z")
QUESTION = symbol("M-8 -8C-8 -20 9 -20 9 -8C9 0 0 -1 0 7", 7) + symbol(disc(0, 16, 4.5))
UP = symbol("M0 -17L17 2H7V16H-7V2H-17Z")
FLAME = symbol(
    "M2 -19C4 -8 16 -4 16 8C16 16 8 20 0 20C-8 20 -16 16 -16 8C-16 1 -11 -2 -10 -8C-6 -5 -4 -3 -3 0C1 -5 4 -11 2 -19Z"
)
LEAF = symbol("M-14 15C-18 -6 -4 -18 16 -17C18 2 6 16 -14 15Z")
SWORD = symbol("M-4 8V-14L0 -20L4 -14V8Z" + box(-11, 8, 22, 5, 2) + box(-3, 13, 6, 7, 2))
PERSON = symbol(disc(0, -8, 8) + "M-14 16C-14 0 14 0 14 16Z")
PAIR = symbol(disc(-9, -7, 7) + disc(9, -7, 7) + "M-20 14C-20 0 2 0 2 14Z" + "M-2 14C-2 0 20 0 20 14Z")
CLOCK = symbol(disc(0, 0, 16)) + stroke("M0 -9V0L7 4", 4.5)


def ticket(colour, mark):
    return turned(
        thing(
            "M8 26C8 23 10 21 13 21H83C86 21 88 23 88 26V39C80 41 80 55 88 57V70C88 73 86 75 83 75H13C10 75 8 73 8 70V57C16 55 16 41 8 39Z",
            colour,
        )
        + f'<path d="M68 24V74" stroke="{RAMPS[colour][3]}" stroke-width="4" stroke-dasharray="5 6"/>\n'
        + moved(mark, 42, 48)
        + shine(17, 31, 0.6),
        -10,
        48,
        48,
    )


def shield(colour, mark):
    return (
        thing("M48 6C58 14 72 17 86 15C89 50 76 78 48 90C20 78 7 50 10 15C24 17 38 14 48 6Z", "gold")
        + flat("M48 18C57 24 67 27 77 26C78 52 68 71 48 80C28 71 18 52 19 26C29 27 39 24 48 18Z", colour)
        + moved(mark, 48, 49)
        + shine(18, 26, 0.5)
    )


def little_die(colour, mark):
    return (
        thing("M48 9C84 9 88 13 88 46V54C88 86 84 89 48 89C12 89 8 86 8 54V46C8 13 12 9 48 9Z", colour + "-deep")
        + flat("M48 9C84 9 88 13 88 45C88 77 84 80 48 80C12 80 8 77 8 45C8 13 12 9 48 9Z", "silver")
        + flat("M48 17C77 17 80 20 80 45C80 70 77 72 48 72C19 72 16 70 16 45C16 20 19 17 48 17Z", colour)
        + moved(mark, 48, 45, 1.15)
        + shine(20, 24, 0.6)
    )


def bottle(colour, size, mark):
    """A potion; the large one fills the canvas."""
    scale = {"S": 0.74, "M": 0.87, "L": 1}[size]
    body = (
        thing("M36 12H60V34C80 42 88 54 88 66C88 82 72 91 48 91C24 91 8 82 8 66C8 54 16 42 36 34Z", "silver")
        + flat("M14 58C26 50 38 66 54 58C66 52 76 54 82 58C88 78 70 85 48 85C26 85 8 78 14 58Z", colour)
        + thing(box(32, 5, 32, 13, 5), "cocoa")
        + moved(mark, 48, 66, 0.95)
        + stroke("M20 54C23 47 28 43 34 40", 5, "#FFF")
    )
    return moved(body, 48 - 48 * scale, 93 - 93 * scale, round(scale, 2))


def chest(colour, mark):
    return (
        thing("M10 44C10 22 20 12 32 12H64C76 12 86 22 86 44V82C86 86 84 88 80 88H16C12 88 10 86 10 82Z", colour)
        + flat("M10 48H86V82C86 86 84 88 80 88H16C12 88 10 86 10 82Z", colour + "-deep", 0.55)
        + stroke("M10 47H86", 5)
        + thing(disc(48, 50, 19), "gold")
        + moved(mark, 48, 50, 0.8)
        + shine(19, 23, 0.8)
    )


def stone(colour, d, facets):
    return thing(d, colour) + flat(facets, "#FFF", 0.35) + shine(26, 28, 0.7)


def drop(colour, mark):
    return (
        thing("M48 6C56 26 82 40 82 62C82 80 68 90 48 90C28 90 14 80 14 62C14 40 40 26 48 6Z", colour + "-ball")
        + moved(mark, 48, 62, 1.05)
        + stroke("M26 52C30 43 35 38 40 32", 5, "#FFF", 0.85)
    )


def rune(colour, rim):
    return (
        thing("M48 7C84 7 89 12 89 48C89 84 84 89 48 89C12 89 7 84 7 48C7 12 12 7 48 7Z", rim)
        + flat("M48 17C75 17 79 21 79 48C79 75 75 79 48 79C21 79 17 75 17 48C17 21 21 17 48 17Z", colour)
        + stroke("M30 50L48 32L66 50M34 66L48 52L62 66", 8, "#FFF")
        + shine(18, 22, 0.55)
    )


gold, gem, key, trophy = (drawn(MAIN / f"icon_{name}.svg") for name in ("gold", "gem", "key", "trophy"))
box_ = drawn(MAIN / "chest.svg")
SWORD_BIG = moved(
    turned(
        thing("M39 58V16L48 4L57 16V58Z", "silver")
        + stroke("M48 16V56", 3.5, "#9AA9D2")
        + thing(box(28, 56, 40, 11, 5), "gold")
        + thing(box(42, 67, 12, 17, 4), "cocoa")
        + thing(disc(48, 87, 6), "gold"),
        45,
        48,
        48,
    ),
    -8,
    -8,
    1.17,
)

GOODS = {
    "IconGold": gold,
    "Dia": gem,
    "IconKey": key,
    "IconTrophy1": trophy,
    "IconBox": box_,
    "IconKey1": key,
    "Dia2": moved(gem, 26, -2, 0.72) + moved(gem, -2, 26, 0.72),
    "IconDiceCard": thing(box(16, 6, 64, 84, 11), "violet")
    + stroke(box(23, 13, 50, 70, 7), 3, "#C3B0F5")
    + moved(little_die("red", FLAME), 23, 22, 0.52)
    + shine(24, 19, 0.5),
    "IconDiceRandom": little_die("violet", QUESTION),
    "IconRental": little_die("ice", CLOCK),
    "IconPass": ticket("gold", STAR),
    "IconCoop": ticket("teal", PAIR),
    "IconAddCoop": ticket("orange", PLUS),
    "IconFortTicket": ticket("red", TOWER),
    "IconIdlePass": ticket("night", MOON),
    "IconPremiumPlus": ticket("pink", CROWN),
    "IconEmoticon": thing(
        "M48 8C76 8 90 22 90 44C90 66 74 78 50 78L26 91L30 75C14 70 6 58 6 44C6 22 20 8 48 8Z", "cream"
    )
    + both(flat(disc(34, 38, 5, 7.5), INK), 48)
    + thing("M30 52H66C66 70 30 70 30 52Z", "red"),
    "IconGuildPoint": shield("violet", STAR),
    "IconGuildExp": shield("green", UP),
    "IconGuildMyPoint": shield("ice", PERSON),
    "FusionStone": stone("violet", "M48 5L82 25V69L48 91L14 69V25Z", "M48 5L82 25L48 44L14 25Z")
    + stroke("M48 30C62 30 66 44 60 54C54 64 38 62 38 50C38 42 48 40 51 47", 6, "#FFF7E4"),
    "IconRune": rune("red", "silver"),
    "IconBigRune": rune("violet", "gold") + both(thing(disc(14, 14, 7), "gold") + thing(disc(14, 82, 7), "gold"), 48),
    "IconMissionPack": thing("M20 34H76L88 82C88 88 84 90 78 90H18C12 90 8 88 8 82Z", "green")
    + stroke("M32 40V26C32 8 64 8 64 26V40", 12)
    + stroke("M32 40V26C32 8 64 8 64 26V40", 4.5, "#FFC93A")
    + moved(STAR, 48, 64, 1.1),
    "heart": drop("teal", LEAF),
    "heart2": drop("red", FLAME),
    "IconPenalty": thing(box(6, 52, 40, 32, 7), "orange")
    + thing(box(50, 52, 40, 32, 7), "orange")
    + thing(box(26, 16, 44, 34, 7), "yellow")
    + shine(36, 25, 0.8),
    "IconPackage": thing("M10 34L48 20L86 34V76L48 91L10 76Z", "cocoa")
    + flat("M10 34L48 20L86 34L48 49Z", "#DDA983")
    + stroke("M48 49V90M10 34L48 49L86 34", 4)
    + thing("M48 28C30 4 12 14 20 24C26 30 40 30 48 28C56 30 70 30 76 24C84 14 66 4 48 28Z", "red"),
    "IconCoolItem1": stroke("M66 46C90 40 90 76 64 74", 15)
    + stroke("M66 46C90 40 90 76 64 74", 6, "#FF7364")
    + thing("M12 36H70V66C70 82 60 90 48 90H34C22 90 12 82 12 66Z", "red")
    + thing("M41 26C58 26 70 30 70 37C70 44 58 48 41 48C24 48 12 44 12 37C12 30 24 26 41 26Z", "cocoa")
    + flat(box(28, 30, 13, 11, 3) + box(44, 33, 12, 10, 3), "#FFF7E4")
    + stroke("M32 18C26 12 38 10 32 4M50 18C44 12 56 10 50 4", 5, "#FFFFFF"),
    "IconCoolItem2": thing(box(8, 58, 80, 28, 12), "violet")
    + thing(box(10, 36, 76, 28, 12), "ice")
    + thing(box(12, 14, 72, 28, 12), "pink")
    + flat(box(58, 18, 8, 20, 2) + box(58, 40, 8, 20, 2) + box(58, 62, 8, 20, 2), "#FFF7E4")
    + moved(HEART, 34, 28, 0.55),
    "IconCoolItem3": thing("M8 14C8 8 20 8 20 14V84H8Z", "cocoa")
    + thing("M76 38C76 32 88 32 88 38V84H76Z", "cocoa")
    + thing(box(14, 58, 68, 20, 5), "cocoa")
    + thing("M20 36C20 26 44 26 46 36V54H20Z", "silver")
    + thing("M36 46C46 38 74 40 82 48V68H36Z", "violet")
    + moved(MOON, 60, 56, 0.5),
    "IconBraveMark": shield("red", SWORD),
    "IconCoopMark": shield("pink", HEART),
    "IconSkin": thing("M56 42L80 10C84 4 94 12 90 18L66 50Z", "cocoa")
    + thing("M44 44L64 60C60 70 54 70 50 74C38 92 20 90 6 86C16 82 14 72 20 60C26 50 36 46 44 44Z", "pink")
    + thing("M50 36L70 52L62 62L42 46Z", "silver")
    + stroke("M26 66C28 60 32 57 37 55", 5, "#FFF", 0.9),
    "IconSelectBox": chest("blue", QUESTION),
    "IconRewardBox": chest("red", STAR),
    "IconGoldRangeBox": chest("green", "") + moved(gold, 28, 30, 0.42),
    "IconDiaRangeBox": chest("violet", "") + moved(gem, 30, 32, 0.38),
    "IconChoicePiece": thing(
        "M14 26H34C26 10 36 4 46 4C56 4 66 10 58 26H78V46C94 38 94 50 94 56C94 64 92 74 78 66V90H14Z", "blue"
    )
    + moved(QUESTION, 45, 58, 0.95)
    + shine(21, 36, 0.7),
    "IconAwaken": around(thing("M42 22L48 3L54 22Z", "gold"), 8, 48, 48)
    + thing(disc(48, 48, 27), "orange-ball")
    + moved(FLAME, 48, 46, 0.95),
}
POTIONS = {"Fire": ("red", FLAME), "Water": ("teal", LEAF)}
GOODS |= {
    f"IconBuff{kind}{size}": bottle(colour, size, mark) for kind, (colour, mark) in POTIONS.items() for size in "SML"
}
GOODS |= {
    f"IconBuff{kind}{size}Rate": bottle(colour, size, QUESTION)
    for kind, (colour, _) in POTIONS.items()
    for size in "SML"
}
GOODS |= {f"IconBraveMarkBuff{size}": bottle("violet", size, SWORD) for size in "SML"}
GOODS |= {f"IconCoopMarkBuff{size}": bottle("pink", size, HEART) for size in "SML"}
GOODS |= {
    f"IconMissionPack{pack}": GOODS["IconMissionPack"]
    + thing(disc(75, 75, 15), colour)
    + "".join(flat(disc(75 + dx, 75, 4), "#FFF") for dx in ([0], [-6, 6])[pack - 1])
    for pack, colour in ((1, "red"), (2, "blue"))
}

MARKS = {
    "IconTrophy2": trophy + thing(disc(74, 74, 17), "pink") + moved(HEART, 74, 75, 0.62),
    "IconHighTrophy": trophy + thing(disc(74, 74, 17), "violet") + moved(CROWN, 74, 75, 0.6),
    "IconSword": SWORD_BIG,
    "BigSword": mirrored(SWORD_BIG, 48) + SWORD_BIG,
    "IconShake": thing(disc(48, 48, 41), "teal-ball") + moved(PAIR, 48, 49, 1.6) + shine(17, 30, 0.8),
    "IconInvite": thing(disc(48, 48, 41), "violet") + moved(PERSON, 40, 50, 1.6) + moved(PLUS, 70, 36, 0.7) + shine(17, 30, 0.8),
    "IconGoogle": thing(disc(48, 48, 41), "cream")
    + moved(
        stroke("M-6 -14L-14 -6C-24 4 -10 18 0 8L4 4M6 14L14 6C24 -4 10 -18 0 -8L-4 -4", 9, "#1A7FE0"), 48, 48, 1.15
    ),  # a linked account
    "IconYoutube": thing(box(8, 36, 80, 52, 8), "violet")
    + turned(
        thing(box(8, 18, 80, 16, 4), "cream") + stroke("M24 20L18 32M42 20L36 32M60 20L54 32M78 20L72 32", 7),
        -9,
        10,
        34,
    )
    + moved(STAR, 48, 61, 1.05)
    + shine(15, 46, 0.5),  # a video to watch
    "IconHuman": thing("M14 90V40H24V52H34V40H44V52H52V40H62V52H72V40H82V90Z", "cream")
    + thing("M38 90V72C38 58 58 58 58 72V90Z", "cocoa")
    + thing("M48 34V6L74 14L50 24", "red"),
    "IconUnHuman": thing(
        "M48 90C48 66 44 60 30 54C4 56 2 24 26 22C30 2 66 2 70 22C94 24 92 56 66 54C54 60 60 70 60 90Z", "green"
    )
    + stroke("M46 52L36 42M54 52L62 40", 5, "#145138")
    + shine(24, 32, 0.9),
    "IconAttackPoint": SWORD_BIG,
    "IconAttackSpeed": thing("M6 18L34 18L60 48L34 78H6L32 48Z", "yellow")
    + thing("M42 18H62L90 48L62 78H42L68 48Z", "orange"),
    "IconCriDmg": thing(star(48, 48, 43, 9, 0.66), "orange")
    + thing(star(48, 48, 24, 9, 0.66), "gold")
    + flat(disc(48, 48, 8), "#FFF"),
    "IconCriRate": thing(star(48, 48, 43, 9, 0.66), "orange")
    + thing(star(48, 48, 24, 9, 0.66), "gold")
    + thing(disc(72, 72, 18), "violet")
    + moved(QUESTION, 72, 71, 0.62),
    "IconWinRate": shield("red", CROWN),
    "IconTarget": thing(disc(48, 48, 41), "red")
    + flat(disc(48, 48, 30), "#FFF7E4")
    + flat(disc(48, 48, 19), "#EE3A52")
    + flat(disc(48, 48, 8), "#FFF7E4")
    + shine(17, 30, 0.8),
    "IconDiceType": little_die("green", STAR),
}
MARKS |= {  # bonuses of skins for the dice of a tribe
    tribe + name: MARKS[sign] + moved(MARKS[gain], 38, 38, 0.6)
    for tribe, sign in (("Union", "IconHuman"), ("Empire", "IconUnHuman"))
    for name, gain in (("AT", "IconAttackPoint"), ("ATS", "IconAttackSpeed"))
}
MARKS |= {
    "IconMail": thing(box(7, 20, 82, 58, 9), "cream")
    + stroke("M13 28L48 54L83 28", 5)
    + thing(disc(48, 56, 12), "red")
    + moved(STAR, 48, 56, 0.5),
    "IconNews": thing("M14 40H34L74 14V82L34 60H14Z", "orange")
    + thing("M26 62H42L48 88H32Z", "cocoa")
    + stroke("M82 34C90 42 90 56 82 64", 7)
    + shine(20, 46, 0.6),
    "IconNew": thing(star(48, 48, 43, 12, 0.8), "red") + flat(sparkle(48, 48, 30, 0.2), "#FFF7E4"),
    "IconMap": thing("M8 24L34 12V74L8 86Z", "green")
    + thing("M34 12L62 24V86L34 74Z", "paper")
    + thing("M62 24L88 12V74L62 86Z", "ice")
    + stroke("M18 66C28 50 40 62 48 48C56 36 66 52 78 32", 5, "#EE3A52"),
    "IconSetting": around(thing(box(40, 4, 16, 20, 4), "steel"), 8, 48, 48)
    + thing(disc(48, 48, 31), "steel-ball")
    + thing(disc(48, 48, 12), "night")
    + shine(26, 36, 0.9),
    "IconResolve": turned(thing("M10 26C10 14 14 10 26 10H44L36 30L48 44L38 62L46 84H26C14 84 10 80 10 68Z", "red"), -7, 28, 84)
    + turned(thing("M56 12H70C82 12 86 16 86 28V70C86 82 82 86 70 86H58L50 64L60 46L48 32Z", "red"), 7, 68, 86)
    + flat(sparkle(49, 16, 15), "#FFE27A"),
    "IconOrder": thing(box(8, 12, 54, 18, 8), "gold")
    + thing(box(8, 40, 42, 18, 8), "teal")
    + thing(box(8, 68, 30, 18, 8), "violet")
    + thing("M66 34H80V64H90L73 86L56 64H66Z", "cream"),
    "IconReset": thing(disc(48, 48, 41), "teal-ball")
    + stroke("M66 34A24 24 0 1 0 72 54", 10, "#FFF7E4")
    + flat("M74 20V44H50Z", "#FFF7E4")
    + shine(17, 30, 0.8),
    "IconSound": shape("M12 36H30L54 16V80L30 60H12Z", "gold", 5) + stroke("M66 34C74 42 74 54 66 62M76 22C92 36 92 60 76 74", 8),
    "IconMute": stroke("M14 14L82 82", 20) + stroke("M14 14L82 82", 10, "#EE3A52"),
}
SPECIALS = [
    ("red", SWORD),
    ("orange", FLAME),
    ("yellow", STAR),
    ("green", LEAF),
    ("teal", UP),
    ("ice", CLOCK),
    ("violet", MOON),
    ("pink", CROWN),
]
MARKS |= {
    f"Mastery_Special{i}": thing(disc(48, 48, 41), "gold")
    + flat(disc(48, 48, 32), colour)
    + moved(mark, 48, 48, 1.1)
    + shine(17, 30, 0.7)
    for i, (colour, mark) in enumerate(SPECIALS, 1)
}
MARKS |= {
    f"CapsuleSkin{grade}": thing("M22 40C22 18 32 6 48 6C64 6 74 18 74 40V50H22Z", "silver")
    + thing(star(48, 34, 14), colour)
    + thing("M16 48H80L72 80C70 88 64 91 48 91C32 91 26 88 24 80Z", colour)
    + flat("M22 60H74L72 68H24Z", "#FFF", 0.35)
    + stroke("M31 30C31 22 35 16 41 14", 4.5, "#FFF")
    for grade, colour in enumerate(["steel", "ice", "violet", "orange", "red"], 1)
}
MARKS |= {
    f"RankFlag{place}": thing("M14 6H82V88L48 70L14 88Z", colour)
    + flat("M14 6H82V16H14Z", "#FFF", 0.4)
    + moved(
        flat("M-15 12L-18 -10L-7 -2L0 -15L7 -2L18 -10L15 12Z" if place < 4 else star(0, 0, 18), RAMPS[colour][3]),
        48,
        43,
        1.25,
    )
    for place, colour in enumerate(["gold", "silver", "horn", "violet"], 1)
}


def medal(number):
    """A class medal. Every four classes share a metal and a shape, and dots count the classes within them."""
    metal, ribbon, form = [
        ("horn", "green", disc(48, 58, 29)),
        ("silver", "blue", star(48, 58, 33, 10, 0.87)),
        ("gold", "red", star(48, 58, 35, 8, 0.76)),
        ("ice", "violet", "M48 24L78 42V74L48 92L18 74V42Z"),
        ("pink", "orange", star(48, 59, 37, 6, 0.7)),
    ][(number - 1) // 4]
    dots = [[(0, 0)], [(-8, 0), (8, 0)], [(0, -8), (-9, 7), (9, 7)], [(-8, -8), (8, -8), (-8, 8), (8, 8)]][
        (number - 1) % 4
    ]
    return (
        both(thing("M20 4H40L54 36L38 44Z", ribbon), 48)
        + thing(form, metal)
        + flat(disc(48, 58, 20), RAMPS[metal][2], 0.55)
        + "".join(flat(disc(48 + x, 58 + y, 5.5), "#FFF") for x, y in dots)
        + shine(25, 46, 0.6)
    )


MARKS |= {f"Medal{number}": medal(number) for number in range(1, 21)}
MARKS["Medal"] = MARKS["Medal1"]

# The pass shows its rewards in front of a sun.
SUN = flat(star(48, 48, 47, 12, 0.8), "#FFE27A") + flat(disc(48, 48, 34), "#FFF3A0")
MARKS |= {f"R{name}": SUN + moved(body, 11, 11, 0.77) for name, body in GOODS.items()}

# The trophy road: badges of its milestones, and the two slots of each.
BADGE = "M48 6L84 27V69L48 90L12 69V27Z"
SLOT = box(6, 5, 84, 84, 20)
MARKS |= {
    f"RewardListBadge{rank}": thing(BADGE, rim) + moved(flat(BADGE, "night"), 48 * 0.24, 48 * 0.24, 0.76)
    for rank, rim in ((2, "violet"), (3, "gold"))
}
MARKS |= {
    name: thing(SLOT, rim) + flat(box(14, 13, 68, 66, 13), field) + shine(17, 20, 0.5)
    for name, rim, field in (("RewardList2", "silver", "violet"), ("BgRewardListItemBg", "gold", "orange"))
}


def pile(piece, *rows):
    """Draws the upper rows first, because the lower rows cover them."""
    widest = max(rows)
    size = 1 / (1 + 0.56 * (widest - 1))
    step, rise = 96 * size * 0.56, 96 * size * 0.44
    top = (96 - 96 * size - rise * (len(rows) - 1)) / 2
    return "".join(
        moved(piece, 48 - 48 * size + (place - (row - 1) / 2) * step, top + line * rise, size)
        for line, row in enumerate(rows)
        for place in range(row)
    )


PILES = [(1,), (2,), (1, 2), (2, 3), (1, 2, 3), (1, 2, 3, 4)]
MARKS |= {f"Dia{number}Detail": pile(GOODS["Dia"], *rows) for number, rows in enumerate(PILES, 1)}
MARKS |= {f"IconGold{number}": pile(GOODS["IconGold"], *PILES[2 * number - 1]) for number in (1, 2, 3)}

if __name__ == "__main__":
    save({name: svg(96, 96, body) for name, body in (GOODS | MARKS).items()})
