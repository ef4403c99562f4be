#pragma once
// Strings that the client needs before any content is loaded: button labels, and errors during startup.
//
//     box.ButtonText = TextOf(BuiltInLocStrings::RETRY);
//
//     LocalizedString::LoadLocFromCSV(french);
//     BuiltInLocStrings::SynchronizeStrings();           // translates the strings that the table contains
#include "core/localization/LocalizedString.h"

// DO(name, English text)
// clang-format off
#define QZ_BUILT_IN_STRINGS(DO) \
    DO(OK, "Ok") \
    DO(OKAY, "Okay") \
    DO(YES, "Yes") \
    DO(NO, "No") \
    DO(RESET, "Reset") \
    DO(RESTART, "Restart") \
    DO(CANCEL, "Cancel") \
    DO(CLOSE, "Close") \
    DO(ERROR, "Error") \
    DO(ERROR_OCCURRED, "An Error Occurred") \
    DO(CONNECTION_FAILED, "Apologies for the disconnection. If you were in a game, you will still receive your rewards.") \
    DO(FILE_COPY_TIMEOUT, "Unknown error occurred attempting to copy streaming data.") \
    DO(DISK_FULL, "Disk Full") \
    DO(FAILED_TO_CONNECT, "Failed to connect to server.\nPlease make sure you have the latest version of the game from the stores installed on this device") \
    DO(FAILED_TO_AUTH_AT_PROVIDER, "Failed to authenticate with provider") \
    DO(FAILED_TO_AUTH_AT_SERVER, "Failed to authenticate with game server") \
    DO(UNSUPPORTED_CLIENT, "This game version is no longer supported.  Please download the latest version from your app store.") \
    DO(BANNED_USER, "Your account has been locked, if you feel this was done in error contact customer service") \
    DO(FAILED_TO_LOAD_PROTODATA, "Failed to load protodata after download") \
    DO(FAILED_TO_DOWNLOAD_PROTODATA, "Failed to download protodata") \
    DO(FAILED_TO_DOWNLOAD, "Unable to download content") \
    DO(FAILED_TO_FETCH_CLIENT_CONFIG, "Failed to download client config") \
    DO(FAILED_TO_CREATE_SESSION, "Failed to create session on game server") \
    DO(FAILED_TO_DOWNLOAD_ASSET_MANIFEST, "Failed to download asset manifest") \
    DO(PROMPT_RECONNECT, "Unable to download game content.  Please make sure you are connected to the internet before trying again") \
    DO(PROMPT_DISK_FULL, "Unable to download game content.  Please clear up some storage space before trying again") \
    DO(PROMPT_UNWRITABLE, "The game can't save anything on this device.  Please give it access to the storage before trying again") \
    DO(PROMPT_NO_ROOM, "There is no room left on this device.  Please clear up some storage space before trying again") \
    DO(PROMPT_UNREADABLE, "The game can't read what it has saved on this device.  Please give it access to the storage before trying again") \
    DO(RETRY, "Retry") \
    DO(EXIT, "Exit") \
    DO(SUPPRESS_POPUPS, "Suppress Popups") \
    DO(ERROR_GENERIC, "Uh oh! Something went wrong! Reset?") \
    DO(ERROR_GENERIC_RESET, "Uh oh! Something went wrong!") \
    DO(GO_TO, "Go To") \
    DO(FAILED_AUTH_NO_MULTIAUTH, "Only one form of authentication is supported.") \
    DO(CANCELLED_AUTH, "Login was cancelled.") \
    DO(FAILED_AUTH_GENERIC, "Login failed.") \
    DO(BUY_DIAMONDS, "Get Diamonds") \
    DO(COST_FREE, "Free") \
    DO(STAR_BONUS_ITEM_NAME, "Star Bonus+") \
    DO(STAR_BONUS_ITEM_DESC, "Increase the Star Bonus to your daily and hourly rewards!") \
    DO(ENABLE, "Enable") \
    DO(SKIP, "Skip") \
    DO(CONTINUE_TO_GAME, "Continue to Game") \
    DO(REQUEST_PERMISSION_AGAIN, "Ask For Permission Again") \
    DO(DISCONNECT, "Disconnect") \
    DO(NETWORK_ERROR, "Network Error") \
    DO(NETWORK_ERROR_PROMPT, "Unable to download game data.  Please make sure you are connected to the internet before trying again") \
    DO(UNABLE_TO_CONNECT, "Unable to connect.") \
    DO(COLLECT, "Collect") \
    DO(DOWNLOAD, "Download") \
    DO(DOWNLOAD_WARNING, "You are not connected to WiFi. Do you want to continue with download?") \
    DO(GO_TO_SHOP, "Go to Shop")
// clang-format on

namespace Brackwen::Client {

struct BuiltInLocStrings {
#define QZ_DECLARE_STRING(NAME, TEXT) static const Qz::Ref<Qz::Core::LocalizedString> NAME;
    QZ_BUILT_IN_STRINGS(QZ_DECLARE_STRING)
#undef QZ_DECLARE_STRING

    static void SynchronizeStrings();
};

} // namespace Brackwen::Client
