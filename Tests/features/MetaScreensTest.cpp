// Tests the lobby's HUD and the reward dialogs with the game's own content and screens.
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "features/awards/ReconnectDataProvider.h"
#include "features/hud/MetaHUDDataProvider.h"
#include "features/hud/ResourceDialogs.h"
#include "features/lobby/CityDataProviders.h"
#include "features/lobby/MetaGameDataProvider.h"
#include "features/quests/QuestsDataProvider.h"
#include "features/rewards/DailyRewardDataProvider.h"
#include "features/rewards/LootContainerDataProvider.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/PrizeBoxRewardsDataProvider.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "features/rewards/StarUpDataProvider.h"
#include "features/rewards/UnlockDataProviders.h"
#include "features/stickers/StickerBookDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/Reward.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/zidor/minigames/Minigames.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace Sim::Proto::HardCodedProtoIDs;

struct MetaScreensTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    Ref<MetaHUDDataProvider> hud;
    Subscriber events;
    LogWatch log; // must stay empty

    void TearDown() override { EXPECT_THAT(log.Messages(), IsEmpty()); }

    MetaScreensTest() {
        container->AddInstance(RefTo(ui));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        for (const char* action : {"enter_store_state", "enter_store_state_to_diamonds", "exit_quest_state"})
            Actions()->AddActionListener(action, [](const std::string&, const Value&) {}); // the lobby handles these
        // Presents loot as soon as it is granted.
        events.SubscribeGlobal(sim->EventDispatcher(), [](const LootGrantedEvent& granted) {
            PublishGlobal(Sim::ClientEventDomains::Presentation(), granted);
        });
    }

    MetaHUDModelData& OpenHUD() {
        hud = container->Create<MetaHUDDataProvider>();
        hud->Initialize(New<MetaHudIntent>());
        Data()->AddDataProvider(hud);
        ui->PanelManager->ActivatePanel({"MetaHUD"});
        Play(0.5);
        return *hud->MetaHudData;
    }
    GeneratedLoot Loot(int32_t resource, int32_t amount) {
        return {.Type = LootType::Resource,
                .Proto = GameContent()->GetByID<ProtoIdentifiable>(resource),
                .Amount = FixedPointNumber(amount)};
    }
    void Grant(int32_t resource, int32_t amount) {
        sim->Process([&] { sim->Resources()->At(resource)->Credit(amount); });
    }
    template<class TProvider> void Open(const char* dialog, const Ref<IIntent>& intent) {
        ui->StackPanelManager->ActivatePanel(dialog, UILayerId::LocalPopupLayer3, {{&TypeOf<TProvider>(), intent}});
        Play(0.8);
    }
    void Play(double seconds) { // also finishes pending loads
        for (const auto& load : std::exchange(loader->Waiting, {})) load();
        stage.Play(seconds);
        for (const auto& load : std::exchange(loader->Waiting, {})) load();
        stage.Frame();
    }
    bool IsOpen(const char* dialog) { return ui->StackPanelManager->IsPanelActive(dialog); }
};

} // namespace

TEST_F(MetaScreensTest, NumbersAreShortened) {
    const std::pair<int32_t, const char*> cases[] = {{-5000, "-5,000"},   {999, "999"},          {1000, "1k"},
                                                     {12345, "12.3k"},    {99999, "100k"},       {999999, "999k"},
                                                     {1000000, "1m"},     {1250000, "1.3m"},     {9999999, "10m"},
                                                     {123456789, "123m"}, {2000000000, "2,000m"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(ResourceModel::AbbreviateNumber(number), text);
    const std::pair<int32_t, const char*> rounded[] = {
        {0, "0"}, {1001, "1,001"}, {25000, "25K"}, {1500000, "1,500K"}, {2000000, "2M"}, {2000000000, "2B"}};
    for (const auto& [number, text] : rounded) EXPECT_EQ(ResourceModel::AbbreviateRoundedNumber(number), text);
    EXPECT_EQ(PotentialLootItemData::SetQuantityString(1000, 2500), "1,000 - 2,500");
    EXPECT_EQ(PotentialLootItemData::SetQuantityString(10, 3), "10");
}

TEST_F(MetaScreensTest, AResourceModelUpdatesWithItsAmountAndPrice) {
    const auto& diamonds = sim->Resources()->At(Resources::Diamonds);
    const auto model = New<ResourceModel>(container, diamonds);
    EXPECT_EQ(model->Id->Value(), ".gold");
    EXPECT_TRUE(model->CostLessThanOwned->Value());
    model->Set(diamonds, 25);
    EXPECT_FALSE(model->CostLessThanEqualOwned->Value());
    Grant(Resources::Diamonds, 5);
    EXPECT_EQ(model->ValueOverCost->Value(), "25/25");
    EXPECT_TRUE(model->CostLessThanEqualOwned->Value());
    EXPECT_FALSE(model->CostLessThanOwned->Value());
    model->SetCostAmount(30);
    model->Set(diamonds, 25);
    EXPECT_EQ(model->Cost->Value(), 25);
    model->Set(nullptr);
    Grant(Resources::Diamonds, 5);
    EXPECT_EQ(model->AbbreviatedNumber->Value(), "0");
}

TEST_F(MetaScreensTest, HUDCountersChangeWhenRewardsArrive) {
    MetaHUDModelData& shown = OpenHUD();
    Grant(Resources::Chips, 1250);
    Play(0.5);
    EXPECT_EQ(shown.chips->Value(), 5000);

    std::vector<int32_t> changes;
    Actions()->AddActionListener("HUD_chips_changed",
                                 [&](const std::string&, const Value& by) { changes.push_back(by.As<int32_t>()); });
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{1, 500});
    Play(0.5);
    const int32_t halfway = shown.chips->Value();
    EXPECT_GT(halfway, 5250);
    EXPECT_LT(halfway, 5500);
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{1, 500}); // while the first 500 are being added
    Play(1.1);
    EXPECT_EQ(shown.chips->Value(), 6000);
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{});
    EXPECT_EQ(shown.chips->Value(), 6250);
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{0, 250}); // already included in the counter
    EXPECT_EQ(shown.chips->Value(), 6250);
    EXPECT_THAT(changes, ElementsAre(500, 6000 - halfway, 250));
    sim->Process([&] { Sim::Refund(*sim, {{sim->Resources()->Chips(), 100}}); });
    EXPECT_EQ(shown.chips->Value(), 6350);
    Grant(Resources::Chips, 50); // reward for a full collection
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ScheduledEventEndedEvent());
    EXPECT_EQ(shown.chips->Value(), 6400);

    const int32_t most = sim->Resources()->Chips()->Max();
    Grant(Resources::Chips, most);
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{0, most});
    Actions()->TriggerAction("increment_HUD_chips", IncrementHUDParam{0, most});
    EXPECT_EQ(shown.chips->Value(), most);

    RecordActions({"HUD_chips_spin", "HUD_chips_grow"});
    for (const auto type : {LootVomitType::ChipsFountainSmall, LootVomitType::ChipsFountainMedium})
        Actions()->TriggerAction("HUD_chips_spin_grow", ActionParams{1.5f, type});
    EXPECT_THAT(Take(), ElementsAre("HUD_chips_spin", "HUD_chips_grow"));
}

