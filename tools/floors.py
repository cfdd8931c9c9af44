#!/usr/bin/env python3
"""floors.py FOLDER: names every include in FOLDER that goes up, and then fails. The floors stand in its floors.txt, or in the
table of its README.md, where each folder uses only those above it."""
import pathlib, re, sys

root = pathlib.Path(sys.argv[1])
floors, allowed = {}, []
if (plan := root / "floors.txt").exists():
    for line in plan.read_text().splitlines():
        if line[:1].isdigit():
            floor, *folders = line.split()
            floors.update({folder + "/": int(floor) for folder in folders})
        elif found := re.match(r"([^# ]+) -> (\S+): \S", line):
            allowed.append(found.groups())
else:
    plan = root / "README.md"
    rows = re.findall(r"^\| (`.+?) \|", plan.read_text(), re.M)
    floors = {folder: floor for floor, folder in enumerate(re.findall(r"`(\w+/)`", " ".join(rows)))}


def floor_of(name):
    return next((floor for folder, floor in floors.items() if name.startswith(folder)), None)


faults, needed = [], set()
for path in sorted(root.glob("*/**/*")):
    name = str(path.relative_to(root))
    if path.suffix not in (".h", ".cpp") or re.search(r"\.test\.cpp$|Test\.h$|/testing/", name):
        continue
    floor = floor_of(name)
    if floor is None:
        faults.append(f"{path}: error: its folder stands on no floor of {plan}")
        continue
    for number, line in enumerate(path.read_text().splitlines(), 1):
        if not line.startswith('#include "'):
            continue
        include = line.split('"')[1].removeprefix(root.name + "/")
        up = include.startswith("sample/") or (floor_of(include) or 0) > floor
        needed.add((name, include))
        if up and (name, include) not in allowed:
            faults.append(f"{path}:{number}: error: {include} lies above its floor; see {plan}")
faults += [f"{plan}: error: {name} no longer includes {include}" for name, include in allowed if (name, include) not in needed]
sys.exit("\n".join(faults) or None)
