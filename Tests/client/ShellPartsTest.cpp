#include "SharedManualClock.h"
#include "client/fixtures/ClientFixtures.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/audio/AudioEvents.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/navigation/Synchronizer.h"
#include "session/diagnostics/ExceptionReports.h"

using Qz::DeferredClient::Testing::Log;
using Qz::Engine::Testing::TestFolder;
using testing::ElementsAre;

namespace Brackwen::Client {

TEST(BuiltInLocStringsTest, AreTranslatedIfTheTableHasThem) {
    LocalizedString::Table().Clear();
    LocalizedString::LoadLocFromCSV("\"" + std::to_string(BuiltInLocStrings::RETRY->ID()) + "\",\"Réessayer\"\n\"" +
                                    std::to_string(BuiltInLocStrings::OKAY->ID()) + "\",\"Bien\"\n");
    BuiltInLocStrings::SynchronizeStrings();
    EXPECT_EQ(TextOf(BuiltInLocStrings::RETRY), "Réessayer");
    EXPECT_EQ(TextOf(BuiltInLocStrings::OKAY), "Bien");
    EXPECT_EQ(TextOf(BuiltInLocStrings::EXIT), "Exit");
    LocalizedString::Table().Clear();
    LocalizedString::LoadLocFromCSV("\"" + std::to_string(BuiltInLocStrings::RETRY->ID()) + "\",\"Retry\"\n\"" +
                                    std::to_string(BuiltInLocStrings::OKAY->ID()) + "\",\"Okay\"\n");
    BuiltInLocStrings::SynchronizeStrings();
}

TEST(EnginePrefsDrivenConfigTest, KeepsTheConnectionModeUntilTheNextVersion) {
    const TestFolder folder;
    ManualClock clock;
    SynchronizationContext mainThread;
    const auto preferences = New<Preferences>(folder.path + "preferences.json", clock, mainThread);
    const auto select = [&](const std::string& server, const std::string& version) {
        const auto config =
            QzConfig::CreateFromJson(R"({"opt_server": ")" + server + R"(", "bundleVersion": ")" + version + "\"}");
        return EnginePrefsDrivenConfig(*config, *preferences).ConnectionMode;
    };
    EXPECT_EQ(select("remote", "1"), SessionConnectionMode::Online);
    EXPECT_EQ(select("local", "1"), SessionConnectionMode::Online)
        << "the first mode chosen for a version must be kept";
    EXPECT_EQ(select("force_local", "1"), SessionConnectionMode::Offline);
    EXPECT_EQ(select("remote", "1"), SessionConnectionMode::Offline);
    EXPECT_EQ(select("remote", "2"), SessionConnectionMode::Online);
}

TEST(SynchronizerTest, CallsBackOnceAfterTheExpectedTriggers) {
    const DeferredClient::Testing::LogWatch log;
    const auto synchronizer = New<Synchronizer>();
    int calls = 0;
    synchronizer->RegisterSyncEvent(
        "ready", [&] { ++calls; }, 2);
    synchronizer->RegisterSyncEvent(
        "ready", [&] { calls += 10; }, 1);
    synchronizer->TriggerSyncEvent("ready");
    EXPECT_EQ(calls, 0);
    synchronizer->TriggerSyncEvent("ready", 5);
    synchronizer->TriggerSyncEvent("ready");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(log.Messages().size(), 2u);
}

TEST(QzAudioManagerTest, RestoresVolumesWhenUnmutedAndCountsBankLoads) {
    SynchronizationContext mainThread;
    const auto events = New<Engine::AudioEvents>(mainThread);
    const auto audio = New<QzAudioManager>(events);
    audio->SetMusicVolume(0.8f);
    audio->MuteMusic(true);
    audio->SetMusicVolume(0.5f);
    audio->MuteAll(true);
    EXPECT_EQ(events->GetParameter("SoundVolume"), 0);
    audio->MuteAll(false);
    EXPECT_EQ(events->GetParameter("MusicVolume"), 0.8f);
    EXPECT_EQ(events->GetParameter("SoundVolume"), 1);

    audio->LoadBank("common");
    audio->LoadBankAsync("common.bnk");
    audio->UnloadBank("common");
    EXPECT_TRUE(audio->HasBank("common"));
    audio->UnloadBank("common");
    EXPECT_FALSE(audio->HasBank("common"));
}

