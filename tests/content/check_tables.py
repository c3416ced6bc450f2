#!/usr/bin/env python3
"""Checks the game's tables for typing errors in sizes, order, numbers and text keys."""
import itertools
import re
import subprocess
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"

COLUMNS = (CONTENT.parent / "wire/columns.h").read_text()
NAMES = {name: re.findall(r"\w+", columns) for name, columns in re.findall(r"enum class (\w+) \{([^}]*)\}", COLUMNS)}
NAMES_OF = {table: NAMES[names][:-1] for names, table in re.findall(r"tableOf<(\w+)> = Table::(\w+)", COLUMNS)}   # no "max"
TABLES = re.findall(r"TABLE\((\w+), (\d+), (\d+)", (CONTENT.parent / "wire/tables.def").read_text())
KEY = re.compile(r"[A-Z][A-Z0-9]*(_[A-Z0-9]+)+")   # the format of text keys, which no other cell has
EFFECTS = re.compile(r"fx|.*_fx|fx_.*|missileprefabname|missilePrefab|SpecialSkill_(projectile|Exp)")   # column names
NUMBERS = re.compile(r"-?[0-9]+([#*]-?[0-9]*)*|[0-9]+ / [0-9]+")   # one or more numbers
PERCENT = "StartRank", "EndRank"   # column names; of all players
GOODS = re.compile(r"(free)?rt\d+|(vip|unique)?reward_?type\d*|rewardgoods|price_?type|specialtype", re.I)   # column names
MORE_GOODS = re.compile(r"r[tv]\d+")   # column names; rows may leave these empty
NEVER_WON = {"5", "7", "10", "11", "12", "14", "54"}   # types of goods that server/goods.cpp can't give
WITH_GAPS = "StoreTemplate", "FriendInviteTemplate"   # tables whose rows may be empty, as those of scripts may
SPECIAL_SHOTS = 6, 17, 25, 27, 44, 66   # dice with a second projectile
faults = []


def script(name):
    return CONTENT / "tables" / (name + ".py")


def lines_of(name):
    source = script(name)
    if source.exists():
        return subprocess.run([sys.executable, source], capture_output=True, text=True, check=True).stdout.splitlines()
    source = source.with_suffix(".csv")
    # Spreadsheet programs leave empty rows at the end.
    return re.sub(r"(\n,*)+$", "", source.read_text()).splitlines() if source.exists() else []


def check_table(name, max_rows, width, texts):
    rows = [line.split(",") for line in lines_of(name)]
    if not rows:
        return
    if len(rows) > max_rows:
        faults.append(f"{name}: {len(rows)} rows, but only {max_rows} fit")
    for number, (column, coded) in enumerate(zip(rows[0], NAMES_OF.get(name, rows[0]))):
        if column != coded:
            faults.append(f"{name} column {number} is called {column}, but {coded} in wire/columns.h")
    for number, row in enumerate(rows):
        if len(row) != width:
            faults.append(f"{name} row {number}: {len(row)} cells instead of {width}")
        if number and row[0] not in ("", str(number)):
            faults.append(f"{name} row {number}: its number is {row[0]}")
        if not any(row) and name not in WITH_GAPS and not script(name).exists():
            faults.append(f"{name} row {number} is empty")
        if number and row[0] and not any(row[1:]):
            faults.append(f"{name} row {number}: only has a number")
        for column, cell in enumerate(row):
            if re.search(r'[&|\r"]|^\d+[./] ?\d+[./]|^\d{1,2}-\d+-', cell):   # dates must look like 2026-05-01
                faults.append(f"{name} row {number}: '{cell}' isn't allowed in a cell")
            if number and KEY.fullmatch(cell) and cell not in texts:
                faults.append(f"{name} row {number}: there is no text {cell}")
    for column, cells in enumerate(itertools.zip_longest(*rows, fillvalue="")):
        title, *cells = cells
        if name != "SystemDataTemplate" and 2 * sum(map(str.isdecimal, cells)) > sum(map(bool, cells)):
            faults.extend(f"{name} row {number}: {title} is not a number: '{cell}'" for number, cell in enumerate(cells, 1)
                          if cell and not NUMBERS.fullmatch(cell.removesuffix("%") if title in PERCENT else cell))
        empty = [number for number, cell in enumerate(cells, 1) if not cell and any(rows[number])]
        if len(empty) == 1 and 1 < empty[0] < len(cells) and not MORE_GOODS.fullmatch(title):
            faults.append(f"{name} row {empty[0]} is the only one without {title}")
        if not GOODS.fullmatch(title) or name == "randomStoreTemplate":
            continue
        for number, cell in enumerate(cells, 1):
            if cell not in ("", "0") and rows[number][column + 1:column + 2] == [""]:
                faults.append(f"{name} row {number}: {title} without {rows[0][column + 1]}")
            if any(amount.startswith("-") for amount in rows[number][column + 1:column + 2]):
                faults.append(f"{name} row {number}: {rows[0][column + 1]} is less than 0")
            if not title.lower().startswith("price") and NEVER_WON & set(cell.split("#")):
                faults.append(f"{name} row {number}: the server can't give goods of type {cell}")


