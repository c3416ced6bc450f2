#!/usr/bin/env python3
"""Prints the steps of combat power that each earn a mastery point: every one lies 9.5 % above the last."""
print("Index,NeedCombatPower")
for index in range(1, 61):
    power = 300 * 1.095 ** (index - 1)
    print(index, int(float(f"{power:.1e}")), sep=",")