TEST_F(MetaScreensTest, ExperienceFillsTheBarAndRaisesTheLevel) {
    MetaHUDModelData& shown = OpenHUD();
    const auto setXP = [&](int32_t xp) { sim->Process([&] { sim->Player()->SetXP(xp); }); };
    setXP(25);
    Actions()->TriggerAction("increment_HUD_xp", IncrementHUDParam{0.5});
    Play(0.6);
    EXPECT_EQ(shown.playerLevelProgression->Current->AsInt(), 50);
    EXPECT_FALSE(shown.showLevelUpPopup->Value());

    setXP(85);
    Grant(Resources::Chips, 500); // reward for the new level
    Actions()->TriggerAction("increment_HUD_xp", IncrementHUDParam{0.5});
    EXPECT_EQ(shown.playerLevel->Value(), 1);
    Play(0.6);
    EXPECT_EQ(shown.playerLevel->Value(), 2);
    EXPECT_EQ(shown.playerLevelProgression->Current->AsInt(), 50);
    EXPECT_EQ(shown.levelUpChipsLoot->Value(), 500);
    EXPECT_FALSE(shown.xpBarAnimating->Value());
    Play(0.1);
    EXPECT_TRUE(stage.LooksLike("level-up"));
    Play(3);
    EXPECT_EQ(shown.chips->Value(), 5500);
    Actions()->TriggerAction("hide_levelup_popup");
    Actions()->TriggerAction("show_next_level_awards");
    Play(0.6);
    EXPECT_EQ(shown.nextLevelChipsLoot->Value(), 750);
    EXPECT_TRUE(stage.LooksLike("next-level"));

    setXP(230); // enough for two more levels
    Grant(Resources::Chips, 750 + 800);
    Actions()->TriggerAction("increment_HUD_xp", IncrementHUDParam{0.01f});
    Play(0.1);
    EXPECT_EQ(shown.levelUpChipsLoot->Value(), 750 + 800);
    Actions()->TriggerAction("hide_levelup_popup"); // closed before the chips fly
    Play(1.5);
    EXPECT_EQ(shown.chips->Value(), 7050);
    Actions()->TriggerAction("show_next_level_awards");
    Play(0.1);
    const SceneObject& awards = stage.Find("HUDLayer/MetaHUD/NextLevel/Bubble/Awards");
    ASSERT_EQ(awards.Children().size(), 4u);
    EXPECT_LT(4 * awards.Children()[0]->Area.size.x, awards.Area.size.x) << "the awards stay inside their bubble";

    setXP(sim->Player()->Proto()->MaxXP());
    Actions()->TriggerAction("increment_HUD_xp", IncrementHUDParam{0.5});
    Play(0.6);
    Actions()->TriggerAction("show_next_level_awards");
    EXPECT_EQ(shown.playerLevelProgression->Current->AsInt(), 100);
    EXPECT_EQ(shown.nextLevelLoot->Count(), 0) << "there is no next level after the highest one";
}

