// From anywhere in the lobby to anywhere else, with a finger that taps twice.
#include "client/fixtures/GameFixture.h"
#include "features/events/EventPageDataProvider.h"
#include "features/prebingo/RoomUnlockDataProvider.h"
#include "features/quests/QuestsDataProvider.h"
#include "features/rewards/UnlockDataProviders.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/ZidorRoom.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {
namespace {

struct WaysTest : GameFixture {
    // The button of an event's page lies above it.
    static constexpr const char* cQuests = "UI/NavHUDLayer/NavigationHUD/Foot/Quests/Button";

    void Trigger(const char* action, const Value& param = {}) {
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(action, param);
        game->Play(1);
    }
    UIManager& Ui() { return *game->Played.Services().Resolve<UIManager>(); }
    Ref<Sim::Meta::ScheduledEvent> Harvest() {
        for (const auto& [run, event] : Sim()->EventScheduler()->Events())
            if (event->ProtoReference()->ProtoName() == "apple_harvest") return event;
        return nullptr;
    }
    Ref<AdventurePoint> London() { return Sim()->AdventureManager()->GetAdventures()[0]->AllPoints()[0]; }
    // What lies below the button takes the second tap, if that has gone.
    void TapTwice(const std::string& path) {
        const SceneObject& button = game->Find(path);
        const Vec2 at = LocalToScreen(button, button.Area.Center());
        Engine::Pointer& finger = game->Played.Device().Input;
        for (int32_t tap = 0; tap < 2; ++tap) {
            finger.Press(0, at), game->Play(0.05);
            finger.Release(0, at), game->Play(0.15);
        }
    }
    void Follow(const std::string& link) {
        for (int32_t tap = 0; tap < 2; ++tap) {
            game->Played.Services().Resolve<IDeepLinks>()->OpenLink("internal://intent/" + link, {});
            game->Play(0.2);
        }
    }
    template<class Provider> void OpenPopup(const char* panel, const Ref<IIntent>& intent) {
        Ui().StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer5, {{&TypeOf<Provider>(), intent}});
        game->Play(1);
        TapTwice(std::string("UI/LocalPopupLayer5/") + panel + "/Go");
    }
    std::string Dialogs() {
        std::string open;
        for (const auto* panel : Ui().StackPanelManager->DisplayedPanels()) open += panel->PanelId + " ";
        return open;
    }
    std::string Page() {
        return TextOf(game->Played.Client().State().ActiveNavState().As<MetaGameState>()->CurrentSubstate());
    }
};

struct Step {
    const char* name;
    std::function<void()> go;
    const char* end = ""; // all dialogs that are open then
};

} // namespace

TEST_F(WaysTest, WhereverHeIsHeIsLedToWhereHeCanPlay) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(2));
    HideNews();
    game->Play(4);
    for (const Ref<AdventurePoint>& casino : Sim()->AdventureManager()->GetAdventures()[0]->AllPoints())
        for (const auto& [proto, room] : casino->ActiveZidorRooms) { // he knows what each pays
            const auto seen = New<Sim::Meta::Commands::SeenRoomUnlockCmd>();
            seen->ZidorRoom = proto;
            seen->AdventurePointRef = casino;
            seen->HasSeenCardSelectRoom = true;
            Do(seen);
        }
    const auto orchard = Sim()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.orchard"));
    const auto event = [&] { Trigger("event_show_main_page", EventPopupParam{Harvest(), "roundel"}); };
    const auto cards = [&] {
        Trigger("drevask_strip_select_casino", CameraMoveParam{.Casino = London(), .ZidorRoom = orchard});
    };
    const Step places[] = {
        {"the city", [] {}},
        {"the quests", [&] { Trigger("enter_quest_state"); }},
        {"the cards", cards},
        {"the quests, from the cards", [&] { cards(), Trigger("enter_quest_state"); }},
        {"the store", [&] { Trigger("enter_store_state"); }},
        {"the minigames", [&] { Trigger("enter_slots_select"); }},
    };
    const Step goals[] = {
        {"a casino", [&] { Follow("play_zidor?location=campaign_1_1"); }, "PreZidorRoomSelectDialog "},
        {"a room", [&] { Follow("play_zidor?location=campaign_1_1&room=orchard"); }, "PreZidorDialog "},
        {"an event", [&] { event(), TapTwice(cQuests); }, "PreZidorDialog "},
        {"a quest",
         [&] { Trigger("enter_quest_state"), TapTwice("UI/FullScreenOverlayLayer/Quests/List/Rows/Quest/Go"); },
         "PreZidorDialog "},
        {"a new casino",
         [&] {
             const auto intent = New<CasinoUnlockIntent>();
             intent->UnlockedAdventurePoints = {London()};
             OpenPopup<CasinoUnlockDataProvider>("CasinoUnlockDialog", intent);
         },
         "PreZidorRoomSelectDialog "},
        {"a new room",
         [&] {
             const auto intent = New<RoomUnlockIntent>();
             intent->AdventurePoint = London();
             intent->UnlockedZidorRoom = orchard;
             OpenPopup<RoomUnlockDataProvider>("RoomUnlockDialog", intent);
         },
         "PreZidorRoomSelectDialog "},
    };
    for (const Step& place : places)
        for (const Step& goal : goals) {
            SCOPED_TRACE(std::string(place.name) + " → " + goal.name);
            place.go();
            goal.go();
            for (int32_t i = 0; i < 50 && Dialogs() != goal.end; ++i) game->Play(0.1);
            game->Play(0.5);
            EXPECT_EQ(Dialogs(), goal.end);
            EXPECT_EQ(Page(), "Territory");
            for (int32_t back = 0; back < 3 && !Dialogs().empty(); ++back) game->Run("back"), game->Play(1);
            EXPECT_EQ(Dialogs(), "");
            EXPECT_EQ(Page(), "Territory");
        }
}

TEST_F(WaysTest, FromTheQuestsAPopupLeadsIntoARound) {
    Start().Play(4);
    Trigger("enter_quest_state");
    Trigger("casino_unlock_dialog_done", London());
    game->Play(3.5);
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(1);
    game->Tap(cCards);
    game->Play(5);
    EXPECT_EQ(Sim()->Resources()->Chips()->Current(), 4800);
}

TEST_F(WaysTest, WhoFollowsANoticeFromTheMinigamesFindsTheCityAgain) {
    Start().Play(4);
    Do(New<DEBUG_DisableFTUECmd>());
    for (const char* action : {"enter_slots_select", "enter_quest_state", "exit_quest_state"}) Trigger(action);
    game->Tap(std::string(cCity) + "/First");
    game->Play(2);
    EXPECT_EQ(Dialogs(), "PreZidorRoomSelectDialog ");
}

TEST_F(WaysTest, ALinkTurnsToAnotherPageOfTheQuests) {
    Start().Play(4);
    Trigger("enter_quest_state");
    Follow("task?tab=Achievement");
    const auto quests = Ui().DataProvidingService->GetDataProvider<QuestsDataProvider>();
    EXPECT_EQ(quests->QuestData->CurrentQuestCategory->Name->Value(), "Achievement");
}

} // namespace Brackwen::Client
