#!/usr/bin/env python3
"""Plays the game in a real window with the mouse, like a new player.

    Tests/window.py                     plays the optimised game, build/fast/bingo
    Tests/window.py build/test/bingo    plays another build

On each display, the window and its title bar must fit on the screen, and a click on "Play" must open London. After the
window has been closed through its title bar, the next start must continue with the same player. The test finds buttons
by their green colour.
"""
import json
import os
import re
import signal
import struct
import subprocess
import sys
import tempfile
import time
import zlib

PROJECT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
DISPLAYS = ((1366, 768), (1920, 1080))
PATIENCE = 300  # maximum seconds for one step, enough for a busy machine
CELL = 4  # distance in pixels between the points that are checked for buttons


class Failure(Exception):
    pass


class Picture:
    """The pixels of a screen, read from the file in which Xvfb stores them (XWD format, 32 bits per pixel)."""

    def __init__(self, file):
        with open(file, "rb") as stream:
            data = stream.read()
        header = struct.unpack(">25I", data[:100])
        self.width, self.height, self.line = header[4], header[5], header[12]
        self.pixels = data[header[0] + header[19] * 12:]

    def is_bright_green(self, x, y):
        at = y * self.line + x * 4
        blue, green, red = self.pixels[at:at + 3]
        return green > 150 and green > red + 50 and green > blue + 50

    def save(self, file):
        rows = bytearray()
        for y in range(self.height):
            row = self.pixels[y * self.line:][:self.width * 4]
            rgb = bytearray(self.width * 3)
            rgb[0::3], rgb[1::3], rgb[2::3] = row[2::4], row[1::4], row[0::4]
            rows += b"\0" + rgb

        def chunk(name, content):
            return struct.pack(">I", len(content)) + name + content + struct.pack(">I", zlib.crc32(name + content))

        with open(file, "wb") as stream:
            stream.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">2I5B", self.width, self.height, 8, 2, 0, 0, 0))
                         + chunk(b"IDAT", zlib.compress(bytes(rows))) + chunk(b"IEND", b""))