TEST_F(MetaScreensTest, TheTopmostPageDecidesOnTheHUDsButtons) {
    MetaHUDModelData& shown = OpenHUD();
    enum { Nothing, Plain, Arrow };
    const auto backButton = [&] {
        stage.Frame();
        return !shown.showBackButtonModel->Value() ? Nothing : shown.showBackArrowButton->Value() ? Arrow : Plain;
    };
    const auto open = [&](UILayerId layer, std::optional<HudBackButton> button, std::optional<bool> buttons = {}) {
        const Ref<SceneObject> page = New<SceneObject>();
        const Ref<HudWish> wish = New<HudWish>();
        wish->Back = button, wish->Buttons = buttons;
        page->SetParent(&Layer(layer));
        page->Add(wish);
        return page;
    };
    EXPECT_EQ(backButton(), Nothing) << "the city has no back button";
    Actions()->TriggerAction("drevask_strip_camera_zoom_in_initiated");
    EXPECT_EQ(backButton(), Plain);
    const auto store = open(UILayerId::LocalPopupLayer3, HudBackButton::Arrow, false);
    const auto below = open(UILayerId::LocalPopupLayer, HudBackButton::None, true);
    const auto box = open(UILayerId::LocalPopupLayer3, {});
    EXPECT_EQ(backButton(), Arrow);
    EXPECT_FALSE(shown.enableStoreButton->Value());
    const auto later = open(UILayerId::LocalPopupLayer3, HudBackButton::None);
    EXPECT_EQ(backButton(), Nothing);
    later->SetActive(false);
    EXPECT_EQ(backButton(), Arrow);
    store->SetParent(nullptr);
    EXPECT_EQ(backButton(), Nothing);
    EXPECT_TRUE(shown.enableStoreButton->Value());
    below->SetParent(nullptr);
    EXPECT_EQ(backButton(), Plain);
    Actions()->TriggerAction("drevask_strip_camera_zoom_out_initiated");
    EXPECT_EQ(backButton(), Nothing);
}

TEST_F(MetaScreensTest, PanelsChooseTheHUDsResources) {
    MetaHUDModelData& shown = OpenHUD();
    const auto ids = [&] { return shown.ActiveResourceSet()->ResourceProtoIDs(); };
    const auto sets = container->Resolve<IHUDResourceSets>();
    const Ref<Object> one = sets->CreateResourceSet({Resources::LP, Resources::Vouchers, Resources::LP}),
                      two = sets->CreateResourceSet({Resources::Chips}),
                      three = sets->CreateResourceSet({Resources::Diamonds});
    for (const Ref<Object>& set : {one, two, three}) Actions()->TriggerAction("activate_hud_resources", set);
    Actions()->TriggerAction("deactivate_hud_resources", two);
    EXPECT_THAT(ids(), ElementsAre(Resources::Diamonds));
    Actions()->TriggerAction("deactivate_hud_resources", three);
    EXPECT_THAT(ids(), ElementsAre(Resources::LP, Resources::Vouchers));
    EXPECT_EQ(shown.resourceModels->Count(), 2);
    // Holding a resource down shows its tap tip.
    Layer(UILayerId::TapTipLayer).Add<TapTipProvider>();
    Play(0.1);
    stage.Press("HUDLayer/MetaHUD/Top/Resources/Resource");
    Play(0.6);
    EXPECT_TRUE(stage.LooksLike("hud-resources"));
    stage.Release();
    Play(1); // the tip stays long enough to be read, even after a short tap
    EXPECT_THAT(On<BrackwenStackedPanel>(UILayerId::TapTipLayer), testing::SizeIs(1));
    Play(7);
    EXPECT_THAT(On<BrackwenStackedPanel>(UILayerId::TapTipLayer), IsEmpty());
    Actions()->TriggerAction("deactivate_hud_resources", one);
    EXPECT_EQ(shown.resourceModels->Count(), 0);
}

TEST_F(MetaScreensTest, ATapTipExplainsExperience) {
    const Sim::PotentialLoot reward{.LowerRange = 50, .UpperRange = 1000, .lootType = LootType::PlayerExperience};
    RecordActions({"show_tap_tip"});
    const TapTip tip = New<PotentialLootItemData>(Actions(), 0, reward)->CreateTapTip();
    ui->StackPanelManager->ActivateTapTip("reward", tip.Data, tip.Template);
    Play(0.3);
    EXPECT_EQ(stage.Get<Label>("TapTipLayer/GenericTapTip/Message")._text,
              "50 to 1,000 points on your way to the next level");
}

TEST_F(MetaScreensTest, RewardsFlyToTheHUD) {
    MetaHUDModelData& shown = OpenHUD();
    const auto rewards = New<SimpleRewardsIntent>();
    rewards->Loot = {Loot(Resources::Chips, 1250),
                     {.Type = LootType::Mail},
                     Loot(Resources::Diamonds, 5),
                     Loot(Resources::Vouchers, 1)};
    Grant(Resources::Chips, 1250), Grant(Resources::Diamonds, 5), Grant(Resources::Vouchers, 1);
    Open<SimpleRewardsDataProvider>("SimpleRewardsDialog", rewards);
    EXPECT_TRUE(stage.LooksLike("rewards"));
    RecordActions({"simple_rewards_close", "close_store"});
    for (int tap = 0; tap < 2; ++tap) stage.Tap("LocalPopupLayer3/SimpleRewardsDialog/Collect");
    for (int frame = 0; frame < 20; ++frame) stage.Frame(0.15); // on a slow phone, the dialog closes in the next frame
    EXPECT_EQ(shown.chips->Value(), 6250);
    EXPECT_EQ(shown.diamonds->Value(), 25);
    EXPECT_EQ(shown.vouchers->Value(), 1) << "vouchers are counted, although the HUD doesn't show them";
    EXPECT_THAT(Take(), ElementsAre("simple_rewards_close", "close_store"));
    EXPECT_FALSE(IsOpen("SimpleRewardsDialog"));
}

