#!/usr/bin/env python3
"""Writes the C++ classes of schema/messages.

    tools/messages.py SCHEMA OUT FILE.proto...

For each file of the schema a header and a .cpp; for each package a MsgDef.h with its ids and its base class, and the
function that reads a message by its id. schema/messages/options.proto tells what the options ask for.
"""
import pathlib
import subprocess
import sys

# ---- the schema, as protoc describes it ----


def varint(data, at):
    value = shift = 0
    while True:
        byte = data[at]
        at += 1
        value |= (byte & 127) << shift
        shift += 7
        if byte < 128:
            return value, at


def fields(data):
    """The fields of an encoded message: number -> list of values."""
    found, at = {}, 0
    while at < len(data):
        tag, at = varint(data, at)
        if tag & 7 == 0:
            value, at = varint(data, at)
        elif tag & 7 == 2:
            size, at = varint(data, at)
            value, at = data[at:at + size], at + size
        else:
            raise ValueError(f"wire type {tag & 7} in a description")
        found.setdefault(tag >> 3, []).append(value)
    return found


def text(found, number):
    return found.get(number, [b""])[0].decode()


def option(found, number):
    """Our own options, all under number 50000: number -> list of values."""
    options = fields(found.get(number, [b""])[0])
    return fields(b"".join(options.get(50000, [])))


def lines(options, number):
    return [line.decode() for line in options.get(number, [])]


OPTIONAL, REQUIRED, REPEATED = 1, 2, 3
DOUBLE, FLOAT, INT64, INT32, BOOL, STRING, MESSAGE, BYTES, UINT32, ENUM = 1, 2, 3, 5, 8, 9, 11, 12, 13, 14
# type: (stored as, offered as, wire type, alignment)
KINDS = {
    DOUBLE: ("double", "double", 1, 8), FLOAT: ("float", "float", 5, 4), INT64: ("int64_t", "int64_t", 0, 8),
    INT32: ("int32_t", "int32_t", 0, 4), UINT32: ("uint32_t", "uint32_t", 0, 4), BOOL: ("bool", "bool", 0, 1),
    STRING: ("Text", "std::string_view", 2, 8), BYTES: ("Text", "std::string_view", 2, 8),
    ENUM: ("int32_t", None, 0, 4), MESSAGE: (None, None, 2, 8),
}
SERVER, CLIENT = 1, 2
RESERVED = {"New", "Clone", "MessageID", "WriteTo", "MergeFrom", "Bytes", "IsInitialized", "SerializedSize",
            "CalcSerializedSize", "ClassName", "VisitFields", "Read", "Write", "Set", "Make", "Held", "List", "Codec", "Arena",
            "MessageBase"}


class Field:
    def __init__(self, data):
        found = fields(data)
        self.name, self.number, self.label, self.kind = text(found, 1), found[3][0], found[4][0], found[5][0]
        self.type = text(found, 6).lstrip(".")
        self.Name = self.name[0].upper() + self.name[1:]
        self.stored, self.offered, self.wire, self.align = KINDS[self.kind]
        self.tag = self.number * 8 + self.wire
        self.repeated = self.label == REPEATED
        if self.repeated and self.kind in (DOUBLE, FLOAT, BOOL, BYTES, UINT32, ENUM):
            raise ValueError(f"a repeated {self.name} of this type is new: teach it to tools/messages.py")


class Message:
    def __init__(self, data):
        found = fields(data)
        self.name = text(found, 1)
        self.fields = [Field(one) for one in found.get(2, [])]
        options = option(found, 7)
        self.id, self.to, self.cloneable = (options.get(i, [0])[-1] for i in (1, 2, 3))
        self.added = lines(options, 4)
        self.ordered = sorted(self.fields, key=lambda field: field.number)
        self.required = [field for field in self.fields if field.label == REQUIRED]
        single = [field for field in self.ordered if not field.repeated]
        self.bits = {field: f"0x{1 << i:x}u" for i, field in enumerate(single)}
        names = [field.Name + "List" if field.repeated else field.Name for field in self.fields]
        names += ["Has" + field.Name for field in single]
        clash = [name for name in names if names.count(name) > 1 or name in RESERVED or name == self.name]
        if clash:
            raise ValueError(f"{self.name}: its class can have only one {clash[0]}; give that field another name")
        if len(single) > 32:
            raise ValueError(f"{self.name}: more than 32 single fields")
        self.members = set(names)


