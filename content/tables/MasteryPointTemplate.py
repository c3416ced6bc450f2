#!/usr/bin/env python3
"""Prints the steps of combat power that each earn a mastery point. Who has finished everything stands near 24500."""
POWER = [int(float(f"{300 * 1.095 ** step:.1e}")) for step in range(40)] + [*range(10700, 24001, 700)]

print("Index,NeedCombatPower")
for index, power in enumerate(POWER, 1):
    print(index, power, sep=",")