TEST_F(MetaScreensTest, PrizeBoxesOpenOneAfterAnother) {
    OpenHUD();
    const auto chests = New<LootContainerIntent>();
    const auto box = GameContent<Sim::Proto::ProtoPrizeBox>("prize_boxes.small");
    const GeneratedLoot boxes{.Type = LootType::PrizeBox, .Proto = box, .Amount = FixedPointNumber(2)};
    chests->LootContainers = {{Loot(Resources::Chips, 300), boxes}, {Loot(Resources::Diamonds, 1)}};
    sim->Process([&] { Sim::ClaimLoot(*sim, {boxes}); });
    Open<LootContainerDataProvider>("LootContainerDialog", chests);
    Play(1.3);
    EXPECT_TRUE(stage.LooksLike("chest"));
    Play(5);
    stage.Tap("LocalPopupLayer3/LootContainerDialog/Foot/Continue");
    Play(1);
    EXPECT_THAT(Take(), ElementsAre("AwardPrizeBoxCmd", "ClearPendingLootContainersCmd"));
    for (const char* number : {"Box 1 of 2", "Box 2 of 2"}) {
        EXPECT_EQ(stage.Get<Label>("CelebrationLayer/SimpleRewardsDialog/Boxes/Text")._text, number);
        stage.Tap("CelebrationLayer/SimpleRewardsDialog/Collect");
        Play(2);
    }
    EXPECT_THAT(Take(), ElementsAre("AwardPrizeBoxCmd"));
    EXPECT_FALSE(IsOpen("SimpleRewardsDialog"));
}

TEST_F(MetaScreensTest, PrizeBoxesDontFollowThePlayerToAnotherPage) {
    PrizeBoxes boxes;
    boxes[GameContent<Sim::Proto::ProtoPrizeBox>("prize_boxes.small")] = 2;
    for (const auto& [box, count] : boxes)
        sim->Process([&] {
            Sim::ClaimLoot(*sim, {{.Type = LootType::PrizeBox, .Proto = box, .Amount = FixedPointNumber(count)}});
        });
    const Task<> opening = OpenPrizeBoxes(MetaServices(*container), boxes, -1, "");
    Play(1);
    ASSERT_TRUE(IsOpen("SimpleRewardsDialog"));
    ui->StackPanelManager->DeactivateAllPanels();
    Play(1);
    EXPECT_TRUE(opening.HasEnded());
    EXPECT_FALSE(IsOpen("SimpleRewardsDialog"));
}

TEST_F(MetaScreensTest, ABoxFromACollectionOpensOnce) {
    OpenHUD();
    const auto harvest = GameContent<ProtoScheduledEvent>("scheduled_events.apple_harvest");
    sim->Process([&] {
        sim->Player()->SetLevel(2);
        sim->EventScheduler()->ActivateEvent(harvest, "1");
        for (const size_t filled : {0, 1})
            sim->Publish(StickerCollectionCompletedEvent{harvest->Progression[filled]->Collection.Proto()});
    });
    for (const char* fruit : {"apple", "pear"}) Grant(ProtoIDGen::FromPath("resources." + std::string(fruit)), 9);
    sim->PendingLootContainers.push_back({Loot(Resources::Chips, 500)}); // left over from an event that has ended
    const auto basket = New<StickerCollectionModel>(MetaServices(*container));
    basket->Set(harvest->Progression[2]->Collection.Proto());
    basket->TryDefaultActionHandling("Collect", {});
    Play(1);
    stage.Tap("CelebrationLayer/SimpleRewardsDialog/Collect");
    Play(2);
    EXPECT_THAT(Take(), ElementsAre("ClaimStickerCollectionCmd", "AwardPrizeBoxCmd"));
    ASSERT_EQ(sim->PendingLootContainers.size(), 1u) << "the opened box is no longer pending";
    EXPECT_EQ(sim->PendingLootContainers[0].at(0).WholeAmount(), 500);
}

TEST_F(MetaScreensTest, ATapOpensTheChestOfTheWeekImmediately) {
    OpenHUD();
    const auto chest = New<PrizeBoxRewardsIntent>();
    chest->ProtoPrizeBox = GameContent<Sim::Proto::ProtoPrizeBox>("prize_boxes.week");
    chest->Loot = {Loot(Resources::Diamonds, 40)};
    Open<PrizeBoxRewardsDataProvider>("Quests/BoxRewards", chest);
    const std::string dialog = "LocalPopupLayer3/BoxRewards";
    const auto isOpen = [&] { return stage.Shown->Find(dialog + "/Main")->Place.scale.x == 1; };
    EXPECT_FALSE(isOpen());
    stage.Tap(dialog);
    EXPECT_TRUE(isOpen());
    RecordActions({"simple_rewards_close"});
    stage.Tap(dialog + "/Collect");
    Play(2);
    EXPECT_THAT(Take(), ElementsAre("simple_rewards_close"));
}

