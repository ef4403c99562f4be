#!/usr/bin/env python3
"""Follows the README's instructions for playing together exactly: starts the services in a new folder, and a game with
the command that they print. The game must sign in to these services, on a German device.

    Tests/together.py                 tests build/fast, as in the README
    Tests/together.py build/test      tests another build
"""
import os
import re
import subprocess
import sys
import tempfile

PROJECT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
SCRIPT = """
await UI/GlobalPopupLayer/AgeVerificationDialog/Card/Ask/Age
wait 1
tap UI/GlobalPopupLayer/AgeVerificationDialog/Card/Ask/Age
wait 1
tap UI/GlobalPopupLayer/AgeVerificationDialog/Card/Ask/Okay
await UI/LoadingScreenLayer/EarlyLoginDialog/Card/Guest
wait 1
tap UI/LoadingScreenLayer/EarlyLoginDialog/Card/Guest
await UI/FullScreenOverlayLayer/Territory/City/First/Sign/Play
wait 1
read UI/FullScreenOverlayLayer/Territory/City/First
owns
"""


def service_command(folder, build):
    """Returns the README's command that starts the services, without the commands that build them."""
    with open(os.path.join(PROJECT, "README.md")) as readme:
        found = re.search(r"^ {4}cmake .* qz_service && (\S+/qz_service) (\S+)$", readme.read(), re.MULTILINE)
    if not found:
        sys.exit("README.md no longer says how to start the services.")
    return [found[1].replace("build/fast", build), folder]


def main():
    build = sys.argv[1] if len(sys.argv) > 1 else "build/fast"
    device = {key: value for key, value in os.environ.items() if not key.startswith("LC_")} | {"LANG": "de_DE.UTF-8"}
    with tempfile.TemporaryDirectory() as home:
        script = os.path.join(home, "script.txt")
        with open(script, "w") as stream:
            stream.write(SCRIPT)
        with open(os.path.join(home, "heard.txt"), "w+") as heard:
            services = subprocess.Popen(service_command(home + "/town", build), cwd=PROJECT, stdout=subprocess.PIPE,
                                        stderr=heard, text=True)
            try:
                line = services.stdout.readline().strip()
                played = subprocess.run(f"{line} --script {script}", shell=True, env=device, capture_output=True, text=True)
            finally:
                services.terminate()
                requests = services.stdout.read()
            heard.seek(0)
            told = f"{line}\n{played.stdout}{played.stderr}\nOutput of the services:\n{requests}{heard.read()}"
    if played.returncode != 0 or "/game/create_session" not in requests:
        sys.exit(f"The game doesn't sign in with the command that qz_service prints:\n{told}")
    if "Spielen" not in played.stdout.splitlines():
        sys.exit(f"On a German device the game doesn't speak German:\n{told}")
    print("A game found the services as the README says, and spoke German.")


if __name__ == "__main__":
    main()
