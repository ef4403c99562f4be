// Tests the whole game with a store that accepts payments: purchases, coupons, gifts, and the golden pass.
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/TestStore.h"
#include "client/login/LoginInstaller.h"
#include "core/logging/QzLogger.h"
#include "engine/TestWorld.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Label.h"
#include "features/links/ChipLinks.h"
#include "features/links/DeepLinks.h"
#include "features/links/OutsideLinks.h"
#include "features/pass/ZidorPassManager.h"
#include "features/services/debug/DebugMenus.h"
#include "features/store/StoreDataProvider.h"
#include "game/loot/LootCommands.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/frame/EngineTimeScaleManager.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"

#include <gtest/gtest.h>

namespace Brackwen::Client {
namespace {

using Testing::TestStore;

struct PaidGameTest : testing::Test {
    const Engine::Testing::TestFolder folder;
    Ref<TestStore> store;
    std::optional<ScriptedGame> game;

    void Start(DateTime now = DateTime({2026, 1, 5}, DateTimeKind::Utc)) {
        game.reset();
        game.emplace(GameSettings{.data = Engine::InProject("Data"),
                                  .installed = "installed",
                                  .player = folder.path,
                                  .install =
                                      [this](Container& services) {
                                          InstallLogin(services);
                                          store = TestStore::Install(services);
                                      }},
                     now);
        game->Play(6);
    }
    template<class T> Ref<T> Get() { return game->Played.Services().Resolve<T>(); }
    Ref<MetaSimulation> Player() { return Get<ISimulationProvider<MetaSimulation>>()->Sim(); }
    int32_t Chips() { return Player()->Resources()->Chips()->Current(); }
};

TEST_F(PaidGameTest, PurchasesAreDeliveredAfterARestart) {
    Start();
    const int32_t chips = Chips();
    store->IsSilent = true;
    DeferredClient::ForgetTask(Get<IInAppPurchases>()->Pay(
        {.IAPList = "pack_small", .StoreItem = "shop_items.chips_small", .Source = "test"}));
    game->Play(2);
    EXPECT_EQ(store->Payloads.size(), 1u);
    Get<UIActionRegistry>()->AddActionListener(
        "app_state_focus", [](const std::string&, const Value&) { ADD_FAILURE() << "no popup may cover the payment"; });
    for (const bool isBack : {false, true}) game->Played.Client().OnFocusChanged(isBack);

    Start();
    Get<UIActionRegistry>()->TriggerAction("enter_store_state_to_chips");
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 20000);
    EXPECT_EQ(store->Completed, 1);
    EXPECT_EQ(Player()->IAPPersistence()->TotalTransactionCount(), 1);
}

TEST_F(PaidGameTest, ALateGiftDoesntCloseAnotherOffer) {
    Start();
    DeferredClient::ForgetTask(
        Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    game->Play(1);
    const auto follow = [&](const std::string& link) {
        Get<DeepLinks>()->OpenLink("internal://intent/" + link, {});
        game->Play(1);
    };
    for (const char* offer : {"coupon_welcome", "rescue"}) follow(std::string("activateOffer?id=") + offer);
    follow("offer?proto=coupon_welcome");
    const TaskCompletionSource<> answer; // blocks all commands until its result is set
    DeferredClient::ForgetTask(
        Get<DeferredClient::ISequencer>()->SequencePresentation([&] { return answer.GetTask(); }));
    game->Tap("UI/LocalPopupLayer5/TacticalOfferPopup/Items/All/Item/Buy");
    game->Run("back");
    game->Play(1);
    follow("offer?proto=rescue");
    const auto panels = Get<UIManager>()->StackPanelManager;
    ASSERT_TRUE(panels->IsPanelActive("ChipsOfferPopup"));
    answer.SetResult();
    game->Play(2);
    EXPECT_TRUE(panels->IsPanelActive("ChipsOfferPopup"));
}

// The payments are pending until somebody else approves them. If that happens during the tutorial, the purchase is
// delivered when the tutorial is over.
TEST_F(PaidGameTest, LatePaymentsWaitForTheEndOfTheTutorial) {
    Start();
    const int32_t chips = Chips();
    std::vector<QzPaymentTransaction> payments;
    store->Answer = [&](QzPaymentTransaction& begun) {
        begun.pending = true;
        payments.push_back(begun);
        return true;
    };
    for (int32_t pack = 0; pack < 2; ++pack) {
        DeferredClient::ForgetTask(Get<IInAppPurchases>()->Pay(
            {.IAPList = "pack_small", .StoreItem = "shop_items.chips_small", .Source = "test"}));
        game->Play(2);
    }
    const auto pay = [&](size_t pack) {
        payments.at(pack).pending = false;
        Get<IAPManager>()->PaymentTransactionSucceeded(payments[pack]);
        game->Play(5);
    };
    pay(0);
    EXPECT_EQ(Chips(), chips) << "a delivery mustn't interrupt the tutorial";
    DeferredClient::ForgetTask(
        Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    game->Play(1);
    Get<UIActionRegistry>()->TriggerAction("back_in_town");
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 20000);
    game->Tap("UI/CelebrationLayer/SimpleRewardsDialog/Collect");
    game->Play(3);
    pay(1);
    game->Run("back"); // closes the offer that the first payment triggered
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 40000);
}

// The player follows a link to a round while the platform's store is still processing the payment.
TEST_F(PaidGameTest, PurchasesDuringARoundAreShownAfterwards) {
    Start();
    const auto commands = Get<DeferredClient::CommandDispatcher>();
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_GainPlayerLevelCmd>(1)));
    game->Play(3);
    const auto panels = Get<UIManager>()->StackPanelManager;
    Get<UIActionRegistry>()->TriggerAction("enter_store_state_to_chips");
    game->Play(1.5);
    store->IsSilent = true;
    for (const auto& item :
         *Get<IDataProvidingService>()->GetDataProvider<StoreDataProvider>()->StoreData->ShowingCategory()->_shopOffers)
        if (item.Cast<StoreCategoryShopItemModel>()->Id() == "shop_items.chips_small")
            Get<UIActionRegistry>()->TriggerAction("purchase", ActionParams{item});
    game->Play(1);
    ASSERT_EQ(store->Payloads.size(), 1u);
    Get<DeepLinks>()->OpenLink("internal://intent/play_zidor?location=campaign_1_1&room=london", {});
    game->Play(5);
    game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption");
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    game->Play(12);
    const int32_t chips = Chips();
    Get<IAPManager>()->PaymentTransactionSucceeded(store->GetOutstandingPurchases().Result().at(0));
    Get<DeepLinks>()->OnDeepLinkActivated("tolvanebingo://coupon/unknown");
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 20000);
    EXPECT_FALSE(panels->IsPanelActive("SimpleRewardsDialog"));
    EXPECT_FALSE(panels->IsPanelActive("GenericMessageBox"));
    for (const char* action : {"exit_zidor", "GENERIC_MESSAGEBOX_BUTTON_1", "awards_over"}) {
        Get<UIActionRegistry>()->TriggerAction(action);
        game->Play(3);
    }
    EXPECT_TRUE(panels->IsPanelActive("SimpleRewardsDialog"));
    EXPECT_TRUE(panels->IsPanelActive("GenericMessageBox")) << "the coupon's message must appear now";
}

