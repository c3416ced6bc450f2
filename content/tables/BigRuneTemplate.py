#!/usr/bin/env python3
"""Prints the big runes: three colours in six grades, with up to three buffs (rows of BigRuneBuffTypeTemplate)."""
DRAW_WEIGHT = [4000, 3000, 1700, 900, 300, 100]
POWER = [30, 75, 160, 300, 500, 780]
FIRST_GRADE = [0, 2, 4]   # lowest grade with the attack, critical and speed buff
ICONS = ["BigRuneRed", "BigRuneYellow", "BigRuneBlue"]

print("Index,Name,Name_key,Type,Grade,BuffType1,BuffType2,BuffType3,Icon,Desc,Rate,power")
for colour, icon in enumerate(ICONS):
    for grade in range(6):
        buffs = [6 * (3 * colour + buff) + grade + 1 if grade >= first else 0 for buff, first in enumerate(FIRST_GRADE)]
        print(6 * colour + grade + 1, "", f"BIGRUNE_NAME{colour + 1}", colour, grade, *buffs, icon, "BIGRUNE_DESC",
              DRAW_WEIGHT[grade], POWER[grade], sep=",")
