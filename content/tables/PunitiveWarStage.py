#!/usr/bin/env python3
"""Prints the 60 stages of the punitive war, three groups of monsters each."""
SNUFFER, MOTH, SNAIL, FIRST_BOSS = 1, 2, 3, 4

print("index,Stage,StageTime,SpawnMonsterID,SpawnMonsterCount,HP,Speed,StartSpawnTime,SpawnIntervalSecond")
for stage in range(1, 61):
    second, third = (MOTH, SNAIL) if stage % 2 else (SNAIL, MOTH)
    count = 3
    if stage % 5 == 0:
        third, count = FIRST_BOSS + stage // 5 % 5, 1
    groups = [(SNUFFER, 12 + stage // 3, 10000, 0, 1500), (second, 6 + stage // 6, 10000, 10000, 2500),
              (third, count, 10000 if stage <= 30 else 12000, 25000, 4000)]
    for number, (monster, count, speed, start, interval) in enumerate(groups, 1):
        print(3 * (stage - 1) + number, stage, 90000 if stage <= 30 else 120000, monster, count,
              int(10000 * 1.08 ** (stage - 1)), speed, start, interval, sep=",")
