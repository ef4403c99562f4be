#pragma once
// The game's implementation of the interface that the slot machine engine uses. All machines share one instance:
//
//     contract->Init(world.Routines);                              // when a machine has been opened
//     co_await contract->PerformRequest({.BasePath = "v1/spin"}, [](const std::string& json) { … }, {});
//     contract->ClaimCurrency(500);                                // shows the win flying to the HUD
//     contract->Shutdown();
//
// Spins are calculated by the player's simulation, not by a server. The open SlotsMinigameDataProvider sends the
// command.
#include "features/minigames/MinigameDataProvider.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/effects/LootVomitData.h"
#include "slots/game/IGameApiContract.h"

namespace Brackwen::Client {

using ZodaDerira2::IGameApiContract, ZodaDerira2::IGelInitialBetCalculator, ZodaDerira2::RequestData;

class SlotsGameApiContract final : public Object, public IGameApiContract, public IGelInitialBetCalculator {
public:
    static void Describe(DescriptionOf<SlotsGameApiContract>& type);

    void Init(RoutineHost& routineRunner); // `routineRunner` must outlive the machine
    void Shutdown();

    // Responds to requests whose path ends with "state" or "spin". Other requests get no response.
    Routine PerformRequest(RequestData requestData, TextCallback success, TextCallback failure) override;
    // Assets are shipped with the game, in Data/Bundles. A machine's assets are in a subfolder of _zidor/_games that
    // has the machine's name.
    using IGameApiContract::GetAssetFromBundle;
    RoutineId GetAssetFromBundle(const Type& type, std::string bundleName, std::string assetPath, AssetCallback success,
                                 TextCallback failure) override;
    RoutineId GetStringFromFile(std::string bundleName, std::string assetPath, TextCallback success,
                                TextCallback failure) override;

    int64_t GetCurrencyBalance() const override;
    void ClaimCurrency(int64_t currencyAmount) override; // ignores the amount and claims the last spin's win
    // Always returns true. Players who can't pay see a message or the store, and the spin then fails.
    bool SpendCurrency(int64_t currencyAmountSpent, bool canReduceBet) override;

    Ref<IGelInitialBetCalculator> InitialBetCalculator() override { return RefTo(this); }
    bool RefreshEveryGameEntry() const override { return true; }
    int64_t GetInitialWager() const override;

    // Events of the engine.
    void SetWager(int32_t wagerIndex, int64_t totalBet);
    void HandleDiamondCelebration();
    void HandleChangeStateEvent(std::string_view state);

private:
    const Ref<ProtoMinigame>& Minigame() const; // throws InvalidOperationException if no machine is open
    const ProtoSlotsGame& Machine() const { return *Minigame()->SlotsGameData.Proto(); }
    void OnSpinResults(const Value& param);
    JsonObject SpinResponse() const;
    Ref<LootVomitData> FlightOf(const GeneratedLoot& loot);
    void Fly(const Ref<LootVomitData>& flight);
    // Updates the HUD's counter for one resource, or all counters. Without `amount`, a counter is set to the player's
    // actual balance.
    void UpdateHUDCurrency(std::optional<int32_t> resource, std::optional<int32_t> amount, float seconds);
    void HandleOutOfCurrency();

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<IAssetLoader> _assetLoader;
    Ref<QzAudioManager> _audio;
    WeakRef<UIManager> _ui;

    RoutineHost* _routineRunner = nullptr; // null while no machine is open
    Ref<SlotsMinigameDataProvider> _slots; // null while no machine is open
    Ref<LootVomitData> _firstWin, _secondWin;
    std::optional<int64_t> _bet; // already deducted from the HUD's counter, but not paid yet
    bool _isSpinning = false, _isAutoSpin = false;
    std::string _spinResponse; // response to the machine's request; empty if there is none
    int32_t _spins = 0;        // number of spins that have started
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
