#!/usr/bin/env python3
"""Prints what lifts a die from each class to the next: gold, the same for all grades, and cards of its kind."""
GOLD = [20, 50, 120, 250, 500, 1000, 2000, 4000, 7000, 12000, 20000, 32000, 50000, 80000, 120000, 170000, 230000,
        300000, 400000]
CARDS = {   # by grade; the classes below a grade's first one cost a single card
    1: [2, 4, 8, 16, 32, 60, 110, 200, 350, 600, 1000, 1600, 2500, 4000, 6000, 9000, 13000, 18000, 25000],
    2: [1, 1, 2, 4, 8, 15, 28, 50, 90, 160, 280, 450, 700, 1100, 1700, 2500, 3600, 5000, 7000],
    3: [1, 1, 1, 1, 2, 4, 7, 13, 24, 42, 75, 130, 210, 330, 500, 750, 1100, 1600, 2300],
    4: [1, 1, 1, 1, 1, 1, 1, 2, 4, 7, 12, 20, 32, 50, 75, 110, 160, 230, 330],
    5: [1, 1, 1, 1, 1, 1, 1, 1, 4, 7, 12, 20, 32, 50, 75, 110, 160, 230, 330],
    6: [1, 1, 1, 1, 1, 1, 1, 2, 3, 5, 8, 13, 20, 30, 45, 65, 90, 125, 170],
}
print("id,Grade,DiceClass,UpgradeGoldCost,UpgradeDiceCost")
for grade, cards in CARDS.items():
    for level, cost in enumerate(zip(GOLD + [0], cards + [""]), 1):
        print((grade - 1) * 20 + level, grade, level, *cost, sep=",")
