#!/usr/bin/env python3
"""Prints the contents of all boxes. Shops, quests and packages refer to boxes by their row numbers."""
COLUMNS = """id icon name name_key isAddGrade gold dia goldrate diarate normalValue rareValue uniqueValue legendValue
normalrate rarerate uniquerate legendrate fixedDice isBigRune1 runetype1 runegrade1 runevalue1 fixedrune1
isBigRune2 runetype2 runegrade2 runevalue2 fixedrune2 isBigRune3 runetype3 runegrade3 runevalue3
fixedrune3 compose meterial effectX effectY trophyRewardIcon firstsale saleMin secondconstantsale
skinnormalValue skinrareValue skinuniqueValue skinlegendValue fixedskin temp1""".split()
boxes = {}


def box(row, icon, name, gold=0, cards=(), runes=None, big_runes=None, **others):
    """Cards: normal, rare, hero, legendary; "1#30" means one card with a chance of 30 %. Runes: number, possible grades."""
    cells = {"id": row, "icon": icon, "name_key": f"BOX_NAME{name}", "isAddGrade": 0, "gold": gold, "dia": 0,
             "effectX": -85, "effectY": 290, "trophyRewardIcon": icon}
    cells |= zip(("normalValue", "rareValue", "uniqueValue", "legendValue"), (*cards, 0, 0, 0, 0))
    for slot, (big, content) in enumerate(((0, runes), (1, big_runes)), 1):
        if content:
            cells |= {f"isBigRune{slot}": big, f"runetype{slot}": -1, f"runevalue{slot}": content[0],
                      f"runegrade{slot}": content[1], f"fixedrune{slot}": 0}
    boxes[row] = cells | others


def shop_box(row, icon, gold, cards, lowest_price, step, **others):
    """A box whose contents grow with the player's class, and which gets cheaper when it is bought again."""
    growth = dict.fromkeys(("goldrate", "diarate", "normalrate", "rarerate", "uniquerate"), 5)
    box(row, icon, row, gold, cards, isAddGrade=20, firstsale=2000, saleMin=lowest_price, secondconstantsale=step,
        **growth, **others)


# At first, legendary cards come from only a few kinds, so that the player soon gets a second one. Higher classes add kinds.
def known_legends(level):
    if level > 9:
        return 0
    return "29#30#31#33#36#39" if level < 5 else "29#30#31#33#34#36#39#40#42#44#46#50"


def card_box(row, level, **others):
    legend = "1#3" if level < 5 else "1#6" if level < 10 else "1#12"
    box(row, f"CardBox{(level + 3) // 4}", 1, 200 + 100 * level,
        (20 + 4 * level, 4 + 2 * level, 1 + level // 4, legend), runes=(1, "0#1"), fixedDice=known_legends(level),
        **others)


for level in range(1, 21):
    card_box(level, level)
    box(20 + level, "ClassBox", 21, 300 + 100 * level, (10 + 2 * level, 2 + level))
    box(60 + level, f"RoadBox{(level + 4) // 5}", 61, 300 + 100 * level,
        (15 + 3 * level, 4 + level, int(level > 4), int(level in (2, 10, 15, 20))), fixedDice=known_legends(level))

shop_box(41, "SilverBox", 500, (60, 20, 4), 60, 5)
shop_box(42, "GoldBox", 1500, (150, 50, 12, "1#10"), 200, 10, runes=(1, "1#2"))
shop_box(43, "HeroBox", 3000, (150, 60, 15, "1#30"), 400, 20, runes=(2, "1#2#3"), skinrareValue="1#20")
shop_box(44, "LegendBox", 5000, (200, 80, 20, 1), 500, 100, big_runes=(1, "0#1"), skinuniqueValue="1#20")
box(45, "DiceBox", 45, cards=(30, 8, 1))
box(46, "RuneBox", 46, runes=(3, "0#1"))
box(49, "DiceBox", 45, cards=(20, 5))
box(50, "DiceBox", 50, cards=(60, 20, 3))

box(81, "RoyalBox", 81, cards=(300, 100, 20, 1))
box(82, "GiftBox", 82, cards=(60, 20, 3))
box(83, "GiftBox", 83, cards=(150, 50, 8, "1#30"))
box(84, "GiftBox", 84, cards=(400, 130, 20, 1))
for step in 1, 2, 3:
    box(84 + step, "StarterBox", 85, cards=(50 * step, 20 * step, 5 * step))
for step in range(4):
    box(88 + step, "FestivalBox", 88, cards=(100 * 2**step, 40 * 2**step, 10 * 2**step, (0, 1, 2, 4)[step]))
for row, legends, heroes, die in (92, 1, 5, 30), (93, 2, 40, 36), (94, 5, 100, 39), (95, 8, 160, 44), (96, 15, 320, 48):
    box(row, "LegendBox", 92, cards=(0, 0, heroes, legends), fixedDice=die)

box(97, "DiceBox", 97, cards=(20, 6, 1))
box(98, "DiceBox", 98, cards=(60, 18, 3, "1#20"))
card_box(99, 10, skinnormalValue=12, skinrareValue=8, skinuniqueValue=5, skinlegendValue=1)
THREE_DAYS = 3 * 24 * 3600
box(100, "GiftBox", 100, meterial="*".join(f"53#{die}#{THREE_DAYS}" for die in (29, 30, 31)))   # three borrowed dice
box(101, "RuneBox", 46, runes=(1, "0"))
box(102, "RuneBox", 46, runes=(2, "0#1"))
box(103, "RuneBox", 46, runes=(3, "0#1#2"))
box(104, "RuneBox", 46, runes=(4, "1#2#3"), big_runes=(1, "0#1"))
box(105, "RuneBox", 46, runes=(5, "2#3"), big_runes=(1, "0#1#2"))

print(*COLUMNS, sep=",")
for row in range(1, max(boxes) + 1):
    print(*(boxes.get(row, {}).get(column, "") for column in COLUMNS), sep=",")
