#!/usr/bin/env python3
"""Prints the milestones of combat power. Each page has three, which give diamonds, keys and a box."""
POWER = [200, 240, 290, 350, 410, 500, 600, 720, 860, 1000, 1500, 2200, 3000, 3800, 4600,
         *range(5000, 14900, 100)]   # players reach 7500 to 12000 after half a year, and then about 100 a week
DIA, KEYS, BOX = 2, 3, 6   # goods types

print("Index,CombatPower,RewardType,RewardValue,NameKey")
for index, power in enumerate(POWER, 1):
    page, place = divmod(index - 1, 3)
    page = min(page, 9)
    reward = [(DIA, 30 + 10 * page), (KEYS, 10 + 2 * page), (BOX, 61 + 2 * page)][place]
    print(index, power, *reward, "", sep=",")
