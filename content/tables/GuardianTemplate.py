#!/usr/bin/env python3
"""Prints the guardians of the punitive war. Players see the text GUARDIAN_Ember as the name of Ember."""
FOREMOST, TOUGHEST, ANY = 1, 2, 3
GOLD, DIA = 1, 2

# Name, target, damage, milliseconds between shots, critical chance (basis points), projectile, its speed, and price.
GUARDIANS = [
    ("Ember", FOREMOST, 1150, 1500, 500, "Fire", 150, GOLD, 5000),
    ("Gale", FOREMOST, 1000, 900, 800, "Wind", 250, GOLD, 20000),
    ("Terra", TOUGHEST, 4000, 2800, 500, "Stone", 100, GOLD, 60000),
    ("Volt", ANY, 2450, 1000, 1500, "Electric", 250, DIA, 500),
    ("Frost", FOREMOST, 4800, 1600, 1000, "Ice", 150, DIA, 800),
    ("Lumen", TOUGHEST, 10000, 2600, 1000, "Light", 200, DIA, 1200),
    ("Umbra", ANY, 6000, 1200, 2000, "Dark", 200, DIA, 1800),
    ("Aegis", TOUGHEST, 19500, 3000, 1500, "Sword", 120, DIA, 2600),
    ("Nova", FOREMOST, 13500, 1500, 2500, "Lazer", 250, DIA, 4000),
]
print("index,name,icon,type,grade,target,damage,attackSpeed,critical,effect_damage_RGB,action_fx,effect_fx,"
      "missilePrefab,missileSpeed,specialSkill_action_fx,specialSKill_exp,specialSkill_projectile,"
      "sound_fx01,sound_fx02,sound_fx03,buyType,buyPrice")
for index, (name, aim, damage, pause, critical, shot, speed, *price) in enumerate(GUARDIANS, 1):
    print(index, name, name, aim, 0, 0, damage, pause, critical, "FFFFFF", "None", "None",
          f"Projectile_{shot}_a01", speed,
          *("None",) * 6, *price, sep=",")
