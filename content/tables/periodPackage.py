#!/usr/bin/env python3
"""Prints the packages around a die: each month has one, for two weeks."""
YEARS = range(2026, 2030)

print("Index,start,end,titlekey,desckey,icon,background,goods_frame,effect_id,billingindex1,billingindex2,billingindex3,"
      "diceIndex,specialtype,specialvalue,specialdesc,DescURL")
months = [(year, month) for year in YEARS for month in range(1, 13)]
for row, (year, month) in enumerate(months, 1):
    begin, end = f"{year}-{month:02}-01", f"{year}-{month:02}-15"
    print(row, begin, end, "PERIODPACKAGE_TITLE1,PERIODPACKAGE_DESC1,,,,,21,22,23,29,30,3,PERIODPACKAGE_BENEFIT1,", sep=",")
