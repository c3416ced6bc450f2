#!/usr/bin/env python3
"""Prints the combat power for each mastery point. A player who has finished everything has about 24500."""
POWER = [int(float(f"{300 * 1.095 ** step:.1e}")) for step in range(40)] + [*range(10700, 24001, 700)]

print("Index,NeedCombatPower")
for index, power in enumerate(POWER, 1):
    print(index, power, sep=",")
