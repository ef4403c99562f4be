#!/usr/bin/env python3
"""Fails if a template isn't formatted. The format keeps lines short, so that diffs show what has changed.

    Tests/templates.py --write      formats all templates
"""
import json
import pathlib
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
WIDTH = 120


def one_line(value):
    return json.dumps(value, ensure_ascii=False)


def format_value(value, indent, before, after):
    """Returns the text of a value. Its lines begin after `indent` spaces, except the first one, which begins after
    `before` characters. The last line leaves room for `after` characters."""
    text = one_line(value)
    if before + len(text) + after <= WIDTH or not isinstance(value, (dict, list)) or not value:
        return text
    inner = " " * (indent + 2)
    is_object = isinstance(value, dict)
    items = [(one_line(key) + ": ", item) for key, item in value.items()] if is_object else [("", i) for i in value]
    lines = ["{ " if is_object else "["]
    used = before + 2
    for number, (key, item) in enumerate(items):
        room = after + 2 if number + 1 == len(items) else 1
        short = key + one_line(item)
        starts = lines[-1] == "{ "
        if not starts and (lines[-1] == "[" or used + 1 + len(short) + room > WIDTH or "\n" in lines[-1]):
            lines.append(inner)
            used, starts = len(inner), True
        lines[-1] += ("" if starts else " ") + key
        used += len(key) + (0 if starts else 1)
        written = format_value(item, indent + 2, used, room)
        lines[-1] += written + ("," if number + 1 < len(items) else "")
        used += len(written) + 1
    return "\n".join(lines) + (" }" if is_object else "]")


def main():
    faults = []
    for path in sorted(ROOT.glob("Data/screens/**/*.json")):
        text = path.read_text(encoding="utf-8")
        formatted = format_value(json.loads(text), 0, 0, 0) + "\n"
        if formatted != text:
            faults.append(f"{path.relative_to(ROOT)} isn't formatted: run Tests/templates.py --write")
            if "--write" in sys.argv:
                path.write_text(formatted, encoding="utf-8")
    if "--write" in sys.argv:
        return 0
    print("\n".join(faults) or "templates: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
