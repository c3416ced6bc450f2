#!/usr/bin/env python3
"""Prints the milestones of combat power: every page of three gives dia, keys and a chest."""
POWER = [200, 240, 290, 350, 410, 500, 600, 720, 860, 1000, 1300, 1700, 2100, 2600, 3100, 3600, 4100, 4600, 5100, 5600,
         6100, 6500, 6900, 7300, 7700, 8200, 8700, 9300, 10000, 11000]   # half a year brings 8000 to 11500
DIA, KEYS, BOX = 2, 3, 6   # goods types

print("Index,CombatPower,RewardType,RewardValue,NameKey")
for index, power in enumerate(POWER, 1):
    page, place = divmod(index - 1, 3)
    reward = [(DIA, 30 + 10 * page), (KEYS, 10 + 2 * page), (BOX, 61 + 2 * page)][place]
    print(index, power, *reward, "", sep=",")