TEST_F(PaidGameTest, ACouponGrantsItsGiftOnce) {
    Start();
    const auto panels = Get<UIManager>()->StackPanelManager;
    const auto follow = [&](double seconds = 1) {
        Get<DeepLinks>()->OnDeepLinkActivated("tolvanebingo://coupon/Welcome");
        game->Play(seconds);
    };
    const auto close = [&] {
        game->Run("back");
        game->Play(1);
    };
    for (int32_t tap = 0; tap < 2; ++tap) follow();
    EXPECT_FALSE(panels->HasAnyActivePanel()) << "the coupon mustn't interrupt the tutorial";
    DeferredClient::ForgetTask(
        Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    game->Play(1);
    Get<UIActionRegistry>()->TriggerAction("back_in_town");
    follow(); // while the gift's popup is loading
    ASSERT_TRUE(panels->IsPanelActive("TacticalOfferPopup"));
    close();
    EXPECT_FALSE(panels->IsPanelActive("TacticalOfferPopup")) << "the popup must open only once";
    for (int32_t tap = 0; tap < 2; ++tap) follow();
    ASSERT_TRUE(panels->IsPanelActive("TacticalOfferPopup"));
    close();
    EXPECT_FALSE(panels->IsPanelActive("TacticalOfferPopup"));
    panels->ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "Another dialog", "", true);
    game->Play(1);
    for (const double seconds : {0.1, 1.0}) follow(seconds); // before the other dialog has faded out
    ASSERT_TRUE(panels->IsPanelActive("TacticalOfferPopup"));
    close();
    EXPECT_TRUE(panels->IsPanelActive("GenericMessageBox")) << "the popup must open only once";
    close();
    follow();
    const int32_t chips = Chips();
    game->Tap("UI/LocalPopupLayer5/TacticalOfferPopup/Items/All/Item/Buy");
    game->Play(0.1);
    EXPECT_FALSE(game->Find("UI/LocalPopupLayer5/TacticalOfferPopup/Time/Over").IsActive())
        << "the text must stay hidden while the popup fades out";
    game->Play(3);
    EXPECT_EQ(Chips(), chips + 5000);
    EXPECT_FALSE(panels->IsPanelActive("GenericMessageBox"));
    follow();
    EXPECT_TRUE(panels->IsPanelActive("GenericMessageBox"));
}