class File:
    def __init__(self, data):
        found = fields(data)
        self.name, self.package = text(found, 1), text(found, 2)
        self.messages = [Message(one) for one in found.get(4, [])]
        self.enums = []
        for one in found.get(5, []):
            one = fields(one)
            values = [fields(value) for value in one[2]]
            self.enums.append((text(one, 1), [(text(value, 1), signed(value[2][0])) for value in values]))
        options = option(found, 8)
        self.lists_grow, self.zero_tag_ends, self.fresh_size = (options.get(i, [0])[-1] for i in (1, 2, 3))
        self.forwards, self.parser_members = lines(options, 4), lines(options, 5)
        self.stem = self.name[:-len(".proto")]
        # What the files of one package share lies in a folder named after theirs, or after the only file.
        self.shared = (self.stem.split("/")[0]) + "/MsgDef"
        self.namespace = self.package.removeprefix("wire.").replace(".", "::")


def signed(number):
    return number - (1 << 64) if number >> 63 else number


# ---- the classes ----

GAME = "SlgGame::Message"


class Writer:
    def __init__(self, files):
        self.first = {}  # the first value of each enumeration
        self.home = {}  # type -> its file
        for file in files:
            for name, values in file.enums:
                self.first[f"{file.package}.{name}"] = values[0][1]
                self.home[f"{file.package}.{name}"] = file
            for message in file.messages:
                self.home[f"{file.package}.{message.name}"] = file
        uses = {f"{file.package}.{message.name}": {field.type for field in message.fields if field.kind == MESSAGE}
                for file in files for message in file.messages}
        self.nests = {name for name in uses if name in reach(uses, name)}

    def type_of(self, file, message, field):
        """The C++ type as written inside the class, where a member of the same name would hide it."""
        if not field.type:
            return field.offered
        scope, name = field.type.rsplit(".", 1)
        if name in message.members or scope != file.package:
            name = "::" + scope.removeprefix("wire.").replace(".", "::") + "::" + name
        return name + "*" if field.kind == MESSAGE else name

    def header(self, file):
        game = file.namespace == GAME
        out = [f"// Made from schema/messages/{file.name}.", "#pragma once",
               f'#include "{"protocol/worldmap/MessageBase" if game else "messages/" + file.shared}.h"', "",
               *file.forwards, f"namespace {file.namespace} {{", ""]
        for name, values in file.enums:
            out += [f"enum {name} : int32_t {{"] + [f"  {value} = {number}," for value, number in values] + ["};"]
            out += [f"const char* NameOf({name} value);  // null for a number without a name", ""]
        own = {f"{file.package}.{message.name}" for message in file.messages}
        types = own | {field.type for message in file.messages for field in message.fields if field.type}
        for name in sorted(types):
            short = name.rsplit(".", 1)[1]
            if name in self.first:
                if self.home[name] is not file:
                    out.append(f"enum {short} : int32_t;")
            else:
                out.append(f"class {short};")
        for message in file.messages:
            out += [""] + self.declare(file, message)
        return "\n".join(out + ["", f"}}  // namespace {file.namespace}", ""])

    def declare(self, file, message):
        name = message.name
        out = [f"class {name} final : public MessageBase {{", " public:",
               f"  explicit {name}(Arena& arena) : MessageBase(arena) {{}}",
               f"  static Held<{name}> New() {{ return Make<{name}>(); }}"]
        out += ["  const char* ClassName() const override;", "  void VisitFields(FieldVisitor& visitor) const override;"]
        out += ["  " + line for line in message.added]
        if message.id:
            out.append(f"  uint32_t MessageID() const override {{ return {message.id}; }}")
        if message.required:
            bits = "|".join(message.bits[field] for field in message.required)
            out.append(f"  bool IsInitialized() const override {{ return (~has_ & ({bits})) == 0; }}")
        if message.cloneable:
            out.append(f"  Held<{name}> Clone() const {{ return Copy(*this); }}")
        for field in message.fields:
            kind, value = self.type_of(file, message, field), field.name + "_"
            out.append("")
            if field.repeated:
                out += [f"  List<{kind}> {field.Name}List() const {{ return {value}; }}",
                        f"  void {field.Name}List(const auto& values) {{ Set({value}, values); }}",
                        f"  template <class Value = {kind}>",
                        f"  void {field.Name}List(std::initializer_list<Value> values) {{ Set({value}, values); }}"]
                continue
            bit = message.bits[field]
            out.append(f"  bool Has{field.Name}() const {{ return has_ & {bit}; }}")
            read = f"{kind}({value})" if field.kind == ENUM else value
            out.append(f"  {kind} {field.Name}() const {{ return {read}; }}")
            if field.kind == MESSAGE:
                out.append(f"  void {field.Name}(const Held<{kind[:-1]}>& value) {{ Set({value}, value), has_ |= {bit}; }}")
            elif field.stored == "Text":
                out.append(f"  void {field.Name}({kind} value) {{ Set({value}, value), has_ |= {bit}; }}")
            else:
                out.append(f"  void {field.Name}({kind} value) {{ {value} = value, has_ |= {bit}; }}")
        out += ["", " private:", "  friend Codec;",
                "  MESSAGE_INSIDE void Read(const uint8_t* from, const uint8_t* end, int depth) override;",
                "  MESSAGE_INSIDE uint8_t* Write(uint8_t* to, const uint8_t* limit) const override;"]
        if message.bits:
            out.append("  uint32_t has_ = 0;")
        for field in sorted(message.fields, key=lambda field: 0 if field.repeated else -field.align):
            kind = self.type_of(file, message, field)
            if field.repeated:
                out.append(f"  List<{kind}> {field.name}_;")
            elif field.kind == ENUM:
                out.append(f"  int32_t {field.name}_ = {self.first[field.type]};")
            elif field.kind == MESSAGE:
                out.append(f"  {kind} {field.name}_ = nullptr;")
            elif field.stored == "Text":
                out.append(f"  {'MessageBase::' if 'Text' in message.members else ''}Text {field.name}_;")
            else:
                out.append(f"  {field.stored} {field.name}_ = {'false' if field.kind == BOOL else '0'};")
        return out + ["};"]

    def code(self, file):
        used = {self.home[field.type].stem for message in file.messages for field in message.fields if field.type}
        out = [f'#include "messages/{file.stem}.h"', "", '#include "protocol/worldmap/Codec.h"', '#include "protocol/worldmap/FieldVisitor.h"']
        out += [f'#include "messages/{stem}.h"' for stem in sorted(used - {file.stem})]
        out += ["", f"namespace {file.namespace} {{"]
        for name, values in file.enums:
            out += [""] + names_of(name, values)
        for message in file.messages:
            out += [""] + self.read(file, message) + [""] + self.write(message) + [""] + self.visit(file, message)
        return "\n".join(out + ["", f"}}  // namespace {file.namespace}", ""])

    def read(self, file, message):
        out = [f"void {message.name}::Read(const uint8_t* from, const uint8_t* end, int depth) {{"]
        if f"{file.package}.{message.name}" in self.nests:
            out.append("  if (depth > Codec::kDeepest) Codec::TooDeep();")
        if any(field.repeated or field.kind == MESSAGE for field in message.fields):
            out.append("  Arena& arena = *Codec::ArenaOf(*this);")
        out += ["  while (from < end) {", "    uint32_t tag = Codec::Tag(from);", "    switch (tag) {"]
        if file.zero_tag_ends:
            out += ["      case 0: return;"]
        for i, field in enumerate(message.ordered):
            value = field.name + "_"
            out.append(f"      case {field.tag}:")
            if not field.repeated:
                extra = ", arena, depth" if field.kind == MESSAGE else ""
                out.append(f"        Codec::Get(from, end, {value}{extra}), has_ |= {message.bits[field]};")
            elif field.kind == MESSAGE:
                out.append(f"        from = Codec::Records(from, end, {field.tag}, {value}, arena, depth);")
            else:
                fresh = "" if file.lists_grow and field.kind == STRING else f"{value} = {{}}, "
                out.append(f"        {fresh}from = Codec::Run(from, end, {field.tag}, {value}, arena);")
            if i + 1 < len(message.ordered):
                out += [f"        if (!Codec::Next(from, end, {message.ordered[i + 1].tag})) continue;", "        [[fallthrough]];"]
            else:
                out.append("        continue;")
        for field in message.ordered:
            if field.repeated and field.kind in (INT32, INT64):
                out += [f"      case {field.number * 8 + 2}: from = Codec::Packed(from, end, {field.name}_, arena); continue;"]
        out += ["      default: from = Codec::Skip(from, end, tag);", "    }", "  }", "  if (from > end) Codec::Damaged();"]
        if message.required:
            out.append(f'  if (!IsInitialized()) Codec::Uninitialized("{message.name}");')
        return out + ["}"]

    def write(self, message):
        out = [f"uint8_t* {message.name}::Write(uint8_t* to, const uint8_t* limit) const {{"]
        if message.required:
            out.append(f'  if (!IsInitialized()) Codec::Uninitialized("{message.name}");')
        if message.bits:
            out.append("  const uint32_t has = has_;")
        for field in message.ordered:
            put = f"to = Codec::Put(to, limit, {field.tag}, {field.name}_);"
            out.append(f"  {put}" if field.repeated else f"  if (has & {message.bits[field]}) {put}")
        return out + ["  return Codec::Checked(to, limit);", "}"]

    def visit(self, file, message):
        out = [f'const char* {message.name}::ClassName() const {{ return "{message.name}"; }}',
               f"void {message.name}::VisitFields(FieldVisitor& visitor) const {{"]
        for field in message.fields:
            short = field.type.rsplit(".", 1)[-1] or {INT32: "Int32", INT64: "Int64", STRING: "String"}.get(field.kind)
            value = f"{field.Name}()"
            if field.repeated:
                value = f'{{"{short}", {field.name}_}}'
            elif field.kind == ENUM:
                value = f'{{"{short}", NameOf({value}), {field.name}_}}'
            elif field.kind == BYTES:
                value = f"::SlgGame::Message::FieldValue::OfBytes({value})"
            out.append(f'  visitor.Field("{field.name}", {value});')
        return out + ["}"]

    def shared_header(self, files):
        file = files[0]
        messages = sorted((message for file in files for message in file.messages if message.id), key=lambda message: message.id)
        out = [f"// Made from schema/messages/{file.shared[:-len('/MsgDef')]}.", "#pragma once",
               '#include "protocol/worldmap/MessageBase.h"', "", f"namespace {file.namespace} {{", ""]
        if file.namespace == GAME:
            out += ["struct MsgDef {"] + [f"  static constexpr int32_t {message.name} = {message.id};" for message in messages] + ["};", ""]
        else:
            out += ["using ::SlgGame::Message::Arena;", "using ::SlgGame::Message::Codec;", "using ::SlgGame::Message::CodecError;", "using ::SlgGame::Message::Held;",
                    "using ::SlgGame::Message::FieldValue;", "using ::SlgGame::Message::FieldVisitor;", "using ::SlgGame::Message::List;", ""]
            if messages:
                out += ["enum class MsgDef : uint32_t {"] + [f"  {message.name} = {message.id}," for message in messages] + ["};"]
                out += ["const char* NameOf(MsgDef value);  // null for a number without a name", ""]
            out += ["class MessageBase : public ::SlgGame::Message::MessageBase {"]
            if file.fresh_size:
                out += [" public:", "  int32_t SerializedSize() const { return int32_t(Bytes().size()); }",
                        "  int32_t CalcSerializedSize() const { return SerializedSize(); }", ""]
            out += [" protected:", "  using ::SlgGame::Message::MessageBase::MessageBase;", "  ~MessageBase() = default;", "};", ""]
        if messages and file.namespace == GAME:
            out += ["struct MsgParser {", "  // A new message that the server sent; none for any other id.",
                    "  static Held<MessageBase> Parse(int32_t id, std::span<const uint8_t> body);", "};", ""]
        elif messages:
            out += ["struct MsgParser {", "  static bool OpenLog;", "  // None, and a line in the log, for an id that isn't here.",
                    "  static Held<MessageBase> Parse(MsgDef id, std::span<const uint8_t> body);",
                    *("  " + line for one in files for line in one.parser_members), "};", ""]
        return "\n".join(out + [f"}}  // namespace {file.namespace}", ""])

    def shared_code(self, files):
        file = files[0]
        messages = sorted((message for file in files for message in file.messages if message.id), key=lambda message: message.id)
        out = [f'#include "messages/{file.shared}.h"', "", '#include "protocol/worldmap/Codec.h"']
        out += [f'#include "messages/{one.stem}.h"' for one in files]
        out += ["", f"namespace {file.namespace} {{"]
        game = file.namespace == GAME
        if messages:
            out += [""] if game else ["", *names_of("MsgDef", [(message.name, message.id) for message in messages]), "",
                                      "bool MsgParser::OpenLog = true;", ""]
            out += [f"Held<MessageBase> MsgParser::Parse({'int32_t' if game else 'MsgDef'} id, std::span<const uint8_t> body) {{", "  switch (id) {"]
            out += [f"    case MsgDef::{message.name}: return Codec::Parse(body, sizeof({message.name}), Codec::Construct<MessageBase, {message.name}>);"
                    for message in messages if not game or message.to == CLIENT]
            out += ["    default: return nullptr;" if game else "    default: return Codec::Unknown(uint32_t(id)), nullptr;", "  }", "}"]
        return "\n".join(out + ["", f"}}  // namespace {file.namespace}", ""])


