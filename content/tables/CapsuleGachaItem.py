#!/usr/bin/env python3
"""Prints the prizes of the capsule machine: goods, cards of all dice and, in golden and rainbow capsules, skins."""
import csv
import pathlib

BRONZE, SILVER, GOLD, RAINBOW = range(1, 5)
MONEY, DIAMONDS, KEYS, DICE, STONES, SKIN = 1, 2, 3, 4, 13, 30


def read(name):
    with open(pathlib.Path(__file__).with_name(name)) as lines:
        return list(csv.DictReader(lines, delimiter="\t"))


# Capsule, type of goods, id or amount, count, weight
prizes = [
    (BRONZE, MONEY, 3000, 1, 8), (BRONZE, KEYS, 3, 1, 6),
    (SILVER, MONEY, 10000, 1, 12), (SILVER, STONES, 30, 1, 12),
    (GOLD, DIAMONDS, 200, 1, 12),
]
CARDS = {BRONZE: 20, SILVER: 8, GOLD: 3, RAINBOW: 1}
for die in read("dice_kinds.tsv"):
    if (grade := int(die["grade"])) in CARDS:
        prizes.append((grade, DICE, die["kind"], CARDS[grade], 2))
for skin in read("skins.tsv"):
    prizes.append((GOLD if int(skin["grade"]) < 3 else RAINBOW, SKIN, skin["skin"], 1, 1))

print("Index,GachaIndex,Grade,RewardType,RewardValue,RewardCount,Rate,Special")
for index, (capsule, goods, value, count, weight) in enumerate(prizes, 1):
    print(index, 1, capsule, goods, value, count, weight, int(capsule == RAINBOW), sep=",")
