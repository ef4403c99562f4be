// Tests the popups of live events with the game's own content: where their links lead, and how rounds fill the reward
// bars.
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "features/events/popup/EventPopupDataProvider.h"
#include "features/lobby/EventHUDItemModel.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/rewards/GenericLootPreview.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/EventScheduler.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/player/Player.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/StickerCollections.h"
#include "game/quests/Stickers.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/ShopCommands.h"

namespace Brackwen::Client {
namespace {

using namespace Sim::Proto::HardCodedProtoIDs;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

struct EventPopupTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    Ref<PopupManagerDataProvider> popups;
    LogWatch log; // must stay empty

    EventPopupTest() {
        container->AddInstance(RefTo(ui));
        container->AddInstance(New<SharedValueFetcher>(nullptr, nullptr, nullptr));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        popups = container->Create<PopupManagerDataProvider>();
        popups->Initialize(New<PopupManagerIntent>(New<PopupLobby>(container)));
        Data()->AddDataProvider(popups);
        RecordActions({"loot_vomit"}); // makes rewards fly to the HUD
    }
    void TearDown() override { EXPECT_THAT(log.Messages(), IsEmpty()); }

    Ref<Sim::Meta::ScheduledEvent> StartEvent(const std::string& name) {
        const int64_t now = stage.Clock.UtcNow().ToUnixMilliseconds();
        const JsonArray calendar{
            JsonObject{{"event", "scheduled_events." + name},
                       {"times", JsonArray{JsonObject{{"id", name}, {"start", now - 1000}, {"end", now + 7200000}}}}}};
        sim->Process([&] {
            sim->Player()->SetLevel(2);
            sim->EventScheduler()->LoadEventSchedule(TimelineSchedule::FromJson(*GameContent(), calendar));
        });
        return sim->EventScheduler()->Events().At(name);
    }
    void Trigger(const char* action, const Value& param = {}) {
        Actions()->TriggerAction(action, param);
        Play(1.5);
    }
    void Play(double seconds) { // also finishes pending loads
        for (int i = 0; i < 3; ++i) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            stage.Play(seconds / 3);
        }
    }
    void SetEnergy(int32_t amount) {
        sim->Process([&] { sim->Resources()->At(Resources::EventBarEnergy)->SetStackCount(amount); });
    }
    std::vector<std::string> Open() {
        std::vector<std::string> names;
        for (const BrackwenStackedPanel* panel : ui->StackPanelManager->DisplayedPanels())
            names.push_back(panel->PanelId);
        return names;
    }
    EventPopupDataProvider& Popup() { return *Data()->GetDataProvider<EventPopupDataProvider>(); }
    int32_t Amount(int32_t resource) { return sim->Resources()->At(resource)->Current(); }
};

TEST_F(EventPopupTest, AFullBarGivesItsRewardAndTheNextBegins) {
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"pop_ups": {"weekend_fair": {
        "event_names": ["on_activate"], "panel": "Events/EventPopup", "ui_layer_id": "LocalPopupLayer5"}}})j");
    const auto fair = StartEvent("weekend_fair");
    SetEnergy(19);
    ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "", "The player reads this", true);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ScheduledEventStartedEvent{fair});
    Play(1.5);
    EXPECT_THAT(Open(), ElementsAre("GenericMessageBox"));
    Trigger("close_message_box_without_action");
    ASSERT_THAT(Open(), ElementsAre("Events/EventPopup")) << "the event's popup follows the message box";
    const EventPopupData& shown = *Popup()._EventPopupData;
    EXPECT_NEAR(shown.BattlePassEnergyPercent->Value(), 0.95, 0.001);
    Trigger("offer_battle_pass_reward");
    EXPECT_THAT(Open(), ElementsAre("Events/EventPopup")) << "a bar that isn't full gives no reward";
    Trigger("event_popup_close");
    EXPECT_THAT(Open(), IsEmpty());

    SetEnergy(45);
    Trigger("event_show_popup", EventPopupParam{fair, "roundel"});
    EXPECT_TRUE(stage.LooksLike("event-popup"));
    const int32_t chips = Amount(Resources::Chips);
    for (int32_t tap = 0; tap < 2; ++tap) Actions()->TriggerAction("offer_battle_pass_reward");
    Play(1.5);
    EXPECT_EQ(Amount(Resources::Chips), chips + 1000);
    EXPECT_THAT(Open(), testing::Contains("SimpleRewardsDialog"));
    EXPECT_EQ(Popup()._EventPopupData->BattlePassCurrentEnergyCount->Value(), "25");
    EXPECT_EQ(Popup()._EventPopupData->BattlePassCurrentEnergyGoal->Value(), "40");
    EXPECT_EQ(Popup()._EventPopupData->BattlePass_FirstItemAmount->Value(), "x5");
}

