"""No room includes one that stands above it, and only startup/ includes server/."""
import pathlib, re, sys

rooms = ["engine", "wire", "core", "ui", "net", "battle", "lobby", "startup"]
sees = {room: rooms[: height + 1] for height, room in enumerate(rooms)}
sees["server"] = ["engine", "wire", "server"]
sees["startup"].append("server")

wrong = 0
for room, seen in sees.items():
    for file in sorted(pathlib.Path(room).rglob("*.*")):
        for line, text in enumerate(file.read_text().splitlines(), 1):
            include = re.match(r'\s*#\s*include "(\w+)/', text)
            if include and include[1] in sees and include[1] not in seen:
                print(f"{file}:{line}: {room}/ stands below {include[1]}/: {text}")
                wrong += 1
sys.exit(wrong > 0)
