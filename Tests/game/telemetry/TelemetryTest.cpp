#include "game/MetaWorld.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/store/Shop.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/telemetry/StoreTelemetry.h"
#include "game/telemetry/TelemetryChain.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

// Collects the records sent to each of the two backends.
struct TelemetryTest : testing::Test {
    struct Stream {
        Ref<DelegateTelemetryReceiver> receiver = New<DelegateTelemetryReceiver>();
        std::vector<Ref<TelemetryEvent>> records;
        Stream() {
            receiver->AddOnTelemetryEvent([this](const Ref<TelemetryEvent>& record) { records.push_back(record); });
        }
        const JsonObject& Details() const { return records.back()->AdditionalDetails; }
    };

    MetaWorld world{CompiledGameContent().root};
    Stream publisher, stats;
    const Ref<TelemetryReceiver> chain = MakeTelemetryChain({.Store = [this] { return world.store; },
                                                             .Content = CompiledGameContent().root,
                                                             .Publisher = publisher.receiver,
                                                             .Stats = stats.receiver});

    Ref<MetaSimulation> CreatePlayer() {
        world.builder =
            New<MetaSimBuilder>(world.content, world.NewTimePolicy(), MetaSimulation::Host{world.store, chain});
        const Ref<MetaSimulation> sim = world.NewPlayer(7);
        world.player->SetSim(sim);
        world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        world.store->Save<LinkIdManager>(LinkIdManager::PID(), New<LinkIdManager>());
        publisher.records.clear();
        return sim;
    }
};

TEST_F(TelemetryTest, FormatsRecordsForEachBackend) {
    CreatePlayer();
    BrackwenTelemetry::Emit(chain, TelemetryType::ZidorGameStart, {{"room_id", "r"}, {"auto_hint", 59}});
    EXPECT_EQ(publisher.Details()["auto_hint"], 59);
    EXPECT_EQ(stats.Details()["daub_hints"], 59);
    EXPECT_TRUE(stats.Details()["auto_hint"].IsNull());
    EXPECT_EQ(stats.records.back()->Categories["cat_03"], "level_start");
    EXPECT_EQ(publisher.Details()["qz_id"], "7");
    EXPECT_EQ(publisher.Details()["chip_balance"], 5000);

    BrackwenTelemetry::Emit(chain, TelemetryType::IAPEnd, {{"success", true}, {"canceled", true}, {"price", 0.5}});
    EXPECT_EQ(publisher.Details()["price"], "0.50");
    EXPECT_EQ(publisher.Details()["currency"], "USD");
    EXPECT_EQ(stats.Details()["purchase_status"], "success");
    EXPECT_TRUE(stats.Details()["currency"].IsNull());

    std::string message;
    for (int32_t letter = 0; letter < 40000; ++letter) message += "\u00E9";
    BrackwenTelemetry::Emit(chain, TelemetryType::Exception, {{"message", message}, {"stackTrace", "here"}});
    EXPECT_EQ(publisher.Details()["error"], message.substr(0, message.size() / 40000 * 32000));
    EXPECT_EQ(publisher.Details()["code"], "811C9DC5"); // hash of an empty stack trace
    EXPECT_NE(stats.Details()["code"], "811C9DC5");

    BrackwenTelemetry::Emit(chain, TelemetryType::ScreenInteraction, {{"x", 0.3F}, {"y", 2}, {"buttonId", "play"}});
    EXPECT_THAT(JsonValue(publisher.Details()).ToJson(),
                testing::StartsWith(R"({"x":"0.3","y":"2","button":"play","ftue_step":"0")"));

    const size_t recordsBefore = publisher.records.size();
    // The content disables debug logs for `publisher`.
    BrackwenTelemetry::Emit(chain, TelemetryType::DebugLog, {{"message", "hello"}});
    EXPECT_EQ(publisher.records.size(), recordsBefore);
    EXPECT_EQ(stats.Details()["message"], "hello");
}

TEST_F(TelemetryTest, WorksWithoutAPlayer) {
    BrackwenTelemetry::Emit(chain, TelemetryType::SessionStart, {{"tag", "login"}, {"elapsed_time", "00:00:01"}});
    EXPECT_EQ(publisher.records.back()->Categories["cat_02"], "login");
    EXPECT_EQ(publisher.Details()["early_event"], true);
    EXPECT_EQ(publisher.Details()["platform_id"], -1);
    EXPECT_TRUE(publisher.Details()["qz_id"].IsNull());

    BrackwenTelemetry::Emit(chain, TelemetryType::ItemDelta, {{"category", "gold"}});
    EXPECT_EQ(publisher.Details()["player_action"], "collect");
    EXPECT_EQ(publisher.Details()["economy_category"], "unknown");
}

