#!/usr/bin/env python3
"""floors.py CLIENT: names every include that goes up against CLIENT/floors.txt, and then fails."""
import pathlib, re, sys

client = pathlib.Path(sys.argv[1])
floors, allowed = {}, []
for line in (client / "floors.txt").read_text().splitlines():
    if line[:1].isdigit():
        floor, *folders = line.split()
        floors.update({folder + "/": int(floor) for folder in folders})
    elif found := re.match(r"([^# ]+) -> (\S+): \S", line):
        allowed.append(found.groups())


def floor_of(name):
    return next((floor for folder, floor in floors.items() if name.startswith(folder)), None)


faults, needed = [], set()
for path in sorted(client.glob("*/**/*")):
    name = str(path.relative_to(client))
    if path.suffix not in (".h", ".cpp") or re.search(r"\.test\.cpp$|Test\.h$|/testing/", name):
        continue
    floor = floor_of(name)
    if floor is None:
        faults.append(f"{path}: error: its folder stands on no floor")
        continue
    for number, line in enumerate(path.read_text().splitlines(), 1):
        if not line.startswith('#include "'):
            continue
        include = line.split('"')[1]
        up = include.startswith("sample/") or (floor_of(include) or 0) > floor
        needed.add((name, include))
        if up and (name, include) not in allowed:
            faults.append(f"{path}:{number}: error: {include} lies above floor {floor}; see client/floors.txt")
faults += [f"{client}/floors.txt: error: {name} no longer includes {include}" for name, include in allowed if (name, include) not in needed]
sys.exit("\n".join(faults) or None)
