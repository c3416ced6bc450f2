#!/usr/bin/env python3
"""Prints the table of the dice skins in skins.tsv. Better grades give larger bonuses of the same kinds."""
import csv
import pathlib

TOP_LEVEL = 15
FORMS = {44: 3, 48: 2}   # number of pictures for dice that change their form

# Bonuses by grade, at level 1 and for each further level. A skin raises its die's attack and attack speed. It also raises
# critical damage and special skills of all dice, or attack and attack speed of a tribe. In basis points, but critical
# damage in percent.
DIE = {1: ((200, 20), (100, 10)), 2: ((400, 40), (200, 20)), 3: ((700, 70), (300, 30)), 4: ((1000, 100), (500, 50))}
CRITICAL = {1: ((2, 1), (100, 10)), 2: ((4, 1), (200, 20)), 3: ((7, 2), (300, 30)), 4: ((10, 3), (500, 50))}
TRIBE = {1: ((50, 5), (30, 3)), 2: ((100, 10), (60, 6)), 3: ((150, 15), (90, 9)), 4: ((250, 25), (150, 15))}
NONE = ((0, 0), (0, 0))
DRAW_WEIGHT = {1: 60, 2: 25, 3: 12, 4: 3}


def read(name):
    with open(pathlib.Path(__file__).with_name(name)) as lines:
        return list(csv.DictReader(lines, delimiter="\t"))


def bonuses(values, *names):   # names: one for each value, and one for its increase per level
    for (first, gain), name, gain_name in zip(values, names[::2], names[1::2]):
        yield name, first
        yield gain_name, f"{TOP_LEVEL}*{gain}" if gain else 0


nature = {die["kind"] for die in read("dice_kinds.tsv") if die["tribe"] == "nature"}
for skin in read("skins.tsv"):
    index, grade = skin["skin"], int(skin["grade"])
    wearer = skin["wearers"].split("#")[0]
    critical = skin["bonus"] == "critical"
    pictures = [f"Skin_{index}"] + [f"Skin_{index}_{form}" for form in range(1, FORMS.get(int(wearer), 1))]
    row = {"Index": index, "LinkHeroId": skin["wearers"], "Name": skin["name"], "NameKey": f"SKIN_NAME{index}",
           "AttackType": 2, **dict(bonuses(DIE[grade], "AttackValue", "AttackValueUp", "ASpeedValue", "ASpeedValueUp")),
           "SkinGrade": grade, "Icon": "#".join(pictures), "IconEffect_Fx": "None", "PublicType": 1 if critical else 2,
           **dict(bonuses(CRITICAL[grade] if critical else NONE, "CriticalDamage", "CriticalDamage_Up",
                          "SpecialSkillDamage", "SpecialSkillDamage_Up")),
           "Tribetype": int(wearer in nature),
           **dict(bonuses(NONE if critical else TRIBE[grade], "TribeAttack", "TribeAttack_Up",
                          "TribeAttackSpeed", "TribeAttackSpeed_Up")),
           "rate": DRAW_WEIGHT[grade], "SkinRelease": index, "SkinUse": 1, "temp3": "", "temp4": "", "temp5": ""}
    if index == "1":
        print(*row, sep=",")
    print(*row.values(), sep=",")
