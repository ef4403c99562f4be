// Tests purchases with the game's own content. Before each command, the player is stored and loaded, as on the server.
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/quests/PatchedContent.h"
#include "game/shared/SessionData.h"
#include "game/store/EconEQMetaData.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "game/store/StoreTypes.h"
#include "game/time/CalendarEvents.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "runtime/text/Culture.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;

constexpr std::string_view cEvening = R"j({
    "tactical_offers": {"evening": {"default_duration": "2h", "items": [{"shop_item": "shop_items.evening"}]},
                        "bundle": {"default_duration": "2h", "items": [{"shop_item": "shop_items.ladder_3"}]}},
    "shop_items": {
        "evening": {"iap_product": "iap_lists.pack_medium", "purchase_requirements": {"exp": "Sim.Player.Level < 10"},
                    "loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 500}]}},
        "broken": {"costs": [{"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 5}],
                   "loot": {"roll_strategy": "SelectAll", "table_entries": [
                       {"loot_type": "Resource", "resource": "resources.gold", "min_amount":
                           "Sim.Shop.TryGetItemByID('shop_items.evening').Proto.PotentialRolls + 2"}]}},
        "lucky": {"potential_rolls": 3, "chance_per_roll": 100,
                  "loot": {"roll_strategy": "SelectAll", "table_entries": [
                      {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 1}]},
                  "bonus_loot": {"roll_strategy": "SelectAll", "table_entries": [
                      {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 10}]}},
        "rare": {"_import_": "shop_items.lucky", "potential_rolls": 4000, "chance_per_roll": 0.5}},
    "always_active_shop_stock_providers": {"luck": {"allowances": {"shop_items.lucky": 1, "shop_items.rare": 1,
                                                             "shop_items.broken": 1}}},
    "econ_modifiers": {"early": {"requirement": {"exp": "Sim.Player.Level < 10"},
                                 "resource_multiplier": {"resources.stamina": {"offers": 1.5, "daily_bonus": 1.5}},
                                 "slotchips_modifier": {"payout_multipliers": [7]},
                                 "popup_config": {"infor_source_name": ["HasPurchase"]}}}
})j";

Ref<IProtoResolver> Evening() {
    static const CompiledFolder sContent = CompileGameContentWith(cEvening);
    EXPECT_EQ(sContent.messages, "");
    return sContent.root;
}

struct StoreTest : testing::Test {
    MetaWorld world{Evening()};
    Ref<MetaSimulation> sim = world.NewPlayer(7);

    StoreTest() {
        RegisterStoreViews(*world.views);
        StartSession();
    }
    void StartSession() {
        world.player->SetSim(sim);
        sim->UpdateTo(sim->CommandTime());
        sim->StartSession({});
    }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
    void Reload() {
        world.store->Drop(MetaSimulation::PID());
        world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        const std::string state = world.store->RetrievePersistencyData();
        world.store->EjectPersistencyRecord();
        world.store->SetPersistencyData(state, true);
        sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
        world.player->SetSim(sim);
    }
    bool Do(const Ref<ISimCommand>& command) {
        Reload();
        if (!world.HandlerOf(*command)->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton()))
            return false;
        world.Handle(command);
        return true;
    }
    template<class T> static Ref<T> Proto(const std::string& path) {
        return Evening()->GetByID<T>(ProtoIDGen::FromPath(path));
    }
    Ref<ShopItem> Item(const std::string& name) const { return sim->Shop()->TryGetItemByID("shop_items." + name); }
    bool Buy(const std::string& name, const std::string& offer = {}) {
        const auto buy = New<PurchaseShopItemCmd>("shop_items." + name);
        buy->OfferName = offer;
        return Do(buy);
    }
    bool Reserve(const std::string& product, const std::string& name, const std::string& offer = {},
                 bool isPaidLate = false) {
        const auto reserve = New<IAP::ReserveIAPCmd>();
        reserve->IAP = product;
        reserve->StoreItem = "shop_items." + name;
        reserve->OfferName = offer;
        reserve->IsPaidLate = isPaidLate;
        return Do(reserve);
    }
    void StartEvening() const {
        sim->Process(
            [&] { sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>("tactical_offers.evening")); });
    }
    // `answer` is the result of the receipt's verification, which the server passes to the command.
    bool Verify(const std::string& product, const JsonValue& answer, const char* receipt = "") {
        const auto verify = New<IAP::VerifyReceiptCmd>();
        verify->IAP = product;
        verify->Store = "debug";
        verify->Receipt = receipt;
        verify->TransactionId = "0";
        SessionData::UpdateJson(*world.store, MetaSharedKeys::PurchaseReceiptVerification.PersistenceID(), answer,
                                PersistenceFlags::SessionData);
        return Do(verify) && sim->IAPPersistence()->HasVerifiedTransaction(product);
    }
    bool Verify(const std::string& product, const char* receipt = "T1") {
        return Verify(product, JsonObject{{"product_id", product},
                                          {"additional_data", JsonObject{{"default_transaction_id", receipt}}}});
    }
    bool Acknowledge(const std::string& product) {
        const auto acknowledge = New<IAP::AcknowledgePurchaseCmd>();
        acknowledge->ProductId = product;
        return Do(acknowledge);
    }
    bool Remove(const std::string& product, bool wasSuccessful) {
        const auto remove = New<IAP::IAPRemoveVerifiedTransactionCmd>();
        remove->IAP = product;
        remove->PurchaseSuccessful = wasSuccessful;
        return Do(remove);
    }
    int32_t Amount(int32_t id) const { return sim->Resources()->At(id)->Current(); }
};

