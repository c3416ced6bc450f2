#!/usr/bin/env python3
"""Prints the trophy road: three milestones for each act, which are the same in all three seasons."""
SCORES = [10, 30, 60, 100, 130, 160, 200, 250, 300, 350, 410, 480, 550, 630, 710, 800, 900, 1000, 1100, 1210, 1330,
          1450, 1580, 1710, 1850, 2000, 2150, 2300, 2460, 2630, 2800, 2980, 3160, 3350, 3550, 3750, 3950, 4160, 4380,
          4600, 4830, 5060, 5300, 5550, 5800, 6050, 6310, 6580, 6850, 7130, 7410, 7700, 8000, 8300, 8600, 8910, 9230,
          9550, 9900, 10250]
GOLD, DIA, KEYS, DIE, BOX, STONES, BIG_RUNE, SKIN = 1, 2, 3, 4, 6, 13, 20, 30
FIRST_DIE = 6   # a die that isn't in the first deck
SKINS = {3: 1, 8: 8, 13: 6}   # by act; for dice of the first deck

print("id,isVip,Score,rewardtype,rewardvalue,vipRewardType,vipRewardValue,act,page,iconinfo,group")
row = 0
for season in range(3):
    for place, score in enumerate(SCORES):
        row += 1
        act, step = place // 3 + 1, place % 3
        free = [(BOX, 60 + act) if act > 1 else (DIE, FIRST_DIE), (GOLD, 300 + 100 * act), (KEYS, 10 + act)][step]
        if step == 2 and act in SKINS:
            free = SKIN, SKINS[act]
        box = (BIG_RUNE, 6 * (act // 5 % 3) + 1 + act // 5) if act % 5 == 0 else (BOX, 60 + act)
        royal = [(DIA, 20 + 10 * act), (STONES, 10 + 2 * act), box][step]
        print(row, 1, score, *free, *royal, act, (act + 2) // 3,
              "RewardListBadge2" if step else "RewardListBadge3", season, sep=",")
