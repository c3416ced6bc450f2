#!/usr/bin/env python3
"""Prints the table of the sounds: one row for each recipe whose sound has a number.

"SE/Shot_Gun-2" is another take of "SE/Shot_Gun": the game picks one of them each time.
"""
import pathlib
import re

root = pathlib.Path(__file__).parents[2]
numbers = dict(re.findall(r"SOUND\((\w+), (\d+)\)", (root / "core/sound_types.def").read_text()))
rows = []
for recipe in (root / "content/sounds").glob("*.txt"):
    for folder, name in re.findall(r"^(?:sound|music) (BGM|SE|Voice)/(\S+)", recipe.read_text(), re.M):
        rows.append((int(numbers[name.split("-")[0]]), folder, name))

print("index,type,folder,filename,desc")
for index, (number, folder, name) in enumerate(sorted(rows), 1):
    print(f"{index},{number},{folder},{name},")
