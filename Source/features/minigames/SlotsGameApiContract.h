#pragma once
// The game's side of the interface to the engine of the slot machines. There is one for all machines:
//
//     contract->Init(world.Routines);                              // a machine has been opened
//     co_await contract->PerformRequest({.BasePath = "v1/spin"}, [](const std::string& json) { … }, {});
//     contract->ClaimCurrency(500);                                // the win flies to the player's money
//     contract->Shutdown();
//
// The player's simulation spins, not a server: the open SlotsMinigameDataProvider sends it the command.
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

    void Init(RoutineHost& routineRunner); // `routineRunner` outlives the machine
    void Shutdown();

    // Answers requests whose path ends with "state" or "spin". Others get no answer.
    Routine PerformRequest(RequestData requestData, TextCallback success, TextCallback failure) override;
    // Assets are shipped with the game, below Data/Bundles. Those of a machine are in _zidor/_games, in the folder of
    // its name.
    using IGameApiContract::GetAssetFromBundle;
    RoutineId GetAssetFromBundle(const Type& type, std::string bundleName, std::string assetPath, AssetCallback success,
                                 TextCallback failure) override;
    RoutineId GetStringFromFile(std::string bundleName, std::string assetPath, TextCallback success,
                                TextCallback failure) override;

    int64_t GetCurrencyBalance() const override;
    void ClaimCurrency(int64_t currencyAmount) override; // claims the last spin's win, whatever the amount
    // Always returns true: players who can't pay are told so, and the spin then fails.
    bool SpendCurrency(int64_t currencyAmountSpent, bool canReduceBet) override;

    Ref<IGelInitialBetCalculator> InitialBetCalculator() override { return RefTo(this); }
    bool RefreshEveryGameEntry() const override { return true; }
    int64_t GetInitialWager() const override;

    // Events of the engine.
    void SetWager(int32_t wagerIndex, int64_t totalBet);
    void HandleDiamondCelebration();
    void HandleChangeStateEvent(std::string_view state);

private:
    const Ref<ProtoMinigame>& Minigame() const; // throws InvalidOperationException if none is open
    const ProtoSlotsGame& Machine() const { return *Minigame()->SlotsGameData.Proto(); }
    void OnSpinResults(const Value& param);
    JsonObject SpinResponse() const;
    Ref<LootVomitData> FlightOf(const GeneratedLoot& loot);
    void Fly(const Ref<LootVomitData>& flight);
    // Updates one resource, or all. Without an amount, the counter goes to what the player has.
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
    std::optional<int64_t> _bet; // taken off the HUD's counter, but not paid yet
    bool _isSpinning = false, _isAutoSpin = false;
    std::string _spinResponse; // for the machine; empty if there is none
    int32_t _spins = 0;        // spins that have begun
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
