#!/usr/bin/env python3
"""Prints the buffs of the big runes: nine types (attack, critical chance and speed of each colour) in six grades."""
VALUES = [500, 800, 1200, 1800, 2600, 3600]   # by grade, basis points

print("Index,BuffType,BuffGrade,BuffValue1,BuffValue2,BuffValue3,BuffLvAddValue1,BuffLvAddValue2,BuffLvAddValue3,desc")
for buff in range(1, 10):
    for grade, value in enumerate(VALUES):
        print(6 * (buff - 1) + grade + 1, buff, grade, value, 0, 0, 1000, 0, 0, f"BIGRUNEBUFF_DESC{buff}", sep=",")
