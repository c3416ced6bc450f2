#!/usr/bin/env python3
"""Prints the runes: three colours, each with six grades of three kinds."""
BONUS = [100, 200, 400, 700, 1100, 1600]   # by grade, basis points
POWER = [10, 25, 55, 100, 170, 260]
KINDS = ["Attack", "Critical", "Speed"]

print("Index,Name,Name_key,Type1,Type2,Grade,Attack,Critical,Speed,Icon,Desc,rate,Compare,power")
for row in range(1, 79):
    colour, place = divmod(row - 1, 30)
    grade, kind = divmod(place, 3)
    if grade > 5:
        print("," * 13)   # the next colour starts at a round number
        continue
    bonus = [BONUS[grade] if k == kind else 0 for k in range(3)]
    print(row, "", f"RUNE_NAME{3 * colour + kind + 1}", colour, 3 * colour + kind, grade, *bonus,
          "Rune" + KINDS[kind], "", 1000, 10 * grade + 10, POWER[grade], sep=",")
