// Tests purchases with the game's own content. The player is saved and reloaded before each command, as on the server.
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

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Not;

constexpr std::string_view cExtraContent = R"j({
    "tactical_offers": {"evening": {"default_duration": "2h", "items": [{"shop_item": "shop_items.evening"}]},
                        "bundle": {"default_duration": "2h", "items": [{"shop_item": "shop_items.ladder_3"},
                                                                       {"shop_item": "shop_items.chips_for_diamonds"}]},
                        "steps": {"default_duration": "2h", "rolling_offer": true, "items": [
                            {"shop_item": "shop_items.ladder_1"}, {"shop_item": "shop_items.chips_for_diamonds"},
                            {"shop_item": "shop_items.daily_gift"}]}},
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
        "rare": {"_import_": "shop_items.lucky", "potential_rolls": 4000, "chance_per_roll": 0.5},
        "gone": {"_import_": "shop_items.lucky"}},
    "always_active_shop_stock_providers": {"luck": {"allowances": {"shop_items.lucky": 1, "shop_items.rare": 1,
                                                             "shop_items.broken": 1},
        "random_stock": {"roll_strategy": "SelectAll", "table_entries": [
            {"shop_item": "shop_items.gone", "max_allowance": 0},
            {"shop_item": "shop_items.rare",
             "max_allowance": "Sim.Shop.TryGetItemByID('shop_items.evening').Proto.PotentialRolls"}]}}},
    "econ_modifiers": {"early": {"requirement": {"exp": "Sim.Player.Level < 10"},
                                 "resource_multiplier": {"resources.stamina": {"offers": 1.5, "daily_bonus": 1.5}},
                                 "slotchips_modifier": {"payout_multipliers": [7]},
                                 "popup_config": {"infor_source_name": ["HasPurchase"]}}}
})j";

Ref<IProtoResolver> StoreContent() {
    static const CompileResult sContent = CompileGameContentWith(cExtraContent);
    EXPECT_EQ(sContent.messages, "");
    return sContent.root;
}

struct StoreTest : testing::Test {
    MetaWorld world{StoreContent()};
    Ref<MetaSimulation> sim = world.NewPlayer(7);

