#!/usr/bin/env python3
"""Fails if a named action of the user interface is sent but never handled, or handled but never sent.

The sender and the handler of an action share only its name (Source/screens/ui/actions/UIActionRegistry.h). A button
with a typo in the name does nothing, and no compiler reports it. Code handles actions with `On("name", …)` or a row
`{"name", &Hud::OnName}`, templates with "ClosesOn" or the "Action" of a component. Any other occurrence of the name may
send the action. The two tables list the exceptions and their reasons.

The script also checks other names in the content that only the client knows: the destinations of links and the targets
of hints.
"""
import fnmatch
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
LAYERS = ("screens", "session", "features", "client", "loyalty")

# Actions that are handled, although the game's own screens never send them.
FOR_DESIGNERS = {
    "cancel_popup_queue": "a template can cancel the pending popups",
    "close_pre_zidor_room_select_quickly": "a step of the tutorial can close the list of rooms immediately",
    "club_zidor_fetch_latest": "a template can fetch the clubmates' latest calls; the page does so automatically",
    "DEBUG_almost_complete_quest": "testers can advance by a tenth of the goal instead",
    "DEBUG_cheat_power_up_card_options": "a template can collapse some of the testers' buttons",
    "DEBUG_toggle_targeted_debug_options": "a template can collapse the testers' buttons",
    "download_minigame": "for minigames that aren't installed with the game",
    "drevask_strip_force_camera_zoom_out": "a step of the tutorial can return to the city",
    "drevask_strip_select_adventure": "for a second adventure that replaces the street",
    "econ_eq_show_popup": "a popup in the content can name it as its on_show_event",
    "edit_bet": "for a bet control that expands for editing; the game's own is always expanded",
    "enter_collection_state_from_clubs": "a page of the clubs can open the sticker book above it",
    "event_play_requirement_failed": "a popup can explain why its event isn't open",
    "event_show_voucher_tap_tip": "the page of an event with a lottery can explain its tickets",
    "finish_bet": "for the same control, which then collapses again",
    "full_zoom_out": "for a map that is seen from above",
    "goto_last_casino": "a template can lead to the newest casino",
    "hide_metahud": "a step of the tutorial can hide the HUD",
    "open_dialog": "a template can open a dialog that needs no data",
    "open_main_popup": "the page of an event can lead to its popup",
    "open_season_pass": "the pass has its own button, but a popup has to name an event that opens it",
    "post_game_sticker_book_hide_star_up_taptip": "a button that explains the star can hide its tip",
    "post_game_sticker_book_show_star_up_taptip": "the same button can show the tip; the game's own star needs none",
    "refresh_store_category": "a tab can be restocked immediately; the game first asks whether to spend diamonds",
    "see_more_purchase": "a preview can have its own purchase button; the game uses the confirmation button",
    "select_feedback": "a rating page can open any other page; the game's own pages advance automatically",
    "set_world_nav_enabled": "a step of the tutorial can lock the map",
    "show_delete_apple_account_confirm_popup": "for devices whose store requires it",
    "show_metahud": "the next step can show the HUD again",
    "SHOW_POWERUP_ROLL_RECOVERY_DIALOG": "a dialog that interrupted the choice of powerups can return to it",
    "show_voucher_taptip": "a counter of free entries can explain them",
    "spring_world_nav_to_pos": "for a map that is seen from above",
    "spring_world_nav_to_zoom": "for a map that is seen from above",
    "sticker_collection_changed": "for pages that are swiped",
    "tactical_link_button_clicked": "an offer's popup can open another page",
    "zidor_ftue_hide_pointer": "a step of the tutorial can hide its arrow early",
}

# Actions that are sent, although the game itself never handles them. Steps of the tutorial, popups and content patches
# can wait for them.
TOLD_TO_DESIGNERS = {
    "after_load_finish": "the lobby has loaded",
    "app_state_focus": "the player has returned from another app",
    "bet_level_changed": "the player has changed the bet",
    "director_played": "a timeline with a PlayableDirectorReporter has started",
    "drevask_strip_camera_zoom_in_complete": "the camera has reached a casino",
    "event_popup_done": "the player has closed an event's popup or page",
    "flyover_finished": "the flight over the city has ended",
    "increment_HUD_lp": "the player has received loyalty points; a HUD with a counter can count up",
    "load_iap_product_complete": "the device's store has loaded its prices",
    "pre_zidor_not_enough_chip_after_zidor_game": "the player can't afford the same bet again",
    "publish_social_player_sample": "the player has a new name",
    "refresh_friends_list": "the player's friends have been loaded",
    "set_metahud_roundels_layer": "a HUD with several canvases can show its badges above dialogs",
    "star_event_complete": "a new star was celebrated",
    "wait_for_payment": "the back button does nothing while the player pays",
    "wait_for_video": "the back button does nothing while an advertisement plays",
    "world_nav_zoom_changed": "the zoom of a map that is seen from above has changed",
}

NAME = r'"([A-Za-z]\w+)"'
SENDS = r"\b(?:TriggerAction|TryTriggerAction|Trigger|Try)\("


def read(path):
    """Returns the file without comments, which contain only examples, and with constants replaced by their values."""
    text = re.sub(r'("(?:\\.|[^"\\\n])*")|//[^\n]*', lambda match: match.group(1) or "",
                  path.read_text(encoding="utf-8"))
    constants = dict(re.findall(r'\b(c[A-Z]\w*) = ("\w+")', text))
    text = re.sub(r'\b(c[A-Z]\w*) = "\w+"', r"\1", text)
    return re.sub(r"\bc[A-Z]\w*", lambda match: constants.get(match.group(), match.group()), text)