TEST_F(StoreTest, AnOfferIsPaidDeliveredOnceAndGoneInTheEvening) {
    sim->Resources()->Chips()->SetStackCount(1150);
    StartEvening();
    const std::string product = "pack_medium_1";
    EXPECT_FALSE(Buy("evening")); // it isn't paid for
    EXPECT_FALSE(Reserve("pack_small_1", "evening"));
    EXPECT_TRUE(Reserve(product, "evening", "made up"));
    EXPECT_EQ(sim->IAPPersistence()->GetReservationInfo(product)->TransactionId, 0);
    EXPECT_EQ(sim->IAPPersistence()->GetReservationInfo(product)->OfferName, "") << "a client could send any length";
    EXPECT_FALSE(Reserve(product, "evening"));

    EXPECT_FALSE(Verify(product, JsonValue())); // the server doesn't know the receipt
    EXPECT_FALSE(Verify(product, JsonObject{{"product_id", "pack_small_1"}}));
    EXPECT_TRUE(Verify(product));
    EXPECT_FALSE(sim->IAPPersistence()->HasIAPReservation(product));
    EXPECT_FALSE(Acknowledge(product)); // the player hasn't got it yet

    EXPECT_TRUE(Buy("evening"));
    EXPECT_EQ(Amount(IDs::Resources::Chips), 1900);
    EXPECT_TRUE(Store::Shop::IsItemSoldOut(Item("evening")));
    EXPECT_EQ(sim->IAPPersistence()->StepOf(product), 1);
    EXPECT_EQ(sim->IAPPersistence()->GetLastPurchaseTransaction().TransactionId, "T1");
    EXPECT_FALSE(Remove(product, false)); // refused: otherwise, the same receipt could pay again
    EXPECT_TRUE(Buy("lucky"));            // free items don't interrupt the purchase
    EXPECT_FALSE(Buy("evening"));

    EXPECT_TRUE(Acknowledge(product));
    EXPECT_EQ(Amount(IDs::Resources::BelwickPoints), 50);
    EXPECT_FALSE(Acknowledge(product));
    EXPECT_TRUE(Remove(product, true));
    EXPECT_FALSE(Remove(product, true));
    const auto& purchases = *sim->IAPPersistence();
    EXPECT_EQ(purchases.GetCompletedTransactions().size(), 1u);
    EXPECT_EQ(purchases.TotalTransactionSpent(), Item("evening")->IAPPrice());
    EXPECT_EQ(purchases.GetLastPurchaseTransaction().CurrentStep, PurchaseStep::Finish);
    EXPECT_FALSE(Buy("evening"));
    EXPECT_EQ(Amount(IDs::Resources::Chips), 1900);
    EXPECT_TRUE(Reserve("pack_small_1", "chips_small"));
    EXPECT_FALSE(Verify("pack_small_1")); // refused: the receipt has already paid for the offer

    Wait(TimeSpan::FromHours(2));
    EXPECT_FALSE(Item("evening"));
    EXPECT_EQ(sim->TacticalOfferManager()->TrackedOffers().Count(), 1); // the offer that the first purchase has started
}

