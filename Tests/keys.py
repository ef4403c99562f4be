#!/usr/bin/env python3
"""Fails if a template binds an element to data that doesn't exist. The element would stay empty, without an error.

The game looks up keys such as "Settings.PlayerName" by name at run time, and their data may arrive later. The game
therefore can't distinguish a typo from data that hasn't arrived yet. This check requires that each part of a key is a
name in the code.
"""
import json
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
KEYS = {"DataKey", "DataKeys", "Key", "relativeKey", "_formattingRoots"}


def words_of_code():
    words = set()
    for path in (ROOT / "Source").rglob("*"):
        if path.suffix in (".h", ".cpp"):
            text = re.sub(r"(//|#include)[^\n]*", "", path.read_text(encoding="utf-8"))
            words |= set(re.findall(r"[A-Za-z_]\w*", text))
    return words


def keys_in(node, name=None):
    if isinstance(node, dict):
        for key, value in node.items():
            yield from keys_in(value, key)
    elif isinstance(node, list):
        for value in node:
            yield from keys_in(value, name)
    elif isinstance(node, str) and name in KEYS:
        yield node


def main():
    words = words_of_code()
    faults = []
    for path in sorted((ROOT / "Data/screens").rglob("*.json")):
        try:
            screen = json.loads(path.read_text(encoding="utf-8"))
        except json.JSONDecodeError as slip:
            sys.exit(f"{path.relative_to(ROOT)}: {slip}")
        for key in keys_in(screen):
            unknown = [part for part in re.findall(r"[A-Za-z_]\w*", key) if part not in words]
            if unknown:
                faults.append(f'{path.relative_to(ROOT)}: the code has no "{unknown[0]}", a part of the key "{key}"')
    print("\n".join(faults) or "keys: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
