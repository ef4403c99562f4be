#include "features/lobby/RoundReport.h"

#include "game/HardCodedProtoIDs.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/stats/ReportStatCmd.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/round/PowerupManager.h"
#include "simulation/telemetry/TelemetryReceiver.h"

namespace Brackwen::Client {

namespace GlobalPowerups = HardCodedProtoIDs::GlobalPowerups;

RoundReport::RoundReport(Ref<Sim::ZidorSim> round, Ref<MetaSimulation> player)
    : _round(std::move(round)), _player(std::move(player)), _telemetry(_round, _player->TelemetryReceiver()) {}

void RoundReport::End(const ZidorRoundEndEvent& end, DeferredClient::CommandDispatcher& commands,
                      const std::vector<SpendableAndAmount>& cost) const {
    const auto& powerups = *_round->PowerupManager();
    int32_t used = 0;
    for (const auto& [powerup, count] : powerups.GetUsedPowerups()) used += count;

    const auto room = _round->RoomSim()->Proto();
    const auto source = room->RoomType == Sim::Proto::ProtoZidorRoom::ERoomType::Single ? Sim::eStatSource::Single
                                                                                        : Sim::eStatSource::Classic;
    const auto addToStat = [&](const char* stat, int32_t value) {
        commands.Dispatch(New<ReportStatCmd>(StatReportedData{stat, value, Sim::eStatReport::Add, source}));
    };
    if (!end.UserExit) addToStat("completed_zidor_games", 1);
    addToStat("general_powerup", used);

    const auto remainingTime = [&](int32_t id) {
        const auto boost = _player->ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(id);
        return boost ? _player->GlobalPowerups()->RemainingPowerupTime(boost).ToTimeSpan() : TimeSpan();
    };
    const auto casino = _round->AdventurePointProto();
    const std::string* skin = room->RoomEventData.Find("room_skin");
    _telemetry.End({.NumberOfBallsCalled = _round->RoomSim()->GetBallsCalled(end.Time),
                    .PowerUpsUsed = used,
                    .PowerUpsPlaced = powerups.GetTotalPlacedPowerups(),
                    .CasinoPowerUpsDaubed = powerups.GetCasinoPowerupsDaubed(),
                    .IsUserQuit = end.UserExit,
                    .BoostActive = _round->EventBoostActive(),
                    .PassPointBoostActive = _round->PassPointBoostActive(),
                    .BoostTime = remainingTime(GlobalPowerups::EventBoost),
                    .DaubHintsTime = remainingTime(GlobalPowerups::DaubHints),
                    .PassPointBoostTime = remainingTime(GlobalPowerups::PassPointBoost),
                    .AlmostOutOfChip = !std::ranges::all_of(
                        cost, [](const auto& each) { return each.Spendable->CanSpend(each.Amount); }),
                    .BetAmount = _round->BetLevel()->BetAmount,
                    .RoomSkin = skin ? *skin : "",
                    .CasinoName = casino ? TextOf(casino->FriendlyName) : "",
                    .CasinoRoom = std::string(room->ProtoName())});
}

} // namespace Brackwen::Client
