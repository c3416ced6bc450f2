#!/usr/bin/env python3
"""Prints the table of dice kinds. Each kind has one entry below, and its growth is computed.

dice_kinds.tsv contains each kind's number, picture, grade, name and tribe.
Percentages are in basis points (10000 = 100 %), times in milliseconds, and distances in fiftieths of a world unit.
A plain die deals 100 damage per second at class 1 with one star.
"""
import csv
import pathlib
import sys
from dataclasses import dataclass, replace

CLASSES = range(1, 21)

# Increase for each number of stars, in basis points of the value with one star.
STARS = {
    "none": (0, 0, 0, 0, 0, 0, 0),
    "damage": (0, 1000, 3000, 6000, 10000, 16000, 25000),   # a die with s stars also shoots s times as often
    "gust": (0, 10000, 24000, 45000, 75000, 120000, 190000),   # for a die whose speed can't increase with its stars
    "half": (0, 5000, 10000, 15000, 20000, 25000, 30000),
    "full": (0, 10000, 20000, 30000, 40000, 50000, 60000),
}
POWER, LESS_POWER = 0.75, 0.5   # damage added by each power-up; less for kinds that are strongest when never merged
STEEP, GENTLE, STEADY = (lambda c: 1.12 ** (c - 1)), (lambda c: 1 + 0.05 * (c - 1)), (lambda c: 1)


@dataclass
class Value:
    base: float
    growth: object = STEADY   # by class
    stars: str = "none"
    power: float = 0          # gained by each power-up in battle
    shown: int = 7            # format in texts: 1 number, 3 time, 4 decreasing time, 5 percentage, 7 constant

    def at(self, c):
        return int(self.base * self.growth(c) + 0.5)

    def stronger(self, factor):
        return self if self.growth is STEADY else replace(self, base=self.base * factor, power=self.power * factor)


def harm(damage, stars="damage", power=POWER):
    return Value(damage, STEEP, stars, damage * power, 1)


def ground(damage, power=POWER):   # runes add little to it, so it grows faster
    return Value(damage, lambda c: 1.18 ** (c - 1), "damage", damage * power, 1)


def share(points, stars="none", power=None):
    return Value(points, GENTLE, stars, points * 0.15 if power is None else power, 5)


def points(amount, stars="full"):
    return Value(amount, GENTLE, stars, amount * 0.15, 1)


def time(ms, power=0, growth=STEADY):
    return Value(ms, growth, "none", power, 3)


def pause(ms, power=0):
    return Value(ms, STEADY, "none", power, 4)


FIXED, NOTHING = Value, Value(0, shown=0)

# A die's look: colour of its damage numbers, projectile, hit effect and hit sound.
LOOKS = {
    "fire": ("FF6A2B", "Projectile_Fire_a01", "Fire_Exp_lv01", "Shot_Fire01"),
    "spark": ("5AC8FF", "Projectile_Electric_a01", "Electric_Exp_lv01", "Shot_Electricity"),
    "wind": ("9BE8C0", "Projectile_Wind_a01", "Wind_Exp_lv01", "Shot_Wind01"),
    "poison": ("8BD43C", "Projectile_Poison_a01", "Poison_Exp_lv01", "Shot_Poison"),
    "ice": ("8FD8FF", "Projectile_Ice_a01", "Ice_Exp_lv01", "Shot_Ice"),
    "blade": ("E6E6F0", "Projectile_Sword_a01", "Sword_Exp_lv01", "Shot_Sword01"),
    "pellet": ("FFD24A", "Projectile_Gun_a01", "Gun_Exp_lv01", "Shot_Gun"),
    "arrow": ("FFE9A8", "Projectile_Arrow_a01", "Arrow_Exp_lv01", "Shot_Normal"),
    "stone": ("C8A070", "Projectile_Stone_a01", "Stone_Exp_lv01", "Shot_Stone"),
    "light": ("FFF3B0", "Projectile_Light_a01", "Light_Exp_lv01", "Shot_Sword02"),
    "dusk": ("B06BFF", "Projectile_Dark_a01", "Dark_Exp_lv01", "Shot_Thingun"),
    "juice": ("FF3B55", "Projectile_Blood_a01", "Blood_Exp_lv01", "Shot_Splat"),
    "card": ("FF8AD8", "Projectile_Card_a01", "Card_Exp_lv01", "Shot_Trump"),
    "potion": ("7CF0A0", "Projectile_Potion_a01", "Potion_Exp_lv01", "Shot_Splat"),
    "cat": ("FFB36B", "Projectile_Cat_a01", "Cat_Exp_lv01", "SE_SiroAttack"),
    "chain": ("C0C8D8", "Projectile_Chain_a01", "Chain_Exp_lv01", "Shot_Chain"),
    "beam": ("FF5AF0", "Projectile_Lazer_a01", "None", "Shot_Lazer"),
    "mine": ("FFB04A", "None", "Mine_Exp_lv01", "Shot_Missile"),
    "thorn": ("7BC850", "None", "None", "Shot_Missile"),
    "none": ("FFFFFF", "None", "None", "Shot_Missile"),
}

