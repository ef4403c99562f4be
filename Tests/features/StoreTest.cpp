// Tests the store and its offers with the game's own content and screens.
#include "client/boot/Features.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "content/compiler/ProtoDataStore.h"
#include "engine/testing/Pictures.h"
#include "features/links/DeepLinks.h"
#include "features/lobby/LobbyServices.h"
#include "features/offers/RollingOfferDataProvider.h"
#include "features/popups/PopupLobby.h"
#include "features/rewards/CombinedLoot.h"
#include "features/rewards/PrizeBoxRewardsDataProvider.h"
#include "features/store/PriceButtonView.h"
#include "features/store/ShopItemModel.h"
#include "features/store/StoreDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimBuilder.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/quests/PatchedContent.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "simulation/telemetry/TelemetryReceivers.h"
#include "simulation/telemetry/TelemetryType.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace Brackwen::Client {
namespace {

using Sim::MetaTest::TemporaryPatch;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace Sim::Proto::HardCodedProtoIDs;

struct TestPurchases final : Object, IInAppPurchases {
    std::string ProviderName() const override { return "default"; }
    bool ProductsRequestComplete() const override { return hasPrices; }
    std::string PriceOf(const std::string& productId) const override {
        return productId == "pack_small_1" ? "$1.99" : "";
    }
    int32_t PendingCount(const std::string&) const override { return pending; }
    int32_t AwaitedCount(const std::string&) const override { return awaited; }
    Task<PaymentResult> Pay(PaymentRequest request) override {
        requests.push_back(request.StoreItem + " from " + request.Source);
        return answer.GetTask();
    }
    bool IsPaying() const override { return false; }
    Task<bool> Acknowledge(PaymentUse use) override {
        used.push_back(use.ProductId);
        return CompletedTask(true);
    }

    Task<> ContinueOutstandingPurchases() override {
        if (const auto check = std::exchange(checkReceipts, nullptr)) check();
        return CompletedTask();
    }

    bool hasPrices = true;
    int32_t pending = 0, awaited = 0;
    std::function<void()> checkReceipts; // checks the receipts of earlier sessions
    std::vector<std::string> requests, used;
    TaskCompletionSource<PaymentResult> answer;
};

struct StoreTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<TestPurchases> payments = New<TestPurchases>();

    StoreTest() {
        container->AddInstance(RefTo(ui));
        container->AddInstance(New<TemporaryDataStoreService>());
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        sim->Process([this] { sim->Shop()->StartSession(); });
    }

    void OpenStore(const std::string& category = "") {
        if (!container->Has<IStore>()) StoreFeature().Install(*container);
        container->Resolve<IStore>()->Open(category, UILayerId::LocalPopupLayer3);
        Play(1);
    }
    void Play(double seconds) { // also finishes pending loads
        for (const auto& load : std::exchange(loader->Waiting, {})) load();
        stage.Play(seconds);
    }
    StoreDataProvider& Store() { return *Data()->GetDataProvider<StoreDataProvider>(); }
    std::vector<std::string> Shown() { // returns the items as "title for price"
        std::vector<std::string> items;
        for (const auto& each : *Store().StoreData->ShowingCategory()->_shopOffers) {
            const auto item = each.Cast<StoreCategoryShopItemModel>();
            items.push_back(item->StringFields->At("title")->Value() + " for " + item->CostString->Value());
        }
        return items;
    }
    void Buy(size_t place) {
        const Ref<ModelBase> item = Store().StoreData->ShowingCategory()->_shopOffers->Items().at(place);
        Actions()->TriggerAction("purchase", ActionParams{item});
        Play(0.5);
    }
    int32_t Amount(int32_t resource) { return sim->Resources()->At(resource)->Current(); }
    void AnnouncePatch() {
        sim->Process([&] { PublishGlobal(sim->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
    }
};

} // namespace

TEST_F(StoreTest, WithoutInAppPurchasesItemsOnlyCostResources) {
    OpenStore("chips");
    EXPECT_THAT(Shown(), ElementsAre("5,000 chips for <sprite=1> 10", "25,000 chips for <sprite=1> 40"));
    const auto list = Store().StoreData->ShowingCategory();
    for (const auto change : {AppStateChange::Paused, AppStateChange::Unpaused})
        PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{change});
    EXPECT_EQ(Store().StoreData->ShowingCategory(), list)
        << "the list isn't rebuilt, so the player doesn't lose the place in it";
    container->Resolve<IResourceStores>()->Open(*sim->Resources()->At(Resources::Diamonds)->Proto());
    EXPECT_THAT(Shown(), IsEmpty());
    EXPECT_TRUE(Store().StoreData->ShowingCategory()->HasLockedString->Value());
    Actions()->TriggerAction("show_store_category", std::string("nowhere"));
    EXPECT_FALSE(Store().StoreData->ShowingCategory()->CategoryShown->Value());
}

TEST_F(StoreTest, BoostersAreOnlySoldDuringTheirEvents) {
    sim->Process([this] { sim->Player()->SetLevel(5); });
    OpenStore("powerups");
    EXPECT_THAT(Shown(), ElementsAre("An hour of hints for <sprite=1> 4", "An hour of auto-daub for <sprite=1> 8",
                                     "Surprise box for <sprite=1> 6"));
    const std::pair<std::string, std::string> cBoosted[] = {
        {"every_fair", "Event"}, {"apple_harvest", "Event"}, {"balloon_tour", "Event"}, {"pass_season", "Pass"}};
    for (const auto& [event, booster] : cBoosted) {
        const auto proto = GameContent<ProtoScheduledEvent>("scheduled_events." + event);
        sim->Process([&] { sim->EventScheduler()->ActivateEvent(proto, event); });
        AnnouncePatch(); // refreshes the list
        EXPECT_THAT(Shown(), testing::Contains(booster + " booster for an hour for <sprite=1> 6")) << event;
        sim->Process([&] { sim->EventScheduler()->DeactivateEvent(event); });
    }
}

TEST_F(StoreTest, PricesAreHiddenUntilTheyAreLoaded) {
    container->AddInstance<IInAppPurchases>(payments);
    payments->hasPrices = false;
    const Ref<SceneObject> button = New<SceneObject>(), price = New<SceneObject>(), wait = New<SceneObject>();
    price->SetParent(button.Get()), wait->SetParent(button.Get());
    button->SetParent(&Layer(UILayerId::HUDLayer));
    const auto view = New<PriceButtonView>();
    view->lblPrices = {price.Get()}, view->objLoading = wait.Get();
    button->Add(view);
    EXPECT_TRUE(!price->IsActive() && wait->IsActive());
    payments->hasPrices = true;
    Actions()->TriggerAction("load_product_complete");
    EXPECT_TRUE(price->IsActive() && !wait->IsActive());
}

TEST_F(StoreTest, APurchaseTakesTheShownPriceOrNothing) {
    OpenStore("chips");
    Buy(0);
    EXPECT_EQ(Amount(Resources::Chips), 10000);
    EXPECT_EQ(Amount(Resources::Diamonds), 10);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"));

    Actions()->TriggerAction("simple_rewards_close");
    Buy(1); // too expensive, but the confirmation dialog stays open
    EXPECT_EQ(Amount(Resources::Diamonds), 10);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("GenericMessageBox"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("StorePurchaseConfirmationDialog"));
    Actions()->TriggerAction("cancel_confirm_purchase");
    Play(0.5);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("StorePurchaseConfirmationDialog"));
    EXPECT_FALSE(Store().IsProcessingPurchase->Value());

