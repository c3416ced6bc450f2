#!/usr/bin/env python3
"""Prints the costs of each level of a skin: pieces of it and gold."""
COMMON = [2, 3, 4, 6, 8, 10, 12, 15, 18, 22, 26, 30, 35, 40, 0]
LEGENDARY = [1, 1, 2, 2, 3, 4, 5, 6, 8, 10, 12, 15, 18, 22, 0]
GOLD = 1   # goods type

print("Index,Grade,Level,ExpCount,CostType,CostValue,CostType_2,CostValue_2,CombatPower")
for grade in range(1, 6):
    for level, pieces in enumerate(COMMON if grade < 4 else LEGENDARY, 1):
        price = (500 * grade if grade < 4 else 2500) * level if pieces else 0
        print(15 * (grade - 1) + level, grade, level, pieces, GOLD, price, 0, 0, 5 * grade * level, sep=",")