// The platform's store reports that payments have failed, but they succeed after the offer is over.
TEST_F(StoreTest, AnOfferIsDeliveredForEachPaymentThatSucceedsLate) {
    const std::string product = "pack_medium_1", other = "pack_medium_2";
    const auto reserveLate = [&](const std::string& as, const char* name) { return Reserve(as, name, {}, true); };
    StartEvening();
    for (int32_t attempt = 0; attempt < 2; ++attempt) {
        EXPECT_TRUE(Reserve(product, "evening"));
        const auto giveUp = New<IAP::UnReserveIAPCmd>();
        giveUp->IAP = product;
        EXPECT_TRUE(Do(giveUp));
    }
    Wait(TimeSpan::FromHours(3));
    EXPECT_FALSE(Item("evening"));
    EXPECT_FALSE(Reserve(product, "evening")) << "it isn't sold any more";
    EXPECT_FALSE(reserveLate(other, "evening") || reserveLate(product, "ladder_3")) << "the player hadn't begun to pay";
    IAPPersistence next;
    next.TakeOver(*sim->IAPPersistence());
    EXPECT_TRUE(next.HasGivenUp(product, "shop_items.evening")) << "also in another saved state";
    for (const char* receipt : {"T1", "T2"}) {
        EXPECT_TRUE(reserveLate(product, "evening"));
        EXPECT_TRUE(Verify(product, receipt) && Buy("evening") && Acknowledge(product) && Remove(product, true));
    }
    EXPECT_FALSE(reserveLate(product, "evening")) << "once for each attempt";
}

// In each of two saved states, the player has paid for the same product, but hasn't received the item yet.
TEST_F(StoreTest, APlayerWhoContinuesElsewhereIsOwedBothItems) {
    const std::string product = "pack_medium_1", pass = "shop_items.golden_pass";
    IAPPersistence former, next;
    former.AddIAPReservation(product, "shop_items.starter_pack", "");
    former.GiveUpIAPReservation(product); // its payment failed
    former.AddVerifiedTransaction({.IAP = product, .StoreItem = pass, .ReceiptId = "T1"});
    next.AddVerifiedTransaction({.IAP = product, .StoreItem = "shop_items.diamonds_small", .ReceiptId = "T2"});
    next.TakeOver(former);
    EXPECT_TRUE(next.HasGivenUp(product, pass));
}

// A receipt is refused the second time, even if the platform's store doesn't number its payments, and many other
// payments have come in between.
TEST_F(StoreTest, AReceiptPaysOnce) {
    const std::string product = "pack_small_1";
    const auto pay = [&](const std::string& receipt, const JsonObject& data = {{"amazon_user_id", "ann"}}) {
        if (!sim->IAPPersistence()->HasIAPReservation(product)) EXPECT_TRUE(Reserve(product, "chips_small"));
        return Verify(product, JsonObject{{"product_id", product}, {"additional_data", data}}, receipt.c_str()) &&
               Buy("chips_small") && Acknowledge(product) && Remove(product, true);
    };
    EXPECT_TRUE(pay("first"));
    EXPECT_FALSE(pay("first"));
    for (size_t number = 0; number <= IAPPersistence::MAX_PURCHASING_RECORD; ++number)
        ASSERT_TRUE(pay("later " + std::to_string(number)));
    EXPECT_FALSE(pay("first"));
    const JsonObject numbered{{"google_transaction_id", 77}};
    EXPECT_TRUE(pay("numbered", numbered));
    EXPECT_FALSE(pay("numbered ", numbered)) << "the client has only changed the receipt's text";
    for (const char* receipt : {"one", "another"}) EXPECT_TRUE(pay(receipt, {{"google_transaction_id", 0}}));
}