    Buy(1);
    Actions()->TriggerAction("close_store");
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("StoreDialog"));
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("StorePurchaseConfirmationDialog"))
        << "the confirmation closes with the store";
}

TEST_F(StoreTest, ATapBuysOnceEvenIfAnEarlierStoreReopens) {
    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    StoreFeature().Install(*container);
    const auto store = container->Resolve<IStore>();
    store->Open("chips", UILayerId::LocalPopupLayer5);
    const int32_t box = panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "One moment", "", true);
    Play(1);
    store->Open("chips", UILayerId::LocalPopupLayer3);
    panels.DeactivatePanel(UILayerId::LocalPopupLayer5, box);
    Play(1);
    Buy(0);
    EXPECT_EQ(Amount(Resources::Diamonds), 10);
}

TEST_F(StoreTest, APatchUpdatesThePricesInTheOpenStore) {
    OpenStore("chips");
    Buy(1); // too expensive, but the confirmation dialog stays open
    const TemporaryPatch patch(*GameContent(), R"j({"shop_items": {"chips_for_more_diamonds": {
        "costs": [{"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 30},
                  {"spendable": "Sim.Resources.Chips", "amount": 100}],
        "shop_panel_prefab": "'UI/Store/Item'", "strings": {"title": "^Chips^"},
        "storefronts": {"shop_storefronts.main": "shop_storefronts.main.tabs.chips"},
        "loot": {"roll_strategy": "SelectAll", "table_entries": [{"loot_type": "PlayerExperience"}]}}}})j");
    AnnouncePatch();
    EXPECT_THAT(Shown(), testing::Contains("Chips for <sprite=1> 30 <sprite=0> 100"));
    EXPECT_EQ(Store().StoreData->ShopItemToConfirm->CostString->Value(), "<sprite=1> 30 <sprite=0> 100");
    Play(0.1);
    EXPECT_EQ(stage.Get<Engine::Label>("LocalPopupLayer6/StorePurchaseConfirmationDialog/Card/Title/Text")._text,
              "Chips");

    sim->Process([&] { sim->Resources()->At(Resources::Diamonds)->Credit(10); });
    RecordActions({"increment_HUD_xp"});
    Actions()->TriggerAction("confirm_purchase");
    Play(1);
    EXPECT_THAT(Take(), testing::Contains("increment_HUD_xp")) << "the player has bought experience";
}

TEST_F(StoreTest, StickersBeyondTheLimitCantBeBought) {
    const auto sticker = sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_accordion"));
    const auto tickets = sim->Resources()->At(Resources::GoldTickets);
    sim->Process([&] {
        sticker->SetStackCount(sticker->StackSoftLimit());
        tickets->SetStackCount(60);
    });
    OpenStore("prizes");
    Buy(3);
    EXPECT_EQ(tickets->Current(), 60);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("GenericMessageBox"));
}

TEST_F(StoreTest, AnItemCanBeBoughtFromItsDetails) {
    OpenStore("powerups");
    const std::string store = "LocalPopupLayer3/StoreDialog";
    stage.Tap(store + "/About");
    Play(1);
    EXPECT_TRUE(Store().IsShowingStoreInfo->Value());
    stage.Tap(store + "/Info");
    Play(0.5);
    stage.Tap(store + "/Pages/TabSlot/Page/Tab/List/All/Items/ItemSlot/Item/More");
    Play(1);
    stage.Tap("LocalPopupLayer6/StorePurchaseConfirmationDialog/Card/Buy");
    Play(1);
    EXPECT_EQ(Amount(Resources::Diamonds), 16);
}

TEST_F(StoreTest, OnlyItemsThatAreBackTomorrowSaySo) {
    for (const char* offer : {"tactical_offers.gift_chips", "tactical_offers.starter"})
        sim->Process([&] { sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>(offer)); });
    const std::tuple<std::string, std::string, bool> cCases[] = {{"daily_gift", "Daily", true},
                                                                 {"daily_gift", "Weekly", false},
                                                                 {"daily_gift", "Never", false},
                                                                 {"gift_chips", "Never", true},
                                                                 {"starter_pack", "Never", false}};
    for (const auto& [item, interval, isBackTomorrow] : cCases) {
        const TemporaryPatch patch(*GameContent(), Format(R"j({{"always_active_shop_stock_providers": {{"dailies": {{
            "allowances": {{"shop_items.daily_gift": 1}}, "restock": {{"interval": "{0}"}}}}}}}})j",
                                                          interval));
        const auto shown = New<StoreCategoryShopItemModel>(StoreServices(*container),
                                                           sim->Shop()->TryGetItemByID("shop_items." + item));
        shown->ShowStock();
        EXPECT_EQ(shown->IsBackTomorrow->Value(), isBackTomorrow) << item << " " << interval;
    }
}

