#pragma once
// Reports a round of bingo to the telemetry. The client creates a RoundTelemetry for each round, and calls End() when
// the round is over.
//
//     RoundTelemetry telemetry(round, receiver);                  // reports each daub and each jackpot
//     telemetry.End({.NumberOfBallsCalled = 40, .BetAmount = 100, .CasinoName = "London"});
#include "core/events/Subscriber.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/json/JsonValue.h"

namespace Qz::DeferredSim {
class TelemetryReceiver;
}

namespace Brackwen::Sim {

// Returns the fields that describe a powerup in telemetry records: {"powerup_type", "powerup_rarity", "powerup_name"}.
// All are empty if `powerup` is null.
JsonObject PowerupFields(const Ref<Proto::ProtoPowerup>& powerup);

// Data about a finished round that isn't available in its simulation.
struct GameEndEventParam {
    int32_t NumberOfBallsCalled = 0;
    int32_t PowerUpsUsed = 0, PowerUpsPlaced = 0, CasinoPowerUpsDaubed = 0;
    bool IsUserQuit = false;
    bool BoostActive = false, PassPointBoostActive = false;
    TimeSpan BoostTime, DaubHintsTime, PassPointBoostTime; // remaining time of each boost
    bool AlmostOutOfChip = false;
    int32_t BetAmount = 0;
    std::string RoomSkin, CasinoName, CasinoRoom;
};

class RoundTelemetry {
public:
    using ZidorSim = Vintrel::Sim::ZidorSim::ZidorSim;

    RoundTelemetry(Ref<ZidorSim> round, Ref<TelemetryReceiver> receiver);
    void End(const GameEndEventParam& end) const;

private:
    using SpaceData = Vintrel::Sim::ZidorSim::SpaceData;

    void EmitTurn(const SpaceData& space, const Ref<Proto::ProtoPowerup>& powerup) const;

    const Ref<ZidorSim> _round;
    const Ref<TelemetryReceiver> _receiver;
    std::vector<Ref<SpaceData>> _daubedByPowerup; // reported when the powerup is activated
    Core::Subscriber _subscriber;
};

} // namespace Brackwen::Sim
