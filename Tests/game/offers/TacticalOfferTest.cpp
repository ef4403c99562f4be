#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/clubs/GuildEvents.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/ProtoTacticalOfferTriggerConfig.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "game/time/CalendarEvents.h"
#include "game/zidor/GameContent.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

struct TacticalOfferTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<TacticalOfferManager> manager = sim->TacticalOfferManager();
    const Ref<ProtoTacticalOffer> ladder = GameContent<ProtoTacticalOffer>("tactical_offers.ladder");

    TacticalOfferTest() { Wait(TimeSpan()); }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
    std::vector<std::string> Running() const {
        std::vector<std::string> ids;
        for (const auto& [id, offer] : manager->TrackedOffers()) ids.push_back(id);
        return ids;
    }
    // The server sends times in milliseconds.
    JsonObject TargetedOffers(double from, double until) const {
        const auto at = [&](double hours) {
            return static_cast<int64_t>((world.clock.UtcNow() - DateTime::UnixEpoch).ticks / 10'000 +
                                        hours * 3'600'000);
        };
        return {{"id7", JsonObject{{"key", "ladder"}, {"from", at(from)}, {"until", at(until)}}},
                {"id8", JsonObject{{"key", "unknown"}, {"from", at(from)}, {"until", at(until)}}}};
    }
};

