#pragma once
// The events that the parts of a slot machine send each other. Configurations and scripts refer to events by name, so a
// string with an event's name stands for the same event. Templates store the numbers of events.
//
//     events->DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnSpin"));
//     events->DispatchEvent(ArtEvent::REEL_STARTED, 2);          // "ArtEvent_REEL_STARTED"
//     events->DispatchEvent("LockBetsicle");
#include "slots/Names.h"

namespace ZodaDerira2 {

// Numbered from 0. MODEL_PROCESS_COMEPLETE and MODEL_PROCESS_COMPLETE are different events.
#define QZ_CORE_EVENTS                                                                                                 \
    DEFAULT, VIEW_READY, MODEL_READY, INIT_COMPLETE, INIT_COMPLETE_VIEW_UNLOCK, GET_METADATA, PARSE_STRATEGY_DATA,     \
        PARSED_STRATEGY_DATA, MODEL_PROCESS_COMEPLETE, LOAD_VIEW_ASSETS, LOAD_VIEW_ASSETS_READY, UNLOAD_VIEW_ASSETS,   \
        UNLOAD_VIEW_ASSETS_COMPLETE, LOAD_TRANSITION_ASSETS, LOAD_TRANSITION_ASSETS_READY, UNLOAD_TRANSITION_ASSETS,   \
        UNLOAD_TRANSITION_ASSETS_COMPLETE, PARSE_TRANSITION_STRATEGY_DATA, PARSED_TRANSITION_STRATEGY_DATA,            \
        SPIN_RESULT_RECEIVED, FREE_SPIN_PACKAGE_RECEIVED, SYMBOL_REMAPS_RECEIVED, ON_DESTROY, PAYLINE_WIN,             \
        CHIPS_ACCUMULATED, CHANGE_STATE, CHANGE_STAGE, CHANGE_TRANSITION_STATE, TRANSITION_STATE_INIT_COMPLETE,        \
        TRANSITION_STATE_ENTER_COMPLETE, TRANSITION_STATE_LEAVE_COMPLETE, CHANGE_WAGER, CHANGE_WAGER_ATOMIC,           \
        CHANGE_WAGER_COMPLETE, CHANGE_WAGER_LEVEL_LOCKED, DO_SPIN, SOUND_EVENT, PROGRESSIVE_WIN_TRIGGERED,             \
        PROGRESSIVE_COLLECT_PRESSED, PROGRESSIVE_WIN_CELEBRATION_HIDDEN, SHOW_UI_CONTROLS, HIDE_UI_CONTROLS,           \
        LOCK_UI_CONTROLS, UNLOCK_UI_CONTROLS, HIDDEN_UI_CONTROLS, HIDE_SIDEBAR, SHOW_SIDEBAR, SIDEBAR_HID,             \
        SIDEBAR_SHOWED, ATTACHMENT_REMOVE_ALL, ANALYTICS_LOG_EVENT, PROGRESSIVE_WIN_ROLLUP_BEGIN,                      \
        PROGRESSIVE_WIN_ROLLUP_END, PROGRESSIVE_HIDE_WIN_CELEBRATION, PROGRESSIVE_TIER_CHANGED,                        \
        ADD_TO_SIDEBAR_COLLECTION, LEAVE_GAME, CLEAR_MODEL_DATA, SEND_CHEAT, SEND_TESTCASE, NETWORK_REQUEST_FAILED,    \
        TUTORIAL_STATE_BETMAX, TUTORIAL_STATE_AUTO_SPIN, AUTO_SPIN_DISABLED, REEL_STOPPING, REEL_STOPPED,              \
        INITIAL_RESPIN_TRIGGERED, INITIAL_BONUS_TRIGGERED, SIGHTING_SPIN, START_OUTCOME_SEQUENCE, SET_WAGERS,          \
        SPIN_LOCK, SPIN_UNLOCK, SLIDER_LOCK, BETBOOSTER_SETTIERS, BETBOOSTER_ONTIERSCHANGED,                           \
        BETBOOSTER_ONTIERBETSCHANGED, BETBOOSTER_ONCURRENTTIERCHANGED, BETBOOSTER_ONCURRENTBETCHANGED,                 \
        BETBOOSTER_BROADCASTTIERS, BETBOOSTER_CELEBRATETIER, BETBOOSTER_INFODIALOG_OPEN, MODEL_PROCESS_COMPLETE,       \
        PLAYER_LEVEL_UP, PLAYER_TOURNAMENT_COLLECT, GAME_CONFIG_LOADED, GAME_CONFIG_HANDLED_COMPLETE,                  \
        RESPONSE_BEGIN_DESERIALIZE

// Events to which artists can make objects react. Outside of the C++ code, their names start with "ArtEvent_".
#define QZ_ART_EVENTS                                                                                                  \
    TEST = 0, CUSTOM = 1, REELS_EVENTS_STARTING_MARKER = 100, REEL_STARTED = 101, REEL_STOPPING = 102,                 \
    REEL_STOPPED = 103, REEL_ANTICIPATING = 104, REEL_CUSTOM = 105, REELS_EVENTS_ENDING_MARKER = 106,                  \
    SYMBOL_EVENTS_STARTING_MARKER = 200, PRE_SYMBOL_LANDED = 201, SYMBOL_LANDED = 202, SYMBOL_PAYLINE_ACTIVE = 203,    \
    SYMBOL_PAYLINE_INACTIVE = 204, SYMBOL_CUSTOM = 205, SYMBOL_LANDED_TRIGGERED = 206, SYMBOL_FREESPIN_TRIGGER = 207,  \
    SYMBOL_EVENTS_ENDING_MARKER = 208, SYMBOL_DISPLAYED = 209, BEGIN_SPIN = 300, MID_SPIN = 301, END_SPIN = 302,       \
    RESOLVED_SUBSYMBOL = 303, WINCELEBRATION_EVENTS_STARTING_MARKER = 400, START_WIN_CELEBRATION = 401,                \
    MID_WIN_CELEBRATION = 402, END_WIN_CELEBRATION = 403, CLEANUP_WIN_CELEBRATION = 404,                               \
    WINCELEBRATION_EVENTS_ENDING_MARKER = 405, FREESPIN_TRIGGER = 500, FREESPIN_ENTER = 501, FREESPIN_LEAVE = 502,     \
    AUTOSPIN_ENTER = 600, AUTOSPIN_LEAVE = 601, BUTTON_PRESSED = 700, SLAMSTOP_PRESSED = 701,                          \
    SUBSYMBOL_CELEBRATION = 800, WAGER_CHANGE = 900

enum class CoreEvents : int32_t { QZ_CORE_EVENTS };
enum class ArtEvent : int32_t { QZ_ART_EVENTS };
void Describe(DescriptionOf<CoreEvents>& type);
void Describe(DescriptionOf<ArtEvent>& type);

std::string_view NameOf(CoreEvents event);
std::string_view NameOf(ArtEvent event);

// The name of an event, from an enumerator or a string. It only refers to the string, so don't store it.
struct EventName {
    template<std::convertible_to<std::string_view> T> EventName(const T& text) : text(text) {}
    EventName(CoreEvents event) : text(NameOf(event)) {}
    EventName(ArtEvent event) : text(NameOf(event)) {}
    std::string_view text;
};

} // namespace ZodaDerira2
