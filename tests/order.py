"""Checks that each room includes only itself and rooms before it in this list, and that only startup/ includes server/.

A room's folder may be inside another room's folder."""
import pathlib, re, sys

rooms = ["engine", "wire", "core", "ui", "net", "battle/base", "battle/enemies", "battle/weapons", "battle/board",
         "battle/frame", "battle/results", "battle", "lobby", "startup"]
sees = {room: rooms[: height + 1] for height, room in enumerate(rooms)}
sees["server"] = ["engine", "wire", "server"]
sees["startup"].append("server")

def room_of(path):
    return max((room for room in sees if path.startswith(room + "/")), key=len, default=None)

wrong = 0
for folder in sorted({room.split("/")[0] for room in sees}):
    for file in sorted(pathlib.Path(folder).rglob("*.*")):
        room = room_of(str(file))
        for line, text in enumerate(file.read_text().splitlines(), 1):
            include = re.match(r'\s*#\s*include "([^"]+)"', text)
            included = include and room_of(include[1])
            if included and included not in sees[room]:
                print(f"{file}:{line}: {room}/ must not include {included}/: {text}")
                wrong += 1
sys.exit(wrong > 0)
