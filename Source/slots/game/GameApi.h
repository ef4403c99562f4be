#pragma once
// The interface through which a host program runs slot machines.
//
//     GameApi& api = panel.Add<GameApi>();                       // the machine's objects are created below it
//     api.Initialize();                                          // removes the handlers of the previous game
//     api.RegisterEvent("CHANGE_STATE", HandlerOf(this, &Panel::OnState));
//     api.StartRoutine(api.StartGame("fruit", contract));        // sends "INIT_COMPLETE" when the machine is ready
//     api.DispatchEvent("DiamondCelebrationComplete");
//     api.DestroyGame();
//
// The machine requests everything that it needs from the host through the contract (IGameApiContract.h).
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class GameApi : public Component {
public:
    static void Describe(DescriptionOf<GameApi>& type);

    void Initialize();
    // Ends when the machine can be shown, or when it has failed to start. In case of a failure, "INIT_COMPLETE" isn't
    // sent, and the reason is logged.
    Routine StartGame(std::string gameName, Ref<IGameApiContract> contract);
    void RegisterEvent(EventName event, EventHandler handler);
    void DispatchEvent(EventName event, const Value& data = {}) {
        if (_game) _game->Events->DispatchEvent(event, data);
    }
    void DestroyGame(); // also stops all routines that run on this component

    const Ref<SlotGame>& Game() const noexcept { return _game; }

private:
    Routine Load(Ref<SlotGame> game);
    Routine LoadBehindCurtain(Ref<SlotGame> game);
    void OnCurrencyWon(int64_t winnings) { _game->Host->ClaimCurrency(winnings); }

    Ref<Preferences> _preferences;
    Ref<AudioEvents> _audio; // null: the machine is silent
    Ref<SlotGame> _game;
    Handle<SceneObject> _root, _curtain;
};

} // namespace ZodaDerira2