TEST_F(MetaScreensTest, AfterAFailedStartThePlayerCanChooseAnotherRoom) {
    Actions()->AddActionListener("enter_territory_state", [](const std::string&, const Value&) {});
    RecordActions({"enter_territory_state"});
    const auto intent = New<ReconnectIntent>();
    intent->FailedToStartMatch = true;
    for (const char* button : {"Close", "Again"}) {
        Open<ReconnectDataProvider>("ReconnectDialog", intent);
        stage.Tap("LocalPopupLayer3/ReconnectDialog/Failed/" + std::string(button));
        Play(1);
        EXPECT_FALSE(IsOpen("ReconnectDialog"));
    }
    EXPECT_THAT(Take(), ElementsAre("enter_territory_state"));
}

TEST_F(MetaScreensTest, TheDailyRewardIsPaidOnceADay) {
    MetaHUDModelData& shown = OpenHUD();
    sim->Process([&] {
        sim->DailyRewards()->SetInitialClaimDelayTime();
        sim->AdventureManager()->GetAdventures()[0]->AllPoints()[0]->Stars = 1;
    });
    Open<DailyRewardDataProvider>("DailyRewardDialog", New<DailyRewardIntent>());
    stage.Tap("LocalPopupLayer3/DailyRewardDialog/Box/Next");
    Play(0.6);
    EXPECT_TRUE(stage.LooksLike("daily-reward"));
    stage.Press("LocalPopupLayer3/DailyRewardDialog/Summary/Stars");
    Play(0.3);
    EXPECT_EQ(stage.Get<Label>("TapTipLayer/GenericTapTip/Message")._text,
              "Every star of your casinos adds chips to your daily gift.");
    stage.Release();
    Play(0.3);
    stage.Tap("LocalPopupLayer3/DailyRewardDialog/Summary/Claim");
    Play(3);
    EXPECT_THAT(Take(), ElementsAre("ClaimDailyRewardCmd"));
    EXPECT_FALSE(IsOpen("DailyRewardDialog"));
    EXPECT_EQ(shown.chips->Value(), 7050);
    EXPECT_EQ(shown.chips->Value(), sim->Resources()->Chips()->Current());

    // The next reward isn't available until the next day.
    Open<DailyRewardDataProvider>("DailyRewardDialog", New<DailyRewardIntent>());
    Data()->HandleDataAction(DataKey{"_dailyRewardData"}, "Submit", {});
    Play(1);
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_FALSE(IsOpen("DailyRewardDialog"));

    stage.Clock.Advance(TimeSpan::FromHours(25));
    sim->UpdateTo(sim->CommandTime());
    Open<DailyRewardDataProvider>("DailyRewardDialog", New<DailyRewardIntent>());
    const Label& day = stage.Get<Label>("LocalPopupLayer3/DailyRewardDialog/Box/Day");
    EXPECT_EQ(day._text, "Day 2");
    stage.Clock.Advance(TimeSpan::FromHours(24));
    sim->UpdateTo(sim->CommandTime());
    Play(0.1);
    EXPECT_EQ(day._text, "Day 1") << "the streak has ended in the meantime";
}

