#!/usr/bin/env python3
"""Prints the levels of the two castles: price, buff (a row of castleBuff) and picture."""
EVOLUTIONS = {10: 20, 20: 60, 30: 120, 40: 200}   # level: price in building stones
ESSENCE, STONES = {0: 22, 1: 21}, 23              # goods types
ATTACK, SKILL_DAMAGE, SKILL_CHARGE, LATE_ATTACK = (1, 50), (2, 1), (3, 100), (4, 200)

print("id,castletype,grade,materialtype,materialvalue,bufftype,buffvalue,isMax,sprite")
for castle, picture in enumerate(["castle", "GreatHall"]):
    for level in range(1, 51):
        material, price, step = ESSENCE[castle], 20 + 10 * (level - 1) + 20 * max(level - 20, 0), 2
        buff = ATTACK if level % 2 else SKILL_DAMAGE if level % 4 == 2 else SKILL_CHARGE
        if level % 10 == 0:
            buff = LATE_ATTACK
        if level in EVOLUTIONS:
            material, price, step = STONES, EVOLUTIONS[level], 1
        elif level == 50:
            step = 0
        print(50 * castle + level, castle, level, material, price, *buff, step, f"{picture}{min(level // 10, 4) + 1}",
              sep=",")
