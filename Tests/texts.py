#!/usr/bin/env python3
"""Fails if the code shows a text that is missing from the content. The player would see an empty label.

The code refers to texts by their names in Source/game/HardCodedStrings.h. Texts that no code uses yet may be missing.
"""
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
NAMES = ROOT / "Source/game/HardCodedStrings.h"


def read_all(folder, *suffixes):
    files = sorted(p for p in (ROOT / folder).rglob("*") if p.suffix in suffixes and p != NAMES)
    return "\n".join(p.read_text(encoding="utf-8") for p in files)


def main():
    texts = re.findall(r'int32_t (\w+) =\s*ProtoIDGen::Of\("strings\.([^"]+)"\)', NAMES.read_text(encoding="utf-8"))
    used = set(re.findall(r"\bStrings::(\w+)", read_all("Source", ".h", ".cpp")))
    written = set(re.findall(r'"(\w+)"\s*:', read_all("Data/content", ".json")))
    faults = [f'Data/content: "strings" lacks "{key}", which code shows' for name, key in texts
              if name in used and key not in written]
    print("\n".join(faults) or "texts: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