TEST_F(StoreTest, WhatIsBeingPaidForComesAlsoAfterItsOffer) {
    StartEvening();
    EXPECT_TRUE(Reserve("pack_medium_1", "evening"));
    EXPECT_TRUE(Reserve("pack_medium_2", "evening")); // only one is in stock, but the player can pay for two
    Wait(TimeSpan::FromHours(3));
    EXPECT_TRUE(sim->Shop()->IsPreventRemovedShopItem("shop_items.evening"));
    EXPECT_FALSE(Buy("evening"));
    EXPECT_TRUE(Verify("pack_medium_1"));
    EXPECT_FALSE(Verify("pack_medium_2")) << "by the receipt that pays for the first";
    EXPECT_TRUE(Verify("pack_medium_2", "T2"));
    EXPECT_TRUE(Buy("evening") && Buy("evening"));
    EXPECT_FALSE(Buy("evening"));
    EXPECT_EQ(sim->Shop()->GetPurchaseCount(Proto<ProtoShopItem>("shop_items.evening")), 2);
}

TEST_F(StoreTest, WhatThePlayerMayNotBuyCantBePaidFor) {
    StartEvening();
    EXPECT_TRUE(Reserve("pack_medium_1", "evening"));
    sim->Process([&] { sim->Player()->SetLevel(10); });
    EXPECT_FALSE(Reserve("pack_medium_2", "evening"));
    EXPECT_TRUE(Verify("pack_medium_1") && Buy("evening")) << "it was paid for before";
}

TEST_F(StoreTest, WhatCannotBeGivenCostsNothing) {
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("broken")); // its loot needs an offer that doesn't run: nothing is delivered or paid
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds);
    EXPECT_EQ(Item("broken")->DeterminePurchasableQuantity(), ShopStockQuantity(1));
    StartEvening();
    EXPECT_TRUE(Buy("broken"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds - 3);
}

TEST_F(StoreTest, ABonusMayBeRarerThanOneInAHundred) {
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("rare"));
    const int32_t wins = (Amount(IDs::Resources::Diamonds) - diamonds - 1) / 10;
    EXPECT_GT(wins, 5);
    EXPECT_LT(wins, 35);
}

TEST_F(StoreTest, StockIsLimitedUntilItComesAnew) {
    const auto dailies = Proto<ProtoShopStockProvider>("always_active_shop_stock_providers.dailies");
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("lucky"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 31); // each try has a chance of 100 %
    EXPECT_FALSE(Buy("lucky"));
    EXPECT_TRUE(Buy("daily_gift"));
    EXPECT_FALSE(Buy("daily_gift"));
    EXPECT_TRUE(Buy("chips_for_diamonds"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 21);
    EXPECT_EQ(sim->IAPPersistence()->GetMarketplaceTransactions().size(), 1u); // gifts don't count
    EXPECT_TRUE(Do(New<RestockShopStockCmd>(dailies)));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 16);
    EXPECT_TRUE(Buy("daily_gift"));
    sim->Process([&] { sim->Publish(NewDayEvent()); });
    EXPECT_TRUE(Buy("daily_gift"));
    EXPECT_FALSE(Buy("lucky"));
    EXPECT_FALSE(
        Do(New<RestockShopStockCmd>(Proto<ProtoShopStockProvider>("always_active_shop_stock_providers.luck"))));
}

