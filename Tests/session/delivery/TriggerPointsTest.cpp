#include "session/delivery/patches/TriggerPoints.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/RecordingSession.h"
#include "content/compiler/ProtoIDGen.h"
#include "content/patches/DCCPatcher.h"
#include "engine/TestWorld.h"
#include "expressions/functions/JsonConversions.h"
#include "game/EventDomains.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "runtime/types/Types.h"
#include "screens/ui/actions/ActionParams.h"
#include "serialization/FreshProcess.h"
#include "serialization/SerializationUtil.h"
#include "server/ContentVersions.h"
#include "session/delivery/patches/SegmentAttributes.h"
#include "session/delivery/patches/SegmentedManifests.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct TriggerPointsTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    Testing::HeadlessClient client{clock};
    const Ref<UIActionRegistry> actions = New<UIActionRegistry>();

    void AddContent(const char* json) {
        const ProtoTypeRegistry types(Types::In("BrackwenSim"));
        DCC::Shared::DCCPatcher patcher;
        patcher.Initialize(New<DCC::Shared::DCCParser>(Server::GetPatchCompilerConfig(), types),
                           client.game.Content.As<ProtoDataStore>()->LoadedData());
        patcher.Apply("v1", {{"file", {"file", "file", json}}});
    }
    void PassTime(int32_t seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        client.main.Pump();
    }
};

TEST_F(TriggerPointsTest, FireInTheirScenesAndNotTooOften) {
    AddContent(R"({"dcc_trigger_points": {
        "lobby": {"point_type": "TriggerPoint_Lobby", "scene": "DrevaskStrip", "interval": 900},
        "return": {"point_type": "TriggerPoint_Force", "ui_action_names": ["dcc_check_application_unpaused"]},
        "other": {"point_type": "TriggerPoint_Other", "ui_action_names": ["loading_screen_hidden"]}}})");
    std::string scene = "DrevaskStrip";
    int32_t runs = 0;
    const auto manager = New<TriggerPointManager>(TriggerPointManager::Services{clock, actions, [&] { return scene; }});
    manager->OnTriggerPointActivated = [&] { ++runs; };
    manager->SetupTriggerPointsFromProto(*client.game.Content);
    EXPECT_EQ(runs, 0);
    actions->TryTriggerAction("loading_screen_hidden");
    EXPECT_EQ(runs, 1);
    actions->TryTriggerAction("loading_screen_hidden");
    PassTime(600);
    EXPECT_EQ(runs, 1);
    PassTime(300);
    EXPECT_EQ(runs, 2);

    // Whenever a trigger point fires, the lobby's interval restarts. If the interval ends during a round, the lobby's
    // trigger point fires when the player is back in the lobby.
    PassTime(600);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{AppStateChange::Unpaused});
    EXPECT_EQ(runs, 3);
    PassTime(600);
    EXPECT_EQ(runs, 3);
    scene = "ZidorRoom";
    PassTime(600);
    EXPECT_EQ(runs, 3);
    scene = "DrevaskStrip";
    PassTime(60);
    EXPECT_EQ(runs, 4);
    manager->ShutDown();
    PassTime(2000);
    EXPECT_EQ(runs, 4);
}

TEST_F(TriggerPointsTest, SegmentAttributesReportThePlayersActions) {
    AddContent(
        R"({"segment_attributes": {"attributes": ["SegCards", "SegChipSpend", "SegDaubs", "SegLevelChange", "?"]}})");
    const Engine::Testing::TestFolder folder;
    client.SignInOffline(folder.path);
    std::vector<std::string> sent;
    client.game.Debug->LocalSimStateRecordGenerated = [&](bool, SimTime, const Ref<ISimCommand>& command) {
        const auto report = command.As<SendUserAttributeCmd>();
        sent.push_back(Format("{0} {1}", report->Type, report->Value));
    };
    const auto reporter = New<SegmentAttributeReporter>(actions, client.game.Commands, RollingOfferServices());
    reporter->Initialize(*client.game.Content);
    reporter->Initialize(*client.game.Content); // as when the player returns to the lobby
    const auto reportsAfter = [&](const std::string& action, const Value& param = {}) {
        actions->TryTriggerAction(action, param);
        for (int32_t frames = 0; frames < 10; ++frames) client.Frame();
        return std::exchange(sent, {});
    };
    const auto bet = New<ProtoZidorBetLevel>();
    bet->BetAmount = 200;
    EXPECT_THAT(reportsAfter("start_zidor_game", StartZidorGameParam{.NumCards = 3, .BetLevel = bet}), IsEmpty());
    EXPECT_THAT(reportsAfter("started_zidor_game"), ElementsAre("DailyCards 3", "ChipSpend 600"));
    EXPECT_THAT(reportsAfter("started_zidor_game"), IsEmpty());
    for (int32_t daubs = 0; daubs < 5; ++daubs) reportsAfter("daub_place_complete");
    EXPECT_THAT(reportsAfter("leaving_zidor_room"), ElementsAre("DailyDaubs 5"));
    EXPECT_THAT(reportsAfter("player_level_up", 7), ElementsAre("PlayerLevel 7"));

    // The server must be able to read every type of value that a report can contain.
    for (const Value& value :
         {Value(4.99f), Value(Dictionary<std::string, Value>{{"steps", std::vector<std::string>{"{}", "{}"}},
                                                             {"end", int64_t{5}}})}) {
        SendUserAttribute(client.game.Commands, UserAttributeType::RollingOffers, value);
        reportsAfter("");
        EXPECT_NO_THROW(client.Await(client.game.Batch->FlushPendingBatchAsync()));
    }
}