namespace {

class Telemetry final : public Object, public IClientTelemetry {
public:
    void StartupTiming(const std::string&, TimeSpan) override {}
    void DailyRetention(int32_t) override {}
    void Performance(const std::string&, const Fields&) override {}
    void ClientException(const std::string& message, const std::string&, bool wasShown, const std::string&,
                         const std::string& version, const std::string& occurredAt) override {
        heard.push_back(message + (wasShown ? " shown " : " ") + version + " " + occurredAt);
    }
    bool IsNetworkGood() const override { return isGood; }
    void Flush() override {}
    Log heard;
    bool isGood = false;
};

// Records the exception reports that it receives. Tests answer a report by calling its function in `sent`.
class Session final : public Object, public IMetaServerSession {
public:
    const MetaSessionConfiguration& Configuration() const override { return _configuration; }
    const AuthenticationData& AuthData() const override { return _authentication; }
    DateTime GetSessionStartTime() const override { return {}; }
    bool ShouldSendException(const std::string& trace) const override { return !sent.contains(trace); }
    void SendClientException(std::string, std::string trace, bool, std::function<void(bool)> answer) override {
        sent[trace] = std::move(answer);
    }
    void SendDebugInfo(Dictionary<std::string, std::string>) override {}
    Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest) override { return {}; }
    Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest) override { return {}; }
    Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t>) override { return {}; }
    Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType, std::string) override { return {}; }
    Task<int32_t> SendChatMessage(Dictionary<std::string, std::string>) override { return CompletedTask(0); }
    Task<std::optional<std::string>> GetUserZidorPassData(std::string, std::string) override { return {}; }
    Task<bool> RequestCheatResetMileStone(std::string, int64_t) override { return {}; }
    Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string) override { return {}; }
    Task<> UploadSimCommandsAsync(SimCommandBatch) override { return CompletedTask(); }
    Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch, FetchRequests) override { return {}; }
    Task<FetchedValues> Fetch(FetchRequests, FetchOption) override { return {}; }
    void SetAccessToken(std::string) override {}

    std::map<std::string, std::function<void(bool)>> sent;

private:
    MetaSessionConfiguration _configuration;
    AuthenticationData _authentication;
};

} // namespace

TEST(ExceptionReportsTest, AreKeptUntilTheyAreDelivered) {
    const TestFolder folder;
    SynchronizationContext mainThread;
    const auto clock = New<SharedManualClock>();
    const auto telemetry = New<Telemetry>();
    const auto presentation = New<DirectEventDispatcher>();
    const auto services = New<Container>();
    services->AddInstance<IClock>(clock);
    services->AddInstance<IClientTelemetry>(telemetry);
    services->AddInstance(New<MetaSessionProvider>(presentation, true));
    services->AddInstance(QzConfig::CreateFromJson(R"({"bundleVersion": "7"})"));
    services->AddInstance(New<Preferences>(folder.path + "preferences.json", *clock, mainThread));
    const auto reports = New<ExceptionReports>(*services);

    reports->Report("early", "trace 1", true);
    reports->Report("early", "trace 1", true);
    EXPECT_THAT(std::exchange(telemetry->heard, {}), ElementsAre("early shown 7 "));

    const auto session = New<Session>();
    PublishGlobal(presentation, MetaSessionCreated{session});
    clock->Advance(TimeSpan::FromMilliseconds(5));
    reports->SendPending();
    reports->Report("late", "trace 2", false);
    session->sent["trace 1"](true);
    reports->Resend();
    EXPECT_TRUE(telemetry->heard.empty()) << "nothing may be resent while an answer is pending";

    session->sent["trace 2"](false);
    const auto afterRestart = New<ExceptionReports>(*services);
    afterRestart->Resend();
    telemetry->isGood = true;
    clock->Advance(TimeSpan::FromSeconds(19));
    afterRestart->Resend();
    EXPECT_TRUE(telemetry->heard.empty()) << "after a bad connection, the next attempt must wait for 20 seconds";
    clock->Advance(TimeSpan::FromSeconds(1));
    afterRestart->Resend();
    EXPECT_THAT(telemetry->heard, ElementsAre("late 7 6"));
    EXPECT_EQ(services->Resolve<Preferences>()->GetText("ClientExceptionPersistenceBuffer"), "");
}

} // namespace Brackwen::Client