# These kinds shoot their element. All others throw their emblem.
ELEMENTS = {1, 2, 3, 4, 5, 6, 20, 23, 24, 33, 34, 44, 46, 66, 68, 77, 78}

ATTACK, MAGIC, SUPPORT, TRAP = 1, 2, 3, 4            # role, as shown in texts
NOBODY, FRONT, FRESH, TOUGH, ANY = 0, 1, 2, 3, 4     # target: foremost, not yet affected, most life, random
MERGE, ONE, MAIN = 1, 2, 3                           # for the computer player: merge early, one strong die, damage dealer

# A special skill: its text, then its three values, each with its format.
BLAST = ("DICE_SPECIAL_BLAST", (5, 10000), (7, 12), (0, 0))
WIDE = ("DICE_SPECIAL_BLAST", (5, 7000), (7, 18), (0, 0))
SHARP = ("DICE_SPECIAL_BLAST", (5, 16000), (7, 7), (0, 0))
BOMBS = ("DICE_SPECIAL_BOMBS", (5, 3500), (7, 10), (3, 500))
VOLLEY = ("DICE_SPECIAL_VOLLEY", (3, 8000), (0, 0), (0, 0))
PARTY = ("DICE_SPECIAL_PARTY", (3, 8000), (0, 0), (0, 0))
HUSH = ("DICE_SPECIAL_HUSH", (5, 10000), (7, 12), (3, 3000))


@dataclass
class Die:
    look: str
    damage: float
    interval: int            # milliseconds between two shots; 0 means never
    skills: tuple = ()
    job: int = ATTACK
    aim: int = FRONT
    ai: int = 0
    effect: str = "None"
    special: tuple = BLAST
    stars: str = "damage"
    power: float = POWER


def die(look, damage, interval, *skills, **rest):
    return Die(look, damage, interval, skills, **rest)


