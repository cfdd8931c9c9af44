#!/usr/bin/python3
"""events.py CLIENT OUT: writes ForEachEvent (Census.h) for every `static Action<...>` in the client's headers."""
import pathlib, re, sys

client, out = map(pathlib.Path, sys.argv[1:])
includes, visits = [], []
for header in sorted(client.rglob("*.h")):
    text = re.sub(r"//.*", "", header.read_text())
    if "static Action<" not in text:
        continue
    includes.append(f'#include "{header.relative_to(client)}"\n')
    scopes = []  # a name for each open brace
    for found in re.finditer(r"(?:namespace|struct|class) ([\w:]+)[^;{}()]*\{|\{|\}|static Action<[^;]*>([\w\s,]+);", text):
        if found[2]:
            visits += [f'  count("{scopes[-1]}::{name}", {"::".join(scopes)}::{name});\n' for name in re.findall(r"\w+", found[2])]
        elif found[0] == "}":
            scopes.pop()
        else:
            scopes.append(found[1])

code = f"""{"".join(includes)}#include "sample/tour/frame/Census.h"

void sample::ForEachEvent(const std::function<void(const char*, size_t)>& visit) {{
  auto count = [&](const char* name, const auto& event) {{
    size_t living = 0;
    event.ForEach([&](const auto& handler) {{ living += handler.Alive(); }});
    visit(name, living);
  }};
{"".join(visits)}}}
"""
if not out.exists() or out.read_text() != code:
    out.write_text(code)
