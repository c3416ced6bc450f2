#!/usr/bin/env python3
"""Prints the rewards for clearing each stage of the punitive war for the first time."""
GOLD, DIA, FUSION_STONES, AWAKENING_STONES = 1, 2, 13, 52

print("index,Stage,rt1,rv1,rt2,rv2,rt3,rv3")
for stage in range(1, 61):
    extra = (AWAKENING_STONES, stage // 10) if stage % 10 == 0 else (DIA, 20 + stage) if stage % 5 == 0 else ("", "")
    print(stage, stage, GOLD, 350 + 150 * stage, FUSION_STONES, 3 + stage // 3, *extra, sep=",")
