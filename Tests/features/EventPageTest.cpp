// Live events, from their badge in the lobby to the last reward.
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
constexpr const char* cBox = "UI/CelebrationLayer/SimpleRewardsDialog";

struct EventPageTest : GameFixture {
    void Play(int32_t level) { // starts in the lobby
        Start().Play(4);
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(level - 1));
        HideNews();
        game->Play(4);
    }
    void Open() {
        game->Tap(cBadge);
        game->Play(2);
    }
    const EventPageDataProvider& Page() {
        return *game->Played.Services()
                    .Resolve<UIManager>()
                    ->DataProvidingService->GetDataProvider<EventPageDataProvider>();
    }
    void Until(const std::function<bool()>& isSo) {
        for (int32_t i = 0; i < 200 && !isSo(); ++i) game->Play(0.1);
        ASSERT_TRUE(isSo());
    }
    void FillBasket() {
        Get("apple", 4);
        Get("pear", 1);
    }
    void WaitForRewards() {
        Until([&] { return IsOpen(cRewards); });
        game->Play(1); // while it opens
    }
    void TurnIn() {
        Actions()->TriggerAction("refresh_collection_pages");
        game->Play(0.1);
        game->Tap(std::string(cPage) + "/Body/Foot/Collect");
        WaitForRewards();
    }
    void TakeRewards() {
        for (const char* dialog : {cRewards, cBox}) {
            if (!IsOpen(dialog)) continue;
            game->Tap(std::string(dialog) + "/Collect");
            Until([&] { return !IsOpen(dialog); });
            game->Play(1);
        }
    }
    Ref<UIActionRegistry> Actions() { return game->Played.Services().Resolve<UIActionRegistry>(); }
    std::vector<float> Progress() {
        const BoundedNumberModel& way = *Page().EventProgress;
        return {way.Min->AsFloat(), way.Max->AsFloat(), way.Current->AsFloat(),
                Page().ProgressMarkerPlacementPercent->Value()};
    }
    std::string Nodes() { // "[-*o]": "-" has no prize, "*" is claimed, "o" is still to come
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

TEST_F(EventPageTest, EachBasketLeadsToTheNextAndTheLastNeverEnds) {
    Play(2);
    Get("apple", 9);
    Open();
    EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/event-page.png"), game->Picture()));
    EXPECT_EQ(Nodes(), "[-oo][-oo]");
    EXPECT_THAT(Progress(), ElementsAre(-1, 3, -1, 0));
    EXPECT_EQ(Page().TotalStickerProgressValue->Value(), "80%");

    const int32_t before = Chips();
    Get("pear", 1);
    TurnIn();
    EXPECT_THAT(Progress(), ElementsAre(-1, 3, 0, 0.25f));
    EXPECT_EQ(Chips(), before + 500);
    TakeRewards();
    EXPECT_EQ(Nodes(), "[-*o][-oo]");
    EXPECT_EQ(Page().TotalStickerProgressValue->Value(), "80%");
    for (int32_t level = 1; level < 4; ++level) {
        FillBasket();
        TurnIn();
        if (level < 3) EXPECT_EQ(Progress().back(), 0.25f * static_cast<float>(level + 1));
        TakeRewards();
    }
    for (int32_t i = 0; i < 2; ++i) {
        EXPECT_EQ(Nodes(), "[-o]");
        EXPECT_THAT(Progress(), ElementsAre(3, 4, 3, 0));
        for (int32_t basket = 0; basket < 6; ++basket) FillBasket(); // the last basket is six times as large
        TurnIn();
        TakeRewards();
    }
    EXPECT_TRUE(Page().InRepeatableEndStage->Value());
}

TEST_F(EventPageTest, APlayerWhoClosesThePageEarlyGetsTheReward) {
    Play(2);
    Get("apple", 8);
    Get("pear", 2);
    Open();
    game->Tap(std::string(cPage) + "/Body/Foot/Collect");
    game->Play(0.7);
    game->Run("back");
    game->Play(0.1);
    const auto& data = game->Played.Services().Resolve<UIManager>()->DataProvidingService;
    EXPECT_TRUE(data->GetDataProvider<PopupManagerDataProvider>()->IsHeld()) << "or others would open below the reward";
    WaitForRewards();
    TakeRewards();
    EXPECT_FALSE(IsOpen(cPage));
    Open();
    TurnIn();
    TakeRewards();
    EXPECT_EQ(Nodes(), "[-**][-oo]");

    game->Tap(std::string(cPage) + "/Body/Foot/Play");
    Until([&] { return IsOpen(cCards); });
    game->Play(2);
    EXPECT_EQ(Sim()->LastSelectedRoom->ProtoName(), "orchard");
}

TEST_F(EventPageTest, TwoTapsOnPlayOpenNothingElse) {
    Play(4);
    Open();
    Engine::Pointer& finger = game->Played.Device().Input;
    // The page's own button covers the one for the quests.
    const Vec2 at = LocalToScreen(game->Find("UI/NavHUDLayer/NavigationHUD/Foot/Quests/Button"));
    for (int32_t tap = 0; tap < 2; ++tap) {
        finger.Press(0, at), game->Play(0.05);
        finger.Release(0, at), game->Play(0.15);
    }
    Until([&] { return IsOpen(cCards); });
    EXPECT_FALSE(game->Find("UI/FullScreenOverlayLayer/Quests").IsActive()) << "no round begins above them";
}

TEST_F(EventPageTest, TheBoosterIsExplainedBeforeItIsSold) {
    Play(2);
    Open();
    game->Tap(std::string(cPage) + "/Body/Boost");
    game->Play(1);
    game->Tap(std::string(cPage) + "/Body/About/Card/Get");
    game->Play(2);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer3/StoreDialog"));
    EXPECT_FALSE(IsOpen(cPage));
}

TEST_F(EventPageTest, AnEventMayEndWithItsLastLevel) {
    Play(2);
    const auto event = Sim()->EventScheduler()->GetActiveScheduledEventHasCollective();
    const auto last = event->Proto()->Progression.back()->Collection.Proto();
    last->Repeatable = false;
    states->isOn = false; // doesn't compare the states, which differ: the server's content is unchanged
    Get("apple", 40);
    Get("pear", 10);
    Open();
    for (int32_t level = 0; level < 5; ++level) {
        TurnIn();
        TakeRewards();
    }
    for (int32_t i = 0; i < 2; ++i) {
        EXPECT_EQ(Nodes(), "[-**][-**]");
        EXPECT_EQ(Page().EventStickers->Stickers->Count(), 0);
        EXPECT_FALSE(Page().EventStickers->IsReadyToCollect->Value());
        game->Tap(std::string(cPage) + "/Body/Close");
        game->Play(1);
        Open();
    }
    last->Repeatable = true;
}

TEST_F(EventPageTest, ABonusRoundPaysWhatTheBetsHaveSaved) {
    Play(2);
    WinStar(); // this opens the kitchen
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    const auto bet = New<StartZidorGameCmd>();
    bet->Proto = Content<ProtoZidorRoom>("zidor_rooms.kitchen");
    bet->BetLevel = bet->Proto->BetLevels[0];
    bet->NumCards = 4;
    bet->AdventurePoint = Sim()->AdventureManager()->GetAdventurePoints(bet->Proto).at(0);
    bet->Offline = true;
    Do(bet);
    Do(New<StartGameSessionCmd>("a round"));
    const auto result = New<Sim::EndOfGameMessage>(); // nothing was won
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
    OpenCards();
    game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Event/BonusRoundRoundel/Disc");
    game->Play(2);
    EXPECT_EQ(Page().TotalStickerProgress->Current->AsInt(), 75);
    EXPECT_EQ(Page().BonusRoundPiggyLootItem->At<PotentialLootItemData>(0)->quantity->Value(), "540");

    const int32_t before = Chips();
    Get("flour", 4);
    Actions()->TriggerAction("refresh_collection_pages");
    game->Play(0.1);
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Foot/Collect");
    Until([&] { return Page().TotalStickerProgress->Current->AsInt() == 0; });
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

    // After a round, the player leaves the page before the rewards have flown, and looks at another event.
    Get("egg", 10);
    Get("flour", 6);
    const auto open = [&](bool isBonusRound, const char* way) {
        for (const auto& [run, event] : Sim()->EventScheduler()->Events())
            if (event->IsBonusRoundEvent() == isBonusRound && event->IsActive() && !PageOf(event).empty())
                return Actions()->TriggerAction("event_show_main_page", EventPopupParam{event, way});
    };
    open(true, EventPageIntent::cPostGame);
    game->Play(2);
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Foot/Collect");
    game->Tap("UI/LocalPopupLayer4/BonusRound/Body/Close");
    open(false, "other");
    game->Play(4);
    EXPECT_TRUE(IsOpen(cPage));
}

TEST_F(EventPageTest, ARoundThatFillsTheBasketEndsOnThePage) {
    Play(2);
    const auto boost = New<DEBUG_ActivateGlobalPowerupCmd>(); // daubs automatically
    boost->Powerup = Sim()->ProtoResolver()->GetByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::AutoDaub);
    boost->Time = TimeSpan::FromHours(1);
    Do(boost);
    Open();
    for (int32_t basket = 0; basket < 2; ++basket) FillBasket(), TurnIn(), TakeRewards();
    game->Run("back");
    game->Play(1);
    FillBasket(); // the third has a surprise box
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
    Until([&] { return game->Find(cContinue).IsActive(); });
    for (int32_t tap = 0; tap < 2; ++tap) Actions()->TriggerAction("awards_over"); // in a hurry
    Until([&] { return IsOpen(cPage); });
    game->Play(1);
    TurnIn();
    const auto goesOn = [&] { // whether the cards, the album or the daily gift have opened
        return std::ranges::any_of(
            std::to_array({"UI/LocalPopupLayer2/PreZidorDialog", "UI/LocalPopupLayer/PostGameStickerBookDialog",
                           "UI/LocalPopupLayer5/DailyRewardDialog"}),
            [&](const char* dialog) { return IsOpen(dialog); });
    };
    game->Tap(std::string(cRewards) + "/Collect");
    Until([&] { return IsOpen(cBox); });
    game->Play(5);
    EXPECT_FALSE(goesOn()) << "below the surprise box";
    TakeRewards();
    Until([&] { return !IsOpen(cPage) && goesOn(); });
}

} // namespace Brackwen::Client