KINDS = {
    1: die("fire", 51, 900, harm(23), FIXED(9), ai=MAIN, special=WIDE),
    2: die("spark", 42, 850, harm(36), ai=MAIN, effect="ChainLightning_lv01", special=WIDE),
    3: die("wind", 46, 700, share(1000, power=500), ai=MAIN),
    4: die("poison", 124, 1300, harm(74), time(1000), job=MAGIC, aim=FRESH, ai=ONE),
    5: die("ice", 36, 1200, share(50), job=MAGIC, ai=ONE, special=WIDE),
    6: die("stone", 51, 1000, Value(20000, GENTLE, shown=5), ai=MAIN, special=SHARP),
    7: die("juice", 35, 500, harm(14), ai=MAIN),
    8: die("pellet", 75, 1100, special=SHARP),
    9: die("chain", 79, 1000, share(130), time(1000), job=MAGIC, ai=ONE, effect="Icon_Lock_lv01"),
    10: die("none", 0, 0, points(40), time(6000), job=SUPPORT, aim=NOBODY, effect="SP_Supply_lv01"),
    11: die("none", 0, 0, share(1300, "full"), job=SUPPORT, aim=NOBODY, effect="Speed_Up_lv01"),
    12: die("thorn", 5, 2500, ground(155, LESS_POWER), time(3000), time(500), job=TRAP, aim=NOBODY, ai=ONE,
            effect="Thorn_lv01"),
    13: die("light", 49, 1200, share(460, "half"), job=MAGIC, aim=FRESH, ai=ONE, effect="Icon_Weaken_lv01"),
    14: die("light", 80, 1100, share(80, "full"), job=SUPPORT, effect="Cri_Up_lv01"),
    15: die("pellet", 106, 1000, share(250), ai=MAIN, special=SHARP, power=LESS_POWER),
    16: die("card", 75, 1300, points(66), job=SUPPORT, ai=MERGE),
    17: die("light", 68, 850, harm(79), ai=MAIN),
    18: die("blade", 73, 1100, share(85), aim=ANY, ai=ONE, special=SHARP),
    19: die("wind", 108, 1300, share(40), job=MAGIC, ai=ONE),
    20: die("beam", 30, 600, harm(10, "none"), ai=MAIN, special=SHARP),
    21: die("card", 85, 1100, job=SUPPORT),
    22: die("poison", 5, 1500, ground(300), time(3000), time(500), job=MAGIC, aim=FRESH, ai=ONE, special=WIDE),
    23: die("spark", 66, 1300, harm(41), NOTHING, NOTHING, FIXED(1, shown=1), ai=MAIN, effect="ChainLightning_lv02",
            special=WIDE),
    24: die("juice", 190, 1400, FIXED(5, stars="half", shown=1), time(4000), job=MAGIC, aim=FRESH, ai=ONE,
            power=LESS_POWER),
    25: die("light", 58, 1000, time(4000), time(4000), share(8000), job=MAGIC, ai=MAIN),
    26: die("dusk", 146, 1100, job=SUPPORT, power=LESS_POWER),
    27: die("stone", 97, 1000, share(400), ai=MAIN, effect="Golem_Link_lv01", power=LESS_POWER),
    28: die("arrow", 66, 1000, harm(15), FIXED(10), ai=MAIN, special=SHARP),
    29: die("fire", 168, 1000, harm(565, "none"), time(60), harm(40, "none"), time(1200), job=SUPPORT,
            special=WIDE, power=LESS_POWER),
    30: die("mine", 155, 4000, FIXED(300, shown=5), share(900), job=TRAP, aim=NOBODY, ai=MAIN, effect="Mine_lv01",
            special=WIDE),
    31: die("potion", 88, 1100, time(5000, 450, GENTLE), pause(9000, 500), Value(500, GENTLE, shown=5), job=TRAP,
            ai=ONE, effect="SlowField_lv01"),
    32: die("card", 175, 1100, job=SUPPORT, power=LESS_POWER),
    33: die("blade", 39, 1000, share(93), share(200), job=MAGIC, ai=MAIN, special=SHARP),
    34: die("dusk", 64, 1200, share(11, "full"), job=SUPPORT, effect="Directkill_Up_lv01"),
    35: die("chain", 88, 1100, time(1200, 120, GENTLE), pause(10000, 600), FIXED(0, shown=0), job=TRAP, ai=ONE,
            effect="StopField_lv01", power=LESS_POWER),
    36: die("ice", 45, 1200, share(160, "half"), time(6000), job=MAGIC, ai=ONE, effect="Blizzard_lv01", special=WIDE),
    37: die("light", 77, 1200, pause(120000, -1000), job=MAGIC, stars="full", power=LESS_POWER),
    38: die("card", 15, 1100, job=SUPPORT, ai=MERGE),
    39: die("fire", 76, 900, harm(6, "none"), FIXED(4000, power=500, shown=5), NOTHING, FIXED(16), ai=MAIN,
            effect="Archon_Super_lv01", special=WIDE),
    40: die("blade", 60, 1000, job=SUPPORT),
    41: die("chain", 127, 1100, share(67), pause(4000, -250), job=TRAP, ai=MAIN, power=LESS_POWER),
    42: die("wind", 62, 900, harm(35), ai=MAIN, special=WIDE),
    43: die("card", 22, 1000, job=SUPPORT, ai=MERGE),
    44: die("wind", 14, 1300, time(6000), time(4000), time(2000), job=MAGIC, ai=MAIN, stars="gust",
            power=LESS_POWER),
    45: die("light", 110, 1100, job=SUPPORT),
    46: die("arrow", 198, 1000, aim=TOUGH, ai=MAIN, special=SHARP),
    47: die("pellet", 141, 1400, harm(1, "none"), job=SUPPORT, ai=MAIN),
    48: die("potion", 117, 1100, share(520), share(50), share(150), share(100), job=SUPPORT, power=LESS_POWER),
    49: die("wind", 128, 1000, ai=MAIN),
    50: die("stone", 264, 1600, aim=ANY, ai=MAIN),
    73: die("chain", 98, 1000, share(90), pause(3500, -250), job=TRAP, ai=MAIN, power=LESS_POWER),
    74: die("fire", 70, 900, harm(6.5, "none"), FIXED(5000, power=500, shown=5), NOTHING, FIXED(18), ai=MAIN,
            effect="Balrog_Super_lv01", special=WIDE),
    75: die("dusk", 60, 1100, share(14, "full"), job=SUPPORT, effect="Directkill_HigherUp_lv01"),
    76: die("light", 117, 900, share(220), ai=MAIN, effect="Rete_lv01", special=SHARP, power=LESS_POWER),
    77: die("cat", 54, 1000, share(100), share(2000), share(1500), share(100), job=SUPPORT, ai=MAIN),
}