def names_of(enum, values):
    named = {number: name for name, number in reversed(values)}
    return [f"const char* NameOf({enum} value) {{", "  switch (int64_t(value)) {",
            *(f'    case {number}: return "{name}";' for number, name in sorted(named.items())), "    default: return nullptr;", "  }", "}"]


def reach(uses, start):
    seen, todo = set(), list(uses[start])
    while todo:
        name = todo.pop()
        if name not in seen:
            seen.add(name)
            todo += uses[name]
    return seen


def main():
    if len(sys.argv) < 4:
        sys.exit(__doc__.strip())
    schema, out, names = sys.argv[1], pathlib.Path(sys.argv[2]), sys.argv[3:]
    described = subprocess.run(["protoc", f"-I{schema}", "--include_imports", "-o/dev/stdout", *names],
                               stdout=subprocess.PIPE, check=True).stdout
    files = [File(file) for file in fields(described)[1] if text(fields(file), 1) in names]
    writer = Writer(files)
    made = {}
    for file in files:
        made[f"{file.stem}.h"], made[f"{file.stem}.cpp"] = writer.header(file), writer.code(file)
    for shared in {file.shared for file in files}:
        package = [file for file in files if file.shared == shared]
        made[f"{shared}.h"], made[f"{shared}.cpp"] = writer.shared_header(package), writer.shared_code(package)
    every = [f"  X({file.namespace}, {message.name})" for file in files for message in file.messages]
    made["all.h"] = "\n".join(["// Every message class, for tests.", "#pragma once", *(f'#include "messages/{file.stem}.h"' for file in files),
                               "#define EVERY_MESSAGE(X) \\", " \\\n".join(every), ""])
    for path in out.rglob("*.*"):
        if str(path.relative_to(out)) not in made:
            path.unlink()
    for name, content in made.items():
        path = out / name
        path.parent.mkdir(parents=True, exist_ok=True)
        if not path.exists() or path.read_text() != content:  # what didn't change isn't compiled again
            path.write_text(content)


try:
    main()
except ValueError as error:  # from the schema
    sys.exit(f"tools/messages.py: {error}")
except subprocess.CalledProcessError:  # protoc has said why
    sys.exit(1)
