// Tests live events from the badge in the lobby to the last reward.
#include "features/events/EventPageDataProvider.h"

#include "client/fixtures/GameFixture.h"
#include "engine/testing/Pictures.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "serialization/SerializationUtil.h"
#include "session/offline/OfflineMessages.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Client {
namespace {

constexpr const char* cBadge = "UI/NavHUDLayer/NavigationHUD/Roundels/Column/Events/EventRoundel/Disc";
constexpr const char* cPage = "UI/LocalPopupLayer4/Page";
constexpr const char* cRewards = "UI/LocalPopupLayer6/SimpleRewardsDialog";
constexpr const char* cContinue = "UI/LocalPopupLayer/AwardsDialog/Continue";
constexpr const char* cSurpriseBox = "UI/CelebrationLayer/SimpleRewardsDialog";

struct EventPageTest : GameFixture {
    void StartAtLevel(int32_t level) { // starts in the lobby
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(level - 1));
        HideToasts();
        game->Play(4);
    }
    void OpenPage() {
        game->Tap(cBadge);
        game->Play(2);
    }
    const EventPageDataProvider& Page() {
        return *game->Played.Services()
                    .Resolve<UIManager>()
                    ->DataProvidingService->GetDataProvider<EventPageDataProvider>();
    }
    void PlayUntil(const std::function<bool()>& isDone) {
        for (int32_t i = 0; i < 200 && !isDone(); ++i) game->Play(0.1);
        ASSERT_TRUE(isDone());
    }
    void FillBasket() {
        Get("apple", 4);
        Get("pear", 1);
    }
    void WaitForRewards() {
        PlayUntil([&] { return IsOpen(cRewards); });
        game->Play(1); // until the dialog has finished opening
    }
    void TurnInBasket() {
        Actions()->TriggerAction("refresh_collection_pages");
        game->Play(0.1);
        game->Tap(std::string(cPage) + "/Body/Foot/Collect");
        WaitForRewards();
    }
    void TakeRewards() {
        for (const char* dialog : {cRewards, cSurpriseBox}) {
            if (!IsOpen(dialog)) continue;
            game->Tap(std::string(dialog) + "/Collect");
            PlayUntil([&] { return !IsOpen(dialog); });
            game->Play(1);
        }
    }
    Ref<UIActionRegistry> Actions() { return game->Played.Services().Resolve<UIActionRegistry>(); }
    std::vector<float> Progress() {
        const BoundedNumberModel& progress = *Page().EventProgress;
        return {progress.Min->AsFloat(), progress.Max->AsFloat(), progress.Current->AsFloat(),
                Page().ProgressMarkerPlacementPercent->Value()};
    }
    std::string Nodes() { // such as "[-*o]": "-" has no prize, "*" has been claimed, "o" hasn't been claimed yet
        std::string seen;
        for (const Ref<ModelBase>& group : *Page().ProgressGroups) {
            seen += '[';
            for (const Ref<ModelBase>& each : *group.Cast<ProgressGroupModel>()->ProgressRewards) {
                const auto node = each.Cast<ProgressRewardModel>();
                seen += !node->HasPrize->Value() ? '-' : node->Claimed->Value() ? '*' : 'o';
            }
            seen += ']';
        }
        return seen;
    }
    template<class T> Ref<T> Content(const char* path) {
        return Sim()->ProtoResolver()->GetByID<T>(ProtoIDGen::FromPath(path));
    }
    int32_t Chips() { return Sim()->Resources()->Chips()->Current(); }
};

using testing::ElementsAre;

} // namespace

TEST_F(EventPageTest, EachFullBasketStartsTheNextLevelAndTheLastRepeats) {
    StartAtLevel(2);
    Get("apple", 9);
    OpenPage();
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/event-page.png"), game->Picture()));
    EXPECT_EQ(Nodes(), "[-oo][-oo]");
    EXPECT_THAT(Progress(), ElementsAre(-1, 3, -1, 0));
    EXPECT_EQ(Page().TotalStickerProgressValue->Value(), "80%");

    const int32_t before = Chips();
    Get("pear", 1);
    TurnInBasket();
    EXPECT_THAT(Progress(), ElementsAre(-1, 3, 0, 0.25f));
    EXPECT_EQ(Chips(), before + 500);
    TakeRewards();
    EXPECT_EQ(Nodes(), "[-*o][-oo]");
    EXPECT_EQ(Page().TotalStickerProgressValue->Value(), "80%");
    for (int32_t level = 1; level < 4; ++level) {
        FillBasket();
        TurnInBasket();
        if (level < 3) EXPECT_EQ(Progress().back(), 0.25f * static_cast<float>(level + 1));
        TakeRewards();
    }
    for (int32_t i = 0; i < 2; ++i) {
        EXPECT_EQ(Nodes(), "[-o]");
        EXPECT_THAT(Progress(), ElementsAre(3, 4, 3, 0));
        for (int32_t basket = 0; basket < 6; ++basket) FillBasket(); // the last basket is six times as large
        TurnInBasket();
        TakeRewards();
    }
    EXPECT_TRUE(Page().InRepeatableEndStage->Value());
}

