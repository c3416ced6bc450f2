#!/usr/bin/env python3
"""Prints the runes: three colours, each with six grades of three kinds."""
# By grade, in basis points. Critical hits deal much more damage, so smaller bonuses to their chance are worth as much.
BONUS = {"Attack": [100, 200, 400, 700, 1100, 1600], "Critical": [30, 60, 120, 200, 320, 480],
         "Speed": [100, 200, 400, 700, 1100, 1600]}
POWER = [10, 25, 55, 100, 170, 260]

print("Index,Name,Name_key,Type1,Type2,Grade,Attack,Critical,Speed,Icon,Desc,rate,Compare,power")
for row in range(1, 79):
    colour, place = divmod(row - 1, 30)
    grade, kind = divmod(place, 3)
    if grade > 5:
        print("," * 13)   # the next colour starts at a round number
        continue
    bonus = [grades[grade] if k == kind else 0 for k, grades in enumerate(BONUS.values())]
    print(row, "", f"RUNE_NAME{3 * colour + kind + 1}", colour, 3 * colour + kind, grade, *bonus,
          "Rune" + list(BONUS)[kind], "", 1000, 10 * grade + 10, POWER[grade], sep=",")
