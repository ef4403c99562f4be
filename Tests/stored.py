#!/usr/bin/env python3
"""Fails if a member of a command or of the player's state isn't stored.

The game itself hardly shows this. A command's member then never reaches the server, and any other member is lost when
the state is loaded again, which the server does for each request.
"""
import collections
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent

# The macros that describe a class by a list of its stored members.
MACROS = "QZ_COMMAND|QZ_SIM_COMMAND|QZ_SERIALIZED_RECORD|NESTED_RECORD|ROOM_RECORD|OPERATION|CONNECTION_MESSAGE"

# Members that aren't stored on purpose. Events, whose names begin with "_on", need no entry.
NOT_STORED = {
    "Character": "Health",
    "EndOfGameMessage": "MessageID Discarded",
    "FriendsListReceivedCmd": "FriendsList",
    "MetaSimulation": "IsPayingAwards _host _telemetryListener _mailSystem",
    "PlayerConfigHashes": "_data",
    "StateData": "ForcedRemainingBingos",
    "ZidorRoomSim": "InitiateCommands _lastBingoTime _botManager _playerStates _roomData _listeners _mutex",
    "ZidorSim": "_connection _publishedRoundStart _publishedRoundPlayed",
}


def read(path):
    """Returns the code without comments, and with each declaration on one line."""
    return re.sub(r"([^;{}:\n])\n +", r"\1 ", re.sub(r" *//.*", "", path.read_text(encoding="utf-8")))


def members(body, indent):
    """Yields the names of a class's variables, whose lines are indented by four spaces more than the class."""
    for line in re.findall(rf"(?m)^{indent}    (?!using|static|friend|class|struct|enum)(\w.*);", body):
        for _ in range(4):  # removes initial values and the arguments of templates, which may be nested
            line = re.sub(r"<[^<>]*>|\{[^{}]*\}| = [^,<>{}]*", "", line)
        if variables := re.fullmatch(r"(?:mutable |const )*[\w:]+[ *&]+(\w+(?:, \w+)*)", line):
            yield from variables.group(1).split(", ")


def main():
    classes, descriptions = {}, collections.defaultdict(str)  # by folder and name
    for path in sorted((ROOT / "Source/game").rglob("*.*")):
        text = read(path)
        for indent, name, body in re.findall(r"(?ms)^( *)(?:class|struct) (\w+)\b[^;{\n]*\{\n(?=(.*?)^\1\})", text):
            if f"DescriptionOf<{name}>" in body:
                classes[path.parent, name] = path.relative_to(ROOT), members(body, indent)
        for name, body in re.findall(r"(?ms)^void (?:\w+::)*(\w+)::Describe\w*\(DescriptionOf<.*?\{\n(.*?)^\}", text):
            descriptions[path.parent, name] += body
        for name, fields in re.findall(rf"(?m)^(?:{MACROS})\((\w+)([^)]*)\)", text):
            descriptions[path.parent, name] += "SerializedField" + fields

    faults = []
    for (folder, name), (path, variables) in classes.items():
        description = "".join(descriptions[each, name] for each in (folder, *folder.parents))
        if "ProtoDescription" in description or not re.search("SerializedField|SERIALIZED_FIELD", description):
            continue  # content, or a class that isn't stored
        known = re.findall(r"\w+", description) + NOT_STORED.get(name, "").split()
        faults += [f"{path}: {name}::{each} isn't stored. Add it to the class's description, or to NOT_STORED in "
                   "Tests/stored.py" for each in variables if each not in known and not each.startswith("_on")]
    print("\n".join(faults) or "stored: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
