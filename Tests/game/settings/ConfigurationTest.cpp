// Tests parsing, saving and loading the content classes of game/settings and game/downloads.
#include "content/ContentTestWorld.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "game/MetaTypes.h"
#include "game/downloads/DCCTypes.h"
#include "game/downloads/ProtoContentDownload.h"
#include "game/downloads/ProtoDCCTriggerPoints.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "game/settings/ProtoDeepLinkManager.h"
#include "game/settings/ProtoDeviceLevels.h"
#include "game/settings/ProtoNationality.h"
#include "game/settings/ProtoTermsOfService.h"
#include "runtime/time/ManualClock.h"
#include "runtime/types/Types.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ConfigurationTest : testing::Test {
    static void SetUpTestSuite() {
        Express::RegisterExpressionTypes();
        DCC::Shared::RegisterDCCTypes();
        RegisterMetaTypes();
    }

    Ref<ProtoDataRoot> Compile(std::string_view json) {
        const ProtoTypeRegistry types(Types::In("BrackwenSim"));
        ProtoRawData raw;
        AddSource("a", JsonValue::Parse(json).As<JsonObject>(), types, raw);
        testing::internal::CaptureStdout();
        Ref<ProtoDataRoot> root = ProtoDataCompiler({}, types).Compile(raw);
        printed = testing::internal::GetCapturedStdout();
        return root;
    }
    std::string printed;
};

TEST_F(ConfigurationTest, IsStoredWithTheContent) {
    const Ref<ProtoDataRoot> compiled = Compile(R"j({
        "nationality": {"values": [{"name": "a", "icon": "x"}, {"icon": "y"}]},
        "terms_of_service": {"title": "^Terms^", "privacy_policy_weblink": "https://policy"},
        "deep_link_config": {"mappings": {"Store": "OpenStore", "list": []}},
        "device_levels": {"high_end": ["p1", "p2"], "low_end": ["p2", "p3"]},
        "dcc_trigger_points": {"lobby": {"screen": "lobby", "interval": 60, "ui_action_names": ["play"]}},
        "content_download": {
            "initial_download_groups": ["base"],
            "initial_download_status": {
                "status_updates": ["Text(^Downloading^, First([DelaySeconds(1.5), WaitRemoteBytesRemaining(0)]))"],
                "progress_bars": ["Progress(0.5, DelayFrames(2))"]},
            "conditional_downloads": [{"exp": "Sim == null", "download_groups": ["All"]}]}})j");
    ASSERT_TRUE(compiled) << printed;
    const auto root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>());

    const auto nationality = root->GetByID<ProtoNationality>(ProtoIDGen::Of("nationality"));
    ASSERT_EQ(nationality->Values.size(), 2u);
    EXPECT_EQ(nationality->Values[1].name + nationality->Values[1].icon, "ay");
    const auto terms = root->GetByID<ProtoTermsOfService>(ProtoIDGen::Of("terms_of_service"));
    EXPECT_EQ(TextOf(terms->Title), "Terms");
    EXPECT_EQ(terms->PrivacyPolicyWebLinkAddress, "https://policy");
    EXPECT_THAT(root->GetByID<ProtoDeepLinkManager>(ProtoIDGen::Of("deep_link_config"))->Mappings,
                ElementsAre(std::pair("store", "openstore")));
    const auto trigger = root->GetByID<ProtoDCCTriggerPoints>(ProtoIDGen::Of("dcc_trigger_points.lobby"));
    EXPECT_THAT(trigger->actionNames, ElementsAre("play"));

    const auto levels = root->GetByID<ProtoDeviceLevels>(ProtoIDGen::Of("device_levels"));
    using enum ProtoDeviceLevels::Level;
    EXPECT_EQ(levels->GetDeviceLevel("p2"), High);
    EXPECT_EQ(levels->GetDeviceLevel("p3"), Low);
    EXPECT_EQ(levels->GetDeviceLevel("p4"), Medium);

    const auto download = root->GetByID<ProtoContentDownload>(ProtoIDGen::Of("content_download"));
    EXPECT_TRUE(download->ConditionalDownloads().at(0)->ShouldDownload(New<DownloadConditionContext>(nullptr)));
    ManualClock clock;
    const auto context = New<DownloadContext>(clock);
    const auto [text, next] = download->InitialDownloadStatus()->StatusUpdates().at(0)->Evaluate(context);
    EXPECT_EQ(TextOf(text), "Downloading");
    clock.Advance(TimeSpan::FromSeconds(2));
    EXPECT_TRUE(next->ShouldUpdate(*context));
    const auto [progress, after] = download->InitialDownloadStatus()->ProgressBars().at(0)->Evaluate(context);
    EXPECT_EQ(progress, FixedPointNumber::OneHalf);
    EXPECT_FALSE(after->ShouldUpdate(*context));
}

