#!/usr/bin/env python3
"""Prints the missions of the two packs: one rewards trophy milestones, the other each of 28 days."""
DIA, BOX = 2, 6
BY_TIME, BY_COUNTER = 1, 2
HIGHEST_TROPHIES, DAILY_SUMMON = 100, 29   # numbers of the account's fields that store the progress
TROPHIES = range(100, 1501, 100)   # reachable in half a year with ten minutes a day

print("index,selltype,name,missiontype,linkdata,missionvalue,rewardtype,rewardvalue,checkLast,checkQuest")
for row, trophies in enumerate(TROPHIES, 1):
    print(row, 2, "", BY_COUNTER, HIGHEST_TROPHIES, trophies, DIA, 75 + 25 * row, "", "", sep=",")
for day in range(1, 29):
    print(len(TROPHIES) + day, 1, "", BY_TIME, DAILY_SUMMON, day, BOX, 97 if day % 7 else 98, "", "", sep=",")
