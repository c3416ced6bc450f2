#!/usr/bin/env python3
"""Prints the milestones of combat power: every page of three gives dia, keys and a chest."""
POWER = [200, 240, 290, 350, 410, 500, 600, 720, 860, 1000, 1200, 1500, 1800, 2100, 2600, 3100, 3700, 4400, 5300, 6400,
         7700, 9200, 10300, 11400, 12400, 13500, 14600, 15700, 16800, 18000]   # with 10,000 trophies there are 18300
DIA, KEYS, BOX = 2, 3, 6   # goods types

print("Index,CombatPower,RewardType,RewardValue,NameKey")
for index, power in enumerate(POWER, 1):
    page, place = divmod(index - 1, 3)
    reward = [(DIA, 30 + 10 * page), (KEYS, 10 + 2 * page), (BOX, 61 + 2 * page)][place]
    print(index, power, *reward, "", sep=",")