TEST_F(StoreTest, AConfirmationThatHasClosedDoesntReopen) {
    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    const auto tap = [&](const char* action, size_t place) {
        const Ref<ModelBase> item = Store().StoreData->ShowingCategory()->_shopOffers->Items().at(place);
        Actions()->TriggerAction(action, ActionParams{item});
    };
    const std::function<void()> interactions[] = {
        [&] { tap("see_more", 0), tap("see_more", 1); }, // taps with two fingers
        [&] { tap("see_more", 0), tap("purchase", 2); }, [&] { tap("purchase", 2), Play(1), tap("see_more", 0); },
        [&] { // another dialog replaces the confirmation
            tap("see_more", 0), Play(1);
            panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer6, "One moment", "", true);
        }};
    for (const char* end : {"cancel_confirm_purchase", "close_store"})
        for (const auto& interact : interactions) {
            OpenStore("powerups");
            interact();
            Actions()->TriggerAction(end);
            Play(1);
            Actions()->TryTriggerAction("close_message_box_without_action");
            Play(1);
            EXPECT_FALSE(panels.IsPanelActive("StorePurchaseConfirmationDialog"))
                << end << " " << &interact - interactions;
        }
}

TEST_F(StoreTest, ABoxIsPaidOnceAndOpensWhenItIsTapped) {
    OpenStore("powerups");
    Buy(2);
    EXPECT_EQ(Amount(Resources::Diamonds), 20);
    for (int tap = 0; tap < 3; ++tap) Actions()->TriggerAction("confirm_purchase");
    Play(1);
    for (int tap = 0; tap < 3; ++tap) Actions()->TriggerAction("confirm_purchase");
    Play(1);
    EXPECT_GE(Amount(Resources::Diamonds), 14); // the box may contain diamonds
    EXPECT_GE(Amount(Resources::Chips), 7000);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"));
    Actions()->TriggerAction("purchase_confirm_tap_to_open");
    Play(2.5);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"));
    Actions()->TriggerAction("simple_rewards_close");

    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    const std::function<void()> interruptions[] = {
        [&] { Actions()->TriggerAction("close_store"); }, // triggered when the player has collected another reward
        [&] { panels.DeactivateAllPanels(); },            // a link leads to another page
        [&] { panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer6, "One moment", "", true); }};
    for (const auto& interrupt : interruptions) {
        sim->Process([&] { sim->Resources()->At(Resources::Diamonds)->Credit(10); });
        OpenStore("powerups");
        Buy(2);
        Actions()->TriggerAction("confirm_purchase");
        Play(1);
        interrupt();
        Play(1);
        EXPECT_TRUE(panels.IsPanelActive("SimpleRewardsDialog"));
        Actions()->TriggerAction("simple_rewards_close");
        Actions()->TriggerAction("close_message_box_without_action");
        Play(1);
        EXPECT_FALSE(panels.IsPanelActive("StorePurchaseConfirmationDialogPrize")) << "the confirmation doesn't reopen";
    }
}

TEST_F(StoreTest, ABoxShowsAllItsContents) {
    const TemporaryPatch patch(*GameContent(), R"j({"shop_items": {"surprise": {
        "costs": [{"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 6}],
        "preview_prefab": "'StorePurchaseConfirmationDialogPrize'", "potential_rolls": 1, "chance_per_roll": 25,
        "storefronts": {"shop_storefronts.main": "shop_storefronts.main.tabs.powerups"},
        "loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 500},
            {"loot_type": "PortraitItem", "proto": "portrait_options.badge_12"}]},
        "bonus_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 5}]}}}})j");
    OpenStore("powerups");
    Buy(2);
    const std::string dialog = "LocalPopupLayer6/StorePurchaseConfirmationDialogPrize/";
    EXPECT_TRUE(stage.Find(dialog + "Ask/Bonus").IsActive());
    std::vector<bool> haveAmounts;
    for (const auto& prize : stage.Find(dialog + "Prize").Children())
        haveAmounts.push_back(prize->Find("Amount")->IsActive());
    EXPECT_THAT(haveAmounts, ElementsAre(true, false)) << "a badge has no amount";
}

TEST_F(StoreTest, APaidItemIsDeliveredEvenIfTheStoreHasClosed) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    EXPECT_THAT(Shown(), ElementsAre("20,000 chips for $1.99", "5,000 chips for <sprite=1> 10",
                                     "25,000 chips for <sprite=1> 40"));
    Buy(0);
    Buy(0); // the player taps twice
    EXPECT_THAT(payments->requests, ElementsAre("shop_items.chips_small from store.chips"));
    Actions()->TriggerAction("close_store");
    Play(1);
    OpenStore("chips");
    Buy(2); // too expensive, but the confirmation dialog stays open
    sim->Process([&] {
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack_small_1", .StoreItem = "shop_items.chips_small"});
    });
    payments->answer.SetResult(PaymentResult::Paid);
    Play(0.5);
    EXPECT_EQ(Amount(Resources::Chips), 25000);
    EXPECT_THAT(payments->used, ElementsAre("pack_small_1"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("StorePurchaseConfirmationDialog"))
        << "the confirmation for another item stays open";
}

TEST_F(StoreTest, ACanceledOrPendingPaymentGivesNothing) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    RecordActions({"show_purchase_loading", "hide_purchase_loading"});
    payments->answer.SetResult(PaymentResult::Canceled);
    Take();
    Buy(0);
    EXPECT_THAT(Take(), ElementsAre("show_purchase_loading", "hide_purchase_loading"));
    EXPECT_FALSE(Store().IsProcessingPurchase->Value());
    payments->pending = IInAppPurchases::MAX_PENDING_PURCHASE_COUNT;
    Buy(0);
    payments->pending = 1;
    Buy(0);
    RecordActions({"deactivate_hud_resources"});
    Actions()->TriggerAction("close_message_box_without_action"); // triggered by the close button
    EXPECT_THAT(Take(), ElementsAre("deactivate_hud_resources"));
    EXPECT_EQ(payments->requests.size(), 1);
    EXPECT_EQ(Amount(Resources::Chips), 5000);
}