AWAKENED = {**{origin: origin + 22 for origin in range(29, 51)}, 77: 78}
for origin, form in AWAKENED.items():   # everything that grows is 30 % stronger
    old = KINDS[origin]
    KINDS[form] = replace(old, damage=old.damage * 1.3, skills=tuple(skill.stronger(1.3) for skill in old.skills))
# Corrects kinds whose awakened ability makes them too strong or too weak.
for form, factor in {51: 0.97, 52: 0.24, 54: 1.07, 55: 0.93, 56: 1.3, 57: 1.14, 58: 1.4, 59: 1.22, 60: 5.7, 61: 0.96,
                     62: 1.26, 63: 0.98, 65: 3.7, 66: 0.97, 68: 1.03, 69: 0.94, 78: 0.85}.items():
    KINDS[form].damage *= factor
KINDS[52].special, KINDS[64].special, KINDS[70].special, KINDS[78].special = BOMBS, VOLLEY, PARTY, HUSH
KINDS[67].special = ("DICE_SPECIAL_BLAST", (5, 40000), (7, 18), (0, 0))
KINDS[64].skills = KINDS[42].skills + (share(15),)
KINDS[64].effect = "Icon_Narserd_lv01"

# Voices of the special skills, kinds 1 to 50.
VOICES = """firelizard electric_eel falcon witch_toad ice_troll ancient_warrior Eleven Strainghd skunky sp_supply
elf_commander thorn_fairy Kugullin wargoods praying_priest mimic elf_archer reaper portal photo_cannon doppelganger
spores thor bloody leeds Yamamoto golem Asic dragon Stunky Spinks Joker holy_knight hell_reaper Maximus ice_queen
space_matter summoner archon assassin ChainChunk Anubis devil_summoner wind_spirit ChaBaki dark_elf Kengi gods_tears
ZhugeLiang moti""".split()



def read(name):
    with open(pathlib.Path(__file__).with_name(name)) as lines:
        return list(csv.DictReader(lines, delimiter="\t"))


SKINS = read("skins.tsv")
FIRST_CLASS = {1: 1, 2: 3, 3: 5, 4: 7, 5: 9, 6: 7}
DRAW_WEIGHT = {1: 100, 2: 60, 3: 30, 4: 10, 5: 0, 6: 0}
SPECIAL_DAMAGE = {1: 6000, 2: 7000, 3: 8000, 4: 10000, 5: 12000, 6: 11000}


