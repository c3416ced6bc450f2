#!/usr/bin/env python3
"""Prints the player classes: trophies to the next one, their boxes, and the scenery of the act map."""
TROPHIES = [100, 200, 350, 550, 800, 1100, 1450, 1850, 2300, 2800, 3350, 3950, 4600, 5300, 6050, 6850, 7700, 8600, 9550,
            0]
print("id,NeedNextTrophy,addvipTrophy,mentalBox,cardBox,land,below,sky")
for level, trophies in enumerate(TROPHIES, 1):
    page = (level + 2) // 3   # three acts share a picture
    print(level, trophies, 10 if level == 1 else "", 20 + level, level,
          f"LandTile_a0{page}", f"Below_a0{page}", f"Sky_a0{page}", sep=",")