// If the payment succeeded, but its receipt can't be verified yet, the player gets the item later.
TEST_F(StoreTest, FailedAndDelayedPaymentsAreExplained) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    for (const PaymentResult result : {PaymentResult::Failed, PaymentResult::CutOff}) {
        payments->answer = {};
        Buy(0);
        payments->awaited = result == PaymentResult::Failed;
        payments->answer.SetResult(result);
        Play(0.5);
        EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("GenericMessageBox"));
        Actions()->TriggerAction("close_message_box_without_action");
        Play(0.5);
    }
}

TEST_F(StoreTest, APaymentThatArrivesDuringAnotherIsDelivered) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    Buy(0);
    sim->Process([&] {
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack_small_2", .StoreItem = "shop_items.chips_small"});
    });
    Actions()->TriggerAction("late_purchase");
    Play(0.5);
    payments->answer.SetResult(PaymentResult::Canceled);
    Play(0.5);
    EXPECT_EQ(Amount(Resources::Chips), 25000);
    EXPECT_THAT(payments->used, ElementsAre("pack_small_2"));
}

TEST_F(StoreTest, AnItemPaidBeforeACrashIsDeliveredInTheStore) {
    sim->Process([&] {
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack_small_1", .StoreItem = "shop_items.chips_small"});
    });
    OpenStore();
    EXPECT_EQ(Amount(Resources::Chips), 25000);
    Actions()->TriggerAction("close_store");
    Play(1);
    OpenStore();
    EXPECT_EQ(Amount(Resources::Chips), 25000);
}

TEST_F(StoreTest, APaidButUndeliveredItemIsntPaidAgain) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    sim->Process([&] {
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack_small_1", .StoreItem = "shop_items.chips_small"});
    });
    Buy(0);
    EXPECT_THAT(payments->requests, IsEmpty());
    EXPECT_EQ(Amount(Resources::Chips), 25000);
}

TEST_F(StoreTest, AFailedDeliveryIsRepeatedWithoutAnotherPayment) {
    container->AddInstance<IInAppPurchases>(payments);
    OpenStore("chips");
    sim->Process([&] {
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack_small_1", .StoreItem = "shop_items.chips_small"});
    });
    {
        const TemporaryPatch patch(*GameContent(), R"j({"shop_items": {"chips_small": {
            "loot": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "Resource", "resource": "resources.gold", "min_amount":
                    "Sim.Shop.TryGetItemByID('nowhere').Proto.PotentialRolls"}]}}}})j");
        Buy(0);
        EXPECT_THAT(payments->used, IsEmpty());
    }
    Buy(0);
    EXPECT_THAT(payments->used, ElementsAre("pack_small_1"));
    EXPECT_EQ(Amount(Resources::Chips), 25000);
}

// For example, the player may have bought the pass on two devices.
TEST_F(StoreTest, APlayerWhoHasPaidForTwoGoldenPassesGetsDiamondsForTheSecond) {
    sim->Process([&] {
        for (const char* product : {"pack_medium_1", "pack_medium_2"})
            sim->IAPPersistence()->AddVerifiedTransaction({.IAP = product, .StoreItem = "shop_items.golden_pass"});
    });
    OpenStore();
    EXPECT_EQ(Amount(ProtoIDGen::FromPath("resources.golden_pass")), 1);
    EXPECT_EQ(Amount(Resources::Diamonds), 120);
}

TEST_F(StoreTest, AnOfferThatEndsDuringAPaymentClosesAfterThePaymentFails) {
    container->AddInstance<IInAppPurchases>(payments);
    const auto intent = New<TacticalOfferIntent>();
    sim->Process([&] {
        intent->TacticalOffer =
            sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.ladder"));
    });
    ui->StackPanelManager->ActivatePanel("RollingOfferPopup", UILayerId::LocalPopupLayer5,
                                         {{&TypeOf<RollingOfferDataProvider>(), intent}});
    Play(4);
    const auto buyStep = [&](int32_t step) {
        const auto& steps = *Data()->GetDataProvider<RollingOfferDataProvider>()->_tacticalOfferData->ShopItems;
        Actions()->TriggerAction("offer_popup_purchase_item", ActionParams{steps.Items().at(step)});
        Play(3);
    };
    buyStep(0);
    EXPECT_EQ(Amount(Resources::Chips), 6000);
    const auto taken = Data()->GetDataProvider<RollingOfferDataProvider>()->_tacticalOfferData->ShopItems;
    const auto reward = taken->At<StoreCategoryShopItemModel>(0)->_shopItems->At<PotentialLootItemData>(0);
    EXPECT_FALSE(reward->LootVomitModel->Data()) << "the reward doesn't fly again when the player scrolls back";
    payments->pending = 1; // an earlier payment for this step is still pending
    buyStep(1);
    EXPECT_THAT(payments->requests, IsEmpty()) << "the player has to confirm another payment first";
    Actions()->TriggerAction("GENERIC_MESSAGEBOX_BUTTON_1");
    Play(1);
    EXPECT_EQ(payments->requests.size(), 1u);
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  Sim::Meta::TacticalOfferDeactivatedEvent{intent->TacticalOffer});
    Play(1);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("RollingOfferPopup")) << "the offer stays open during the payment";
    payments->answer.SetResult(PaymentResult::Canceled);
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("RollingOfferPopup"));
}

TEST_F(StoreTest, AnOfferThatWasClosedEarlyDoesntCloseTheNextOne) {
    const auto open = [&](const char* name, const char* panel, const Type& data) {
        const auto intent = New<TacticalOfferIntent>();
        sim->Process([&] {
            intent->TacticalOffer = sim->TacticalOfferManager()->ActivateOffer(
                GameContent<ProtoTacticalOffer>(std::string("tactical_offers.") + name));
        });
        ui->StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer5, {{&data, intent}});
        return intent;
    };
    const auto last = open("ladder", "RollingOfferPopup", TypeOf<RollingOfferDataProvider>());
    Play(4);
    const auto& steps = *Data()->GetDataProvider<RollingOfferDataProvider>()->_tacticalOfferData->ShopItems;
    Actions()->TriggerAction("offer_popup_purchase_item", ActionParams{steps.Items().at(0)});
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  Sim::Meta::TacticalOfferDeactivatedEvent{last->TacticalOffer});
    Actions()->TriggerAction("offer_popup_close"); // closed while the rewards are flying
    open("starter", "TacticalOfferPopup", TypeOf<TacticalOfferDataProvider>());
    Play(4);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"));
}

