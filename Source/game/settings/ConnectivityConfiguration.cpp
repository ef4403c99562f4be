#include "game/settings/ConnectivityConfiguration.h"

#include "content/ProtoDescription.h"
#include "content/patches/ParseEnumerator.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(ZidorGameConnectivityDialogType, None, NoConnection_Lobby, StartFailed_Restart, StartFailed_Lobby,
               LostConnection_Restart, LostConnection_Retry_or_Lobby, LostConnection_Prefab_Retry_or_Lobby)
QZ_ENUMERATION(ZidorGameConnectionCallCatchupStrategy, None, AnimationEnd, AnimationEnd_ForceAudioEnd,
               AnimationEndAndAudioEnd)
QZ_ENUMERATION(ZidorGameConnectionDaubCatchupStrategy, None, DaubHint, AutoDaub)
QZ_ENUMERATION(ConnectionPresentationState, Init, Connected, LostConnection, NoConnection, FoundConnection)

QZ_SERIALIZED_RECORD(ConnectionPresentationStateConfiguration, State, MinimumTime)

// Reads an enumerator by its exact name. Returns the enumerator with the value 0 if the name is unknown.
template<class E> static E ReadEnumerator(const JsonNode& json, std::string_view key, E whenMissing) {
    std::string name;
    if (!json.GetValue(key, name)) return whenMissing;
    return DCC::Shared::ParseEnumerator<E>(name).value_or(E{});
}

void ConnectionPresentationConfiguration::Describe(DescriptionOf<ConnectionPresentationConfiguration>& type) {
    using Self = ConnectionPresentationConfiguration;
    ProtoDescription b(type);
    QZ_EACH(QZ_SERIALIZED_FIELD, CheckConnectionFrequency, StateConfigurations)
}

void ConnectionPresentationConfiguration::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    json.GetValue("connection_check_frequency", CheckConnectionFrequency);
    for (const JsonNode& node : json.GetArrayAsObjects("state_configs")) {
        ConnectionPresentationStateConfiguration state{
            ReadEnumerator(node, "state", ConnectionPresentationState::Init)};
        node.GetValue("time_min", state.MinimumTime);
        StateConfigurations.TryAdd(state.State, state);
    }
}

void ConnectivityConfiguration::Describe(DescriptionOf<ConnectivityConfiguration>& type) {
    using Self = ConnectivityConfiguration;
    ProtoDescription b(type);
    b.Ignored();
    QZ_EACH(QZ_SERIALIZED_FIELD, PreZidorFailDialogType, StartMatchFailDialogType, DuringGameFailDialogType,
            ZidorGameAutoReconnectTimeout, ZidorGameManualReconnectTimeout, ZidorGameExitWaitForEndTimeout,
            ZidorGameBackgroundReconnectTimeout, ZidorGameOfflineAllowPlay, ZidorGameOfflineMaxBallCount,
            ZidorGameOfflineBallTimeout, CallCatchupStrategy, DaubCatchupStrategy, PreZidorCheckConnectionConfig,
            ZidorGameCheckConnectionConfig)
}

void ConnectivityConfiguration::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    JsonNode node;
    if (json.TryGetChild("dialogs", node)) {
        PreZidorFailDialogType = ReadEnumerator(node, "pre_zidor_fail_dialog_type", DialogType::None);
        StartMatchFailDialogType = ReadEnumerator(node, "start_match_fail_dialog_type", DialogType::None);
        DuringGameFailDialogType = ReadEnumerator(node, "during_game_fail_dialog_type", DialogType::None);
    }
    if (json.TryGetChild("timeouts", node)) {
        node.GetValue("auto_reconnect_timeout", ZidorGameAutoReconnectTimeout);
        node.GetValue("manual_reconnect_timeout", ZidorGameManualReconnectTimeout);
        node.GetValue("game_end_exit_timeout", ZidorGameExitWaitForEndTimeout);
        node.GetValue("background_reconnect_timeout", ZidorGameBackgroundReconnectTimeout);
    }
    if (json.TryGetChild("zidor_gameplay", node)) {
        node.GetValue("offline_allow_play", ZidorGameOfflineAllowPlay);
        node.GetValue("offline_max_ball_count", ZidorGameOfflineMaxBallCount);
        node.GetValue("offline_ball_timeout", ZidorGameOfflineBallTimeout);
        CallCatchupStrategy = ReadEnumerator(node, "call_catchup_strategy", CallCatchupStrategy);
        DaubCatchupStrategy = ReadEnumerator(node, "daub_catchup_strategy", DaubCatchupStrategy);
    }
    if (json.TryGetChild("check_connection", node)) {
        PreZidorCheckConnectionConfig = New<ConnectionPresentationConfiguration>();
        PreZidorCheckConnectionConfig->InitFromJsonNode(services, node.GetChild("prebingo_connection"));
        ZidorGameCheckConnectionConfig = New<ConnectionPresentationConfiguration>();
        ZidorGameCheckConnectionConfig->InitFromJsonNode(services, node.GetChild("bingogame_connection"));
    }
}

} // namespace Brackwen::Sim::Proto
