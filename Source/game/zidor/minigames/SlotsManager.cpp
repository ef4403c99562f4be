#include "game/zidor/minigames/SlotsManager.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneChips.h"
#include "game/zidor/minigames/SlotsGame_BrisvaneDiamonds.h"
#include "simulation/Hierarchy.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

void SlotsManager::Describe(DescriptionOf<SlotsManager>& type) {
    using Self = SlotsManager;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _activeSlotsGames)
    QZ_EACH(QZ_METHOD, IsSlotMachineRunning, GetCurrencyBalance, GetCostToPlay, CalculateInitialBetAmount)
}

static Ref<SlotsGame> StartNamedSlotsGame(const Ref<ProtoSlotsGame>& proto) {
    const std::string gameId = proto ? proto->GameId() : "";
    if (gameId == "brisvanechips") return New<SlotsGame_BrisvaneChips>(proto);
    if (gameId == "brisvanediamonds") return New<SlotsGame_BrisvaneDiamonds>(proto);
    QzLogger::LogError("Slots", "Attempting to start a slots game sim with an unrecognized proto name: {0}", gameId);
    return {};
}

void SlotsManager::StartSlotsGame(const Minigame& minigame) {
    if (IsSlotMachineRunning(minigame))
        throw InvalidOperationException(
            Format("Attempting to start a new slot machine for a slot game that's already running: {0}",
                   minigame->SlotsGameData->GameId()));
    if (const Ref<SlotsGame> game = StartNamedSlotsGame(minigame->SlotsGameData.Proto()))
        _activeSlotsGames.Add(minigame->ProtoID(), AddChild(game));
}

void SlotsManager::ClearInvalidSlotsGames(const Array<ProtoRef<ProtoMinigame>>& validProtos) {
    for (const auto& [protoID, game] : std::exchange(_activeSlotsGames, {})) {
        if (std::ranges::find(validProtos, protoID, &AnyProtoRef::ProtoID) != validProtos.end())
            _activeSlotsGames.Add(protoID, game);
        else
            RemoveFromSimAndHierarchy(game);
    }
}

SlotsGame& SlotsManager::GetRunningGame(const Minigame& minigame, std::string_view action) const {
    if (const Ref<SlotsGame>* game = _activeSlotsGames.Find(minigame->ProtoID())) return **game;
    throw InvalidOperationException(Format("Cannot {0} slot machine ({1}) because it has not been created yet", action,
                                           minigame->SlotsGameData ? minigame->SlotsGameData->GameId() : ""));
}

bool SlotsManager::HasBetLevel(const Minigame& minigame, int32_t betLevel) const {
    const Ref<SlotsGame>* game = _activeSlotsGames.Find(minigame->ProtoID());
    return game && (*game)->HasBetLevel(betLevel);
}
void SlotsManager::SetBetLevel(const Minigame& minigame, int32_t betLevel) const {
    GetRunningGame(minigame, "set bet level on").SetBetLevel(betLevel);
}
int32_t SlotsManager::CalculateInitialBetAmount(const Minigame& minigame) const {
    return GetRunningGame(minigame, "calculate initial bet amount for").CalculateInitialBetAmount();
}
int32_t SlotsManager::GetCostToPlay(const Minigame& minigame) const {
    return GetRunningGame(minigame, "get cost to play for").GetCostToPlay();
}
int32_t SlotsManager::GetCurrencyBalance(const Minigame& minigame) const {
    return GetRunningGame(minigame, "get currency balance for").GetCurrencyBalance();
}
std::vector<GeneratedLoot> SlotsManager::SpinSlotsGame(const Minigame& minigame) const {
    return GetRunningGame(minigame, "spin on").DoSpin();
}
JsonObject SlotsManager::GetStateResponse(const Minigame& minigame) const {
    return GetRunningGame(minigame, "build state response for").BuildStateResponse();
}
JsonObject SlotsManager::GetSpinResponse(const Minigame& minigame) const {
    return GetRunningGame(minigame, "build spin response for").BuildSpinResponse();
}

} // namespace Brackwen::Sim::Meta