TEST_F(StoreTest, AnOfferThatADialogHidesForAMomentIsReportedOnce) {
    const auto records = New<DeferredSim::DelegateTelemetryReceiver>();
    int32_t impressions = 0;
    records->AddOnTelemetryEvent([&](const Ref<DeferredSim::TelemetryEvent>& record) {
        if (record->EventType == DeferredSim::TelemetryType::ImpressionTacticalOfferPopup) ++impressions;
    });
    const auto time = New<WallClockSimTimePolicy>(New<SystemTimeProvider>(stage.Clock));
    const auto reporting =
        MetaSimBuilder(GameContent(), time, {.TelemetryReceiver = records}).CreateNew({.Seed = 7, .QzID = 42});
    player->SetSim(reporting);
    const auto intent = New<TacticalOfferIntent>();
    reporting->Process([&] {
        intent->TacticalOffer =
            reporting->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.ladder"));
    });
    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    panels.ActivatePanel("RollingOfferPopup", UILayerId::LocalPopupLayer5,
                         {{&TypeOf<RollingOfferDataProvider>(), intent}});
    Play(2);
    const int32_t box = panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "One moment", "", true);
    Play(1);
    EXPECT_FALSE(panels.IsPanelActive("RollingOfferPopup"));
    panels.DeactivatePanel(UILayerId::LocalPopupLayer5, box);
    Play(1);
    EXPECT_TRUE(panels.IsPanelActive("RollingOfferPopup"));
    EXPECT_EQ(impressions, 1);
}

TEST_F(StoreTest, AnOfferThatAPatchRemovesCloses) {
    std::optional<TemporaryPatch> patch(std::in_place, *GameContent(), R"j({"tactical_offers": {"sale": {
        "default_duration": "1h", "strings": {"title": "^Sale^"},
        "items": [{"shop_item": "shop_items.chips_for_diamonds"}]}}})j");
    const auto intent = New<TacticalOfferIntent>();
    sim->Process([&] {
        intent->TacticalOffer =
            sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.sale"));
    });
    ui->StackPanelManager->ActivatePanel("TacticalOfferPopup", UILayerId::LocalPopupLayer5,
                                         {{&TypeOf<TacticalOfferDataProvider>(), intent}});
    Play(1);
    AnnouncePatch();
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"));
    patch.reset();
    AnnouncePatch();
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"));
}

TEST_F(StoreTest, AnOfferThatOpensByItselfTakesNoDiamondsAtFirst) {
    const auto intent = New<TacticalOfferIntent>();
    intent->OfferType = StoreTelemetry::PopupEntryType::AutoPopup;
    sim->Process([&] {
        intent->TacticalOffer =
            sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.rescue"));
    });
    ui->StackPanelManager->ActivatePanel("ChipsOfferPopup", UILayerId::LocalPopupLayer5,
                                         {{&TypeOf<TacticalOfferDataProvider>(), intent}});
    Play(0.3);
    const SceneObject& button = stage.Find("LocalPopupLayer5/ChipsOfferPopup/Items/All/Item/Buy");
    const Vec2 at = LocalToScreen(button, button.Area.Center());
    const int32_t diamonds = Amount(Resources::Diamonds);
    for (const int32_t paid : {0, 3}) {
        stage.Device->Input.Press(0, at), stage.Device->Input.Release(0, at);
        stage.Frame(1); // the phone hangs, so the player can't read anything
        Play(0.5);
        EXPECT_EQ(Amount(Resources::Diamonds), diamonds - paid);
    }
}

TEST_F(StoreTest, TwoTapsOnAnOfferOpenItsPopupOnce) {
    container->AddInstance(New<SharedValueFetcher>(nullptr, nullptr, nullptr));
    OffersFeature().Install(*container);
    const auto popup = New<ProtoPopup>();
    popup->Panel = "TacticalOfferPopup";
    popup->UILayerID = "LocalPopupLayer5";
    const auto proto = New<ProtoTacticalOffer>();
    proto->PopupPrefab = "ChipsOfferPopup";
    proto->Popups = {popup};
    const auto offer = New<Sim::Meta::TacticalOffer>(proto, "summer", stage.Clock.UtcNow() + TimeSpan::FromHours(1));
    for (int32_t tap = 0; tap < 2; ++tap) Actions()->TriggerAction("offer_show_popup", OfferPopupParam{offer});
    Play(1);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"));
    Actions()->TriggerAction("offer_popup_close");
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup")) << "the second tap opens no other popup";
}

TEST_F(StoreTest, AnOffersStepPaidBeforeACrashIsDeliveredOnce) {
    const auto intent = New<TacticalOfferIntent>();
    sim->Process([&] {
        intent->TacticalOffer =
            sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.ladder"));
        intent->TacticalOffer->RollingOfferProgress = 1;
    });
    container->AddInstance<IInAppPurchases>(payments);
    payments->checkReceipts = [this] {
        sim->Process([this] {
            sim->IAPPersistence()->AddVerifiedTransaction(
                {.IAP = "pack_small_1", .StoreItem = "shop_items.ladder_2", .OfferName = "ladder"});
        });
    };
    const int32_t chips = Amount(Resources::Chips);
    for (int32_t i = 0; i < 2; ++i) {
        ui->StackPanelManager->ActivatePanel("RollingOfferPopup", UILayerId::LocalPopupLayer5,
                                             {{&TypeOf<RollingOfferDataProvider>(), intent}});
        Play(5);
        EXPECT_EQ(Amount(Resources::Chips), chips + 30000);
        EXPECT_EQ(intent->TacticalOffer->RollingOfferProgress, 2);
        Actions()->TriggerAction("offer_popup_close");
        Play(1);
    }
}