TEST_F(EventPageTest, APlayerWhoClosesThePageEarlyGetsTheReward) {
    StartAtLevel(2);
    Get("apple", 8);
    Get("pear", 2);
    OpenPage();
    game->Tap(std::string(cPage) + "/Body/Foot/Collect");
    game->Play(0.7);
    game->Run("back");
    game->Play(0.1);
    const auto& data = game->Played.Services().Resolve<UIManager>()->DataProvidingService;
    EXPECT_TRUE(data->GetDataProvider<PopupManagerDataProvider>()->IsHeld()) << "no popup may open below the reward";
    WaitForRewards();
    TakeRewards();
    EXPECT_FALSE(IsOpen(cPage));
    OpenPage();
    TurnInBasket();
    TakeRewards();
    EXPECT_EQ(Nodes(), "[-**][-oo]");

    game->Tap(std::string(cPage) + "/Body/Foot/Play");
    PlayUntil([&] { return IsOpen(cCards); });
    game->Play(2);
    EXPECT_EQ(Sim()->LastSelectedRoom->ProtoName(), "orchard");
}

TEST_F(EventPageTest, TwoTapsOnPlayDontOpenTheQuests) {
    StartAtLevel(4);
    OpenPage();
    Engine::Pointer& finger = game->Played.Device().Input;
    // The page's Play button covers the Quests button.
    const Vec2 at = LocalToScreen(game->Find("UI/NavHUDLayer/NavigationHUD/Foot/Quests/Button"));
    for (int32_t tap = 0; tap < 2; ++tap) {
        finger.Press(0, at), game->Play(0.05);
        finger.Release(0, at), game->Play(0.15);
    }
    PlayUntil([&] { return IsOpen(cCards); });
    EXPECT_FALSE(game->Find("UI/FullScreenOverlayLayer/Quests").IsActive())
        << "the second tap doesn't reach the Quests button";
}

TEST_F(EventPageTest, TheBoosterIsExplainedBeforeItIsSold) {
    StartAtLevel(2);
    const auto boost = New<DEBUG_ActivateGlobalPowerupCmd>();
    boost->Powerup = Content<ProtoGlobalPowerup>("global_powerups.event_boost");
    boost->Time = TimeSpan::FromMinutes(1);
    Do(boost);
    OpenPage();
    EXPECT_TRUE(Page().Boosted->Value());
    game->Clock.Advance(TimeSpan::FromMinutes(1));
    game->Play(1);
    EXPECT_FALSE(Page().Boosted->Value()) << "the booster has run out while the page was open";
    game->Tap(std::string(cPage) + "/Body/Boost");
    game->Play(1);
    game->Tap(std::string(cPage) + "/Body/About/Card/Get");
    game->Play(2);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));
    EXPECT_FALSE(IsOpen(cPage));
}

TEST_F(EventPageTest, AnEventEndsWithItsLastLevelIfThatDoesntRepeat) {
    StartAtLevel(2);
    const auto event = Sim()->EventScheduler()->GetActiveScheduledEventHasCollective();
    const auto last = event->Proto()->Progression.back()->Collection.Proto();
    last->Repeatable = false;
    states->isOn = false; // stops comparing the states, which differ because the server's content is unchanged
    Get("apple", 40);
    Get("pear", 10);
    OpenPage();
    for (int32_t level = 0; level < 5; ++level) {
        TurnInBasket();
        TakeRewards();
    }
    for (int32_t i = 0; i < 2; ++i) {
        EXPECT_EQ(Nodes(), "[-**][-**]");
        EXPECT_EQ(Page().EventStickers->Stickers->Count(), 0);
        EXPECT_FALSE(Page().EventStickers->IsReadyToCollect->Value());
        game->Tap(std::string(cPage) + "/Body/Close");
        game->Play(1);
        OpenPage();
    }
    last->Repeatable = true;
}