    StoreTest() {
        RegisterStoreViews(*world.views);
        // Newcomers have a modifier of their own, which would come before those of this test.
        sim->Player()->RemapXP(5, 0);
        sim->Player()->UpdatePlayerLevel(false);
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
        return StoreContent()->GetByID<T>(ProtoIDGen::FromPath(path));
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
    void ActivateEveningOffer() const {
        sim->Process(
            [&] { sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>("tactical_offers.evening")); });
    }
    // Verifies a purchase. `answer` is the verification result that the server passes to the command.
    bool Verify(const std::string& product, const JsonValue& answer, const char* receipt = "") {
        const auto verify = New<IAP::VerifyReceiptCmd>();
        verify->IAP = product;
        verify->Store = "debug";
        verify->Receipt = receipt;
        verify->TransactionId = "0";
        SessionData::ReplaceDocument(*world.store, MetaSharedKeys::PurchaseReceiptVerification.PersistenceID(), answer,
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

TEST_F(StoreTest, PaidOfferIsDeliveredOnceAndExpires) {
    sim->Resources()->Chips()->SetStackCount(1150);
    ActivateEveningOffer();
    const std::string product = "pack_medium_1";
    EXPECT_FALSE(Buy("evening")); // the item isn't paid for yet
    EXPECT_FALSE(Reserve("pack_small_1", "evening"));
    EXPECT_TRUE(Reserve(product, "evening", "made up"));
    EXPECT_EQ(sim->IAPPersistence()->GetReservationInfo(product)->TransactionId, 0);
    EXPECT_EQ(sim->IAPPersistence()->GetReservationInfo(product)->OfferName, "")
        << "unknown offer names mustn't be stored";
    EXPECT_FALSE(Reserve(product, "evening"));

    EXPECT_FALSE(Verify(product, JsonValue())); // the server doesn't know the receipt
    EXPECT_FALSE(Verify(product, JsonObject{{"product_id", "pack_small_1"}}));
    EXPECT_TRUE(Verify(product));
    EXPECT_FALSE(sim->IAPPersistence()->HasIAPReservation(product));
    EXPECT_FALSE(Acknowledge(product)); // the item hasn't been delivered yet

    EXPECT_TRUE(Buy("evening"));
    EXPECT_EQ(Amount(IDs::Resources::Chips), 1900);
    EXPECT_TRUE(Store::Shop::IsItemSoldOut(Item("evening")));
    EXPECT_EQ(sim->IAPPersistence()->StepOf(product), 1);
    EXPECT_EQ(sim->IAPPersistence()->GetLastPurchaseTransaction().TransactionId, "T1");
    EXPECT_FALSE(Remove(product, false)); // refused, so that the receipt can't pay twice
    EXPECT_TRUE(Buy("lucky"));            // free items don't affect a pending purchase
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
    EXPECT_FALSE(Verify("pack_small_1")); // refused, because the receipt already paid for the offer

    Wait(TimeSpan::FromHours(2));
    EXPECT_FALSE(Item("evening"));
    EXPECT_EQ(sim->TacticalOfferManager()->TrackedOffers().Count(), 1); // the offer triggered by the first purchase
}

// Payments that the platform's store reported as failed may still succeed after the offer has expired.
TEST_F(StoreTest, LatePaymentsDeliverAnExpiredOfferOncePerAttempt) {
    const std::string product = "pack_medium_1", other = "pack_medium_2";
    const auto reserveLate = [&](const std::string& iap, const char* name) { return Reserve(iap, name, {}, true); };
    ActivateEveningOffer();
    for (int32_t attempt = 0; attempt < 2; ++attempt) {
        EXPECT_TRUE(Reserve(product, "evening"));
        const auto giveUp = New<IAP::UnReserveIAPCmd>();
        giveUp->IAP = product;
        EXPECT_TRUE(Do(giveUp));
    }
    Wait(TimeSpan::FromHours(3));
    EXPECT_FALSE(Item("evening"));
    EXPECT_FALSE(Reserve(product, "evening")) << "an expired offer mustn't be sold";
    EXPECT_FALSE(reserveLate(other, "evening") || reserveLate(product, "ladder_3"))
        << "a late payment must be refused if the player never started it";
    IAPPersistence next;
    next.TakeOverPurchasesOf(*sim->IAPPersistence());
    EXPECT_TRUE(next.HasGivenUp(product, "shop_items.evening")) << "failed payments must be taken over, too";
    for (const char* receipt : {"T1", "T2"}) {
        EXPECT_TRUE(reserveLate(product, "evening"));
        EXPECT_TRUE(Verify(product, receipt) && Buy("evening") && Acknowledge(product) && Remove(product, true));
    }
    EXPECT_FALSE(reserveLate(product, "evening")) << "each failed payment must be accepted late only once";
}

// In both saved states, the player has paid for the same product but hasn't received the item yet.
TEST_F(StoreTest, TakeOverKeepsUndeliveredItemsOfBothStates) {
    const std::string product = "pack_medium_1", pass = "shop_items.golden_pass";
    IAPPersistence former, next;
    former.AddIAPReservation(product, "shop_items.starter_pack", "");
    former.GiveUpIAPReservation(product); // the payment failed
    former.AddVerifiedTransaction({.IAP = product, .StoreItem = pass, .ReceiptId = "T1"});
    next.AddVerifiedTransaction({.IAP = product, .StoreItem = "shop_items.diamonds_small", .ReceiptId = "T2"});
    next.TakeOverPurchasesOf(former);
    EXPECT_TRUE(next.HasGivenUp(product, pass));
}

// A receipt is refused the second time, even after many other payments, and even if the platform's store doesn't number
// its transactions.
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
    EXPECT_FALSE(pay("numbered ", numbered)) << "a transaction must pay only once, even if the receipt's text differs";
    for (const char* receipt : {"one", "another"}) EXPECT_TRUE(pay(receipt, {{"google_transaction_id", 0}}));
}

TEST_F(StoreTest, ReservedItemsAreDeliveredAfterTheirOfferEnds) {
    ActivateEveningOffer();
    EXPECT_TRUE(Reserve("pack_medium_1", "evening"));
    EXPECT_TRUE(Reserve("pack_medium_2", "evening")); // only one item is in stock, but the player can pay for two
    Wait(TimeSpan::FromHours(3));
    EXPECT_TRUE(sim->Shop()->IsPreventRemovedShopItem("shop_items.evening"));
    EXPECT_FALSE(Buy("evening"));
    EXPECT_TRUE(Verify("pack_medium_1"));
    EXPECT_FALSE(Verify("pack_medium_2")) << "a receipt must pay for only one item";
    EXPECT_TRUE(Verify("pack_medium_2", "T2"));
    EXPECT_TRUE(Buy("evening") && Buy("evening"));
    EXPECT_FALSE(Buy("evening"));
    EXPECT_EQ(sim->Shop()->GetPurchaseCount(Proto<ProtoShopItem>("shop_items.evening")), 2);
}

TEST_F(StoreTest, ItemsWithUnmetRequirementsCantBeReserved) {
    ActivateEveningOffer();
    EXPECT_TRUE(Reserve("pack_medium_1", "evening"));
    sim->Process([&] { sim->Player()->SetLevel(10); });
    EXPECT_FALSE(Reserve("pack_medium_2", "evening"));
    EXPECT_TRUE(Verify("pack_medium_1") && Buy("evening")) << "an item reserved before the level-up must be delivered";
}

TEST_F(StoreTest, ItemsThatCantBeDeliveredCostNothing) {
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("broken")); // the loot requires an inactive offer, so nothing is delivered or charged
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds);
    EXPECT_EQ(Item("broken")->DeterminePurchasableQuantity(), ShopStockQuantity(1));
    ActivateEveningOffer();
    EXPECT_TRUE(Buy("broken"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds - 3);
}

TEST_F(StoreTest, BonusChanceCanBeBelowOnePercent) {
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("rare"));
    const int32_t wins = (Amount(IDs::Resources::Diamonds) - diamonds - 1) / 10;
    EXPECT_GT(wins, 5);
    EXPECT_LT(wins, 35);
}