// A payment that someone else has to approve may succeed much later.
TEST_F(StoreTest, ALatePaymentIsDeliveredWhileAnOfferIsOpen) {
    const auto intent = New<TacticalOfferIntent>();
    sim->Process([&] {
        intent->TacticalOffer =
            sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.starter"));
    });
    container->AddInstance<IInAppPurchases>(payments);
    ui->StackPanelManager->ActivatePanel("TacticalOfferPopup", UILayerId::LocalPopupLayer5,
                                         {{&TypeOf<TacticalOfferDataProvider>(), intent}});
    Play(1);
    const int32_t chips = Amount(Resources::Chips);
    const auto payLate = [this](const char* product, const char* item) {
        const auto offer = Data()->GetDataProvider<TacticalOfferDataProvider>()->_tacticalOfferData;
        offer->IsProcessingPurchase->Set(true);
        sim->Process([&] { sim->IAPPersistence()->AddVerifiedTransaction({.IAP = product, .StoreItem = item}); });
        Actions()->TriggerAction("late_purchase");
        Play(0.5);
        offer->IsProcessingPurchase->Set(false); // the other purchase has ended
        Play(1);
    };
    payLate("pack_small_1", "shop_items.chips_small");
    EXPECT_EQ(Amount(Resources::Chips), chips + 20000);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"))
        << "an item from the store doesn't close the offer";
    payLate("pack_medium_1", "shop_items.starter_pack");
    EXPECT_EQ(Amount(Resources::Chips), chips + 120000);
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("TacticalOfferPopup"));
}

TEST_F(StoreTest, RewardsOfTheSameKindAreCombined) {
    const auto loot = [](LootType type, int32_t id, int32_t lower, int32_t upper) {
        Sim::PotentialLoot made{.ImageResourceId = "own", .LowerRange = lower, .UpperRange = upper, .ProtoID = id};
        made.lootType = type;
        return made;
    };
    const auto lines =
        CombineLoot({loot(LootType::Powerup, 1, 1, 1), loot(LootType::Resource, Resources::Chips, 10, 20),
                     loot(LootType::Powerup, 2, 2, 3), loot(LootType::Resource, Resources::Chips, 5, 15)},
                    MetaServices(*container));
    ASSERT_EQ(lines.size(), 2);
    EXPECT_EQ(std::tuple(lines[0].LowerRange, lines[0].UpperRange, lines[0].ImageResourceId),
              std::tuple(5, 20, "UI/Store_Icons/PrizeBox_Chips"));
    EXPECT_EQ(std::tuple(lines[1].LowerRange, lines[1].UpperRange, lines[1].ProtoID), std::tuple(1, 3, 1));
    EXPECT_EQ(PotentialLootItemData::GetDropChance(1, 3), "33.33%");
    EXPECT_EQ(PotentialLootItemData::GetDropChance(1, 0), "");
}

TEST(StoredEconEqMultiplierTable, ReturnsOneForUnknownAndInvalidEntries) {
    const auto table = StoredEconEqMultiplierTable::Create(R"({"chips": {"offers": 1.5, "shop": "much"}, "gold": 3})");
    EXPECT_EQ(table.GetMultiplier("chips", "offers"), FixedPointNumber(1.5));
    EXPECT_EQ(table.GetMultiplier("chips", "shop"), FixedPointNumber::One);
    EXPECT_EQ(table.GetMultiplier("gold", "offers"), FixedPointNumber::One);
    const DeferredClient::Testing::LogWatch log;
    EXPECT_EQ(StoredEconEqMultiplierTable::Create("no JSON").GetMultiplier("chips", "offers"), FixedPointNumber::One);
}

namespace {

struct StoreGameTest : GameFixture {
    static constexpr const char* cSteps = "UI/LocalPopupLayer5/RollingOfferPopup/Card/Steps/Container";

    // Renames the list's item at index n, and returns its path.
    std::string Nth(const std::string& list, size_t n) {
        const Ref<SceneObject> copy = game->Find(list).Children().at(n);
        copy->Name = "Nth" + std::to_string(n);
        return list + "/" + copy->Name;
    }
    void BuyStep(size_t step, double seconds = 4) {
        game->Tap(Nth(cSteps, step) + "/Buy");
        game->Play(seconds);
    }
    int32_t Chips() { return Sim()->Resources()->Chips()->Current(); }
};

} // namespace

TEST_F(StoreGameTest, TheStoreOpensEvenIfItsPowerupsWereRemoved) {
    Start().Play(3);
    const auto content = game->Played.Services().Resolve<ProtoDataStore>()->LoadedData();
    for (const int32_t boost : {GlobalPowerups::AutoDaub, GlobalPowerups::DaubHints}) content->RemoveProto(boost);
    game->Tap("UI/HUDLayer/MetaHUD/Top/Chips");
    game->Play(1);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer3/StoreDialog/About"));
}

TEST_F(StoreGameTest, TheDailyGiftCanBeTakenOnce) {
    Start().Play(3);
    Do(New<NewDayStartedCmd>());
    game->Tap("UI/HUDLayer/MetaHUD/Top/Chips"); // opens the store's chips
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/StoreDialog/About");
    game->Play(0.3);
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(game->Find("UI/LocalPopupLayer3/StoreDialog/Info").IsActive());
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));
    game->Played.Services().Resolve<IStore>()->Open("", UILayerId::LocalPopupLayer3);
    game->Play(1.2);
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/store.png"), game->Picture()));
    const std::string gift = "UI/LocalPopupLayer3/StoreDialog/Pages/TabSlot/Page/Tab/List/All/Items/ItemSlot/Item",
                      counter = "UI/HUDLayer/MetaHUD/Top/Chips/Amount";
    game->Tap(gift + "/Buy");
    game->Play(2);
    EXPECT_GE(Chips(), 5500);
    EXPECT_TRUE(game->Find(gift + "/Gone/Tomorrow").IsActive());
    EXPECT_EQ(Text(counter), "5,000") << "the gift hasn't flown to the HUD yet";
    const int32_t chips = Chips();
    game->Tap("UI/CelebrationLayer/SimpleRewardsDialog/Collect");
    game->Play(3);
    EXPECT_EQ(Text(counter), Format("{0:N0}", chips));
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));

    Start().Play(3);
    EXPECT_EQ(Chips(), chips);
}