TEST_F(TacticalOfferTest, EventsActivateAndDeactivateOffers) {
    std::vector<std::string> refused;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const TriggerOfferAlreadyClaimedEvent& event) {
        refused.emplace_back(event.Offer->ProtoName());
    });
    const auto reachLevel = [&](int32_t level) { sim->Process([&] { sim->Player()->SetLevel(level); }); };
    reachLevel(2);
    EXPECT_THAT(Running(), ElementsAre("treasure"));
    reachLevel(3);
    EXPECT_THAT(Running(), ElementsAre("treasure", "starter"));
    reachLevel(4);
    EXPECT_EQ(refused.size(), 0u); // only reaching level 3 triggers the starter offer
    sim->Publish(StoreItemPurchasedEvent{GameContent<ProtoShopItem>("shop_items.starter_pack")});
    EXPECT_EQ(Running().size(), 2u)
        << "events outside of commands must be ignored, because the server doesn't receive them";
    sim->Process([&] {
        sim->Publish(StoreItemPurchasedEvent{GameContent<ProtoShopItem>("shop_items.ladder_1")});
        EXPECT_EQ(Running().size(), 2u);
        sim->Publish(StoreItemPurchasedEvent{GameContent<ProtoShopItem>("shop_items.starter_pack")});
    });
    EXPECT_THAT(Running(), ElementsAre("treasure"));
    sim->Process([&] { manager->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.starter")); });
    EXPECT_THAT(refused, ElementsAre("starter"));
    EXPECT_THAT(Running(), ElementsAre("treasure"));
}

TEST_F(TacticalOfferTest, TargetedOffersRunAtTheServersTimes) {
    sim->Process([&] { manager->UpdateTargetedOffers(TargetedOffers(1, 5)); });
    EXPECT_THAT(Running(), ElementsAre());
    Wait(TimeSpan::FromHours(1));
    ASSERT_THAT(Running(), ElementsAre("ladder"));
    const Ref<TacticalOffer> offer = manager->GetTacticalOffer(ladder);
    sim->Process([&] { manager->UpdateTargetedOffers(TargetedOffers(0, 2)); });
    EXPECT_EQ(manager->GetTacticalOffer(ladder), offer);
    Wait(TimeSpan::FromHours(2));
    EXPECT_THAT(Running(), ElementsAre());

    sim->Process([&] { manager->UpdateTargetedOffers(TargetedOffers(0, 2)); });
    EXPECT_THAT(Running(), ElementsAre("ladder"));
    sim->Process([&] { manager->UpdateTargetedOffers(JsonValue()); }); // null leaves the offers unchanged
    EXPECT_THAT(Running(), ElementsAre("ladder"));
    const JsonObject inSeconds{{"id7", JsonObject{{"key", "ladder"}, {"from", 0}, {"until", 1'800'000'000}}}};
    sim->Process([&] { manager->UpdateTargetedOffers(inSeconds); }); // ignored: the times aren't in milliseconds
    EXPECT_THAT(Running(), ElementsAre("ladder"));
    sim->Process([&] { manager->UpdateTargetedOffers(JsonObject()); });
    EXPECT_THAT(Running(), ElementsAre());
}

TEST_F(TacticalOfferTest, OfferOfTwoCampaignsKeepsItsProgress) {
    JsonObject offers = TargetedOffers(0, 2);
    offers.Set("id9", TargetedOffers(0, 3)["id7"]);
    const auto startSession = [&] { sim->Process([&] { manager->StartSession(offers); }); };
    startSession();
    const Ref<TacticalOffer> offer = manager->GetTacticalOffer(ladder);
    startSession();
    EXPECT_EQ(manager->GetTacticalOffer(ladder), offer) << "its items could be bought again in each session";
    Wait(TimeSpan::FromHours(2));
    EXPECT_THAT(Running(), ElementsAre("ladder"));
    Wait(TimeSpan::FromHours(1));
    EXPECT_THAT(Running(), ElementsAre());
}

// A player's first payment starts the ladder. If it was made in the ladder, it has unlocked the gift after it.
TEST_F(TacticalOfferTest, FirstPaymentKeepsTheOfferInWhichItWasMade) {
    sim->Process([&] {
        const Ref<TacticalOffer> offer = manager->ActivateOffer(ladder);
        sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack"});
        sim->IAPPersistence()->RemoveVerifiedTransaction("pack", true, false);
        sim->Publish(Commands::IAP::PurchaseFlowFinishSuccessful());
        EXPECT_EQ(manager->GetTacticalOffer(ladder), offer);
    });
}

TEST_F(TacticalOfferTest, LiveEventsRunTheSameOfferUnderAnotherId) {
    const auto starter = GameContent<ProtoTacticalOffer>("tactical_offers.starter");
    sim->Process([&] {
        manager->ActivateOffer(ladder);
        manager->ActivateOffer(ladder, "ladder_party", sim->Now().ToDateTime() + TimeSpan::FromHours(1));
        manager->ActivateOffer(starter, "starter_past", sim->Now().ToDateTime());
    });
    EXPECT_THAT(Running(), ElementsAre("ladder", "ladder_party"));
    Wait(TimeSpan::FromHours(1));
    EXPECT_THAT(Running(), ElementsAre("ladder"));
    sim->Process([&] { manager->ActivateOffer(starter); });
    EXPECT_THAT(Running(), ElementsAre("ladder", "starter")) << "it begins only once, but never began";
}

TEST_F(TacticalOfferTest, PipMarksNewOffersAndFreeSteps) {
    Ref<TacticalOffer> offer;
    sim->Process([&] { offer = manager->ActivateOffer(ladder); });
    EXPECT_TRUE(offer->EnablePip());
    offer->IncreasePopupShowCount();
    EXPECT_TRUE(offer->EnablePip()); // the first step is free
    offer->IncreaseRollingOfferProgress();
    EXPECT_FALSE(offer->EnablePip());
    EXPECT_TRUE(offer->CheckRoundelRequirement());
    sim->Process([&] { offer = manager->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.starter")); });
    EXPECT_FALSE(offer->CheckRoundelRequirement()); // the starter offer has no roundel
    sim->Process([&] { offer = manager->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.treasure")); });
    offer->IncreasePopupShowCount();
    EXPECT_TRUE(offer->EnablePip());
    offer->IncreaseRollingOfferProgress();
    EXPECT_FALSE(offer->EnablePip()) << "a step that costs diamonds must have no pip";
}

TEST(TacticalOfferTriggerTest, FindsOffersByEventAndRequirement) {
    const CompileResult content = CompileGameContentWith(R"j({"offer_triggers": {
        "GuildJoinedEvent": {"offers": [{"offer": "tactical_offers.ladder", "duration": "2h"}]},
        "SegmentationTreeEvaluatedEvent": {"offers": [{"offer": "tactical_offers.starter"}]},
        "PlayerLevelUpEvent": {"offers": [
            {"offer": "tactical_offers.starter", "requirement": {"exp": "Event.PreviousLevel == 4"}},
            {"offer": "tactical_offers.ladder"}]}}})j");
    ASSERT_EQ(content.messages, "");
    const MetaWorld world(content.root);
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const auto config = content.root->GetByID<ProtoTacticalOfferTriggerConfig>(ProtoIDGen::FromPath("offer_triggers"));
    const auto offersOf = [&](const Core::EventPayload& event) {
        std::string offers;
        for (const auto& set : config->OfferTriggers)
            for (const auto& trigger : set->GetAllTriggeredByEvent(Core::Event::Create(event)))
                offers += Format("{0} ", trigger->Offer->ProtoName());
        return offers;
    };
    EXPECT_EQ(offersOf(GuildJoinedEvent()), "ladder ");
    EXPECT_EQ(offersOf(PlayerLevelUpEvent{}), "ladder ");
    EXPECT_EQ(offersOf(SegmentationTreeEvaluatedEvent()), "starter ");
    EXPECT_EQ(offersOf(NewDayEvent()), "");
    EXPECT_THAT(CompileGameContentWith(R"({"offer_triggers": {"NewDayEvent": {"offers": [{}]}}})").messages,
                testing::HasSubstr("must specify an offer"));
}

TEST(TacticalOfferTriggerTest, OffersCanBeTriggeredByOtherOffers) {
    const CompileResult content = CompileGameContentWith(R"j({"tactical_offers": {
        "follower": {"default_duration": "1d", "activation_triggers": [{"event": "TacticalOfferActivatedEvent"}],
                     "items": [{"shop_item": "shop_items.chips_small"}]},
        "heir": {"default_duration": "1d", "activation_triggers": [{"event": "TacticalOfferDeactivatedEvent"}],
                 "items": [{"shop_item": "shop_items.chips_small"}]}}})j");
    ASSERT_EQ(content.messages, "");
    const MetaWorld world(content.root);
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<TacticalOfferManager> manager = sim->TacticalOfferManager();
    const auto heir = content.root->GetByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers.heir"));
    for (int32_t times = 0; times < 2; ++times) sim->Process([&] { manager->ActivateOffer(heir); });
    EXPECT_TRUE(manager->GetTacticalOffer("follower"));
    EXPECT_EQ(std::ssize(manager->Children()), manager->TrackedOffers().Count()) << "all tracked offers must be stored";
}

TEST(TacticalOfferContentTest, ReportsInvalidPopupsAndDuplicateItems) {
    const std::string messages = CompileGameContentWith(R"j({"tactical_offers": {"odd": {
        "default_duration": "1d", "active_pop_ups": ["resources.gold"],
        "items": [{"shop_item": "shop_items.chips_small"}, {"shop_item": "shop_items.chips_small"}]}}})j")
                                     .messages;
    EXPECT_THAT(messages, testing::HasSubstr("resources.gold"));
    EXPECT_THAT(messages, testing::HasSubstr("The offer has shop_items.chips_small twice."));
}

TEST(TacticalOfferLimitTest, ItemsCanShareAPurchaseLimit) {
    const CompileResult content = CompileGameContentWith(R"j({"tactical_offers": {"three_of_any": {
        "default_duration": "1d", "shared_item_limit": 3, "items": [{"shop_item": "shop_items.chips_small"},
                                                                    {"shop_item": "shop_items.chips_large"}]}}})j");
    ASSERT_EQ(content.messages, "");
    const MetaWorld world(content.root);
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const auto find = [&](const char* path) { return ProtoIDGen::FromPath(path); };
    const auto a = content.root->GetByID<ProtoShopItem>(find("shop_items.chips_small"));
    const auto b = content.root->GetByID<ProtoShopItem>(find("shop_items.chips_large"));
    Ref<TacticalOffer> offer;
    sim->Process([&] {
        offer = sim->TacticalOfferManager()->ActivateOffer(
            content.root->GetByID<ProtoTacticalOffer>(find("tactical_offers.three_of_any")));
    });
    offer->RecordPurchase(a);
    offer->RecordPurchase(a);
    EXPECT_EQ(offer->DetermineRemainingAllowanceFor(a), ShopStockQuantity(1));
    EXPECT_EQ(offer->DetermineRemainingAllowanceFor(b), ShopStockQuantity(3));
    offer->RecordPurchase(b);
    EXPECT_FALSE(offer->DetermineRemainingAllowanceFor(a) || offer->DetermineRemainingAllowanceFor(b));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