// After a long pause, the client restarts. If it followed the link first, the restart would close the coupon's popup.
TEST_F(PaidGameTest, LinksAfterALongPauseAreFollowedAfterTheRestart) {
    Start();
    const auto link = New<LaunchLink>("");
    game->Played.Services().AddInstance(link);
    const auto followAfterPause = [&](int minutes) {
        game->Played.Client().OnPauseChanged(true);
        link->Url = "tolvanebingo://coupon/unknown";
        game->Play(0.1);
        game->Clock.Advance(TimeSpan::FromMinutes(minutes));
        game->Played.Client().OnPauseChanged(false);
        game->Play(1);
        return link->Url.empty();
    };
    EXPECT_TRUE(followAfterPause(1));
    EXPECT_FALSE(followAfterPause(16));
    EXPECT_EQ(game->Played.Client().RestartCount(), 1);
}

TEST_F(PaidGameTest, AGiftLinkShowsItsMessageImmediately) {
    Start();
    DeferredClient::ForgetTask(
        Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    game->Play(1);
    Get<TeakSDKManager>()->OnReward(ChipLinkStatus::GrantReward);
    game->Play(1);
    EXPECT_EQ(game->Get<Label>("UI/GlobalPopupLayer/GenericMessageBox/Card/Title/Text")._text, "A gift for you!");
}

TEST_F(PaidGameTest, TheGoldenPassCanBeBought) {
    Start();
    const auto actions = Get<UIActionRegistry>();
    const auto panels = Get<UIManager>()->StackPanelManager;
    const auto trigger = [&](const char* action, double seconds) {
        actions->TriggerAction(action);
        game->Play(seconds);
    };
    const auto commands = Get<DeferredClient::CommandDispatcher>();
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_GainPlayerLevelCmd>(2)));
    game->Play(4);
    Get<DeepLinks>()->OpenLink("internal://intent/zidor_pass", {});
    game->Play(2);
    trigger("open_purchase_zidor_pass_offer_from_bottom_button", 1.5);
    ASSERT_TRUE(panels->IsPanelActive("SeasonPass/Offer"));
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/golden-pass.png"), game->Picture()));
    game->Tap("UI/LocalPopupLayer5/Offer/Buy/Price");
    game->Play(2);
    EXPECT_TRUE(Get<ZidorPassManager>()->IsPurchasedGoldenPass());
    EXPECT_TRUE(panels->IsPanelActive("SeasonPass/ThankYou"));
    trigger("play_close_thankyou_popup", 2.5);
    EXPECT_FALSE(panels->IsPanelActive("SeasonPass/ThankYou"));
    EXPECT_FALSE(panels->IsPanelActive("SeasonPass/Offer"));
}

