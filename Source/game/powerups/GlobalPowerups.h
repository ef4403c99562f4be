#pragma once
// Timed boosts for the player's account. They affect every round that starts while they are active.
//
//     "global_powerups": {"auto_daub": {"name": "Auto-Daub", "icon": "hand",
//                                       "incompatible_powerups": ["global_powerups.daub_hints"]}}
//
//     sim->GlobalPowerups()->AddPowerupTime(autoDaub, TimeSpan::FromHours(1));    // extends the remaining time
//     if (sim->GlobalPowerups()->IsPowerupActive(autoDaub)) …
#include "content/ProtoCollection.h"
#include "core/localization/LocalizedString.h"
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Proto {

class ProtoGlobalPowerup final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoGlobalPowerup>& type);

    Ref<LocalizedString> Name, Description;
    std::string Icon, BoostTitle;
    Array<ProtoRef<ProtoGlobalPowerup>> IncompatiblePowerups; // deactivated when this powerup is activated
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct GlobalPowerupActivatedEvent {
    Ref<ProtoGlobalPowerup> Powerup;
    bool IsExtension = false; // whether the powerup was already active
};
struct GlobalPowerupDeactivatedEvent {
    Ref<ProtoGlobalPowerup> Powerup;
    bool TimeExpired = false; // false if the powerup was deactivated early
    static void Describe(DescriptionOf<GlobalPowerupDeactivatedEvent>& type); // for offer triggers
};

class GlobalPowerupManager final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    using Powerup = Ref<ProtoGlobalPowerup>;
    using Protos = ProtoCollection<ProtoGlobalPowerup>;
    static constexpr std::string_view LOG_CHANNEL = "GlobalPowerupManager";
    // The ids used by the client.
    static constexpr std::string_view DAUB_HINT_ID = "Daub Hints", AUTO_DAUB_ID = "Auto-Daub";
    static constexpr std::string_view EVENT_BOOST_ID = "Event Booster";

    struct PowerupEntry {
        std::optional<SimTimerID> TimerID;     // set while the powerup is active
        std::optional<SimTime> LastExpiration; // last expiration, not counting early deactivation
        static void Describe(DescriptionOf<PowerupEntry>& type);
    };

    GlobalPowerupManager() = default; // for deserialization
    explicit GlobalPowerupManager(const Ref<Protos>& protos) : _protoGlobalPowerupsRef(protos) {}
    static void Describe(DescriptionOf<GlobalPowerupManager>& type);

    std::vector<Powerup> GlobalPowerupProtos() const; // all powerups in the content
    SimTimeSpan RemainingPowerupTime(const Powerup& powerup) const;
    bool IsPowerupActive(const Powerup& powerup) const { return RemainingPowerupTime(powerup) > SimTimeSpan(); }
    std::optional<SimTime> LastExpirationTime(const Powerup& powerup) const;
    bool ExpiredRecently(const Powerup& powerup, TimeSpan recently) const; // doesn't count early deactivation
    bool IsIncompatibleGlobalPowerupActive(const Powerup& powerup) const;  // whether `powerup` would deactivate another

    void AddPowerupTime(const Powerup& powerup, TimeSpan time);
    void SubtractPowerupTimeAdmin(const Powerup& powerup, TimeSpan time); // `time` is negative
    void DeactivatePowerup(const Powerup& powerup);
    void DeactivateAllPowerups();

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    SimTimerID* FindRunningTimer(const Powerup& powerup);
    void RunUntil(const Powerup& powerup, SimTime end, TimeSpan added, bool isExtension);

    ProtoRef<Protos> _protoGlobalPowerupsRef;
    Dictionary<ProtoRef<ProtoGlobalPowerup>, PowerupEntry> _powerups; // includes inactive powerups
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class DEBUG_ActivateGlobalPowerupCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_ActivateGlobalPowerupCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoGlobalPowerup> Powerup;
    TimeSpan Time;
};

class DEBUG_DeactivateGlobalPowerupCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_DeactivateGlobalPowerupCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoGlobalPowerup> Powerup;
};

class DEBUG_DeactivateAllGlobalPowerupsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_DeactivateAllGlobalPowerupsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
