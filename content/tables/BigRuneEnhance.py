#!/usr/bin/env python3
"""Prints the price in gold and the chance of success for each level of a big rune."""
print("Index,Grade,Level,NeedGold,Rate")
for grade in range(6):
    for level in range(8):
        print(8 * grade + level + 1, grade, level, 300 * (grade + 1) * (level + 1),
              max(9000 - 900 * level - 300 * grade, 1500), sep=",")
