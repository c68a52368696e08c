#!/usr/bin/python3
"""Writes the wire records and the call table from schema files in the sproto language.

    protogen.py OUT a.sproto b.sproto ...

gives OUT/a.sproto.h and .cpp for each schema. If there are calls, also OUT/calls.cpp, and OUT/records.h, which only
declares the records of all schemas. A type stands above its first use, in the same file or one named earlier, so no
record can hold itself. A file that would not change is left alone.
Schemas before an argument "--" only lend their types: another run has written their files. Mistakes end the run as
"file:line: what is wrong".
"""

import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

LINE = re.compile(
    r"""\s*(?:
        \.(?P<record>\w+)\s*\{                                               |
        (?P<call>\w+)\s+(?P<number>\d+)\s*\{                                 |
        (?P<part>request|response)\s*\{\s*(?P<empty>\})?                     |
        (?P<field>\w+)\s+(?P<tag>\d+)\s*:\s*(?P<list>\*)?(?P<type>[\w.]+)(?:\((?P<key>\w+)\))? |
        (?P<end>\})
    )?\s*(?:\#\s*(?P<comment>.*))?""",
    re.VERBOSE,
)

# Schema type to C++ type and kind, alone and as a list.
PLAIN = {
    "integer": ("proto::Integer", "Integer", "proto::List<std::int64_t>", "Integers"),
    "boolean": ("proto::Boolean", "Boolean", "proto::List<bool>", "Booleans"),
    "string": ("proto::Text", "Text", "proto::List<std::string>", "Texts"),
}


@dataclass
class Field:
    name: str
    tag: int
    type: str
    cpp: str
    kind: str
    comment: str

    @property
    def has(self):
        return f"Has{self.name[0].upper()}{self.name[1:]}"

    def is_error(self):
        return (self.name, self.tag, self.kind, self.type) == ("error", 0, "Record", "Error")


@dataclass
class Record:
    name: str  # "Item" or "HeroUpgrade.request"
    schema: str
    comment: list
    fields: list = field(default_factory=list)

    @property
    def cpp(self):
        return self.name.replace(".", "::")

    @property
    def max_entries(self):
        tags = [-1] + [f.tag for f in self.fields]
        return sum(1 if tag == before + 1 else 2 for before, tag in zip(tags, tags[1:]))


@dataclass
class Call:
    name: str
    tag: int
    comment: list
    parts: dict = field(default_factory=dict)


class Schema:
    """One file: its records and calls in order, and the other files that it needs."""

    def __init__(self, path, records, calls):
        self.path, self.records, self.calls = path, records, calls
        self.name = path.stem
        self.content = []
        self.uses = set()
        self.call = self.record = None  # those that the line being read belongs to
        comment = []
        for self.line, text in enumerate(path.read_text().splitlines(), 1):
            text = text.strip()
            found = LINE.fullmatch(text) or self.fail(f"can't read '{text}'")
            if text.startswith("#"):
                comment.append(found["comment"])
                continue
            if text and not self.take(found, comment):
                self.fail(f"'{text}' is out of place")
            comment = []
        if self.record or self.call:
            self.fail(f"'{(self.record or self.call).name}' is not closed")

    def take(self, line, comment):
        if self.record:
            if line["field"]:
                self.add_field(line)
            elif line["end"]:
                self.close_record()
            return line["field"] or line["end"]
        if self.call:
            if line["part"]:
                self.open_record(f"{self.call.name}.{line['part']}", comment)
                self.call.parts[line["part"]] = self.record
                if line["empty"]:
                    self.close_record()
            elif line["end"]:
                self.close_call()
            return line["part"] or line["end"]
        if line["record"]:
            self.open_record(line["record"], comment)
            self.content.append(self.record)
        elif line["call"]:
            self.open_call(line["call"], int(line["number"]), comment)
        return line["record"] or line["call"]

    def fail(self, what):
        sys.exit(f"{self.path}:{self.line}: {what}")

    def check_new(self, name):
        if name in self.records or name in self.calls:
            self.fail(f"'{name}' is there already")

    def open_record(self, name, comment):
        self.check_new(name)
        self.record = Record(name, self.name, comment)

    def close_record(self):
        name, fields = self.record.name, self.record.fields
        if name.endswith(".response") and not (fields and fields[0].is_error()):
            self.fail(f"'{name}' does not start with 'error 0 : Error'")
        self.records[name] = self.record
        self.record = None

    def open_call(self, name, tag, comment):
        self.check_new(name)
        for other in self.calls.values():
            if other.tag == tag:
                self.fail(f"calls '{other.name}' and '{name}' share tag {tag}")
        self.call = self.calls[name] = Call(name, tag, comment)
        self.content.append(self.call)

    def close_call(self):
        for part in ("request", "response"):
            if part not in self.call.parts:
                self.fail(f"call '{self.call.name}' has no {part}")
        self.call = None

    def add_field(self, line):
        name, tag, type, fields = line["field"], int(line["tag"]), line["type"], self.record.fields
        if fields and tag <= fields[-1].tag:
            self.fail(f"tag {tag} of '{name}' does not follow {fields[-1].tag}")
        if tag > 0x7FFF:
            self.fail(f"tag {tag} of '{name}' is too large")
        new = Field(name, tag, type, *self.cpp_of(line), line["comment"])
        taken = {used for other in fields for used in (other.name, other.has)} | {"Type"}
        if {new.name, new.has} & taken:
            self.fail(f"'{name}' or its '{new.has}' is in '{self.record.name}' already")
        fields.append(new)

    def cpp_of(self, line):
        """The C++ type and the kind of a field."""
        name, type = line["field"], line["type"]
        if line["key"] and (type in PLAIN or not line["list"]):
            self.fail(f"'{name}' has a key but is no list of records")
        if type in PLAIN:
            return PLAIN[type][2:] if line["list"] else PLAIN[type][:2]
        if type not in self.records:
            self.fail(f"'{type}' of '{name}' is no type declared above")
        inner = self.records[type]
        self.uses.add(inner.schema)
        if line["key"]:
            if line["key"] != "id" or not any(f.name == "id" and f.kind == "Integer" for f in inner.fields):
                self.fail(f"'{name}' needs an integer 'id' in '{type}' as its key")
            return f"proto::RecordsById<{inner.cpp}>", "RecordsById"
        if line["list"]:
            return f"proto::Records<{inner.cpp}>", "Records"
        return f"std::shared_ptr<{inner.cpp}>", "Record"


