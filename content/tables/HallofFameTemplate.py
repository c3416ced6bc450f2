#!/usr/bin/env python3
"""Prints the hall of fame: ten milestones on each of its boards."""
BOARDS = [
    [10, 30, 60, 100, 150, 220, 320, 450, 650, 900],                                         # duels won
    [10, 20, 30, 40, 45, 50, 52, 55, 58, 61],                                                # co-op stage
    [30, 60, 100, 150, 200, 300, 400, 500, 600, 800],                                        # sum of dice levels
    [100, 350, 800, 1450, 2300, 3350, 4600, 6050, 7700, 9550],                               # trophies
    [10**4, 2 * 10**4, 5 * 10**4, 10**5, 2 * 10**5, 3 * 10**5, 5 * 10**5, 10**6, 2 * 10**6, 3 * 10**6],   # gold held
    [100, 500, 1000, 3000, 5000, 10000, 20000, 30000, 50000, 100000],                        # diamonds held
    range(1, 11),                                                                            # VIP level
    [300, 600, 1000, 2000, 3500, 5000, 6500, 8000, 10000, 12000],                            # combat power
]
REWARDS = [50, 100, 150, 200, 300, 400, 500, 700, 1000, 1500]   # amount of gold, and the same amount of diamonds

print("index,type,grade,need,goldReward,diaReward,rewardcount,desc")
for board, needs in enumerate(BOARDS, 1):
    for place, (need, reward) in enumerate(zip(needs, REWARDS), 1):
        print(10 * (board - 1) + place, board, 0, need, reward, reward, 0, f"HALLOFFAME_DESC{board}", sep=",")