TEST_F(StoreTest, StockIsLimitedUntilItIsRestocked) {
    const auto dailies = Proto<ProtoShopStockProvider>("always_active_shop_stock_providers.dailies");
    const int32_t diamonds = Amount(IDs::Resources::Diamonds);
    EXPECT_TRUE(Buy("lucky"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 31); // all three bonus rolls succeed
    EXPECT_FALSE(Buy("lucky"));
    EXPECT_FALSE(Buy("gone"));
    EXPECT_TRUE(Buy("daily_gift"));
    EXPECT_FALSE(Buy("daily_gift"));
    EXPECT_TRUE(Buy("chips_for_diamonds"));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 21);
    EXPECT_EQ(sim->IAPPersistence()->GetMarketplaceTransactions().size(), 1u); // free items aren't recorded
    EXPECT_TRUE(Do(New<RestockShopStockCmd>(dailies)));
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), diamonds + 16);
    EXPECT_TRUE(Buy("daily_gift"));
    sim->Process([&] { sim->Publish(NewDayEvent()); });
    EXPECT_TRUE(Buy("daily_gift"));
    EXPECT_FALSE(Buy("lucky"));
    EXPECT_FALSE(
        Do(New<RestockShopStockCmd>(Proto<ProtoShopStockProvider>("always_active_shop_stock_providers.luck"))));
}

TEST_F(StoreTest, StorefrontListsOnlyItemsOfItsCategories) {
    const auto main = Proto<ProtoShopStorefront>("shop_storefronts.main");
    EXPECT_EQ(main->StartingTab, main->GetCategory("daily"));
    EXPECT_FALSE(main->GetCategory("Chips").HasValue());
    std::vector<std::string> names;
    for (const Ref<ShopItem>& item : sim->Shop()->GetRelevantItems(main))
        names.emplace_back(item->Proto()->ProtoName());
    EXPECT_THAT(names, AllOf(Contains("chips_small"), Not(Contains("lucky"))))
        << "`lucky` mustn't be listed, because it belongs to no storefront";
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

TEST_F(StoreTest, LadderItemsMustBeBoughtInOrder) {
    sim->Process(
        [&] { sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>("tactical_offers.ladder")); });
    const auto step = [&](const char* name) { return Buy(name, "ladder"); };
    EXPECT_FALSE(step("ladder_3"));
    EXPECT_TRUE(Buy("ladder_1")) << "the item must be on sale even without the offer's name";
    EXPECT_FALSE(Buy("ladder_1"));
    EXPECT_FALSE(step("ladder_2"));
    EXPECT_FALSE(step("ladder_3"));
    const std::string collidingPath = "zxfecjal";
    ASSERT_EQ(ProtoIDGen::FromPath(collidingPath), ProtoIDGen::FromPath("shop_items.ladder_3"));
    EXPECT_FALSE(Do(New<PurchaseShopItemCmd>(collidingPath))) << "a path that only shares an item's id must be refused";
    EXPECT_TRUE(Reserve("pack_small_1", "ladder_2", "ladder") && Reserve("pack_small_2", "ladder_2", "ladder"));
    EXPECT_TRUE(Verify("pack_small_1", "T1") && Verify("pack_small_2", "T2") && step("ladder_2") && step("ladder_2"));
    EXPECT_TRUE(step("ladder_3")) << "paying twice for a step mustn't skip the gift after it";
    EXPECT_FALSE(sim->TacticalOfferManager()->GetActiveTacticalOffer("ladder"));
    EXPECT_FALSE(step("ladder_3"));
}