def declarations(schemas):
    out = ["// Declares every record, and every call but for the fields of its two parts. Those are in the header of its",
           "// schema, which only a file that reads or fills them needs: a new field then compiles no other."]
    out += ["#pragma once", '#include "proto/record.h"', "", "namespace QuillornSprotoType {"]
    for schema in schemas:
        out += ["", f"// {schema.name}.sproto.h"]
        for item in schema.content:
            if isinstance(item, Record):
                out.append(f"struct {item.name};")
                continue
            out += [f"struct {item.name} {{", f"  static constexpr std::int64_t Tag = {item.tag};"]
            out += ["  struct request;", "  struct response;", "};"]
    return out + ["", "}  // namespace QuillornSprotoType"]


def header(schema, declared):
    out = [f"// Written from {schema.name}.sproto.", "#pragma once"]
    out += [f'#include "proto/{"records" if declared else "record"}.h"']
    out += [f'#include "proto/{name}.sproto.h"' for name in sorted(schema.uses - {schema.name})]
    out += ["", "namespace QuillornSprotoType {"]

    for item in schema.content:
        out.append("")
        records = [item]
        if isinstance(item, Call):
            out.extend(f"// {line}" for line in item.comment)
            records = [item.parts["request"], item.parts["response"]]
        for record in records:
            out.extend(f"// {line}" for line in record.comment)
            out.append(f"struct {record.cpp} {{")
            for f in record.fields:
                out.append(f"  {f.cpp} {f.name};" + (f"  // {f.comment}" if f.comment else ""))
            if record.fields:
                out.append("")
            for f in record.fields:
                test = f"{f.name} != nullptr" if f.kind == "Record" else f"{f.name}.Has()"
                out.append(f"  bool {f.has}() const {{ return {test}; }}")
            out += ["  static const proto::RecordType Type;", "};"]
    return out + ["", "}  // namespace QuillornSprotoType"]


def source(schema):
    out = [f'#include "proto/{schema.name}.sproto.h"', "", "#include <cstddef>", "", '#include "proto/record_type.h"']
    out += ["", "// Every compiler that builds this gives the offset of any member without virtual bases."]
    out += ['#pragma GCC diagnostic ignored "-Winvalid-offsetof"']
    out += ["", "namespace QuillornSprotoType {", "using proto::Kind;"]
    for item in schema.content:
        for record in [item] if isinstance(item, Record) else item.parts.values():
            out += ["", *field_table(record)]
    return out + ["", "}  // namespace QuillornSprotoType"]


def field_table(record):
    out = []
    table = "{}"
    if record.fields:
        table = record.name.replace(".", "_") + "_fields"
        out.append(f"static constexpr proto::FieldType {table}[] = {{")
        for f in record.fields:
            row = f'"{f.name}", {f.tag}, Kind::{f.kind}, offsetof({record.cpp}, {f.name})'
            if f.type not in PLAIN:
                reach = "Pointer" if f.kind == "Record" else "List"
                row += f", &{f.type.replace('.', '::')}::Type, &proto::Inside{reach}<{f.cpp}>"
            out.append(f"    {{{row}}},")
        out.append("};")
    name = "QuillornSprotoType." + record.name.replace(".", "+")
    out.append(f"constinit const proto::RecordType {record.cpp}::Type{{")
    out.append(f'    "{name}", {table}, {record.max_entries}, sizeof({record.cpp}), proto::MakeAny<{record.cpp}>}};')
    return out


def call_table(schemas, calls):
    out = [f'#include "proto/{schema.name}.sproto.h"' for schema in schemas]
    out += ['#include "proto/protocol.h"', "", "namespace proto {", ""]
    out.append("static const Call Table[] = {")
    for call in sorted(calls.values(), key=lambda call: call.tag):
        cpp = f"QuillornSprotoType::{call.name}"
        out.append(f'    {{{call.tag}, "{call.name}", {cpp}::request::Type, {cpp}::response::Type}},')
    return out + ["};", "const std::span<const Call> QuillornProtocol::Calls = Table;", "", "}  // namespace proto"]


def write(path, lines):
    text = "\n".join(lines) + "\n"
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def main():
    out = Path(sys.argv[1])
    records, calls = {}, {}
    names = sys.argv[2:]
    if "--" in names:
        for name in names[: names.index("--")]:
            Schema(Path(name), records, {})
        names = names[names.index("--") + 1 :]
    schemas = [Schema(Path(name), records, calls) for name in names]
    out.mkdir(parents=True, exist_ok=True)
    for schema in schemas:
        write(out / f"{schema.name}.sproto.h", header(schema, bool(calls)))
        write(out / f"{schema.name}.sproto.cpp", source(schema))
    if calls:
        write(out / "records.h", declarations(schemas))
        write(out / "calls.cpp", call_table(schemas, calls))


if __name__ == "__main__":
    main()