TEST_F(ConfigurationTest, ReportsInvalidSettings) {
    EXPECT_FALSE(Compile(R"j({
        "device_levels": {"high_end": []},
        "content_download": {
            "initial_download_groups": ["base", ""],
            "download_status": {"status_updates": ["Text(^a^, Next())", {}]},
            "conditional_downloads": [{"download_groups": ["a"]}, {"exp": "true"},
                                      {"exp": "true", "download_groups": ["a", ""]}]
}
})j"));
    for (const char* error : {
             "device_levels: low_end does not contain an array of strings",
             "content_download: download group cannot be null or empty",
             "content_download: status_update[1]: expression failed to parse",
             "content_download: conditional download must have a conditional expression",
             "content_download: conditional download must specify download groups",
         })
        EXPECT_THAT(printed, HasSubstr(error));
}

struct ConnectivityConfigurationTest : testing::Test {
    Ref<ConnectivityConfiguration> Read(std::string_view json) {
        const auto content = New<TestContent>();
        RecordedErrors errors;
        ProtoParsingServices services(errors, nullptr, *content);
        const JsonValue document = JsonValue::Parse(json);
        auto configuration = New<ConnectivityConfiguration>();
        configuration->InitFromJsonNode(services, JsonNode(document, "connectivity"));
        return configuration;
    }
};

TEST_F(ConnectivityConfigurationTest, DialogDefaultsApplyOnlyWithoutADialogsSection) {
    using enum ZidorGameConnectivityDialogType;
    const auto plain = Read("{}"), empty = Read(R"({"dialogs": {}})");
    EXPECT_EQ(plain->StartMatchFailDialogType, StartFailed_Lobby);
    EXPECT_EQ(plain->DuringGameFailDialogType, LostConnection_Restart);
    EXPECT_EQ(empty->StartMatchFailDialogType, None);
    EXPECT_EQ(empty->DuringGameFailDialogType, None);
}

TEST_F(ConnectivityConfigurationTest, StrategyNamesAreCaseSensitive) {
    using enum ZidorGameConnectionCallCatchupStrategy;
    for (const auto& [json, strategy] :
         {std::pair(R"({"zidor_gameplay": {}})", AnimationEndAndAudioEnd),
          {R"({"zidor_gameplay": {"call_catchup_strategy": "AnimationEnd"}})", AnimationEnd},
          {R"({"zidor_gameplay": {"call_catchup_strategy": "animationend"}})", None},
          {R"({"zidor_gameplay": {"call_catchup_strategy": "2"}})", AnimationEnd_ForceAudioEnd}})
        EXPECT_EQ(Read(json)->CallCatchupStrategy, strategy) << json;
}

TEST_F(ConnectivityConfigurationTest, FirstConfigurationOfAStateIsUsed) {
    EXPECT_FALSE(Read("{}")->PreZidorCheckConnectionConfig);
    const auto configuration = Read(R"({"check_connection": {"bingogame_connection": {
        "connection_check_frequency": 7,
        "state_configs": [{"state": "LostConnection", "time_min": 5}, {"state": "LostConnection", "time_min": 6}]}}})");
    EXPECT_EQ(configuration->PreZidorCheckConnectionConfig->CheckConnectionFrequency, 0);
    EXPECT_EQ(configuration->ZidorGameCheckConnectionConfig->CheckConnectionFrequency, 7);
    const auto& states = configuration->ZidorGameCheckConnectionConfig->StateConfigurations;
    EXPECT_EQ(states.At(ConnectionPresentationState::LostConnection).MinimumTime, 5);
}

} // namespace
} // namespace Brackwen::Sim::Proto