TEST_F(EventPopupTest, NoPopupOpensForAnEventThatHasEnded) {
    const auto fair = StartEvent("weekend_fair");
    stage.Clock.Advance(TimeSpan::FromHours(3));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ScheduledEventStartedEvent{fair});
    Play(1.5);
    EXPECT_THAT(Open(), IsEmpty());
}

TEST_F(EventPopupTest, ABadgeHasAPipIfARewardCanBeClaimed) {
    const auto tour = StartEvent("balloon_tour"), harvest = StartEvent("apple_harvest");
    const auto hasPip = [&](const Ref<Sim::Meta::ScheduledEvent>& event) {
        const auto badge = New<EventHUDItemModel>(MetaServices(*container), nullptr);
        badge->SetEvent(*event, {});
        return badge->EnablePip->Value();
    };
    SetEnergy(9);
    EXPECT_FALSE(hasPip(tour));
    SetEnergy(10);
    EXPECT_TRUE(hasPip(tour));
    EXPECT_FALSE(hasPip(harvest));
    sim->Process([&] {
        for (const auto& [sticker, amount] : harvest->CurrentStickerCollection()->StickerSet)
            sim->Resources()->At(sticker->ProtoResource.ProtoID())->SetStackCount(amount);
    });
    EXPECT_TRUE(hasPip(harvest));
}

