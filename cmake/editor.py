"""editor.py COMMANDS WHERE: writes the command of each source file for editors, whose clangd knows no batches.

COMMANDS is the build's compile_commands.json, which names the batches. The precompiled header is read as text, as another
version of the compiler could not load it.
"""
import json
import pathlib
import re
import sys

commands, where = map(pathlib.Path, sys.argv[1:])
entries = []
for entry in json.loads(commands.read_text()):
    command = entry["command"].replace("-include-pch", "-include").replace(".hxx.pch", ".hxx")
    batch = pathlib.Path(entry["file"])
    sources = re.findall('^#include "(.*)"$', batch.read_text(), re.M) if batch.parent.name == "Unity" else [entry["file"]]
    entries += [entry | {"file": source, "command": command.replace(str(batch), source)} for source in sources]
where.write_text(json.dumps(entries, indent=1))