def names_in(text):
    """Yields each name and its position. If the code concatenates a name, a * stands for the unknown part."""
    for match in re.finditer(NAME + "(?!:)", text):  # a string before a colon is a key
        before, after = text[: match.start()], text[match.end() : match.end() + 5]
        is_end = before.endswith(" + ")
        is_start = before.endswith("starts_with(") or re.match(r"\)? \+ ", after)
        yield match.start(), "*" * is_end + match.group(1) + "*" * bool(is_start)


def answers_in_code(text):
    """Returns the positions of the names that the code handles, either directly or through a lambda that calls `On`.

    Rows whose function takes a number belong to other tables, such as settings.
    """
    own = re.findall(r"auto (\w+) = \[[^;]*?\bOn\(", text)
    listens = re.compile(r"\b(?:" + "|".join(["On", "AddActionListener", *own]) + r")\(")
    places = {match.end() - 1 for call in listens.finditer(text)
              if (match := re.compile(r'[^"{;]*"').match(text, call.end()))}
    if listens.search(text):
        places |= {row.start(1) for row in re.finditer(r'\{\s*("\w+"),\s*(?!\[\]\(float)[&\[]', text)}
    return places


def may_answer(text, place):
    """Returns whether the name is in a list that code may iterate over, or is compared with a received action."""
    before = text[max(0, place - 40) : place]
    return re.search(r"([{,]\s*(\.action = )?|== |\()$", before) and not re.search(SENDS + "$", before)


def answers_in_data(text):
    places = set()
    for several in re.finditer(r'"(?:ClosesOn|ui_action_names|event_names)": *\[[^\]]*\]', text):
        places |= {several.start() + each.start() for each in re.finditer(NAME, several.group())}
    for component in re.finditer(r'"Action": *(?=")', text):
        if "ActionWhenShown" not in text[text.rfind("{", 0, component.start()) : component.start()]:
            places.add(component.end())
    return places


def sent_by_code(text):
    return re.findall(SENDS + NAME, text)


def sent_by_data(text):
    for action in re.finditer(r'"(ActionName|BackAction|Action|on_show_event)": *' + NAME, text):
        component = text[text.rfind("{", 0, action.start()) : text.find("}", action.end())]
        if '"DataAction"' not in component and (action.group(1) != "Action" or "ActionWhenShown" in component):
            yield action.group(2)
    yield from re.findall(r'"Trigger", *\[' + NAME, text)


def found(pattern, folder, kinds=(".cpp", ".json")):
    """Yields each name that the pattern finds in the folder, and its file. A * stands for a part that the code adds."""
    for path in sorted(path for path in (ROOT / folder).rglob("*") if path.suffix in kinds):
        for match in re.finditer(pattern, read(path)):
            yield match.group(1) + "*" * match.group().endswith("+"), path


def faults_of_other_names():
    links = {name for name, _ in found(r'\blinks\.Add\("(\w+)"', "Source/features")}
    links |= {name for name, _ in found(r'\{"(\w+)", &\w+\}', "Source/features/links")}
    targets = {name for name, _ in found(r'"_ftueKey": *"(\w+)"', "Data/screens")}
    targets |= {name for name, _ in found(r'\bFTUETargetId\("(\w+)" \+', "Source/features")}
    for fault, pattern, known in (("no link leads to", r"\binternal://intent/(\w+)", links),
                                  ("no hint can point at", r"\bGetTarget\('(\w+)'\)", targets)):
        for name, path in found(pattern, "Data"):
            if not knows(known, name):
                yield f'{path.relative_to(ROOT)}: {fault} "{name}"'


def knows(names, name):
    return name in names or any(fnmatch.fnmatchcase(each, name) or fnmatch.fnmatchcase(name, each)
                                for each in names if "*" in each + name)


def main():
    answered, sent = {}, {}  # each name, and a file that contains it
    perhaps_answered, perhaps_sent = set(), set()
    nameless = []  # files with a control whose action has no name
    files = [path for layer in LAYERS for path in (ROOT / "Source" / layer).rglob("*")]
    files += (ROOT / "Data").rglob("*.json")
    for path in sorted(path for path in files if path.suffix in (".h", ".cpp", ".json")):
        text, is_data = read(path), path.suffix == ".json"
        answers = answers_in_data(text) if is_data else answers_in_code(text)
        if is_data and re.search(r'"ActionName": *""', text):
            nameless.append(path)
        for place, name in names_in(text):
            if place in answers:
                answered.setdefault(name, path)
                continue
            perhaps_sent.add(name)
            if not is_data and may_answer(text, place):
                perhaps_answered.add(name)
        for name in sent_by_data(text) if is_data else sent_by_code(text):
            sent.setdefault(name, path)

    faults = [f'{path.relative_to(ROOT)}: nothing answers "{name}"' for name, path in sent.items()
              if not knows(answered, name) and not knows(perhaps_answered, name) and name not in TOLD_TO_DESIGNERS]
    faults += [f'{path.relative_to(ROOT)}: nothing sends "{name}"' for name, path in answered.items()
               if not knows(perhaps_sent, name) and name not in FOR_DESIGNERS]
    faults += [f'{path.relative_to(ROOT)}: an "ActionName" is empty' for path in nameless]
    faults += faults_of_other_names()
    faults += [f'Tests/names.py: "{name}" is no longer an exception: remove its line'
               for reasons, others in ((FOR_DESIGNERS, perhaps_sent), (TOLD_TO_DESIGNERS, answered))
               for name in reasons if knows(others, name)]
    print("\n".join(sorted(faults)) or "names: no errors")
    return 1 if faults else 0


if __name__ == "__main__":
    sys.exit(main())
