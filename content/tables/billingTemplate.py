#!/usr/bin/env python3
"""Prints the products: price, contents and limits. Other files refer to products by their row numbers."""
GOLD, DIA, KEYS, BOX, STONES, AWAKENING = 1, 2, 3, 6, 13, 52   # goods types
IDLE_PASS, MISSIONS, CO_OP_PASS, PACKAGE, SKIN = 18, 19, 24, 25, 30
DIAMONDS, PLAIN, MISSION_PACK = 1, 2, 10
EVER, DAY, WEEK, MONTH = 0, 1, 2, 3
CENTS = {0: 0, 1100: 99, 3300: 299, 5500: 499, 11000: 999, 22000: 1999, 33000: 2999, 55000: 4999,
         110000: 9999}   # price in US cents for each price in won

products = []


def sell(text, won, *rewards, kind=PLAIN, limit=0, period=EVER, worth=200, background="", bonus=(0, 0)):
    # worth: value in percent of the diamonds that the same money buys, at the store's prices. It determines the price that
    # is shown as the original one.
    types, values = ("#".join(map(str, column)) for column in zip(*rewards))
    row, cents = len(products) + 1, CENTS[won]
    products.append((row, kind, "", f"BILLING_NAME{row}", won, cents, types, values,
                     won * worth // 100 or 1, cents * worth // 100 or 1, "", row, "", worth, background, limit,
                     "BILLING_DESC_" + text, *bonus, won // 110, period))


for won, dia in (1100, 100), (5500, 550), (11000, 1200), (22000, 2500), (55000, 6500), (110000, 14000):
    sell("DIAMONDS", won, (DIA, dia), kind=DIAMONDS, worth=100)
sell("STARTER", 1100, (BOX, 85), (DIA, 100), (GOLD, 5000), limit=1, worth=190)                       # row 7
sell("STARTER", 3300, (BOX, 86), (DIA, 300), (GOLD, 10000), limit=1, worth=160)
sell("STARTER", 5500, (BOX, 87), (DIA, 500), (GOLD, 20000), limit=1, worth=145)
for package, won in enumerate((1100, 11000, 33000), 1):                                              # row 10
    sell("FIRST", won, (PACKAGE, package), limit=1, worth=500)
for package, won in enumerate((1100, 5500, 11000, 33000), 4):                                        # row 13
    sell("STAIRCASE", won, (PACKAGE, package), limit=1, worth=500)
for box, won, dia, gold, worth in ((88, 5500, 500, 10000, 125), (89, 11000, 1000, 30000, 180),       # row 17
                                   (90, 33000, 3000, 60000, 145), (91, 55000, 5000, 100000, 145)):
    sell("FESTIVAL", won, (BOX, box), (DIA, dia), (GOLD, gold), limit=3, period=MONTH, worth=worth)
for won, skins, dia, stones in (5500, [9], 500, 5), (11000, [12], 1000, 10), (33000, [3, 11], 3000, 20):   # row 21
    sell("SEASON", won, *((SKIN, skin) for skin in skins), (DIA, dia), (AWAKENING, stones), limit=1, period=MONTH,
         worth=300)
sell("LIMITED", 0, (DIA, 20), limit=1, period=DAY)                                                   # row 24
sell("LIMITED", 1100, (KEYS, 50), limit=1, period=DAY)
sell("LIMITED", 1100, (GOLD, 20000), limit=1, period=DAY, worth=130)
sell("LIMITED", 5500, (DIA, 600), (KEYS, 50), limit=2, period=WEEK, worth=160)
sell("LIMITED", 5500, (KEYS, 200), (STONES, 50), limit=2, period=WEEK)
sell("LIMITED", 33000, (DIA, 4000), (AWAKENING, 20), limit=3, period=MONTH, worth=160)
sell("LIMITED", 33000, (KEYS, 1000), (STONES, 300), limit=3, period=MONTH, worth=155)
sell("COOP", 11000, (CO_OP_PASS, 30))                                                                # row 31
sell("IDLE", 11000, (IDLE_PASS, 30), worth=100)
sell("ROYAL", 11000, (BOX, 81), limit=1, worth=500, background="RoyalPassCard")
for box, won in enumerate((5500, 11000, 22000, 33000, 55000), 92):                                   # row 34
    sell("LEGEND", won, (BOX, box), worth=100)
sell("SUMMONS", 11000, (MISSIONS, 1), kind=MISSION_PACK, limit=1, worth=130, bonus=(DIA, 500))       # row 39
sell("GROWTH", 33000, (MISSIONS, 2), kind=MISSION_PACK, limit=1, worth=125, bonus=(DIA, 500))

print("id,type,name,name_key,price,price2,rewardType,rewardValue,originprice,originprice2,temp1,binarybilling,temp2,"
      "valueper,background,MaxBuyCount,desckey,uniqueRewardtype,uniqueRewardvalue,chargePoint,buytype")
for product in products:
    print(*product, sep=",")