TEST_F(EventPopupTest, ABadgeOpensItsOfferOnceThePopupIsDownloaded) {
    Testing::AssetServer server;
    server.AddBundle("offers", {{"UI/ChipsOfferPopup", "{}"}});
    const Engine::Testing::TestFolder folder;
    Testing::AssetClient client(folder.path, server);
    const auto badge = New<EventHUDItemModel>(MetaServices(*container), container->Resolve<IDeepLinks>(),
                                              New<DynamicAssetDownloadManager>(client.Assets));
    sim->Process([&] {
        badge->SetOffer(
            *sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.rescue")), {});
    });
    RecordActions({"offer_show_popup"});
    EXPECT_FALSE(badge->TryDefaultActionHandling("Goto", {}));
    client.Await(client.Assets->LoadAssetBundle("offers"));
    EXPECT_TRUE(badge->TryDefaultActionHandling("Goto", {}));
    EXPECT_THAT(Take(), ElementsAre("offer_show_popup"));
}

TEST_F(EventPopupTest, TheMarkerMovesToTheNextMilestoneWithEachClaim) {
    const auto tour = StartEvent("balloon_tour");
    SetEnergy(100);
    Trigger("event_show_main_popup", EventPopupParam{tour, "roundel"});
    ASSERT_THAT(Open(), ElementsAre("Events/TourPopup"));
    const auto milestone = [&](int32_t i) { return Popup().MilestoneGraphCells->At<MilestoneGraphCellModel>(i); };
    const auto claim = [&] {
        Actions()->TriggerAction("offer_battle_pass_reward");
        Play(4);
    };
    EXPECT_EQ(Popup().PlayerPosition->Value(), milestone(0)->MilestonePosition->Value());
    claim();
    EXPECT_THAT(Open(), testing::Contains("SimpleRewardsDialog"));
    Trigger("simple_rewards_finish");
    Play(2);
    EXPECT_TRUE(Popup()._EventPopupData->IsCurrentEmptyMilestone->Value());
    claim();
    EXPECT_THAT(Open(), ElementsAre("Events/TourPopup")) << "an empty milestone opens no rewards dialog";
    EXPECT_EQ(Popup().PlayerPosition->Value(), milestone(2)->MilestonePosition->Value());
    EXPECT_TRUE(stage.LooksLike("event-tour"));

    // The last reward can be claimed any number of times.
    for (int32_t i = 0; i < 4; ++i) {
        SetEnergy(100);
        claim();
        Trigger("simple_rewards_finish");
        Play(2);
        for (int32_t box = 0; box < 2; ++box) Trigger("simple_rewards_finish"), Play(3);
    }
    EXPECT_EQ(Popup().PlayerPosition->Value(), milestone(4)->MilestonePosition->Value());
    EXPECT_THAT(sim->PendingLootContainers, IsEmpty());
    milestone(3)->TryDefaultActionHandling("view_potential_loot", {});
    Play(1.5);
    EXPECT_FALSE(Data()->GetDataProvider<GenericLootPreviewDataProvider>()->IsLocked->Value()) << "it is collected";
}

TEST_F(EventPopupTest, RewardsDependOnThePlayersCurrentEnergy) {
    SetEnergy(20);
    Trigger("event_show_main_popup", EventPopupParam{StartEvent("weekend_fair"), "roundel"});
    const int32_t chips = Amount(Resources::Chips);
    for (const int32_t energy : {0, 20}) {
        SetEnergy(energy);
        Trigger("offer_battle_pass_reward");
        EXPECT_EQ(Amount(Resources::Chips), chips + 50 * energy);
    }
}

TEST_F(EventPopupTest, PrizesOpenAboveTheEventAndCloseAgain) {
    Trigger("event_show_main_popup", EventPopupParam{StartEvent("apple_harvest"), "carousel"});
    EXPECT_TRUE(stage.LooksLike("event-harvest"));
    Trigger("view_event_rewards");
    ASSERT_THAT(Open(), UnorderedElementsAre("Events/HarvestPopup", "Events/Prizes"));
    EXPECT_TRUE(stage.LooksLike("event-prizes"));
    Trigger("event_rewards_close");
    EXPECT_THAT(Open(), ElementsAre("Events/HarvestPopup"));
}

TEST_F(EventPopupTest, TheLinkClosesThePopupAndLeadsToTheCasino) {
    RecordActions({"drevask_strip_select_casino", "cancel_all_popup_queues"});
    const auto fair = StartEvent("weekend_fair");
    Trigger("event_show_main_popup", EventPopupParam{fair, "roundel"});
    Trigger("offer_linked_clicked");
    EXPECT_THAT(Take(), testing::SizeIs(2)) << "other popups are cancelled, and the casino opens";
    EXPECT_THAT(Open(), IsEmpty());
}

TEST_F(EventPopupTest, DecliningAnOfferMadeForMissingChipsLeadsToAConsolation) {
    RecordActions({"offer_consolation_popup"});
    const auto proto = New<ProtoPopup>();
    proto->Panel = "TacticalOfferPopup";
    proto->UILayerID = "LocalPopupLayer5";
    sim->Process([&] {
        sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.starter"));
    });
    const auto offer =
        sim->TacticalOfferManager()->GetTacticalOffer(GameContent<ProtoTacticalOffer>("tactical_offers.starter"));
    const auto popup = New<Client::Popup>(popups->Lobby(), proto, Client::Popup::Owner{.Offer = offer});
    const auto chips = New<ShopItem>(sim->Shop(), GameContent<ProtoShopItem>("shop_items.chips_small"));
    constexpr const char* cNoChips = "fail_start_game_not_enough_chips";
    for (const auto& [moment, buysChips] : {std::pair("session_start", false), {cNoChips, true}, {cNoChips, false}}) {
        popup->Show(moment);
        Play(1);
        ASSERT_THAT(Open(), ElementsAre("TacticalOfferPopup"));
        if (buysChips) // simulates a purchase in the store
            sim->Process([&] { PublishGlobal(sim->EventDispatcher(), PurchaseShopItemCompletedEvent{chips}); });
        Trigger("offer_popup_close");
    }
    EXPECT_THAT(Take(), testing::Contains("offer_consolation_popup").Times(1));
}

} // namespace
} // namespace Brackwen::Client