def find_button(picture, window):
    """Returns the widest green button in the window as (width, x, y), where x and y are its centre, or None."""
    left, top, width, height = window
    green = {(x, y) for y in range(top, top + height, CELL) for x in range(left, left + width, CELL)
             if picture.is_bright_green(x, y)}
    widest = None
    while green:
        todo = [green.pop()]
        xs, ys = [], []
        while todo:
            x, y = todo.pop()
            xs.append(x)
            ys.append(y)
            for near in ((x - CELL, y), (x + CELL, y), (x, y - CELL), (x, y + CELL)):
                if near in green:
                    green.remove(near)
                    todo.append(near)
        wide, high = max(xs) - min(xs), max(ys) - min(ys)
        if wide > width / 8 and wide > 2 * high and (not widest or wide > widest[0]):
            widest = (wide, (max(xs) + min(xs)) // 2, (max(ys) + min(ys)) // 2)
    return widest


class Display:
    """A virtual screen with a window manager, for one game."""

    def __init__(self, width, height, folder):
        self.size, self.folder = (width, height), folder
        self.processes = []
        self.frames = os.path.join(folder, "Xvfb_screen0")
        ready, tells = os.pipe()
        self.start(["Xvfb", "-displayfd", str(tells), "-fbdir", folder, "-screen", "0", f"{width}x{height}x24"],
                   pass_fds=[tells])
        os.close(tells)
        with os.fdopen(ready) as answer:
            number = answer.readline().strip()
        if not number:
            raise Failure("Xvfb doesn't start.")
        self.environment = {key: value for key, value in os.environ.items()
                            if not key.startswith(("SDL_", "WAYLAND_", "XDG_"))}
        self.environment.update(DISPLAY=":" + number, HOME=folder)
        self.start(["openbox"])
        self.wait("window manager", lambda: "window id" in self.ask("xprop", "-root", "_NET_SUPPORTING_WM_CHECK"))

    def start(self, command, **options):
        options = {"stdout": subprocess.DEVNULL, "stderr": subprocess.DEVNULL} | options
        process = subprocess.Popen(command, env=getattr(self, "environment", None), **options)
        self.processes.append(process)
        return process

    def ask(self, *command):
        return subprocess.run(command, env=self.environment, capture_output=True, text=True).stdout

    def wait(self, what, condition, game=None):
        end = time.monotonic() + PATIENCE
        while time.monotonic() < end:
            found = condition()
            if found:
                return found
            if game and game.poll() is not None:
                raise Failure(f"The game has ended by itself ({game.returncode}) while the test waited for the {what}.")
            time.sleep(0.3)
        raise Failure(f"The test has waited {PATIENCE} seconds for the {what}.")

    def click(self, x, y):
        self.ask("xdotool", "mousemove", str(x), str(y), "click", "1")

    def close(self):
        for process in reversed(self.processes):
            if process.poll() is None:
                process.send_signal(signal.SIGTERM)
            process.wait()


def numbers(text):
    return [int(number) for number in re.findall(r"-?\d+", text)]


def check_place(display, window, frame):
    left, top, width, height = window
    around = (left - frame[0], top - frame[2], left + width + frame[1], top + height + frame[3])
    if frame[2] == 0 or around[0] < 0 or around[1] < 0 or around[2] > display.size[0] or around[3] > display.size[1]:
        raise Failure(f"The window reaches from {around[:2]} to {around[2:]}, with a title bar of {frame[2]} pixels.")


def saved(player):
    """Returns the preferences that the game has saved for its player."""
    file = os.path.join(player, "preferences.json")
    if not os.path.exists(file):
        return {}
    with open(file) as stream:
        return json.load(stream)


def play(display, program, player):
    last_time = saved(player).get("last_saved_session_time")
    with open(os.path.join(display.folder, "output.txt"), "w") as output:
        game = display.start([program, "--player", player], stdout=output, stderr=output)
    name = display.wait("window", lambda: display.ask("xdotool", "search", "--onlyvisible", "--name", "^Bingo$"), game)
    name = name.split()[0]
    frame = display.wait("title bar", lambda: numbers(display.ask("xprop", "-id", name, "_NET_FRAME_EXTENTS")), game)

    def place():
        told = display.ask("xwininfo", "-id", name)
        return tuple(int(re.search(fact + r":\s*(-?\d+)", told)[1])
                     for fact in ("Absolute upper-left X", "Absolute upper-left Y", "Width", "Height"))

    def button():  # the widest button, if it isn't moving; falling snow may cover parts of it
        before = find_button(Picture(display.frames), place())
        time.sleep(0.5)
        now = find_button(Picture(display.frames), place())
        return now if before and now and all(abs(a - b) <= 2 * CELL for a, b in zip(before, now)) else None

    city = display.wait('button "Play" in the city', button, game)
    check_place(display, place(), frame)
    display.click(*city[1:])

    def room_button():  # the room's button is much wider than the city's
        now = button()
        return now and now[0] > 1.3 * city[0]

    display.wait('room of London, after a click on "Play"', room_button, game)

    left, top, width, _ = place()
    display.click(left + width - frame[2] // 2, top - frame[2] // 2)
    display.wait("end, after a click on the title bar's cross", lambda: game.poll() is not None)
    if game.returncode != 0:
        raise Failure(f"The game has ended with {game.returncode}.")
    if saved(player).get("last_saved_session_time") == last_time:
        raise Failure("The game has ended without saving what its player did.")


def play_on(width, height, program, player):
    """Plays on a new display. Returns a value that identifies the player."""
    with tempfile.TemporaryDirectory() as folder:
        display = None
        try:
            display = Display(width, height, folder)
            play(display, program, player)
            return saved(player)["install_timestamp"]
        except Failure as failure:
            print(f"On a display of {width}x{height}: {failure}")
            if display and os.path.exists(display.frames):
                seen = os.path.join(tempfile.gettempdir(), "bingo_window.png")
                Picture(display.frames).save(seen)
                print("Picture of the display:", seen)
            if os.path.exists(folder + "/output.txt"):
                print(open(folder + "/output.txt").read()[-2000:])
            sys.exit(1)
        finally:
            if display:
                display.close()


def main():
    program = os.path.abspath(sys.argv[1] if len(sys.argv) > 1 else os.path.join(PROJECT, "build/fast/bingo"))
    subprocess.run([PROJECT + "/cmake/install", "xvfb", "openbox", "xdotool", "x11-utils"], check=True)
    if not os.path.exists(program):
        sys.exit(f"{program} isn't there: build it first.")
    with tempfile.TemporaryDirectory() as home:
        players = {play_on(width, height, program, home + "/player") for width, height in DISPLAYS}
    if len(players) != 1:
        sys.exit(f"Each start created a new player: {players}")
    print(f"The game was played in a window on {len(DISPLAYS)} displays.")


if __name__ == "__main__":
    main()