TEST_F(MetaScreensTest, UnlockDialogsShowCasinosSlotMachinesAndClubs) {
    OpenHUD();
    sim->Process([&] { sim->Player()->SetXP(150); });
    const auto unlocked = New<CasinoUnlockIntent>();
    unlocked->UnlockedAdventurePoints =
        sim->AdventureManager()->GetAdventurePoints(GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_3"));
    Open<CasinoUnlockDataProvider>("CasinoUnlockDialog", unlocked);
    const auto bar = Data()->TryGetModel<BoundedNumberModel>(DataKey{"_casinoUnlockData", "PlayerLevelProgression"});
    EXPECT_EQ(bar->Max->AsInt(), 100);
    EXPECT_EQ(bar->Current->AsInt(), 30);
    EXPECT_TRUE(stage.LooksLike("casino-unlock"));
    RecordActions({"casino_unlock_dialog_done"});
    stage.Tap("LocalPopupLayer3/CasinoUnlockDialog/Go");
    Play(1);
    EXPECT_THAT(Take(), ElementsAre("casino_unlock_dialog_done"));
    EXPECT_FALSE(IsOpen("CasinoUnlockDialog"));

    sim->Process([&] { sim->Player()->SetXP(350); });
    const auto slots = New<SlotUnlockIntent>();
    slots->UnlockedSlots = {GameContent<ProtoMinigame>("minigames.diamonds")};
    Open<SlotUnlockDataProvider>("SlotUnlockDialog", slots);
    EXPECT_TRUE(stage.LooksLike("slot-unlock"));
    bool leadsToSlots = false;
    Actions()->AddActionListener("slot_unlock_dialog_done",
                                 [&](const std::string&, const Value& param) { leadsToSlots = param.As<bool>(); });
    RecordActions({"cancel_all_popup_queues"});
    stage.Tap("LocalPopupLayer3/SlotUnlockDialog/Go");
    Play(1);
    EXPECT_TRUE(leadsToSlots);
    EXPECT_THAT(Take(), ElementsAre("cancel_all_popup_queues")) << "no popup may open over the slot machine";
    EXPECT_FALSE(IsOpen("SlotUnlockDialog"));

    Open<ClubsUnlockDataProvider>("ClubsUnlockDialog", nullptr);
    EXPECT_TRUE(stage.LooksLike("clubs-unlock"));
    stage.Tap("LocalPopupLayer3/ClubsUnlockDialog/Okay");
    Play(1);
    EXPECT_FALSE(IsOpen("ClubsUnlockDialog"));
}

TEST_F(MetaScreensTest, AStarIsCelebrated) {
    OpenHUD();
    const auto star = New<StarUpIntent>();
    star->AdventurePoint = sim->AdventureManager()->GetAdventurePoints(
        GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1"))[0];
    star->Rewards = {Loot(Resources::Chips, 1000), Loot(Resources::Diamonds, 4)};
    sim->Process([&] { star->AdventurePoint->SetStars(1); });
    Open<StarUpDataProvider>("StarUpDialog", star);
    Play(1.5);
    EXPECT_TRUE(stage.LooksLike("star-up"));
    EXPECT_THAT(Take(), ElementsAre("SeenRoomUnlockCmd", "SeenRoomUnlockCmd"));
    EXPECT_EQ(hud->MetaHudData->playerStarLevel->Value(), 1);
    PressBack();
    Play(1);
    EXPECT_FALSE(IsOpen("StarUpDialog"));
}

TEST_F(MetaScreensTest, TheBoostersBadgeStaysAfterItsEventHasEnded) {
    const auto boost = GameContent()->GetByID<ProtoGlobalPowerup>(GlobalPowerups::EventBoost);
    sim->Process([&] {
        sim->Player()->SetLevel(2);
        sim->EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.apple_harvest"),
                                             "harvest");
        sim->GlobalPowerups()->AddPowerupTime(boost, TimeSpan::FromHours(1));
    });
    const auto lobby = container->Create<MetaGameDataProvider>();
    lobby->Initialize(New<MetaGameIntent>());
    Data()->AddDataProvider(lobby);
    const BoolModel& badge = *lobby->MetaGameData->_eventBoostActive;
    const auto isShownAfter = [&](const std::function<void()>& change) {
        sim->Process(change);
        PublishGlobal(Sim::ClientEventDomains::Presentation(), GlobalPowerupDeactivatedEvent{boost, true});
        return badge.Value();
    };
    EXPECT_TRUE(isShownAfter([&] { sim->EventScheduler()->DeactivateEvent("harvest"); }));
    EXPECT_FALSE(isShownAfter([&] { sim->GlobalPowerups()->DeactivatePowerup(boost); }));
}

TEST_F(MetaScreensTest, TheLobbyPaysTheTimeBonusAndTheLowChipBonus) {
    OpenHUD();
    const auto lobby = container->Create<MetaGameDataProvider>();
    const auto quests = New<MetaGameIntent>();
    quests->ShowSubstate = MetaGameSubState::Quests;
    lobby->Initialize(quests);
    Data()->AddDataProvider(lobby);
    MetaGameDataModel& shown = *lobby->MetaGameData;
    EXPECT_TRUE(shown._showQuests->Value());
    EXPECT_FALSE(shown._showTerritory->Value());
    stage.Frame();
    ASSERT_TRUE(shown._isCollectReady->Value());
    RecordActions({"enter_territory_state", "enter_quest_state", "show_settings", "show_mailbox"});
    ui->PanelManager->ActivatePanel({"NavigationHUD"});
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("navigation"));

    Actions()->TriggerAction("claim_time_bonus");
    Play(0.1);
    EXPECT_EQ(shown._chipsToAward->Value(), 600);
    EXPECT_FALSE(shown._isCollectReady->Value());
    Actions()->TriggerAction("claim_time_bonus");                       // ignored, because it is too early
    sim->Process([&] { sim->Resources()->Chips()->SetStackCount(0); }); // the player has bet all chips
    Actions()->TriggerAction("award_low_chip_bonus");
    Play(0.1);
    EXPECT_EQ(shown._currentChips->Value(), 1000);
    EXPECT_THAT(Take(), ElementsAre("ClaimTimeBonusCmd", "IncreaseChipsCmd"));
    Play(3);
    stage.Tap("NavHUDLayer/NavigationHUD/Foot/Bonus/Soon");
    Play(0.6);
    EXPECT_TRUE(stage.LooksLike("star-bonus"));
    PressBack();
    Play(0.6);
    EXPECT_FALSE(IsOpen("StarBonusInfoDialog"));

    const auto roundels = lobby->EventHUDData->_roundelItems;
    EXPECT_EQ(roundels->Count(), 0);
    const auto offer = GameContent<ProtoTacticalOffer>("tactical_offers.starter");
    sim->Process([&] { sim->TacticalOfferManager()->ActivateOffer(offer); });
    offer->RoundelPrefab = "Roundel";
    Actions()->TriggerAction("meta_game_force_reload_hud_events");
    offer->RoundelPrefab.clear();
    EXPECT_EQ(roundels->Count(), 1);
    EXPECT_EQ(
        Data()->TryGetModel<StringModel>(DataKey{"EventHUDData", "_roundelItems", 0, "StringFields", "title"})->Value(),
        "Starter pack");
}

