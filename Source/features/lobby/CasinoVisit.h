#pragma once
// Takes the player to a casino and its rooms, into a round, and back. Buttons and screens start each step by a named
// action (CasinoVisit.cpp has the list):
//
//     actions->TriggerAction("drevask_strip_select_casino", london);               // from wherever the player is
//     actions->TriggerAction("drevask_strip_select_casino", CameraMoveParam{.Casino = london, .ZidorRoom = room});
//     actions->TriggerAction("start_zidor_game", StartZidorGameParam{…});
//     actions->TriggerAction("leaving_zidor_room");                                // back to the choice of cards
//
// The lobby has one for as long as it exists.
#include "core/injection/Container.h"
#include "features/lobby/GameplaySubstate.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/prebingo/PrebingoServices.h"
#include "screens/frame/ISequencer.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class CasinoVisit final : public Object {
public:
    CasinoVisit(const Ref<Container>& services, const Ref<PopupManagerDataProvider>& popups);

    void Begin(); // starts to listen for the actions
    void End();

    bool IsChoosingCards() const { return _ui->StackPanelManager->IsPanelActive(_cardSelectDialog); }
    bool IsChoosing() const { return IsChoosingCards() || _ui->StackPanelManager->IsPanelActive(_roomSelectDialog); }
    // Whether a casino's dialogs were open since the player last looked at the whole map.
    bool HasCasino() const noexcept { return static_cast<bool>(_casino); }
    void Resume(); // opens the dialogs of the last casino again
    void ForgetCasino() { _casino = nullptr; }
    // Takes the player back to the street, and cancels a move to a casino.
    void Leave();
    bool IsLeavingStreet() const noexcept { return _departures > 0; }        // true on the way to a casino
    bool IsInRound() const noexcept { return _isMatchMaking || _isInRound; } // from matchmaking until the way back
    // Also between two rounds, while the player chooses cards for the next one there.
    bool IsInRoom() const noexcept { return IsInRound() || _gameplay->Loaded(); }
    // Lets the popups of a new day open as soon as the player is in the street.
    void ExpectPopups(bool isInStreet);
    // Takes the player back to where they were before popups came, be it a casino or the whole map.
    void ReturnFromPopups();

private:
    using Handler = void (CasinoVisit::*)(const Value&);
    struct Listened {
        const char* action;
        Handler handler;
        bool opensDialogs = false; // opens dialogs of the lobby, so the action is ignored during a round
    };
    static const Listened cActions[];
    bool Try(const char* action, const Value& param = {}) const {
        return _ui->UIActionRegistry->TryTriggerAction(action, param);
    }
    bool IsRoundHosted() const; // also while its results are awaited
    void ShowHud(bool all, bool resources) const;
    Ref<MetaSimulation> Sim() const;
    // Returns the casino, or the new AdventurePoint that replaced it when its live event was repeated.
    Ref<AdventurePoint> Current(const Ref<AdventurePoint>& casino) const;
    Task<> Do(Ref<ISimCommand> command) const; // does nothing if it isn't possible

    void OnSelectCasino(const Value& place);
    void OnPageChanged(const Value&); // called when the lobby opens a page
    Task<> GoTo(CameraMoveParam place);
    Task<> EnterRoom(Ref<AdventurePoint> casino, Ref<ProtoZidorRoom> room);

    // Dialogs.
    void ShowRoomSelectDialog(Ref<AdventurePoint> casino);
    void ShowCardSelectDialog(Ref<AdventurePoint> casino, const Ref<ProtoZidorRoom>& room,
                              ShowPreZidorPlacement placement);
    void CloseRoomSelectDialog(bool isInstant);
    void CloseCardSelectDialog(bool isInstant);
    Task<> TellThatNoStarEventComes();

    void OnEnterRooms(const Value& move);
    void OnLeaveRooms(const Value&) { ForgetCasino(); }
    void OnCloseRoomsQuickly(const Value&) { CloseRoomSelectDialog(true); }
    void OnEnterRoom(const Value& move);
    void OnLeaveRoom(const Value&);
    void OnCloseRoom(const Value&) { CloseCardSelectDialog(false); }
    void OnCloseRoomQuickly(const Value&);

    // A round.
    void OnStartGame(const Value& game);
    Task<> StartGame(StartZidorGameParam wanted);
    Task<bool> FindRoom(const StartZidorGameParam& wanted, Ref<ProtoScriptedZidorGame> scripted);
    Ref<StartZidorGameCmd> CommandFor(const StartZidorGameParam& wanted) const;
    Task<> GoOn(const StartZidorGameParam& started, Ref<ProtoScriptedZidorGame> scripted);
    Task<> GoBack();
    void RememberStickers();
    void OnRewardsReport(const Value& report);
    void OnLeaveRound(const Value& moments);
    bool ShowCompletedEventCollection();
    bool ShowNewStickers();
    void EndRound(const Value& = {});
    Task<> GoOnFromEventPage();
    Task<> ReturnToLobby();
    void OnShowBallLoading(const Value& message);
    void OnHideBallLoading(const Value&);

    // In the street.
    void OnBackInTown(const Value&);
    Task<> ShowWhatHasWaited();

    // After a popup that announced a new room, casino or slot machine.
    void OnRoomUnlockDone(const Value& move);
    void OnCasinoUnlockDone(const Value& casino);
    void OnSlotUnlockDone(const Value& goesThere);

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;
    const Ref<DeferredClient::ISequencer> _sequencer;
    const Ref<GameplaySubstate> _gameplay;
    const Ref<PopupManagerDataProvider> _popups;
    ActionSubscriber _actions;

    Ref<AdventurePoint> _casino;     // the casino whose dialogs are open, or were open last
    Ref<AdventurePoint> _lastPlayed; // where the last round was
    Ref<ProtoZidorRoom> _room;       // the room of the card select dialog, or of the last round
    int32_t _lastMove = 0;           // number of the latest request to go somewhere: only that one counts
    int32_t _departures = 0;         // moves to a casino that are under way
    bool _isMatchMaking = false, _isInRound = false;
    bool _hasWaitingPopups = false;  // popups wait until the player is in the street
    bool _isBackFromRound = false;   // true after a round, until a casino's dialog opens again
    Ref<Sim::RewardsReport> _report; // the last round's report, until its stickers are shown
    bool _isOnEventPage = false;     // between the awards and the lobby
    Dictionary<Ref<ProtoSticker>, int32_t> _stickersBefore;
    int32_t _roomSelectDialog = BrackwenStackPanelManager::cNotOpened,
            _cardSelectDialog = BrackwenStackPanelManager::cNotOpened,
            _ballLoading = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