TEST_F(StoreGameTest, TheBackButtonClosesTheDialogOnTop) {
    Start().Play(3);
    game->Played.Services().Resolve<IStore>()->Open("", UILayerId::LocalPopupLayer3);
    game->Play(1);
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::LocalPopupLayer, "News", "It has opened below the store.", true);
    game->Play(1);
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer/GenericMessageBox"));
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer/GenericMessageBox"));
}

TEST_F(StoreGameTest, LeavingAfterAPurchaseClosesTheConfirmation) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Get("gold", 100);
    game->Tap("UI/HUDLayer/MetaHUD/Top/Chips");
    game->Play(1.5);
    const int32_t chips = Chips();
    game->Tap(Nth("UI/LocalPopupLayer3/StoreDialog/Pages/TabSlot/Page/Tab/List/All/Items", 2) + "/Item/More");
    game->Play(1.5);
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    actions->TriggerAction("confirm_purchase");
    actions->TriggerAction("close_store");
    game->Play(4);
    EXPECT_GT(Chips(), chips);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer6/StorePurchaseConfirmationDialog"));
}

// A notice or a link may lead players to another page before they collect their rewards.
TEST_F(StoreGameTest, RewardsCountEvenIfThePlayerLeavesWithoutCollecting) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    for (const auto& [resource, amount] : {std::pair("gold", 100), {"sticker_tower", 1}, {"sticker_bus", 2}})
        Get(resource, amount);
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    const auto diamonds = [this] { return Sim()->Resources()->At(Resources::Diamonds)->Current(); };
    const auto owned = [&] { return Chips() + diamonds(); }; // a box may contain chips or diamonds
    const auto leaveWithoutCollecting = [&](const char* from, int32_t before) {
        actions->TriggerAction("enter_quest_state");
        game->Play(3);
        EXPECT_GT(owned(), before) << from;
        actions->TriggerAction("enter_territory_state");
        game->Play(2);
        EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/Chips/Amount"), Format("{0:N0}", Chips())) << from;
        EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/Diamonds/Amount"), Format("{0:N0}", diamonds())) << from;
    };
    int32_t before = owned();
    game->Played.Services().Resolve<IStore>()->Open("powerups", UILayerId::LocalPopupLayer3);
    game->Play(1.5);
    const auto store = game->Played.Services().Resolve<IDataProvidingService>()->GetDataProvider<StoreDataProvider>();
    actions->TriggerAction("purchase", ActionParams{store->StoreData->ShowingCategory()->_shopOffers->Items().at(2)});
    game->Play(1);
    actions->TriggerAction("confirm_purchase");
    game->Play(1);
    leaveWithoutCollecting("a box that isn't open yet", before);

    before = owned();
    game->Tap("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Button");
    game->Play(2);
    game->Tap("UI/LocalPopupLayer4/StickerBookDialog/Card/Foot/Collect");
    game->Play(2);
    leaveWithoutCollecting("a star", before);

    actions->TryTriggerAction("offer_show_popup");
    game->Play(5);
    for (const size_t step : {0, 1}) BuyStep(step);
    before = owned();
    BuyStep(2);
    leaveWithoutCollecting("a box of an offer", before);
}

TEST_F(StoreGameTest, ALostConnectionDuringAPurchaseIsReportedAsAnError) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Get("gold", 100);
    game->Played.Services().Resolve<IStore>()->Open("powerups", UILayerId::LocalPopupLayer3);
    game->Play(1.5);
    const auto server = New<Testing::RecordingSession>();
    server->answer = []() -> Task<> { throw IOException("There is no answer."); };
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{server});
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    const auto store = game->Played.Services().Resolve<IDataProvidingService>()->GetDataProvider<StoreDataProvider>();
    actions->TriggerAction("purchase", ActionParams{store->StoreData->ShowingCategory()->_shopOffers->Items().at(2)});
    game->Play(1);
    actions->TriggerAction("confirm_purchase");
    game->Play(1);
    EXPECT_EQ(failures->Take().size(), 1u);
    EXPECT_EQ(Text("UI/GlobalPopupLayer/GenericMessageBox/Card/Title/Text"), "Error");
}

TEST_F(StoreGameTest, PlayersWhoLeaveAndReturnCantOrderTwice) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Get("gold", 100);
    const auto server = New<Testing::RecordingSession>();
    const TaskCompletionSource<> released;
    server->answer = [released] { return released.GetTask(); };
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{server});
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    Ref<StoreDataProvider> store;
    for (int32_t visit = 0; visit < 2; ++visit) {
        actions->TryTriggerAction("close_store");
        game->Play(1);
        game->Played.Services().Resolve<IStore>()->Open("powerups", UILayerId::LocalPopupLayer3);
        game->Play(1.5);
        store = game->Played.Services().Resolve<IDataProvidingService>()->GetDataProvider<StoreDataProvider>();
        actions->TriggerAction("purchase",
                               ActionParams{store->StoreData->ShowingCategory()->_shopOffers->Items().at(2)});
        game->Play(1);
        actions->TriggerAction("confirm_purchase");
        game->Play(1);
        EXPECT_TRUE(store->IsProcessingPurchase->Value());
    }
    released.SetResult();
    game->Play(3);
    EXPECT_EQ(std::ranges::count_if(server->received, [](const auto& each) { return each.ends_with("first"); }), 1);
    EXPECT_FALSE(store->IsProcessingPurchase->Value()) << "the player can order again";
}

