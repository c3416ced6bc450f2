#!/usr/bin/env python3
"""Prints the table of sounds, with a row for each recipe whose sound has a number.

"SE/Shot_Gun-2" is a variant of "SE/Shot_Gun". The game chooses one of them each time.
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