TEST_F(MetaScreensTest, TheCityShowsLocksAndStickerProgressOfItsCasinos) {
    const auto tour = sim->AdventureManager()->GetAdventures()[0]->AllPoints();
    const auto city = container->Create<StripSceneDataProvider>();
    city->Initialize(nullptr);
    Data()->AddDataProvider(city);
    const auto labels = container->Create<CasinoLabelDataProvider>();
    const auto pads = New<CasinoLabelIntent>();
    pads->BuildingPads = {{.Casino = tour[0]}, {}, {.Casino = tour[1]}};
    labels->Initialize(pads);
    Data()->AddDataProvider(labels);
    const auto label = [&](int32_t index) { return labels->_casinoLabelArray->At<CasinoLabelModel>(index); };
    EXPECT_EQ(labels->_casinoLabelArray->Count(), 2);
    EXPECT_FALSE(label(0)->Locked->Value());
    EXPECT_TRUE(label(1)->Locked->Value());

    const auto [collected, required] = tour[0]->CurrentStickerCollection()->GetCompletionProgress(sim);
    EXPECT_EQ(collected, 0);
    ASSERT_GT(required, 2);
    sim->Process([&] {
        const auto& [sticker, count] = *tour[0]->CurrentStickerCollection()->StickerSet.begin();
        sim->Resources()->At(sticker->ProtoResource.ProtoID())->Credit(1);
    });
    Actions()->TriggerAction("drevask_strip_camera_viewing_casino", tour[0]);
    Actions()->TriggerAction("update_pips");
    for (const auto& percent :
         {city->StripSceneData->_viewedCasinoCollectionProgressPercent, label(0)->CollectionProgressPercent})
        EXPECT_FLOAT_EQ(percent->Value(), std::ceil(100.0f / static_cast<float>(required)) / 100);
    Actions()->TriggerAction("drevask_strip_camera_viewing_casino");
    EXPECT_EQ(city->StripSceneData->_viewedCasinoCollectionProgressPercent->Value(), 0);

    Ref<AdventurePoint> chosen;
    Actions()->AddActionListener("drevask_strip_select_casino", [&](const std::string&, const Value& casino) {
        chosen = casino.As<Ref<AdventurePoint>>();
    });
    Actions()->TriggerAction("goto_last_casino");
    EXPECT_EQ(chosen, tour[0]);
}

TEST_F(MetaScreensTest, QuestsPayWhenTheyAreDone) {
    OpenHUD();
    sim->Process([&] { sim->NewDayEventScheduler()->SetLastDay(sim->Now().ToDateTime()); });
    const auto quests = container->Create<QuestsDataProvider>();
    quests->Initialize(nullptr);
    Data()->AddDataProvider(quests);
    QuestsDataModel& shown = *quests->QuestData;
    ASSERT_EQ(shown.Quests->Count(), 3);
    const auto quest = shown.Quests->At<QuestModel>(2)->Quest;
    sim->Process([&] {
        const auto progress = New<DEBUG_IncrementQuestProgressCmd>(quest, quest->Goal());
        progress->ResolveSimInstances(*sim);
        progress->Apply(*sim);
    });
    const auto first = [&] { return shown.Quests->At<QuestModel>(0); };
    CameraMoveParam place;
    Actions()->AddActionListener("drevask_strip_select_casino",
                                 [&](const std::string&, const Value& param) { place = param.As<CameraMoveParam>(); });
    const auto goTo = [&](const Ref<QuestModel>& chosen) {
        Actions()->TriggerAction("go_to_quest_casino", ActionParams{Ref<ModelBase>(chosen)});
        Play(0.6);
    };
    quests->Refresh();
    EXPECT_EQ(first()->Quest, quest); // finished quests come first
    EXPECT_EQ(shown.DailyQuestPipCount->Value(), 1);
    goTo(first());
    EXPECT_EQ(place.ZidorRoom->ProtoName(), "london") << "the quest leads to its room";
    ui->PanelManager->ActivatePanel({"Quests"});
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("quests"));

    // Fills up the player's stickers, so that another reward replaces the quest's sticker.
    for (const char* sticker : {"tower", "bus", "teapot", "croissant", "beret", "accordion"})
        Grant(GameContent<ProtoResource>(std::string("resources.sticker_") + sticker)->ProtoID(), 10);
    stage.Tap("FullScreenOverlayLayer/Quests/List/Rows/Quest/Claim");
    Play(1);
    EXPECT_THAT(Take(), ElementsAre("ClaimQuestRewardsCmd"));
    ASSERT_TRUE(IsOpen("SimpleRewardsDialog"));
    EXPECT_EQ(Data()->GetDataProvider<SimpleRewardsDataProvider>()->LootItems->Count(), 2)
        << "the rewards are chips and the replacement for a sticker";
    EXPECT_EQ(shown.Quests->Count(), 2);
    stage.Tap("LocalPopupLayer6/SimpleRewardsDialog/Collect");
    Play(2);
    const auto prize = shown.CurrentQuestCategory->NormalPrizes->At<QuestPrizeModel>(0);
    EXPECT_TRUE(prize->ReadyToUnlock->Value()); // available after a third of the daily quests
    EXPECT_EQ(shown.DailyQuestPipCount->Value(), 1);
    const auto today = sim->QuestManager()->GetDailyQuestSlot()->Proto();
    today->EpicRewards = today->NormalRewards; // locked prizes mustn't cover those that can be claimed
    quests->Refresh();
    Play(0.1);
    stage.Press("FullScreenOverlayLayer/Quests/Prizes/Boxes/Prize/Closed/Ready");
    Actions()->TriggerAction("update_pips"); // for example, because the club's chat has been checked
    Play(0.1);
    stage.Release();
    Play(1);
    EXPECT_THAT(Take(), ElementsAre("ClaimQuestProgressAwardCmd"));
    today->EpicRewards.clear();
    for (const auto& category : {shown.CurrentQuestCategory, shown.QuestCategories->At<QuestCategoryModel>(0)})
        EXPECT_TRUE(category->NormalPrizes->At<QuestPrizeModel>(0)->IsClaimed->Value());
    EXPECT_EQ(shown.DailyQuestPipCount->Value(), 0);

    Data()->HandleDataAction(DataKey{"QuestData"}, "QuestCategory_Achievement", {});
    EXPECT_EQ(shown.CurrentQuestCategory->Name->Value(), "Achievement");
    const auto tour = sim->AdventureManager()->GetAdventures()[0]->CompletionQuest();
    EXPECT_TRUE(std::ranges::any_of(*shown.Quests,
                                    [&](const Ref<ModelBase>& row) { return row.Cast<QuestModel>()->Quest == tour; }));
    EXPECT_FALSE(shown.ShowRefreshTimer->Value());
    goTo(first());
    EXPECT_EQ(place.Casino, sim->AdventureManager()->LatestCampaignAdventurePoint());
    EXPECT_FALSE(place.ZidorRoom);
    RecordActions({"enter_slots_select"});
    for (const Ref<ModelBase>& row : *shown.Quests)
        if (const auto each = row.Cast<QuestModel>(); each->Quest->Proto()->ProtoName() == "spinner") goTo(each);
    EXPECT_THAT(Take(), ElementsAre("enter_slots_select")) << "a quest about reels leads to the slot machines";

    auto& list = stage.Get<Engine::ScrollView>("FullScreenOverlayLayer/Quests/List");
    list.SetNormalized({0, 0.5f});
    Play(0.1);
    list.Velocity = {0, 1000}; // the player has just swiped the list
    for (const char* tab : {"QuestCategory_Daily", "QuestCategory_Achievement"})
        Data()->HandleDataAction(DataKey{"QuestData"}, tab, {});
    Play(0.1);
    EXPECT_EQ(list.Normalized().y, 1) << "each tab opens at its top";

    // The weekly quests are unlocked while their page is open.
    Data()->HandleDataAction(DataKey{"QuestData"}, "QuestCategory_Weekly", {});
    EXPECT_FALSE(shown.ShowRefreshTimer->Value() || shown.CurrentQuestCategory->HasPrizes->Value());
    sim->Process([&] {
        sim->Player()->SetLevel(3);
        sim->QuestManager()->UpdateQuestSlots();
    });
    EXPECT_TRUE(shown.ShowRefreshTimer->Value());
    const auto chest = shown.CurrentQuestCategory->NormalPrizes->At<QuestPrizeModel>(0);
    chest->TryDefaultActionHandling("preview_daily_weekly_quest_loot", {});
    Play(1);
    EXPECT_TRUE(IsOpen("GenericLootPreviewDialog")) << "the chest has a preview";
}