TEST_F(TriggerPointsTest, RollingOffersReportThePlayersProgress) {
    const Engine::Testing::TestFolder folder;
    client.SignInOffline(folder.path);
    const auto proto = client.game.Content->GetByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers.ladder"));
    client.sim->Process([&] { client.sim->TacticalOfferManager()->ActivateOffer(proto); });
    Ref<Sim::TacticalOffer> offer;
    for (const auto& [id, tracked] : client.sim->TacticalOfferManager()->TrackedOffers())
        if (tracked->Proto() == proto) offer = tracked;
    ASSERT_TRUE(offer);
    const auto offers = New<RollingOfferManager>(client.game.Sessions, client.player);
    const auto reporter =
        New<SegRollingOffer>(actions, client.game.Commands, RollingOfferServices{client.player, offers});
    std::string sent;
    client.game.Debug->LocalSimStateRecordGenerated = [&](bool, SimTime, const Ref<ISimCommand>& command) {
        sent = Express::GlobalContext::ToJson(command.As<SendUserAttributeCmd>()->Value).ToJson();
    };
    const auto reportAt = [&](int32_t progress) {
        offer->RollingOfferProgress = progress;
        actions->TryTriggerAction("rolling_offer_send_user_attribute", offer);
        for (int32_t frames = 0; frames < 10; ++frames) client.Frame();
        return std::exchange(sent, "");
    };
    EXPECT_THAT(reportAt(0), HasSubstr(Format(R"("RollingOfferItemCount":{0})", proto->Items.size())));
    const std::string step = reportAt(1);
    EXPECT_THAT(step, HasSubstr(R"("RollingOfferProgress":1,"RollingOfferEconEQModifier":["{}"])"));
    EXPECT_THAT(step, Not(HasSubstr("ItemCount")));
    EXPECT_EQ(reportAt(1), "");
    EXPECT_THAT(reportAt(2), HasSubstr(R"("RollingOfferProgress":1)"));
    EXPECT_EQ(offers->GetRollingOfferAttribute(offer->OfferId)->RollingOfferEconEQModifier.size(), 2);
}

// The player has just completed the second step. The server's answer doesn't contain this step yet.
TEST_F(TriggerPointsTest, RollingOffersKeepStepsThatTheServersAnswerLacks) {
    const Engine::Testing::TestFolder folder;
    client.SignInOffline(folder.path);
    client.sim->EventScheduler()->GetActiveEventProtos().at(0)->IsRollingOffer = true;
    const std::string id = RollingOfferIdOf(*client.sim->EventScheduler()->GetActiveRollingOfferScheduledEvent());
    const auto server = New<Testing::RecordingSession>();
    server->rollingOffer = {.EventId = id, .RollingOfferEconEQModifier = {"{}"}, .StartTime = 1};
    PublishGlobal(client.game.Presentation, MetaSessionInstantiated{server});
    const auto offers = New<RollingOfferManager>(client.game.Sessions, client.player);
    offers->SetRollingOfferAttribute({.EventId = id, .RollingOfferEconEQModifier = {"{}", "{}"}}, id);
    client.Await(offers->GetRollingOfferUserAttribute());
    EXPECT_EQ(offers->GetRollingOfferAttribute(id)->RollingOfferEconEQModifier.size(), 2);
}

// The server must be able to read SendUserAttributeCmd, although it never creates this command itself.
TEST(UserAttributesTest, AreReadByTheServer) {
    const auto command = New<SendUserAttributeCmd>();
    command->Value = Dictionary<std::string, Value>{{"EventId", std::string("treasure")},
                                                    {"RollingOfferEconEQModifier", std::vector<std::string>{"{}"}}};
    EXPECT_EQ(
        Serialization::AskFreshProcess("UserAttributesTest.DISABLED_AreReadByTheServer",
                                       Serialization::SerializationUtil::SerializeToBase64(command.As<ISimCommand>())),
        R"({"EventId":"treasure","RollingOfferEconEQModifier":["{}"]})");
}
TEST(UserAttributesTest, DISABLED_AreReadByTheServer) {
    Serialization::AnswerParent([](const std::string& command) {
        const auto read = Serialization::SerializationUtil::DeserializeFromBase64<Ref<ISimCommand>>(command, false);
        return Express::GlobalContext::ToJson(read.As<SendUserAttributeCmd>()->Value).ToJson();
    });
}

TEST(SegmentedManifestsTest, UseSegmentAFirstAndThenB) {
    OfflineManifestDownloader_FakeSegment downloader;
    const DCC::Shared::Manifest a = downloader(true).Result(), b = downloader(false).Result(),
                                c = downloader(false).Result();
    EXPECT_EQ(a.configs.Count(), 26);
    EXPECT_EQ(a.GetSegmentInString(), "A");
    EXPECT_TRUE(b.configs.Contains("quest_manager_daily_segment_B"));
    EXPECT_EQ(b.configs, c.configs);
}

} // namespace
} // namespace Brackwen::Client
