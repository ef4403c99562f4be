#pragma once
// What the client says before it has any content: buttons, and what went wrong on the way into the game.
//
//     box.ButtonText = TextOf(BuiltInLocStrings::RETRY);
//
//     LocalizedString::LoadLocFromCSV(french);
//     BuiltInLocStrings::SynchronizeStrings();           // from here on they are in French, as far as that has them
#include "core/localization/LocalizedString.h"

// DO(name, English text, whether it is translated)
// clang-format off
#define QZ_BUILT_IN_STRINGS(DO) \
    DO(OK, "Ok", true) \
    DO(OKAY, "Okay", false) \
    DO(YES, "Yes", true) \
    DO(NO, "No", true) \
    DO(RESET, "Reset", true) \
    DO(RESTART, "Restart", false) \
    DO(CANCEL, "Cancel", true) \
    DO(CLOSE, "Close", true) \
    DO(ERROR, "Error", true) \
    DO(ERROR_OCCURRED, "An Error Occurred", true) \
    DO(CONNECTION_FAILED, "Apologies for the disconnection. If you were in a game, you will still receive your rewards.", true) \
    DO(FILE_COPY_TIMEOUT, "Unknown error occurred attempting to copy streaming data.", true) \
    DO(DISK_FULL, "Disk Full", true) \
    DO(FAILED_TO_CONNECT, "Failed to connect to server.\nPlease make sure you have the latest version of the game from the stores installed on this device", true) \
    DO(FAILED_TO_AUTH_AT_PROVIDER, "Failed to authenticate with provider", true) \
    DO(FAILED_TO_AUTH_AT_SERVER, "Failed to authenticate with game server", true) \
    DO(UNSUPPORTED_CLIENT, "This game version is no longer supported.  Please download the latest version from your app store.", true) \
    DO(BANNED_USER, "Your account has been locked, if you feel this was done in error contact customer service", true) \
    DO(FAILED_TO_LOAD_PROTODATA, "Failed to load protodata after download", true) \
    DO(FAILED_TO_DOWNLOAD_PROTODATA, "Failed to download protodata", true) \
    DO(FAILED_TO_DOWNLOAD, "Unable to download content", true) \
    DO(FAILED_TO_FETCH_CLIENT_CONFIG, "Failed to download client config", true) \
    DO(FAILED_TO_CREATE_SESSION, "Failed to create session on game server", true) \
    DO(FAILED_TO_DOWNLOAD_ASSET_MANIFEST, "Failed to download asset manifest", true) \
    DO(PROMPT_RECONNECT, "Unable to download game content.  Please make sure you are connected to the internet before trying again", true) \
    DO(PROMPT_DISK_FULL, "Unable to download game content.  Please clear up some storage space before trying again", true) \
    DO(PROMPT_UNWRITABLE, "The game can't save anything on this device.  Please let it use the storage before trying again", false) \
    DO(RETRY, "Retry", true) \
    DO(EXIT, "Exit", true) \
    DO(SUPPRESS_POPUPS, "Suppress Popups", true) \
    DO(ERROR_GENERIC, "Uh oh! Something went wrong! Reset?", true) \
    DO(ERROR_GENERIC_RESET, "Uh oh! Something went wrong!", true) \
    DO(GO_TO, "Go To", true) \
    DO(FAILED_AUTH_NO_MULTIAUTH, "Only one form of authentication is supported.", true) \
    DO(CANCELLED_AUTH, "Login was cancelled.", true) \
    DO(FAILED_AUTH_GENERIC, "Login failed.", true) \
    DO(BUY_DIAMONDS, "Get Diamonds", true) \
    DO(COST_FREE, "Free", true) \
    DO(STAR_BONUS_ITEM_NAME, "Star Bonus+", true) \
    DO(STAR_BONUS_ITEM_DESC, "Increase the Star Bonus to your daily and hourly rewards!", true) \
    DO(ENABLE, "Enable", false) \
    DO(SKIP, "Skip", false) \
    DO(CONTINUE_TO_GAME, "Continue to Game", false) \
    DO(REQUEST_PERMISSION_AGAIN, "Ask For Permission Again", false) \
    DO(DISCONNECT, "Disconnect", false) \
    DO(NETWORK_ERROR, "Network Error", false) \
    DO(NETWORK_ERROR_PROMPT, "Unable to download game data.  Please make sure you are connected to the internet before trying again", false) \
    DO(UNABLE_TO_CONNECT, "Unable to connect.", false) \
    DO(COLLECT, "Collect", true) \
    DO(DOWNLOAD, "Download", true) \
    DO(DOWNLOAD_WARNING, "You are not connected to WiFi. Do you want to continue with download?", true) \
    DO(GO_TO_SHOP, "Go to Shop", false)
// clang-format on

namespace Brackwen::Client {

struct BuiltInLocStrings {
#define QZ_DECLARE_STRING(NAME, TEXT, IS_TRANSLATED) static const Qz::Ref<Qz::Core::LocalizedString> NAME;
    QZ_BUILT_IN_STRINGS(QZ_DECLARE_STRING)
#undef QZ_DECLARE_STRING

    static void SynchronizeStrings();
};

} // namespace Brackwen::Client
