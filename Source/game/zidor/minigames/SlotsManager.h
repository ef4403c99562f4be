#pragma once
// The slot machines that the player has started. They keep their state between sessions.
//
//     SlotsManager& slots = *sim->SlotsManager();
//     if (!slots.IsSlotMachineRunning(minigame)) slots.StartSlotsGame(minigame);
//     const std::vector<GeneratedLoot> loot = slots.SpinSlotsGame(minigame);
//
// The client's slot engine requests JSON: GetStateResponse() when it opens, and GetSpinResponse() after each spin.
#include "game/zidor/minigames/SlotsGame.h"

namespace Brackwen::Sim::Meta {

class SlotsManager final : public MetaSimObject {
public:
    using Minigame = Ref<ProtoMinigame>;

    static void Describe(DescriptionOf<SlotsManager>& type);

    void StartSlotsGame(const Minigame& minigame); // throws if the machine is already running
    bool IsSlotMachineRunning(const Minigame& minigame) const {
        return _activeSlotsGames.Contains(minigame->ProtoID());
    }
    // Also returns false if the machine isn't running.
    bool HasBetLevel(const Minigame& minigame, int32_t betLevel) const;
    void ClearInvalidSlotsGames(const Array<ProtoRef<ProtoMinigame>>& validProtos); // removes all other machines

    // The following functions throw if the machine isn't running.
    void SetBetLevel(const Minigame& minigame, int32_t betLevel) const;
    int32_t CalculateInitialBetAmount(const Minigame& minigame) const;
    int32_t GetCostToPlay(const Minigame& minigame) const;
    int32_t GetCurrencyBalance(const Minigame& minigame) const;
    std::vector<GeneratedLoot> SpinSlotsGame(const Minigame& minigame) const;
    JsonObject GetStateResponse(const Minigame& minigame) const;
    JsonObject GetSpinResponse(const Minigame& minigame) const;

private:
    // Throws if the machine isn't running. The exception's message contains `action`, for example "spin on".
    SlotsGame& GetRunningGame(const Minigame& minigame, std::string_view action) const;

    Dictionary<int32_t, Ref<SlotsGame>> _activeSlotsGames; // by minigame id
};

} // namespace Brackwen::Sim::Meta
