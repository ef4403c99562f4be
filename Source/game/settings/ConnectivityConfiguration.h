#pragma once
// Client settings for a lost connection to a bingo room: which dialogs to show, how long to wait, whether the game
// continues offline, and how to present the connection state. Times are in milliseconds.
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Sim::Proto {

enum class ZidorGameConnectivityDialogType : int32_t {
    None,
    NoConnection_Lobby,
    StartFailed_Restart,
    StartFailed_Lobby,
    LostConnection_Restart,
    LostConnection_Retry_or_Lobby,
    LostConnection_Prefab_Retry_or_Lobby
};
enum class ZidorGameConnectionCallCatchupStrategy : int32_t {
    None,
    AnimationEnd,
    AnimationEnd_ForceAudioEnd,
    AnimationEndAndAudioEnd
};
enum class ZidorGameConnectionDaubCatchupStrategy : int32_t { None, DaubHint, AutoDaub };
enum class ConnectionPresentationState : int32_t { Init, Connected, LostConnection, NoConnection, FoundConnection };

void Describe(DescriptionOf<ZidorGameConnectivityDialogType>& type);
void Describe(DescriptionOf<ZidorGameConnectionCallCatchupStrategy>& type);
void Describe(DescriptionOf<ZidorGameConnectionDaubCatchupStrategy>& type);
void Describe(DescriptionOf<ConnectionPresentationState>& type);

struct ConnectionPresentationStateConfiguration {
    ConnectionPresentationState State = ConnectionPresentationState::Init;
    int32_t MinimumTime = 0;

    static void Describe(DescriptionOf<ConnectionPresentationStateConfiguration>& type);
};

class ConnectionPresentationConfiguration : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ConnectionPresentationConfiguration>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t CheckConnectionFrequency = 0;
    Dictionary<ConnectionPresentationState, ConnectionPresentationStateConfiguration> StateConfigurations;
};

class ConnectivityConfiguration : public ProtoObject {
public:
    using DialogType = ZidorGameConnectivityDialogType;

    static void Describe(DescriptionOf<ConnectivityConfiguration>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    DialogType PreZidorFailDialogType = DialogType::None;
    DialogType StartMatchFailDialogType = DialogType::StartFailed_Lobby;
    DialogType DuringGameFailDialogType = DialogType::LostConnection_Restart;

    int32_t ZidorGameAutoReconnectTimeout = 1000;
    int32_t ZidorGameManualReconnectTimeout = 3000;
    int32_t ZidorGameExitWaitForEndTimeout = 3000;
    int32_t ZidorGameBackgroundReconnectTimeout = 1000;

    bool ZidorGameOfflineAllowPlay = true;
    int32_t ZidorGameOfflineMaxBallCount = 5;
    int32_t ZidorGameOfflineBallTimeout = 4000;
    ZidorGameConnectionCallCatchupStrategy CallCatchupStrategy =
        ZidorGameConnectionCallCatchupStrategy::AnimationEndAndAudioEnd;
    ZidorGameConnectionDaubCatchupStrategy DaubCatchupStrategy = ZidorGameConnectionDaubCatchupStrategy::DaubHint;

    // Null if the content doesn't define connection checks.
    Ref<ConnectionPresentationConfiguration> PreZidorCheckConnectionConfig, ZidorGameCheckConnectionConfig;
};

} // namespace Brackwen::Sim::Proto
