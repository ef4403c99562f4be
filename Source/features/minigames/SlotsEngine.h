#pragma once
// Runs the slot machine that the player has opened. The machine uses the object SlotMachine in UI/Root, behind the
// HUD's counters, and replaces the city and the list of machines. If the machine can't start, the player sees a message
// and returns to the previous screen.
//
//     engine->StartSlots("brisvanechips");            // covers the screen until the machine can be shown
//     engine->StopSlots();                            // at any time, even during startup
#include "features/minigames/MinigameServices.h"
#include "features/minigames/SlotsGameApiContract.h"

namespace ZodaDerira2 {
class GameApi;
}

namespace Brackwen::Client {

class CommandBatch;

class SlotsEngine final : public Object, public ISlotsEngine {
public:
    static void Describe(DescriptionOf<SlotsEngine>& type);

    void StartSlots(const std::string& gameID) override;
    void StopSlots() override;
    bool CloseDialog() override;

private:
    Routine Start(std::string gameID);
    void HideLobby();
    void Listen(ZodaDerira2::GameApi& machine);
    void Uncover();
    void OnWagerChanged(const Value& bet);
    void OnDiamondCelebration();
    void OnStateChanged(const Value& state);

    Ref<UIActionRegistry> _actions;
    Ref<CommandBatch> _batch;
    Ref<SlotsGameApiContract> _contract;
    WeakRef<UIManager> _ui;

    bool _isRunning = false, _isCovered = false;
    RoutineId _start;
    Handle<ZodaDerira2::GameApi> _machine;
    Ref<SceneObject> _spareObject; // an unchanged copy of the object SlotMachine, for the next machine
    std::vector<Handle<SceneObject>> _hiddenLayers;
};

} // namespace Brackwen::Client