TEST_F(EventPageTest, ABonusRoundPaysTheChipsSavedFromBets) {
    StartAtLevel(2);
    WinStar(); // unlocks the kitchen
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const auto bet = New<StartZidorGameCmd>();
    bet->Proto = Content<ProtoZidorRoom>("zidor_rooms.kitchen");
    bet->BetLevel = bet->Proto->BetLevels[0];
    bet->NumCards = 4;
    bet->AdventurePoint = Sim()->AdventureManager()->GetAdventurePoints(bet->Proto).at(0);
    bet->Offline = true;
    Do(bet);
    Do(New<StartGameSessionCmd>("a round"));
    const auto result = New<Sim::EndOfGameMessage>(); // a round without winnings
    result->Ticket = Sim()->PersistencyStore()->Load<ZidorSimDTO>(ZidorSimDTO::PID)->Ticket;
    result->RoomData.RoomProto = bet->Proto;
    result->Connected = true;
    OfflineMessages::Of(folder.path + "/player")
        .Add(Format("zidor_game_results:{0}", Sim()->Player()->QzID()), "0",
             JsonObject{{"base64_payload", Serialization::SerializationUtil::SerializeToBase64(result)}});
    Do(New<AwardLootCmd>());
    Do(New<EndZidorGameCmd>());
    Get("egg", 10);
    Get("flour", 2);
    OpenCardDialog();
    game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Event/BonusRoundRoundel/Disc");
    game->Play(2);
    EXPECT_EQ(Page().TotalStickerProgress->Current->AsInt(), 75);
    EXPECT_EQ(Page().BonusRoundPiggyLootItem->At<PotentialLootItemData>(0)->quantity->Value(), "540");

    const int32_t before = Chips();
    Get("flour", 4);
    Actions()->TriggerAction("refresh_collection_pages");
    game->Play(0.1);
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Foot/Collect");
    PlayUntil([&] { return Page().TotalStickerProgress->Current->AsInt() == 0; });
    EXPECT_EQ(Chips(), before + 540);
    EXPECT_EQ(Page().BonusRoundPiggyLootItem->At<PotentialLootItemData>(0)->quantity->Value(), "500");
    const auto leave = [&] {
        ASSERT_TRUE(IsOpen("UI/LocalPopupLayer4/BonusRound"));
        game->Run("back");
        game->Play(1);
        EXPECT_FALSE(IsOpen("UI/LocalPopupLayer4/BonusRound"));
    };
    leave();
    for (const auto& [run, event] : Sim()->EventScheduler()->Events())
        if (event->IsBonusRoundEvent() && event->IsActive()) // as the event's popup does
            Actions()->TriggerAction("event_show_main_page", EventPopupParam{event, "other"});
    game->Play(2);
    leave();

    // After a round, the player closes the page before the rewards have reached the HUD, and opens another event.
    Get("egg", 10);
    Get("flour", 6);
    const auto open = [&](bool isBonusRound, const char* entryType) {
        for (const auto& [run, event] : Sim()->EventScheduler()->Events())
            if (event->IsBonusRoundEvent() == isBonusRound && event->IsActive() && !PageOf(event).empty())
                return Actions()->TriggerAction("event_show_main_page", EventPopupParam{event, entryType});
    };
    open(true, EventPageIntent::cPostGame);
    game->Play(2);
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Foot/Collect");
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Close");
    open(false, "other");
    game->Play(4);
    EXPECT_TRUE(IsOpen(cPage));
}

TEST_F(EventPageTest, ARoundThatFillsTheBasketLeadsToTheEventPage) {
    StartAtLevel(2);
    const auto boost = New<DEBUG_ActivateGlobalPowerupCmd>(); // enables automatic daubs
    boost->Powerup = Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::AutoDaub);
    boost->Time = TimeSpan::FromHours(1);
    Do(boost);
    OpenPage();
    for (int32_t basket = 0; basket < 2; ++basket) FillBasket(), TurnInBasket(), TakeRewards();
    game->Run("back");
    game->Play(1);
    FillBasket(); // the third basket has a surprise box
    game->Tap(std::string(cCity) + "/First");
    game->Play(4.5);
    Actions()->TriggerAction("scroll_to_room_selection", 0);
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(1);
    game->Tap(cCards);
    game->Play(1);
    game->Tap("UI/LocalPopupLayer3/PowerupRollPanel/Card/Play");
    for (int32_t i = 0; i < 300 && !IsOpen(cContinue); ++i) game->Play(1);
    PlayUntil([&] { return game->Find(cContinue).IsActive(); });
    for (int32_t tap = 0; tap < 2; ++tap) Actions()->TriggerAction("awards_over"); // the player taps twice
    PlayUntil([&] { return IsOpen(cPage); });
    game->Play(1);
    TurnInBasket();
    const auto& panels = game->Played.Services().Resolve<UIManager>()->StackPanelManager;
    const auto isNextDialogOpen = [&] { // the round's winnings determine which dialog is next
        using enum UILayerId;
        return panels->HasAnyActivePanelAtLayers(std::to_array({LocalPopupLayer, LocalPopupLayer2, LocalPopupLayer5}));
    };
    game->Tap(std::string(cRewards) + "/Collect");
    PlayUntil([&] { return IsOpen(cSurpriseBox); });
    game->Play(5);
    EXPECT_FALSE(isNextDialogOpen()) << "no dialog opens below the surprise box";
    TakeRewards();
    PlayUntil([&] { return !IsOpen(cPage) && isNextDialogOpen(); });
}

} // namespace Brackwen::Client
