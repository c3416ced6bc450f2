#!/usr/bin/env python3
"""Prints costs and bonuses of the guardians' three pieces of equipment, by evolution stage."""
DAMAGE = [1150, 1000, 4000, 2450, 4800, 10000, 6000, 19500, 13500]   # first damage of each guardian
PRICE_FACTOR = [1000, 700, 2200, 900, 1400, 2600, 1500, 4000, 2400]      # for the gold below, in thousandths
PACE = [15, 9, 28, 10, 16, 26, 12, 30, 15]                           # milliseconds less between shots for each level
GOLD, STONES = 1, 13                                              # goods types

# First and last level. Then for each level: gold, fusion stones, and the increase in damage (in thousandths of the first
# damage) and in critical chance.
STAGES = [(1, 10, 500, 1, 150, 20), (10, 20, 1500, 3, 240, 25), (20, 30, 4000, 6, 330, 30), (30, 40, 9000, 12, 420, 35),
          (40, 50, 20000, 20, 510, 40), (50, 50, 0, 0, 0, 0)]

print("index,guardianIndex,equipType,startLevel,endLevel,materialType,materialValue,materialType2,materialValue2,"
      "lvUpDamage,lvUpAttackSpeed,lvUpCritical,evolution,temp1")
row = 0
for guardian, (first_damage, price_factor, pace) in enumerate(zip(DAMAGE, PRICE_FACTOR, PACE), 1):
    for equipment in 1, 2, 3:
        for stage, (first, last, gold, stones, damage, critical) in enumerate(STAGES):
            row += 1
            print(row, guardian, equipment, first, last, GOLD, gold * price_factor // 1000, STONES, stones,
                  damage * first_damage // 1000, pace if damage else 0, critical, stage, "", sep=",")
