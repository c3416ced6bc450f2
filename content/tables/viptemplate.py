#!/usr/bin/env python3
"""Prints the VIP levels, each with its points, permanent benefits, a gift and a cheap offer."""
DIA, BOX, SKIN = 2, 6, 30
GOLD_BOX, HERO_BOX, LEGEND_BOX = (BOX, 42), (BOX, 43), (BOX, 44)
SHOWN_AS_PERCENT = 1, 0, 1, 0, 0, 0, 0, 0, 0

# Points. Benefits: idle gold, co-op tickets, mission time, renewals of the limited and of the daily shop, mastery points,
# and extra keys after co-op battles. The gift in diamonds. The offer, its price, and its original price.
LEVELS = [
    (10, (500, 0, 500, 0, 0, 0, 1), 50, [GOLD_BOX], 100, 300),
    (50, (1000, 1, 500, 0, 1, 0, 1), 100, [HERO_BOX], 200, 600),
    (150, (1500, 1, 1000, 0, 1, 1, 2), 150, [GOLD_BOX, HERO_BOX], 300, 900),
    (300, (2000, 1, 1000, 1, 1, 1, 2), 200, [HERO_BOX] * 2, 400, 1200),
    (600, (2500, 2, 1500, 1, 1, 2, 3), 300, [LEGEND_BOX, HERO_BOX], 550, 1600),
    (1000, (3000, 2, 1500, 1, 1, 3, 3), 400, [LEGEND_BOX] * 2, 700, 2000),
    (2000, (3500, 2, 2000, 1, 2, 4, 4), 600, [LEGEND_BOX] * 2 + [HERO_BOX], 900, 2600),
    (3500, (4000, 3, 2000, 1, 2, 5, 4), 800, [LEGEND_BOX] * 3 + [HERO_BOX], 1200, 3600),
    (6000, (4500, 3, 2500, 2, 2, 6, 5), 1000, [LEGEND_BOX] * 4, 1400, 4000),
    (10000, (5000, 3, 3000, 2, 2, 8, 5), 1500, [LEGEND_BOX] * 3 + [(SKIN, 3)], 2000, 6000),
]
numbers = range(1, 10)
print("Index,vip,point", *(f"freert{n},freerv{n}" for n in range(1, 5)), *(f"rt{n},rv{n}" for n in range(1, 5)),
      "pricetype,price,originprice", *(f"BenefitValue{n}" for n in numbers), *(f"BenefitValueType{n}" for n in numbers),
      *(f"BenefitDesc{n}" for n in numbers), sep=",")
for level, (points, benefits, gift, offer, price, before) in enumerate(LEVELS, 1):
    *most, mastery, keys = benefits
    offer = [cell for reward in offer for cell in reward]
    print(level, level, points, DIA, gift, *[""] * 6, *offer, *[""] * (8 - len(offer)), DIA, price, before,
          *most, 0, mastery, keys, 0, *SHOWN_AS_PERCENT, *(f"VIP_BENEFIT{n}" for n in numbers), sep=",")
