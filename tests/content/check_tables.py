#!/usr/bin/env python3
"""Checks the game's tables for what a typing slip breaks: sizes, order, numbers and text keys."""
import collections
import re
import subprocess
import sys
from pathlib import Path

CONTENT = Path(__file__).resolve().parents[2] / "content"

# Most rows and exact columns of each table.
SIZES = """
DiceTemplate 100x231, MonsterTemplate 100x46, MonsterGeneratorTemplate 100x12, UpgradeCostTemplate 200x5,
SystemDataTemplate 200x8, CriDmg_by_UpgradeTemplate 100x2, UserClassDataTemplate 100x8,
DailyQuestRewardTemplate 100x12, GoodsInfoTemplate 100x18, soundtemplate 1000x5, billingTemplate 300x21,
boxTemplate 400x47, randomStoreTemplate 100x11, StoreTemplate 100x11, StoreTabTemplate 50x8,
trophyRewardTemplate 200x11, guildlevel 100x4, guildstore 100x9, dailyQusetGageRewardTemplate 50x6,
RuneTemplate 100x14, RuneComposeTemaplate 20x9, EmoticonTemplate 50x6, HallofFameTemplate 200x8, guildemblem 100x4,
totalwarReward 100x14, SpecialSkillExpTemplate 10x8, MonsterHPBarTemaplate 10x21, BigRuneBuffTypeTemplate 100x10,
randomtotalwarReward 100x14, GoldStoreTemplate 50x10, BigRuneTemplate 100x12, BigRuneEnhance 50x5,
MissionStoreTemplate 100x10, EventQuestTemplate 500x11, EventRankingTemplate 100x12,
EventRankingRewardTemplate 500x24, CastleEnchant 300x9, CombatPowerTemplate 200x5, castleBuff 50x4,
RuneDecomposition 20x5, castleGold 50x4, GuideQuest 50x8, CompletePackage 100x24, WaveBalance 50x2,
AI_MatchBalanace 50x7, SpawnOnRuneCorrect 20x2, UserAutoSetting 10x11, AddRewardTeamBattle 10x3,
AccumulateBillingTemplate 20x6, AwakeHeroTemplate 100x5, GuardianTemplate 100x22, GuardianEnchant 200x14,
PunitiveWarReward 100x8, PunitiveWarMonster 10x17, PunitiveWarStage 200x9, HiddenHeroCondition 20x12,
DailyCharge 500x26, ContinueCharge 500x26, RewardBoardTemplate 100x15, RewardBoardLvTemplate 100x4, viptemplate 50x49,
periodPackage 50x17, HiddenHeroSoul 300x8, SkinDiceTemplate 300x28, SkinDiceEnhanceTemplate 100x9,
GuildChargeTemplate 100x16, SpecialStoreTemplate 50x11, SelectTemplate 500x7, FriendInviteTemplate 200x11,
MasteryPointTemplate 100x2, MasteryTemplate 100x10, MasterySpecialTemplate 50x8, DailyStoreTemplate 50x7,
CapsuleGacha 50x12, CapsuleGachaItem 500x8
"""
KEY = re.compile(r"[A-Z][A-Z0-9]*(_[A-Z0-9]+)+")   # how text keys look, and nothing else in a cell
EFFECTS = re.compile(r"fx|.*_fx|fx_.*|missileprefabname|missilePrefab|SpecialSkill_(projectile|Exp)")   # columns
SPECIAL_SHOTS = 6, 17, 25, 27, 44, 66   # dice with a second projectile
faults = []


def lines_of(name):
    source = CONTENT / "tables" / (name + ".py")
    if source.exists():
        return subprocess.run([sys.executable, source], capture_output=True, text=True, check=True).stdout.splitlines()
    source = source.with_suffix(".csv")
    return source.read_text().splitlines() if source.exists() else []


def check_table(name, most_rows, width, texts):
    rows = [line.split(",") for line in lines_of(name)]
    if not rows:
        return
    if len(rows) > most_rows:
        faults.append(f"{name}: {len(rows)} rows, {most_rows} fit")
    kinds = collections.defaultdict(collections.Counter)
    for number, row in enumerate(rows):
        if len(row) != width:
            faults.append(f"{name} row {number}: {len(row)} cells instead of {width}")
        if number and row[0] not in ("", str(number)):
            faults.append(f"{name} row {number}: numbered {row[0]}")
        for column, cell in enumerate(row):
            if re.search(r"[&|\r]", cell):
                faults.append(f"{name} row {number}: a cell can't hold '{cell}'")
            if number and KEY.fullmatch(cell) and cell not in texts:
                faults.append(f"{name} row {number}: no text {cell}")
            if number and cell:
                kinds[column][bool(re.fullmatch(r"-?[\d.]+", cell))] += 1
    for column, kind in kinds.items():
        if kind[False] == 1 and kind[True] > 9:
            faults.append(f"{name}: one cell of {rows[0][column]} is no number")


def check_effects(table):
    head, *rows = [line.split(",") for line in lines_of(table)]
    for column in (i for i, name in enumerate(head) if EFFECTS.fullmatch(name)):
        names = {row[column] for row in rows} - {"None", ""}
        if head[column] == "missileprefabname":
            names |= {rows[kind - 1][column][:-2] + "02" for kind in SPECIAL_SHOTS}
        for name in sorted(names):
            if not (CONTENT / "effects" / (name + ".xml")).exists():
                faults.append(f"{table}: no effect {name}")


texts = {line.split("\t")[0] for source in (CONTENT / "texts").glob("*.tsv") for line in source.open()}
for size in SIZES.split(","):
    name, most_rows, width = re.split(r"[ x](?=\d)", size.strip())
    check_table(name, int(most_rows), int(width), texts)
for table in ("DiceTemplate", "MonsterTemplate", "PunitiveWarMonster", "GuardianTemplate"):
    check_effects(table)
print(*faults, sep="\n")
sys.exit(bool(faults))
