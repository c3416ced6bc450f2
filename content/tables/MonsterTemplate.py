#!/usr/bin/env python3
"""Prints the monsters of the waves: the same eight in each kind of battle, with different life, speed and rewards.

The co-op battle must come first, because it looks up monsters by their row.
"""
# Name, picture, skill effect. Then in milliseconds: time before the first skill, cooldown, casting time and duration. Last,
# the highest number of uses of the second skill (0: no limit).
MONSTERS = [
    ("Snuffer", "Monster"),
    ("Moth", "Monster2"),
    ("Snail", "Monster3"),
    ("Hush", "Boss", "Boss_Medusa_flash_lv01", 4000, 9000, 1500, 5000, 0),
    ("Rustblade", "Boss1", "Boss_Knight_dash_lv01", 4000, 8000, 1500, 1500, 0),
    ("Glare", "Boss2", "Boss_Summon_a01", 4000, 9000, 1500, 3500, 0),
    ("Mumble", "Boss3", "Boss_Magicheal_a01", 4000, 8000, 1500, 2000, 2),
    ("Stomp", "Boss4", "Boss_Mino_Earthquake_a01", 4000, 9000, 1500, 1500, 0),
]
GAUGES = 1, 1, 2, 3, 3, 3, 3, 3   # style of the life bar

SLOWEST = 1000, 6000           # highest reduction of speed by ice, and by all effects together, in basis points
LIVES_OF_A_BOSS = 1, 3, 1, 2   # lives that a boss takes: lowest and highest, for the grand castle and the great hall
SP_NORMAL, SP_SNAIL, SP_BOSS = (10, 1, 30, 600), (50, 1, 90, 1800), (100, 1, 300, 6000)


def life(growth, first=30):
    """Returns, for each wave, the life that each monster adds to the next one. It determines the length of battles."""
    return "#".join(str(round(first * growth**wave)) for wave in range(20))


# Life, speed, SP and spawn interval of the three normal monsters and of bosses. The interval is in milliseconds: at first,
# decrease per wave, and lowest value.
DUEL = [(10000, 700, SP_NORMAL, (2000, 50, 1000)),
        (5000, 1100, SP_NORMAL, (9000, 200, 4000)),
        (50000, 500, SP_SNAIL, (20000, 500, 9000)),
        (4000, 450, SP_BOSS, (0, 0, 0))]
CO_OP = [(10000, 600, (10, 5, 2, 60), (1000, 0, 1000)),
         (5000, 900, (10, 5, 2, 60), (1000, 0, 1000)),
         (30000, 450, (50, 5, 10, 300), (2000, 0, 2000)),
         (10000, 350, (100, 5, 20, 600), (0, 0, 0))]
# The total war reads a monster's life and SP from the row below.
TOTAL_WAR = [(0, 700, SP_NORMAL, (2000, 50, 1000)),
             (10000, 1100, SP_NORMAL, (6000, 200, 3000)),
             (5000, 500, SP_NORMAL, (15000, 500, 9000)),
             (350, 450, SP_BOSS, (0, 0, 0))]

# Battle, its monsters, life added by each monster of a wave, waves of the five bosses.
BATTLES = [(2, CO_OP, "7", (10, 20, 30, 40, 50)),
           (1, DUEL, life(2.8), (0,) * 5),
           (3, TOTAL_WAR, life(1.3, 15), (5, 2, 1, 3, 4)),
           (4, DUEL, life(2.5), (0,) * 5)]

COLUMNS = """id MonsterID MonsterGroup icon type name name_key HPRatio speed IceSlowMax TotalSlowMax HumanDamageMin
HumanDamageMax UnHumanDamageMin UnHumanDamageMax DieImmunP HpRaioImmun DefensiveDecreaseImmun MoveSpeedImmun
PositionChangeImmun InstallImmun PoisonImmun ParalysisImmun Default_DropSP SP_Interval_Wave Wave_Increase_SP Max_SP
Spawn_Interval_Second NextSpawnDecreaseTime MaxNextSpawnDecreaseTime SpawnWave Spawn_Increase_HP HpUpWave HpUpXWave
AfterFiftyWaveBossSpawn NextSpawnXHP fx_casting fx_skill SkillStartDelayTime Cooldown castingTime Actiontime
SkillCountMax1 SkillCountMax2 SkillCountMax3 HPBar""".split()

print(*COLUMNS, sep=",")
row = 0
for battle, kinds, growing_life, boss_waves in BATTLES:
    for number, (name, icon, *skill) in enumerate(MONSTERS, 1):
        row += 1
        boss = number > 3
        hp, speed, sp, pace = kinds[min(number, 4) - 1]
        effect, start, cooldown, cast, act, second = skill or ("None", 0, 0, 0, 0, 0)
        print(row, number, battle, icon, 2 if boss else 1, name, f"MONSTER_NAME{number}", hp, speed, *SLOWEST,
              *(LIVES_OF_A_BOSS if boss else (1, 1, 1, 1)), *(0,) * 8, *sp, *pace,
              boss_waves[number - 4] if boss else 0, growing_life if number == 1 else 0, *(0,) * 4,
              "Boss_Casting_lv01" if boss else "None", effect, start, cooldown, cast, act, 0, second, 0,
              GAUGES[number - 1], sep=",")
