#pragma once
// What the engine of the slot machines asks of the game: the state of the machine, a spin, and the player's money.
//
//     contract->Init();                                            // a machine has been opened
//     co_await contract->PerformRequest("v1/spin", [](const std::string& json) { … });
//     contract->ClaimCurrency();                                   // its win flies to the player's money
//     contract->Shutdown();
//
// The player's simulation spins, not a server: the open SlotsMinigameDataProvider sends it the command.
#include "client/features/minigames/MinigameDataProvider.h"
#include "client/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

class SlotsGameApiContract final : public Object {
public:
    using Answer = std::function<void(const std::string& json)>;

    static void Describe(DescriptionOf<SlotsGameApiContract>& type);

    void Init();
    void Shutdown();

    // Knows those whose path ends with "state" or "spin". Nobody answers to others.
    Routine PerformRequest(std::string basePath, Answer answer);

    int64_t GetInitialWager() const;
    int64_t GetCurrencyBalance() const;
    bool SpendCurrency(int64_t amount); // always true: who can't pay is told, and the spin then fails
    void ClaimCurrency();               // what the last spin has won

    // What happens in the engine.
    void SetWagerIndex(int32_t wagerIndex) { _actionRegistry->TryTriggerAction("slots_bet_level_changed", wagerIndex); }
    void HandleDiamondCelebration();
    void HandleChangeStateEvent(std::string_view state);

private:
    const Ref<ProtoMinigame>& Minigame() const; // InvalidOperationException if none is open
    const Sim::Proto::ProtoSlotsGame& Machine() const { return *Minigame()->SlotsGameData.Proto(); }
    void OnSpinResults(const std::string&, const Value& loot);
    Ref<LootVomitData> FlightOf(const GeneratedLoot& loot);
    void Fly(const Ref<LootVomitData>& flight);
    // Of one resource, or of all. Without an amount the counter goes to what the player has.
    void UpdateHUDCurrency(std::optional<int32_t> resource, std::optional<int32_t> amount, float seconds);
    void HandleOutOfCurrency();

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IUIActionRegistry> _actionRegistry;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<QzAudioManager> _audio;
    WeakRef<UIManager> _ui;

    Ref<SlotsMinigameDataProvider> _slots; // while a machine is open
    Ref<LootVomitData> _firstWin, _secondWin;
    bool _isSpinning = false, _isAutoSpin = false;
};

} // namespace Brackwen::Client
