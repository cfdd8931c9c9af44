#!/usr/bin/env python3
"""make_tables.py TABLES.TSV FOLDER: writes the row classes of the config tables.

A header a table, FOLDER/config/tables/TableNAME.h, and a few .cpp files that say where each column goes.
Files that wouldn't change are left alone, so that only what changed compiles again.
"""
import pathlib, sys
from itertools import groupby

TYPES = {  # in the file: in the row, and how it is read
    "int": ("int32_t", "Int"), "long": ("int64_t", "Long"), "bool": ("bool", "Bool"), "float": ("float", "Float"),
    "string": ("TableText", "Text"), "int[]": ("std::vector<int32_t>", "Ints"), "long[]": ("std::vector<int64_t>", "Longs"),
    "float[]": ("std::vector<float>", "Floats"), "string[]": ("std::vector<std::string_view>", "Texts"),
    "map<int,int>": ("TableMap<int32_t, int32_t>", "IntToInt"),
    "map<int,string>": ("TableMap<int32_t, std::string_view>", "IntToText"),
    "map<long,int>": ("TableMap<int64_t, int32_t>", "LongToInt"),
    "map<string,int>": ("TableMap<std::string_view, int32_t>", "TextToInt"),
}
VALUES = {"int": "int32_t", "long": "int64_t", "bool": "bool", "float": "float", "string": "std::string_view"}

# Rows that carry more than their columns.
MORE = {
    "Battle_ExtraEffect": """
  // The buff that Param names, and from how many stacks on and up to how many the effect shows: [MinCount, MaxCount).
  int32_t BuffId = 0, MinCount = 0, MaxCount = 0;
""",
    "Link_Chip": """
  // The abilities of this kind of chip; none until the puzzle joins the two tables.
  struct TableLink_ChipProperty* Properties = nullptr;
  LinkConfig::EChipType ChipType() const { return LinkConfig::EChipType(_ChipType); }
  void ChipType(LinkConfig::EChipType type) { _ChipType = int32_t(type); }
  uint32_t ChipId() const { return uint32_t(id); }
  void ChipId(uint32_t chipId) { id = int32_t(chipId); }  // the table keeps the row under the id that it was read with
""",
}
BEFORE = {"Link_Chip": "namespace SlgGame::LinkConfig {\nenum EChipType : int32_t;\n}\n\n"}
CLONED = {"Monster_Template", "Monster_Deploy"}
FILES = 8


def read(path):
    titles, *lines = [line.split("\t") for line in path.read_text().splitlines()] or [[]]
    if titles != ["table", "column", "type", "role"]:
        sys.exit(f"{path}: the first line must be: table, column, type, role, with tabs between them")
    for table, columns in groupby(lines, key=lambda line: line[0]):
        yield table, [(c[1], c[2], c[3].split() if len(c) > 3 else []) for c in columns]


def header(table, columns):
    name = "Table" + table
    key = next(TYPES[kind][0] for _, kind, role in columns if "key" in role)
    base = f"ClonedTable<{name}>" if table in CLONED else f"Table<{name}, {key}>"
    start = {"int": " = 0", "long": " = 0", "float": " = 0", "bool": " = false"}
    fields = "".join(f"  {TYPES[kind][0]} {column}{start.get(kind, '')};\n" for column, kind, _ in columns)
    asked = [(column, kind) for column, kind, role in columns if "query" in role]
    query = ""
    if asked:
        own = name + "Query"
        keys = "".join(
            f"    {own} Key_{column}({VALUES[kind]} value, ZSqlite::SqliteOperator op = ZSqlite::SqliteOperator::Equals) const {{\n"
            f"      return Where(\"{column}\", value, op);\n    }}\n" for column, kind in asked)
        query = (f"\n  struct {own} : TableQuery<{name}, {own}> {{\n{keys}  }};\n"
                 f"  static {own} Query() {{\n    Core.query.Clear();\n    return {{}};\n  }}\n")
    return (f"#pragma once\n#include \"config/Table.h\"\n\n{BEFORE.get(table, '')}namespace SlgGame::TableMain {{\n\n"
            f"struct {name} : {base} {{\n{fields}{MORE.get(table, '')}\n  static TableCore Core;\n{query}}};\n\n"
            f"}}  // namespace SlgGame::TableMain\n")


def layout(table, columns):
    name = "Table" + table
    index = next(i for i, (_, _, role) in enumerate(columns) if "key" in role)
    lines = "".join(f"    {{\"{column}\", ColumnType::{TYPES[kind][1]}, offsetof({name}, {column})}},\n"
                    for column, kind, _ in columns)
    return (f"\nstatic constexpr Column columns_{table}[] = {{\n{lines}}};\n"
            f"TableCore {name}::Core({{\"{table}\", columns_{table}, {index}, sizeof({name}), &Make<{name}>}});\n")


def write(path, text):
    if not path.exists() or path.read_text() != text:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text)


def main(source, folder):
    tables = list(read(pathlib.Path(source)))
    folder = pathlib.Path(folder) / "config" / "tables"
    wanted = {folder / f"Table{table}.h": header(table, columns) for table, columns in tables}
    for i in range(FILES):
        part = tables[i::FILES]
        includes = "".join(f"#include \"config/tables/Table{table}.h\"\n" for table, _ in part)
        wanted[folder / f"Tables{i}.cpp"] = (
            f"#include <cstddef>\n#include <new>\n\n{includes}\n"
            "#pragma clang diagnostic ignored \"-Winvalid-offsetof\"\n\nnamespace SlgGame::TableMain {\n\n"
            "template <class Row>\nstatic void Make(void* memory, const void* source) {\n"
            "  if (source) new (memory) Row(*static_cast<const Row*>(source));\n  else new (memory) Row;\n}\n"
            + "".join(layout(table, columns) for table, columns in part) + "\n}  // namespace SlgGame::TableMain\n")
    for path, text in wanted.items():
        write(path, text)
    for path in set(folder.glob("*")) - set(wanted):
        path.unlink()


if __name__ == "__main__":
    main(*sys.argv[1:])
