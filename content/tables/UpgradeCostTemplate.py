#!/usr/bin/env python3
"""Prints the costs of each class of a die: gold, which is the same for all grades, and cards of its kind."""
GOLD = [20, 50, 120, 250, 500, 1000, 2000, 4000, 7000, 12000, 20000, 32000, 50000, 80000, 120000, 170000, 230000,
        300000, 400000]
CARDS = {   # by grade; classes below a grade's first class cost one card
    1: [2, 4, 8, 16, 32, 50, 80, 120, 190, 300, 480, 800, 1300, 2200, 3700, 6000, 10000, 16000, 25000],
    2: [1, 1, 2, 4, 8, 12, 18, 28, 45, 70, 110, 180, 300, 500, 850, 1500, 2600, 4300, 7000],
    3: [1, 1, 1, 1, 1, 2, 3, 5, 8, 13, 22, 38, 65, 110, 190, 330, 600, 1150, 2300],
    4: [1, 1, 1, 1, 1, 1, 1, 1, 2, 3, 4, 6, 8, 11, 15, 20, 27, 36, 48],
    5: [1, 1, 1, 1, 1, 1, 1, 1, 2, 3, 4, 6, 8, 11, 15, 20, 27, 36, 48],
    6: [1, 1, 1, 1, 1, 1, 1, 2, 3, 5, 8, 13, 20, 30, 45, 65, 90, 125, 170],
}
print("id,Grade,DiceClass,UpgradeGoldCost,UpgradeDiceCost")
for grade, cards in CARDS.items():
    for level, cost in enumerate(zip(GOLD + [0], cards + [""]), 1):
        print((grade - 1) * 20 + level, grade, level, *cost, sep=",")