def check_effects(table):
    head, *rows = [line.split(",") for line in lines_of(table)]
    for column in (i for i, name in enumerate(head) if EFFECTS.fullmatch(name)):
        names = {row[column] for row in rows} - {"None", ""}
        if head[column] == "missileprefabname":
            names |= {rows[kind - 1][column][:-2] + "02" for kind in SPECIAL_SHOTS}
        for name in sorted(names):
            if not (CONTENT / "effects" / (name + ".xml")).exists():
                faults.append(f"{table}: there is no effect {name}")


def check_voices():
    voices = {line.split(",")[1] for line in lines_of("soundtemplate")}
    head, *dice = [line.split(",") for line in lines_of("DiceTemplate")]
    for die in dice:
        voice = str(300 + int(die[0]))
        if die[head.index("grade")] != AWAKENED and voice not in voices:
            faults.append(f"DiceTemplate row {die[0]}: there is no sound {voice}, its voice")


QUESTS = {"DailyQuestRewardTemplate": "playType", "EventQuestTemplate": "questtype", "GuideQuest": "questtype"}
COUNTED = r"(?:count\w*\(request|reported|kinds\[\])[^;]*;"   # statements of the server that count a player's actions
ATTENDANCE = 1        # quest kind that is done by signing in
AWAKENED = "5"        # grade of awakened dice, which share the voices of their original kinds


def check_quests():
    root = CONTENT.parent
    names = re.search(r"enum class DailyQuestIndex_ \{(.*?)\}", (root / "wire/account.h").read_text(), re.S)[1]
    kinds = {name: number for number, name in enumerate(re.findall(r"\w+", names.replace("= 1", "")), 1)}
    counted = {ATTENDANCE}
    for source in (root / "server").rglob("*.cpp"):
        for statement in re.findall(COUNTED, source.read_text()):
            counted |= {kinds[name] for name in re.findall(r"\w+", statement) if name in kinds}
    for table, column in QUESTS.items():
        head, *rows = [line.split(",") for line in lines_of(table)]
        for row in rows:
            if int(row[head.index(column)]) not in counted:
                faults.append(f"{table} row {row[0]}: the server doesn't count quests of kind {row[head.index(column)]}")


def check_slowing():
    head, *monsters = [line.split(",") for line in lines_of("MonsterTemplate")]
    (limit,) = ({monster[head.index("IceSlowMax")] for monster in monsters} |
               {line.split(",")[2] for line in lines_of("SystemDataTemplate") if ",iceSlowMax," in line})
    for line in (CONTENT / "texts/StringTable_Dev.tsv").open():
        key, *languages = line.split("\t")
        if key in ("DICE_SKILL5", "DICE_SKILL36", "DICE_SKILL36_1") and any(
                f"{int(limit) // 100}%" not in text for text in languages):
            faults.append(f"{key}: the text must name the limit for slowing monsters, {int(limit) // 100}%")


def check_tribes():
    head, *dice = [line.split(",") for line in lines_of("DiceTemplate")]
    tribes = {die[0]: die[head.index("tribe")] for die in dice}
    for _, origin, form, *_ in (line.split(",") for line in lines_of("AwakeHeroTemplate")[1:]):
        if tribes[form] != tribes[origin]:
            faults.append(f"DiceTemplate row {form}: its castle isn't that of {origin}, which awakens to it")


def check_classes():
    classes, opponents = len(lines_of("UserClassDataTemplate")), len(lines_of("AI_MatchBalanace"))
    if classes > opponents:
        faults.append(f"AI_MatchBalanace: {opponents - 1} rows for {classes - 1} classes")


texts = {line.split("\t")[0] for source in (CONTENT / "texts").glob("*.tsv") for line in source.open()}
for name, max_rows, width in TABLES:
    check_table(name, int(max_rows), int(width), texts)
if faults:   # the checks below need whole rows
    sys.exit("\n".join(faults))
for table in ("DiceTemplate", "MonsterTemplate", "PunitiveWarMonster", "GuardianTemplate"):
    check_effects(table)
check_voices()
check_quests()
check_slowing()
check_tribes()
check_classes()
print(*faults, sep="\n")
sys.exit(bool(faults))
