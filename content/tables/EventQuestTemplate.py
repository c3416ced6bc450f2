#!/usr/bin/env python3
"""Prints the quests of the events: a week for new players, 28 days of a month, and a week of duels."""
SIGN_IN, CO_OP, DUEL, WIN, OPEN_BOX, UPGRADE, SNUFFERS = 26, 3, 4, 5, 6, 35, 15
GOLD, DIA, KEYS, DIE, BOX, STONES, FIRE, WIND, AWAKENING = 1, 2, 3, 4, 6, 13, 21, 22, 52
SPECIAL, MONTHLY, RANKING = 2, 3, 4

rows = []


def quest(event, day, what, goal, reward, value, ranking=0):
    rows.append((len(rows) + 1, event, what, goal, 0, day, event, reward, value, f"EVENTQUEST_DESC{what}", ranking))


for day, line in enumerate([(SIGN_IN, 1, GOLD, 1000), (DUEL, 3, STONES, 20), (CO_OP, 2, KEYS, 20),
                            (OPEN_BOX, 3, WIND, 100), (UPGRADE, 1, FIRE, 100), (SNUFFERS, 300, AWAKENING, 1),
                            (WIN, 2, DIE, 29)], 1):
    quest(SPECIAL, day, *line)
for week in range(1, 5):
    for weekday, line in enumerate([(SIGN_IN, 1, GOLD, 1000 * week), (DUEL, 3, STONES, 10 * week),
                                    (CO_OP, 2, KEYS, 10 * week), (SNUFFERS, 200, WIND, 30 * week),
                                    (OPEN_BOX, 2, FIRE, 30 * week), (UPGRADE, 1, DIA, 20 * week),
                                    (WIN, 5, BOX, 98 if week == 4 else 97)], 1):
        quest(MONTHLY, 7 * (week - 1) + weekday, *line)
for duels, wins, gold, dia in ((5, 3, 500, 10), (10, 6, 1000, 20), (20, 12, 2500, 50), (40, 25, 5000, 100),
                              (80, 50, 10000, 200)):
    quest(RANKING, 0, DUEL, duels, GOLD, gold, 1)
    quest(RANKING, 0, WIN, wins, DIA, dia, 1)

print("id,eventtype,questtype,questvalue,needvalue,day,group,rewardtype,rewardvalue,desc,LinkRankingIndex")
for row in rows:
    print(*row, sep=",")
