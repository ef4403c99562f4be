#pragma once
// Client settings that depend on the configuration and on the device's preferences. Also defines the keys under which
// the client's features store their own preferences.
//
//     config->ConnectionMode == SessionConnectionMode::Offline
//     preferences->GetInt(EnginePrefsDrivenConfig::cHasAcceptedTermsOfService_PrefKey)
#include "content/Names.h"
#include "core/config/QzConfig.h"
#include "engine/device/Preferences.h"

namespace Brackwen::Client {

using Config::QzConfig;
using Engine::Preferences;

enum class SessionConnectionMode : int32_t { Online, Offline };

class EnginePrefsDrivenConfig final : public Object {
public:
    EnginePrefsDrivenConfig(const QzConfig& config, Preferences& preferences);

    // Returns the connection mode that this device has stored for this version of the game. If none is stored, or the
    // configuration forces a mode, returns the configured mode and stores it.
    static SessionConnectionMode SelectConnectionMode(const QzConfig& config, Preferences& preferences);

    const bool EnableTelemetryLogging, EnableRemoteTelemetryLogging;
    const SessionConnectionMode ConnectionMode;

    // Returns false if the game needs a network connection and the device has none. Offline games, and servers on the
    // same machine, don't need a connection.
    bool HasRequiredNetwork() const;

    static constexpr const char* cChatViewedTime = "chat_viewed_time";
    static constexpr const char* cSessionConnectionMode_PrefKey = "session_connection_mode";
    static constexpr const char* cSessionConnectionModeVersion_PrefKey = "session_connection_mode_version";
    static constexpr const char* cOfflineEventSchedule_PrefKey = "vintrel_session_offline_event_schedule";
    static constexpr const char* cHasAcceptedEarlyTermsOfService_PrefKey = "has_accepted_early_terms_of_service";
    static constexpr const char* cHasAcceptedTermsOfService_PrefKey = "has_accepted_terms_of_service";
    static constexpr const char* cConfirmedAge_PrefKey = "confirmed_age";
    static constexpr const char* cConfirmedAgeAttempts_PrefKey = "confirmed_age_attempts";
    static constexpr const char* cHasSeenPowerupsPaytable_PrefKey = "has_seen_powerups_paytable";
    static constexpr const char* cHasSeenPrebingoPaytable_PrefKey = "has_seen_prebingo_paytable";
    static constexpr const char* cHasSeenStarBonusInfoDialog_PrefKey = "has_seen_star_bonus_info_dialog";
    static constexpr const char* cAccountLoginCredentials_PrefKey = "account_login_credentials";
    static constexpr const char* cHasDismissedEarlyLogin_PrefKey = "has_dismissed_early_login";
    static constexpr const char* cConsentGDPR_PrefKey = "consented_GDPR";
    static constexpr const char* cConsentATT_PrefKey = "consented_ATT";
    static constexpr const char* cLastPlayedBuildingIndex = "building_pad_index";
    static constexpr const char* cHighlightedBuildingIndex = "highlighted_building_index";
    static constexpr const char* cDebugLoadDelay = "debug_load_delay";
    static constexpr const char* cLastBetLevelIndexPrefix = "last_bet_level_";
    static std::string LastBetLevelIndexPlayerPref(std::string_view adventurePointName) { // one key per casino
        return cLastBetLevelIndexPrefix + std::string(adventurePointName);
    }
    static constexpr const char* cLastZidorRoomSelected_PrefKey = "last_zidor_room_selected_";
    static constexpr const char* cRoomSelectionSavedThisSession_PrefKey = "room_selection_saved_this_session";
    static constexpr const char* cLastSavedSessionTime_PrefKey = "last_saved_session_time"; // ticks, as a string
    static constexpr const char* cTabletMode_PrefKeyEnd = "_tabletMode";   // suffix after the game's "bundleIdentifier"
    static constexpr const char* cVibration_PrefKeyEnd = "_vibrationMode"; // also a suffix after "bundleIdentifier"
    static constexpr const char* cZidorGameFailedToStart_PrefKey = "zidor_game_failed_to_start_match";
    static constexpr const char* HasSeenNewSeasonTooltip = "has_seen_new_season_tooltip";
    static constexpr const char* CurrentMileStoneHasAnimationActive = "current_milestone_has_animation_active";
    static constexpr const char* CurrentZidorPassEventId = "current_zidor_pass_event_id";
    static constexpr const char* TriggerOfferPassPopupTimeStamp = "trigger_offer_pass_popup_timestamp";

private:
    const bool _needsNetwork;
};

} // namespace Brackwen::Client
