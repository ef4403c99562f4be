#pragma once
// The lobby: where the player is whenever he is neither signing in nor in a round. It has the map of casinos, the
// quests and the clubs, one of which is shown, and takes him from a casino into its rooms and back.
//
//     lobby->ChangeState(MetaGameSubState::Quests);
//     actions->TriggerAction("enter_territory_state");            // the same from a button; LobbyActions.cpp has them
//
// It is made with the front end, and entered once the player's simulation is hosted.
#include "client/features/hud/MetaHUDDataProvider.h"
#include "client/features/lobby/CasinoVisit.h"
#include "client/features/lobby/MetaGameDataProvider.h"
#include "client/features/lobby/PanelSubstate.h"
#include "client/session/AppStateChangedEvent.h"
#include "client/shell/navigation/Intents.h"
#include "client/shell/navigation/LoadingState.h"
#include "client/shell/navigation/TerritorySubstate.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {
class ProtoMiscellaneous;
}
namespace Qz::DeferredSim {
class ISimCommand;
}

namespace Brackwen::Client {

class MetaGameState final : public LoadingState {
public:
    static constexpr const char* LOG_CHANNEL = "MetaGameState";

    MetaGameState(const Ref<NavState>& frontEnd, const Ref<Container>& services);

    MetaGameSubState CurrentSubstate() const noexcept { return _currentSubstate; }
    void ChangeState(MetaGameSubState newState);

    int32_t NumberOfLoadSteps() const override { return 5; }

protected:
    void OnEnter(const Ref<Object>& intent) override;
    void OnLeave() override;
    void OnUpdate(float seconds) override;
    void Load() override;
    void InitAfterLoad() override;

private:
    using Handler = void (MetaGameState::*)(const std::string&, const Value&);
    struct Listened {
        const char* action;
        Handler handler;
    };
    static const std::vector<Listened>& ListenedActions();

    Ref<MetaSimulation> Sim() const;
    Ref<Sim::Proto::ProtoMiscellaneous> Misc() const;
    IUIActionRegistry& Actions() const { return *UI().UIActionRegistry; }
    void Dispatch(const Ref<ISimCommand>& command) const; // nobody waits for it

    // Loading.
    Task<> LoadSessionAssets();
    Task<> LoadDrevaskStrip();
    void ForgetLoading(Task<> loading);
    void OnSubstateInitialized();
    bool MayHideLoadingScreen() const;

    void EnterSubstate(MetaGameSubState state);
    void LeaveSubstate(MetaGameSubState state);
    void Announce(const char* transition, BrackwenPanel* panel) const;
    void GrantScheduledLP();

    // What buttons and screens ask for.
    void OnEnterTerritory(const std::string&, const Value&);
    void OnEnterQuests(const std::string&, const Value& page);
    void OnEnterClubs(const std::string&, const Value&);
    void OnExitQuests(const std::string&, const Value&);
    void OnZoomOutInitiated(const std::string&, const Value&) { _visit->ForgetCasino(); }

    // What happens in the player's game.
    void OnAppStateChanged(const AppStateChangedEvent& event);

    MetaGameSubState _currentSubstate = MetaGameSubState::Territory;
    Ref<TerritorySubstate> _territory;
    Ref<PanelSubstate> _quests, _guilds;
    Ref<CasinoVisit> _visit;
    Ref<MetaHUDDataProvider> _hud;
    Ref<MetaGameDataProvider> _data;
    Subscriber _subscriber;

    DateTime _lastLPIntervalReward;
    bool _isGrantingLP = false;
};

} // namespace Brackwen::Client