TEST_F(StoreTest, TheStorefrontShowsWhatCanBeSeen) {
    const auto main = Proto<ProtoShopStorefront>("shop_storefronts.main");
    EXPECT_EQ(main->StartingTab, main->GetCategory("daily"));
    EXPECT_FALSE(main->GetCategory("Chips").HasValue());
    std::vector<std::string> names;
    for (const Ref<ShopItem>& item : sim->Shop()->GetRelevantItems(main))
        names.emplace_back(item->Proto()->ProtoName());
    EXPECT_THAT(names, AllOf(Contains("chips_small"), Not(Contains("lucky")))) << "lucky is in no storefront";
    const Ref<ShopItem> chips = Item("chips_small");
    EXPECT_EQ(chips->GetString("title"), "30,000 chips");
    EXPECT_EQ(chips->Proto()->CategoryOn(main)->CategoryId(), "chips");
    EXPECT_EQ(chips->GetNameFirstRealProduct("apple"), "pack_small_1");
    EXPECT_TRUE(chips->DeterminePurchasableQuantity().IsInfinite());
    EXPECT_EQ(Item("daily_gift")->GetPotentialLoot().at(0).UpperRange, 1500);
    EXPECT_EQ(Item("daily_gift")->GetItemInterval(), StockInterval::Daily);
    const CultureScope german(FindCulture("de-DE"));
    EXPECT_EQ(chips->GetString("title"), "30.000 chips");
}

TEST_F(StoreTest, ALadderIsClimbedStepByStep) {
    sim->Process(
        [&] { sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>("tactical_offers.ladder")); });
    const auto step = [&](const char* name) { return Buy(name, "ladder"); };
    EXPECT_FALSE(step("ladder_3"));
    EXPECT_TRUE(Buy("ladder_1")) << "a manipulated client may name no offer";
    EXPECT_FALSE(Buy("ladder_1"));
    EXPECT_FALSE(step("ladder_2"));
    EXPECT_FALSE(step("ladder_3"));
    const std::string sameID = "zxfecjal";
    ASSERT_EQ(ProtoIDGen::FromPath(sameID), ProtoIDGen::FromPath("shop_items.ladder_3"));
    EXPECT_FALSE(Do(New<PurchaseShopItemCmd>(sameID))) << "no offer knows it by that name";
    EXPECT_TRUE(Reserve("pack_small_2", "ladder_2") && Verify("pack_small_2") && step("ladder_2") && step("ladder_3"));
    EXPECT_FALSE(sim->TacticalOfferManager()->GetActiveTacticalOffer("ladder"));
    EXPECT_FALSE(step("ladder_3"));
}

TEST_F(StoreTest, WhatIsInSeveralOffersCanBeBoughtInEach) {
    sim->Process([&] {
        const auto ladder = Proto<ProtoTacticalOffer>("tactical_offers.ladder");
        sim->TacticalOfferManager()->ActivateOffer(ladder);
        sim->TacticalOfferManager()->ActivateOffer(ladder, "ladder_party",
                                                   sim->Now().ToDateTime() + TimeSpan::FromDays(1));
        sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>("tactical_offers.bundle"));
    });
    const auto progress = [&](const char* id) {
        return sim->TacticalOfferManager()->GetTacticalOffer(id)->RollingOfferProgress;
    };
    const auto isSoldOut = [&](const char* id) {
        const auto left = sim->TacticalOfferManager()->GetTacticalOffer(id)->DetermineRemainingAllowanceFor(
            Proto<ProtoShopItem>("shop_items.ladder_1"));
        return left.value_or(ShopStockQuantity::Zero) <= ShopStockQuantity::Zero;
    };
    EXPECT_TRUE(Buy("ladder_1", "ladder_party"));
    EXPECT_TRUE(isSoldOut("ladder_party"));
    EXPECT_FALSE(isSoldOut("ladder"));
    EXPECT_EQ(progress("ladder_party"), 1);
    EXPECT_FALSE(Buy("ladder_1", "ladder_party"));
    EXPECT_EQ(progress("ladder"), 0);
    EXPECT_TRUE(Buy("ladder_1", "ladder"));
    for (const char* other : {"", "evening", "made up"}) EXPECT_FALSE(Buy("ladder_3", other)) << other;
    EXPECT_TRUE(Buy("ladder_3", "bundle"));
}

