#!/usr/bin/env python3
"""Prints the mastery tree: eight tiers, each with two lines of three nodes."""
TIERS = [100, 150, 220, 300, 400, 520, 660, 820]   # critical damage that unlocks each tier
SPECIAL_POINTS = [3, 1, 3, 3, 3, 3, 1, 1]
ATTACK, PACE, CRITICAL_RATE, CRITICAL_DAMAGE, SPECIAL = 1, 2, 3, 4, 5
ICONS = {ATTACK: "IconAttackPoint", PACE: "IconAttackSpeed", CRITICAL_RATE: "IconCriRate",
         CRITICAL_DAMAGE: "IconCriDmg"}

print("Index,Name,Name_Key,MasteryLine,MaxPoint,MasteryType,MasteryValue,MasteryIcon,MasteryDesc_Key,OpenCriDmg")
index = 0
for tier, opens in enumerate(TIERS):
    lines = [[(3, ATTACK, 100), (3, PACE, 100), (3, CRITICAL_RATE, 20)],
             [(3, CRITICAL_DAMAGE, 60 + 20 * tier), (SPECIAL_POINTS[tier], SPECIAL, tier + 1), (3, ATTACK, 100)]]
    for line, nodes in enumerate(lines, 2 * tier):
        for points, kind, value in nodes:
            index += 1
            print(index, "", "", line, points, kind, value, ICONS.get(kind, f"Mastery_Special{tier + 1}"),
                  "" if kind == SPECIAL else f"MASTERY_DESC{kind}", opens, sep=",")
print("," * 9)   # an empty row ends the tree