TEST_F(StoreTest, ItemInSeveralOffersCanBeBoughtFromEach) {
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
    EXPECT_FALSE(Buy("ladder_3", "ladder"));
    EXPECT_TRUE(Buy("ladder_3", "made up")) << "the bundle has it, too";
    EXPECT_FALSE(Buy("ladder_3") || Buy("ladder_3", "bundle"));
}

TEST_F(StoreTest, PermanentStockIsOnSaleWhileOffersHaveTheSameItem) {
    sim->Process([&] {
        for (const char* offer : {"tactical_offers.steps", "tactical_offers.bundle"})
            sim->TacticalOfferManager()->ActivateOffer(Proto<ProtoTacticalOffer>(offer));
    });
    const std::string item = "chips_for_diamonds";
    sim->Resources()->At(IDs::Resources::Diamonds)->SetStackCount(100);
    EXPECT_TRUE(Buy(item));
    EXPECT_TRUE(Buy(item, "bundle") && Buy(item, "bundle"));
    EXPECT_FALSE(Buy(item, "steps")) << "it isn't the offer's next item";
    EXPECT_TRUE(Buy("daily_gift"));
    EXPECT_TRUE(Store::Shop::IsItemSoldOut(Item("daily_gift"))) << "the offer doesn't sell it yet";
    EXPECT_TRUE(Buy("ladder_1", "steps") && Buy(item));
    EXPECT_TRUE(
        sim->TacticalOfferManager()->GetTacticalOffer("steps")->IsNextItem(Proto<ProtoShopItem>("shop_items." + item)));
    EXPECT_TRUE(Buy(item, "steps"));
    EXPECT_FALSE(Buy(item, "steps"));
}

TEST_F(StoreTest, EconModifierChangesWithThePlayersLevel) {
    EXPECT_EQ(sim->EconEQMetaData()->CurrentModifier()->ProtoName(), "early");
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::OFFERS), FixedPointNumber(3) / 2);
    EXPECT_FALSE(sim->EconEQMetaData()->ReachNewModifierEqRange);
    const auto machine = Proto<ProtoMinigame>("minigames.chips"),
               diamondMachine = Proto<ProtoMinigame>("minigames.diamonds");
    for (const auto& each : {machine, diamondMachine}) {
        sim->Process([&] { sim->SlotsManager()->StartSlotsGame(each); });
        sim->SlotsManager()->SetBetLevel(each, 0);
    }
    const int32_t bet = sim->SlotsManager()->GetCostToPlay(machine),
                  vouchers = sim->SlotsManager()->GetCostToPlay(diamondMachine);
    sim->Process([&] { sim->Player()->SetLevel(10); });
    EXPECT_EQ(sim->SlotsManager()->GetCostToPlay(diamondMachine), vouchers) << "only costs in chips must be scaled";
    EXPECT_EQ(sim->SlotsManager()->GetCostToPlay(machine) * 7, bet * machine->SlotsGameData->PayoutMultipliers[0]);
    EXPECT_EQ(sim->EconEQMetaData()->CurrentModifier()->ProtoName(), "late");
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::STORE_BONUS), FixedPointNumber(2));
    EXPECT_EQ(sim->EconEQMetaData()->GetMultiplier("resources.stamina", "elsewhere"), FixedPointNumber::One);
    EXPECT_TRUE(sim->EconEQMetaData()->ReachNewModifierEqRange);
    EXPECT_TRUE(Do(New<CloseEconEQInfoPopupCmd>()));
    EXPECT_FALSE(sim->EconEQMetaData()->ReachNewModifierEqRange);
}

TEST(ShopStockTest, ItemThatReturnsWithAnUpdateIsInStockAgain) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(StoreContent().Cast<ProtoDataRoot>());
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
    content->SetLoadedData(StoreContent().Cast<ProtoDataRoot>());
    startSession();
    EXPECT_EQ(luck->DetermineRemainingAllowanceFor(item), ShopStockQuantity(1));
}

TEST(ShopItemContentTest, ReportsUnknownResourcesInTexts) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"j({"shop_items": {"chips": {"loot": {"roll_strategy": "SelectAll"},
        "strings": {"title": "^{LootSelectAll('{{0:N0}}', 'diamonds')}^"}}}})j"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("Missing proto reference: resources.diamonds"));
}

TEST(ShopStockQuantityTest, StaysInfiniteAndNeverGoesBelowZero) {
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