TEST_F(StoreTest, ANewLevelMayBringOtherModifiers) {
    EXPECT_EQ(sim->EconEQMetaData()->CurrentModifier()->ProtoName(), "early");
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::OFFERS), FixedPointNumber(3) / 2);
    EXPECT_FALSE(sim->EconEQMetaData()->ReachNewModifierEqRange);
    const auto machine = Proto<ProtoMinigame>("minigames.chips"), mine = Proto<ProtoMinigame>("minigames.diamonds");
    for (const auto& each : {machine, mine}) {
        sim->Process([&] { sim->SlotsManager()->StartSlotsGame(each); });
        sim->SlotsManager()->SetBetLevel(each, 0);
    }
    const int32_t bet = sim->SlotsManager()->GetCostToPlay(machine),
                  vouchers = sim->SlotsManager()->GetCostToPlay(mine);
    sim->Process([&] { sim->Player()->SetLevel(10); });
    EXPECT_EQ(sim->SlotsManager()->GetCostToPlay(mine), vouchers) << "only chips are scaled";
    EXPECT_EQ(sim->SlotsManager()->GetCostToPlay(machine) * 7, bet * machine->SlotsGameData->PayoutMultipliers[0]);
    EXPECT_EQ(sim->EconEQMetaData()->CurrentModifier()->ProtoName(), "late");
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::STORE_BONUS), FixedPointNumber(2));
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", "elsewhere"), FixedPointNumber::One);
    EXPECT_TRUE(sim->EconEQMetaData()->ReachNewModifierEqRange);
    EXPECT_TRUE(Do(New<CloseEconEQInfoPopupCmd>()));
    EXPECT_FALSE(sim->EconEQMetaData()->ReachNewModifierEqRange);
}

TEST(ShopStockTest, WhatAnUpdateBringsBackCanBeBoughtAgain) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(Evening().Cast<ProtoDataRoot>());
    const MetaWorld world(content);
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const auto startSession = [&] { sim->Process([&] { sim->Shop()->StartSession(); }); };
    startSession();
    const auto luck = sim->Shop()->GetStockProviderFromProto(
        StoreTest::Proto<ProtoShopStockProvider>("always_active_shop_stock_providers.luck"));
    const auto item = StoreTest::Proto<ProtoShopItem>("shop_items.lucky");
    luck->RecordPurchase(item);
    startSession();
    EXPECT_EQ(luck->DetermineRemainingAllowanceFor(item), ShopStockQuantity::Zero);

    content->SetLoadedData(WithPatch(content->LoadedData(), R"j({"always_active_shop_stock_providers": {
        "luck": {"allowances": {"shop_items.rare": 1}}}})j"));
    startSession();
    content->SetLoadedData(Evening().Cast<ProtoDataRoot>());
    startSession();
    EXPECT_EQ(luck->DetermineRemainingAllowanceFor(item), ShopStockQuantity(1));
}

TEST(ShopItemContentTest, TellsAmountsOfWhatThereIs) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"j({"shop_items": {"chips": {"loot": {"roll_strategy": "SelectAll"},
        "strings": {"title": "^{LootSelectAll('{{0:N0}}', 'diamonds')}^"}}}})j"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Missing proto reference: resources.diamonds"));
}

TEST(ShopStockQuantityTest, KnowsNoEnd) {
    const ShopStockQuantity five(5), seven(7), infinite = ShopStockQuantity::Infinite;
    EXPECT_EQ(five - seven, ShopStockQuantity::Zero);
    EXPECT_EQ(infinite - seven, infinite);
    EXPECT_EQ(five + infinite, infinite);
    EXPECT_GT(infinite, seven);
    EXPECT_EQ(TextOf(infinite), "ShopStockQuantity:∞");
    EXPECT_THROW(infinite.Amount(), InvalidOperationException);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