// Payments are pending until somebody else approves them. The first payment is refused.
TEST_F(PaidGameTest, NobodyPaysForTheGoldenPassTwice) {
    Start();
    const auto panels = Get<UIManager>()->StackPanelManager;
    const auto commands = Get<DeferredClient::CommandDispatcher>();
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_GainPlayerLevelCmd>(2)));
    game->Play(4);
    QzPaymentTransaction payment;
    store->Answer = [&](QzPaymentTransaction& begun) {
        begun.pending = true;
        payment = begun;
        return true;
    };
    const auto openOffer = [&] {
        while (panels->HasAnyActivePanel()) {
            game->Run("back");
            game->Play(1);
        }
        Get<DeepLinks>()->OpenLink("internal://intent/offer_zidor_pass", {});
        game->Play(1.5);
        return panels->IsPanelActive("SeasonPass/Offer");
    };
    for (const size_t payments : {1, 2}) {
        ASSERT_TRUE(openOffer());
        for (int32_t tap = 0; tap < 2; ++tap) {
            game->Tap("UI/LocalPopupLayer5/Offer/Buy/Price");
            game->Play(2);
        }
        EXPECT_EQ(store->Payloads.size(), payments);
        EXPECT_FALSE(openOffer());
        EXPECT_TRUE(panels->IsPanelActive("GenericMessageBox")) << "a message must say that the pass is on its way";
        if (payments == 1) Get<IAPManager>()->PaymentTransactionFailed(payment);
        game->Play(4);
    }
    game->Run("back");
    payment.pending = false;
    Get<IAPManager>()->PaymentTransactionSucceeded(payment);
    game->Play(4);
    EXPECT_TRUE(Get<ZidorPassManager>()->IsPurchasedGoldenPass());
    EXPECT_FALSE(openOffer());
    EXPECT_TRUE(panels->IsPanelActive("SeasonPassDialog"));
    Get<DeepLinks>()->OpenLink("internal://intent/offer?proto=golden_pass", {});
    game->Play(1.5);
    game->Tap("UI/LocalPopupLayer5/Offer/Buy/Price");
    game->Play(2);
    EXPECT_EQ(store->Payloads.size(), 2u);
}

// The payment is only approved in the next season. Until then, the platform's store doesn't list it.
TEST_F(PaidGameTest, ALatePaymentUnlocksTheGoldenPassOfTheOldSeason) {
    Start();
    const auto points = New<Sim::Meta::Commands::DEBUG_GenerateLootCmd>();
    points->LootDescriptors = {{{.Type = LootType::Resource,
                                 .Proto = Get<ZidorPassManager>()->Pass()->PassPointResource.Proto(),
                                 .Amount = FixedPointNumber(30)}}};
    const auto commands = Get<DeferredClient::CommandDispatcher>();
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_DisableFTUECmd>()));
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(New<DEBUG_GainPlayerLevelCmd>(2)));
    DeferredClient::ForgetTask(commands->CheckAndDispatchAsync(points));
    game->Play(4);
    QzPaymentTransaction payment;
    store->Answer = [&](QzPaymentTransaction& begun) {
        payment = begun;
        begun.pending = true;
        return true;
    };
    Get<DeepLinks>()->OpenLink("internal://intent/offer_zidor_pass", {});
    game->Play(1.5);
    game->Tap("UI/LocalPopupLayer5/Offer/Buy/Price");
    game->Play(2);
    store->CompletePaymentTransaction(payment);

    Start(DateTime({2026, 2, 5}, DateTimeKind::Utc));
    const auto panels = Get<UIManager>()->StackPanelManager;
    const auto closeUntil = [&](const auto& isReached) {
        for (int32_t i = 0; i < 10 && !isReached(); ++i) game->Run("back"), game->Play(1.5);
        return isReached();
    };
    ASSERT_TRUE(closeUntil([&] { return !panels->HasAnyActivePanel(); }));
    Get<IAPManager>()->PaymentTransactionSucceeded(payment);
    game->Play(4);
    EXPECT_TRUE(closeUntil([&] { return panels->IsPanelActive("SeasonPass/LastSeason"); }));
    EXPECT_FALSE(Get<ZidorPassManager>()->IsPurchasedGoldenPass()) << "the new season's pass must stay locked";
}