def value_columns(name, value, column="{}_value{}", typed=True):
    if typed:
        yield name + "_type", value.shown
    for c in CLASSES:
        yield column.format(name, c), value.at(c)
    yield name + "_powerupvalue", int(value.power)
    yield name + "_stargradeUpType", int(value.stars != "none")
    for star, gain in enumerate(STARS[value.stars], 1):
        yield f"{name}_stargradeUpValue{star}", gain


def columns(kind, icon, grade, name, tribe):
    die = KINDS[kind]
    origin = next((o for o, form in AWAKENED.items() if form == kind), kind)
    damage = Value(die.damage, STEEP, die.stars, die.damage * die.power)
    colour, projectile, hit, sound = LOOKS[die.look]
    if projectile != "None" and kind not in ELEMENTS:
        projectile = "Projectile_Toy_a01"
    voice = "Voice_SpecailSkill_" + VOICES[origin - 1] if origin <= 50 else "None"
    text, *special = die.special

    yield from {"id": kind, "use": 1, "icon": icon, "name": name, "name_key": f"DICE_NAME{kind}",
                "classmin": FIRST_CLASS[grade], "classmax": 20, "grade": grade, "type": die.job,
                "target": die.aim}.items()
    yield from value_columns("damage", damage, "{}{}", typed=False)
    for c in CLASSES:
        yield f"attackspeed{c}", die.interval
    yield "attackspeed_powerupvalue", int(kind == 3)   # power-ups also raise its speed skill
    yield "attackspeed_stargradeUpValue", 0
    for number in range(4):
        yield from value_columns(f"skill{number + 1}", die.skills[number] if number < len(die.skills) else NOTHING)
    yield from {"condition_type": 0, "desc": f"DICE_DESC{kind}",
                "skill_desc": f"DICE_SKILL{kind if kind in (52, 64) else origin}", "effect_damage_RGB": colour,
                "action_fx": die.effect, "fx": hit, "missileprefabname": projectile, "missilespeed": 120,
                "rate": DRAW_WEIGHT[grade], "SpecialSkill_action_fx": "None", "SpecialSkill_Exp": hit,
                "SpecialSkill_projectile": "Projectile_Toy_a01" if projectile == "None" else projectile,
                "tribe": int(tribe == "nature"), "Sound_FX01": sound}.items()
    gusts = origin == 44   # its second and third forms have their own hit sounds
    yield "Sound_FX02", "Shot_Wind02" if gusts else "None"
    yield "Sound_FX03", "Shot_Wind03" if gusts else voice
    yield "SpecailSkill_Desc", text
    yield "SpecialSkillDamage", SPECIAL_DAMAGE[grade]
    yield "SpecialSkillDamage_ClassupValue", SPECIAL_DAMAGE[grade] // 5
    for number, (shown, value) in enumerate(special, 1):
        yield f"SpecailSkill_Type0{number}", shown
        yield f"SpecailSkill_Value0{number}", value
    yield "SpecialSkillExp", grade
    for c in CLASSES:
        yield f"DpsLever{c}", damage.at(c) * 1000 // die.interval if die.interval else 0
    yield "Awake", list(AWAKENED).index(kind) + 1 if kind in AWAKENED else 0
    yield "AiType", die.ai
    yield "SkinIndex", "#".join(skin["skin"] for skin in SKINS if str(kind) in skin["wearers"].split("#")) or 0
    yield "SkinUse", 0


for number, line in enumerate(read("dice_kinds.tsv"), 2):
    try:
        row = dict(columns(int(line["kind"]), line["icon"], int(line["grade"]), line["name"], line["tribe"]))
    except KeyError as unknown:
        sys.exit(f"content/tables/dice_kinds.tsv:{number}: {pathlib.Path(__file__).name} has no entry for {unknown}")
    if line["kind"] == "1":
        print(*row, sep=",")
    print(*row.values(), sep=",")
