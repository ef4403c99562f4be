#!/usr/bin/env python3
"""Fails if a file in Source/ includes a header from a layer that its own layer may not use. Also fails if no file
includes a header of Source/, because that header is then never compiled.

CMakeLists.txt lists the layers and their dependencies: qz_layer(core USES runtime).
"""
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
SOURCE = ROOT / "Source"


def allowed_layers():
    """Returns each layer with all layers that it may include: itself, and its direct and indirect dependencies."""
    allowed = {}
    for name, rest in re.findall(r"(?m)^qz_layer\((\S+?)(\s[^)]*)?\)", (ROOT / "CMakeLists.txt").read_text()):
        uses = re.search(r"USES\s+((?:[a-z]\S*\s*)+)", rest or "")
        allowed[name] = {name}
        for used in uses.group(1).split() if uses else []:
            if used not in allowed:
                sys.exit(f"layers: {name} uses {used}, which isn't listed above it in CMakeLists.txt")
            allowed[name] |= allowed[used]
    return allowed


def included_headers():
    code = [path for folder in ("Benchmarks", "Programs", "Source", "Tests") for path in (ROOT / folder).rglob("*")
            if path.suffix in (".h", ".cpp")]
    return {header for path in code for header in re.findall(r'(?m)^#include "(.+)"', path.read_text(encoding="utf-8"))}


def main():
    allowed = allowed_layers()
    faults = []
    for folder in sorted(p.name for p in SOURCE.iterdir() if p.is_dir()):
        if folder not in allowed:
            faults.append(f"Source/{folder} isn't a layer yet: add qz_layer({folder} …) to CMakeLists.txt")
            continue
        for path in sorted((SOURCE / folder).rglob("*")):
            if path.suffix not in (".h", ".cpp"):
                continue
            for number, line in enumerate(path.read_text(encoding="utf-8").splitlines(), 1):
                include = re.match(r'#include "([^/"]+)/', line)
                if include and include.group(1) not in allowed[folder]:
                    faults.append(f"{path.relative_to(ROOT)}:{number}: {folder} may not include {include.group(1)}")
    included = included_headers() | {f"{folder}/Precompiled.h" for folder in allowed}
    for path in sorted(SOURCE.rglob("*.h")):
        if path.relative_to(SOURCE).as_posix() not in included:
            faults.append(f"{path.relative_to(ROOT)}: nothing includes it, so nothing compiles it. Let a test use it")
    print("\n".join(faults) or "layers: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