TEST_F(PaidGameTest, DebugDialogAndLogViewerWork) {
    Start();
    const int32_t chips = Chips();
    const Ref<BrackwenStackPanelManager> panels = Get<UIManager>()->StackPanelManager;
    panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "", "The tester reads this", true);
    game->Play(1);
    for (int32_t frame = 0; frame < 3; ++frame) { // while three fingers touch the screen
        Get<DebugMenus>()->DEBUG_ShowDebugDialog();
        game->Frame();
    }
    game->Play(1);
    Get<UIActionRegistry>()->TriggerAction("DEBUG_toggle_fps");
    Get<UIActionRegistry>()->TriggerAction("DEBUG_Stamina");
    game->Play(1);
    EXPECT_GT(Chips(), chips);
    EXPECT_TRUE(game->Find("UI/CheatLayer/FPSDisplay").IsActive());
    Get<EngineTimeScaleManager>()->SetMetaSimScale(10);
    Get<UIActionRegistry>()->TriggerAction("DEBUG_time_scale_reset");
    EXPECT_EQ(Get<EngineTimeScaleManager>()->MetaSimScale(), 1);
    Get<UIActionRegistry>()->TriggerAction("close_debug_dialog");
    game->Play(1);
    EXPECT_TRUE(panels->IsPanelActive("GenericMessageBox")) << "the debug dialog must only open once";
    panels->DeactivateAllPanels();
    Get<DebugMenus>()->DEBUG_ShowLogViewer();
    game->Play(1);
    EXPECT_TRUE(panels->IsPanelActive("LogViewerDialog"));
    EXPECT_FALSE(panels->IsPanelActive("DebugDialog"));

    // The log viewer shows only selected channels. New channels are selected.
    const std::string viewer = "UI/GlobalPopupLayer/LogViewerDialog/";
    const auto shownWith = [&](const char* choice) {
        for (const std::string& button :
             {std::string("Card/Channels"), "Filter/" + std::string(choice), std::string("Filter/Done")}) {
            game->Tap(viewer + button);
            game->Play(0.5);
        }
        return std::ranges::count_if(game->Find(viewer + "Card/List/Rows").Children(),
                                     [](const auto& entry) { return entry->IsActive(); });
    };
    QzLogger::LogError("Chat", "Nobody answers");
    const auto few = shownWith("None");
    EXPECT_LT(few, shownWith("All"));

    // Reads a message with markup, while a channel is hidden.
    const auto tap = [&](const std::string& button) {
        game->Tap(viewer + button);
        game->Play(1);
    };
    const std::string channel = "Filter/List/Rows/LogCategory/Shown";
    tap("Card/Clear");
    QzLogger::LogError("Chat", "<color=white>Nobody answers</color>");
    for (const std::string& button : {std::string("Card/Channels"), channel, std::string("Filter/Done")}) tap(button);
    tap("Card/List/Rows/LogEntry");
    EXPECT_FALSE(game->Get<Label>("UI/GlobalPopupLayer/GenericMessageBox/Card/Message")._text.starts_with("<color"))
        << "white text would be invisible in the message box";
    game->Run("back");
    game->Play(1);
    tap("Card/Channels");
    EXPECT_FALSE(game->Find(viewer + channel).IsActive()) << "the channel must stay hidden";
}

} // namespace
} // namespace Brackwen::Client