TEST_F(TelemetryTest, ResourceRecordsNameTheirSource) {
    const Ref<MetaSimulation> sim = CreatePlayer();
    const auto chips = sim->Resources()->Chips()->Proto();
    const auto sourceOfNext = [&] {
        sim->Publish(ResourceGrantedEvent{.Proto = chips, .Amount = 5, .Balance = 50});
        return publisher.Details()["source_sink_cat_01"].As<std::string>();
    };
    sim->Process([&] {
        EXPECT_EQ(sourceOfNext(), "");
        EXPECT_EQ(publisher.Details()["transaction_id"], "-95");
        sim->Publish(SetSourceSinkFieldsEvent{.Cat01 = "mail"});
        EXPECT_EQ(sourceOfNext(), "mail");
        sim->Publish(SetSourceSinkFieldsEvent{.Cat01 = "club", .Push = true});
        EXPECT_EQ(sourceOfNext(), "club");
        sim->Publish(PopSourceSinkFieldsEvent());
        EXPECT_EQ(sourceOfNext(), "mail");
        EXPECT_EQ(publisher.Details()["value"], 5);
        EXPECT_EQ(publisher.Details()["vip_level"], 0); // the content adds this field
        sim->Publish(ResetSourceSinkFieldEvent());
        EXPECT_EQ(sourceOfNext(), "");
    });
}

TEST_F(TelemetryTest, RecordsRefundedBetsAndAccruedLoot) {
    const Ref<MetaSimulation> sim = CreatePlayer();
    const Ref<Resource>& chips = sim->Resources()->Chips();
    const auto expect = [&](int32_t value, const char* source) {
        EXPECT_EQ(publisher.Details()["value"], value);
        EXPECT_EQ(publisher.Details()["balance"], chips->Current());
        EXPECT_EQ(publisher.Details()["source_sink_cat_01"], source);
    };
    sim->Process([&] {
        sim->StartGameSession({.Ticket = 5}, {{chips, 20}});
        sim->EndGameSession(5, true);
    });
    expect(20, "pve");
    EXPECT_EQ(publisher.Details()["source_sink_cat_02"], "campaign_refund");

    sim->PreStartSession(sim->Now().ToDateTime());
    sim->UpdateTo(sim->Now() + TimeSpan::FromHours(1));
    expect(10, "loot_providers");
}

TEST_F(TelemetryTest, RecordsRewardsOfTheEventBar) {
    const Ref<MetaSimulation> sim = CreatePlayer();
    sim->Resources()->At(HardCodedProtoIDs::Resources::EventBarEnergy)->SetStackCount(20);
    world.Handle(New<AwardBattlePassEntryCmd>(GameContent<ProtoScheduledEvent>("scheduled_events.every_fair")));
    EXPECT_EQ(publisher.Details()["value"], 1000);
    EXPECT_EQ(publisher.Details()["source_sink_cat_02"], "every_fair");
}

TEST_F(TelemetryTest, RecordsImpressionsOfStoreItems) {
    const Ref<MetaSimulation> sim = CreatePlayer();
    const auto ladder = GameContent<ProtoTacticalOffer>("tactical_offers.ladder");
    Ref<TacticalOffer> offer;
    sim->Process([&] { offer = sim->TacticalOfferManager()->ActivateOffer(ladder); });
    const StoreTelemetry::Impression seen{.Item = sim->Shop()->TryGetItemByID("shop_items.ladder_2"),
                                          .PanelId = "offers",
                                          .ViewTime = TimeSpan::FromDays(2)};
    StoreTelemetry::ReportOfferItem(*sim, seen, *offer, {StoreTelemetry::PopupEntryType::Banner});
    EXPECT_EQ(publisher.records.back()->Categories["cat_02"], "offer");
    EXPECT_EQ(publisher.Details()["offer_proto"], "ladder");
    EXPECT_EQ(publisher.Details()["offer_type"], "Banner");
    EXPECT_EQ(publisher.Details()["store_id"], "shop_items.ladder_2");
    EXPECT_EQ(publisher.Details()["view_time"], "23:59:59");
    StoreTelemetry::ReportStoreItem(*sim, {});
    EXPECT_EQ(publisher.records.back()->Categories["cat_02"], "store");
}

TEST_F(TelemetryTest, RecordsClocksIfTheSimulationIsLate) {
    const auto now = SimTime::FromDateTime(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    BrackwenTelemetry::Emit(chain, TelemetryType::DebugLog, {}, now);
    EXPECT_THAT(stats.Details()["_simMills_isFuture_diff"].As<std::string>(), testing::HasSubstr("True"));
    const std::string id = BrackwenTelemetry::NewEventID();
    EXPECT_EQ(id.size(), 36u);
    EXPECT_NE(id, BrackwenTelemetry::NewEventID());
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