TEST_F(StoreGameTest, AnOfferThatIsOpenedAgainDuringAnOrderSellsItOnce) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Get("gold", 100);
    Ref<Sim::Meta::TacticalOffer> offer;
    Sim()->Process([&] {
        offer = Sim()->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.rescue"));
    });
    game->Play(1);
    const auto server = New<Testing::RecordingSession>();
    const TaskCompletionSource<> released;
    server->answer = [released] { return released.GetTask(); };
    PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{server});
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    const auto items = [&] {
        return game->Played.Services()
            .Resolve<IDataProvidingService>()
            ->GetDataProvider<TacticalOfferDataProvider>()
            ->_tacticalOfferData->ShopItems;
    };
    const int32_t chips = Chips();
    const auto name = New<SetPlayerNameCmd>(); // waits for the server, and the orders wait for it
    name->Name = "Ann";
    Do(name);
    for (int32_t visit = 0; visit < 2; ++visit) {
        actions->TryTriggerAction("offer_popup_close");
        game->Play(1);
        actions->TriggerAction("offer_show_popup", OfferPopupParam{offer, "roundel", "lobby"});
        game->Play(1);
        actions->TriggerAction("offer_popup_purchase_item", ActionParams{items()->Items().at(0)});
        game->Play(1);
    }
    EXPECT_EQ(Chips(), chips);
    released.SetResult();
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 2500);
    EXPECT_TRUE(items()->At<StoreCategoryShopItemModel>(0)->IsSoldOut->Value());
    EXPECT_FALSE(IsOpen("UI/GlobalPopupLayer/GenericMessageBox")) << "the player has enough diamonds";
}

TEST_F(StoreGameTest, PayingForNewStockUpdatesTheDiamondsInTheHUD) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    const auto open = [&] {
        game->Played.Services().Resolve<IStore>()->Open("daily", UILayerId::LocalPopupLayer3);
        game->Play(1.5);
    };
    open();
    const std::string tab = "UI/LocalPopupLayer3/StoreDialog/Pages/TabSlot/Page/Tab/";
    EXPECT_FALSE(game->Find(tab + "Foot/Restock").IsActive()) << "new stock is only offered after a purchase";
    game->Tap(tab + "List/All/Items/ItemSlot/Item/Buy");
    game->Play(2);
    game->Tap("UI/CelebrationLayer/SimpleRewardsDialog/Collect");
    game->Play(3);
    open();
    game->Tap(tab + "Foot/Restock");
    game->Play(1);
    game->Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    game->Play(2);
    const auto diamonds = Sim()->Resources()->At(Resources::Diamonds);
    EXPECT_EQ(diamonds->Current(), 15);
    EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/Diamonds/Amount"), "15");
    const auto store = game->Played.Services().Resolve<IDataProvidingService>()->GetDataProvider<StoreDataProvider>();
    for (int32_t times = 0; times < 2; ++times)
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(
            "restock_store", store->StoreData->ShowingCategory()->StorefrontCategory());
    game->Play(1);
    EXPECT_EQ(diamonds->Current(), 10) << "a second restock must be ignored while the first one is in progress";
}

TEST_F(StoreGameTest, GoldenTicketsBuyPrizes) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    HideToasts();
    Get("gold_voucher", 12);
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("update_hud_resources_instant");
    game->Played.Services().Resolve<IStore>()->Open("prizes", UILayerId::LocalPopupLayer3);
    game->Play(1.5);
    EXPECT_EQ(Text("UI/HUDLayer/MetaHUD/Top/GoldTickets/Amount"), "12");
    EXPECT_FALSE(game->Find("UI/HUDLayer/MetaHUD/Top/Diamonds").IsActive());
    game->Tap("UI/LocalPopupLayer3/StoreDialog/Pages/TabSlot/Page/Tab/List/All/Items/ItemSlot/Item/Buy");
    game->Play(2);
    EXPECT_EQ(Sim()->Resources()->At(Resources::GoldTickets)->Current(), 2);
}

TEST_F(StoreGameTest, APlayerWhoCantPayIsOfferedChipsImmediately) {
    Start().Play(3);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(2));
    Get("stamina", 100 - Chips());
    const auto london =
        Sim()->ProtoResolver()->GetByID<Proto::ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(
        "pre_zidor_not_enough_chips", StartZidorGameParam{.ZidorRoomProto = london,
                                                          .NumCards = 1,
                                                          .BetLevel = london->BetLevels[0].Proto(),
                                                          .CostToPlay = {{Sim()->Resources()->Chips(), 200}}});
    game->Play(1.5);
    const std::string popup = "UI/LocalPopupLayer5/TacticalOfferPopup/", buy = popup + "Items/All/Item/Buy";
    ASSERT_TRUE(game->Find(buy).IsActive());
    game->Clock.Advance(TimeSpan::FromHours(1));
    game->Play(1);
    EXPECT_EQ(Text(popup + "Time/Over"), "It's over");
    EXPECT_FALSE(game->Find(buy).IsActive());
}

TEST_F(StoreGameTest, AnOfferIsTakenStepByStep) {
    Start().Play(3);
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const int32_t chips = Chips();
    game->Played.Services().Resolve<UIActionRegistry>()->TryTriggerAction("offer_show_popup");
    game->Play(5); // until the popup has shown all steps
    game->Tap(Nth(cSteps, 2) + "/Rewards/StepReward/Look");
    game->Play(1);
    const std::string box = "UI/LocalPopupLayer6/GenericLootPreviewDialog/Card/";
    EXPECT_EQ(Text(box + "Items/All/Item/Chance"), "75%");
    game->Tap(box + "Okay");
    game->Play(1);
    BuyStep(1); // this step is still locked
    EXPECT_EQ(Chips(), chips);
    BuyStep(0, 0.5); // doesn't wait for the flying rewards
    EXPECT_EQ(Chips(), chips + 500);
    BuyStep(1);
    EXPECT_EQ(Chips(), chips + 4500);
    EXPECT_EQ(Sim()->Resources()->At(Resources::Diamonds)->Current(), 15);
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/offer-steps.png"), game->Picture()));
    game->Tap("UI/LocalPopupLayer5/RollingOfferPopup/Card/Close");
    game->Play(1);
    EXPECT_FALSE(IsOpen("UI/LocalPopupLayer5/RollingOfferPopup"));

    Start().Play(3);
    const DeferredClient::Testing::LogWatch errors(Core::LoggingLevel::Error);
    game->Played.Services().Resolve<UIActionRegistry>()->TryTriggerAction("offer_show_popup");
    game->Play(2);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer5/RollingOfferPopup"));
    EXPECT_THAT(errors.Messages(), testing::IsEmpty());
}

} // namespace Brackwen::Client