TEST_F(MetaScreensTest, ACompleteCollectionBringsAStar) {
    OpenHUD();
    const auto tour = sim->AdventureManager()->GetAdventures()[0]->AllPoints();
    const auto intent = New<StickerBookIntent>();
    intent->AdventurePoints = tour;
    intent->ShowAdventurePointCollection = tour[0];
    Grant(ProtoIDGen::FromPath("resources.sticker_bus"), 1);
    Open<StickerBookDataProvider>("StickerBookDialog", intent);
    Play(1);
    EXPECT_TRUE(stage.LooksLike("sticker-book"));
    const auto page = Data()->TryGetModel<StickerCollectionModel>(DataKey{"StickerCollectionPreview"});
    EXPECT_EQ(page->Progress->Current->AsInt(), 1);
    EXPECT_FALSE(page->IsReadyToCollect->Value());
    EXPECT_EQ(page->Rewards->Count(), 2); // including the star
    stage.Tap("LocalPopupLayer3/StickerBookDialog/Card/Ask");
    Play(1);
    EXPECT_TRUE(IsOpen("PaytableDialog")) << "a dialog shows where to find stickers";
    PressBack();
    Play(1);

    Grant(ProtoIDGen::FromPath("resources.sticker_bus"), 2); // one more than needed
    Grant(ProtoIDGen::FromPath("resources.sticker_tower"), 1);
    Actions()->TriggerAction("refresh_collection_pages");
    EXPECT_EQ(page->Progress->Current->AsInt(), page->Progress->Max->AsInt());
    EXPECT_EQ(page->Stickers->At<StickerModel>(1)->Quantity->Value(), 3);
    Play(0.5);
    for (int tap = 0; tap < 2; ++tap) stage.Tap("LocalPopupLayer3/StickerBookDialog/Card/Foot/Collect");
    Play(0.6);
    EXPECT_THAT(Take(), ElementsAre("ClaimStickerCollectionCmd", "SeenRoomUnlockCmd", "SeenRoomUnlockCmd"));
    EXPECT_TRUE(IsOpen("StarUpDialog"));
    stage.Tap("LocalPopupLayer5/StarUpDialog/Collect");
    Play(1);
    EXPECT_EQ(page->Stars->Value(), 1);
    EXPECT_EQ(hud->MetaHudData->playerStarLevel->Value(), 1)
        << "the HUD counts the star before the star has reached it";
    EXPECT_EQ(page->Title->Value(), "Tea time");
    Actions()->TriggerAction("Next");
    EXPECT_EQ(page->IndexValue->Value(), 2);
    PressBack();
    Play(1);
    EXPECT_FALSE(IsOpen("StickerBookDialog"));
}

} // namespace Brackwen::Client
