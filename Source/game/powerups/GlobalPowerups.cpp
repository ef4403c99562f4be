#include "game/powerups/GlobalPowerups.h"

#include "content/ProtoDescription.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoGlobalPowerup, Category("global_powerups"), KEY(Name, "name"), KEY(Description, "description"),
        KEY(Icon, "icon"), KEY(BoostTitle, "boost_title"), KEY(IncompatiblePowerups, "incompatible_powerups"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

QZ_RECORD(GlobalPowerupDeactivatedEvent, Powerup, TimeExpired)

void GlobalPowerupManager::PowerupEntry::Describe(DescriptionOf<PowerupEntry>& type) {
    using Self = PowerupEntry;
    type.Inside<GlobalPowerupManager>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, TimerID, LastExpiration)
}

void GlobalPowerupManager::Describe(DescriptionOf<GlobalPowerupManager>& type) {
    using Self = GlobalPowerupManager;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoGlobalPowerupsRef, _powerups)
    type.Method("IsPowerupActive", &GlobalPowerupManager::IsPowerupActive, {"powerup"});
    type.Method("RemainingPowerupTime", &GlobalPowerupManager::RemainingPowerupTime, {"powerup"});
    type.Method("LastExpirationTime", &GlobalPowerupManager::LastExpirationTime, {"powerup"});
}

SimTimeSpan GlobalPowerupManager::RemainingPowerupTime(const Powerup& powerup) const {
    const PowerupEntry* entry = _powerups.Find(powerup);
    return entry && entry->TimerID ? entry->TimerID->Remaining(Sim()->Now()) : SimTimeSpan();
}

std::optional<SimTime> GlobalPowerupManager::LastExpirationTime(const Powerup& powerup) const {
    const PowerupEntry* entry = _powerups.Find(powerup);
    return entry ? entry->LastExpiration : std::nullopt;
}

void GlobalPowerupManager::AddPowerupTime(const Powerup& powerup, TimeSpan time) {
    if (time <= TimeSpan()) return QzLogger::LogWarning(LOG_CHANNEL, "Cannot add 0 or negative powerup time.");
    const Ref<Simulation> sim = Sim();
    PowerupEntry& entry = _powerups[powerup];
    const bool isExtension = entry.TimerID && entry.TimerID->DueTime >= sim->Now();
    const SimTime end = (isExtension ? entry.TimerID->DueTime : sim->Now()) + time;
    if (isExtension) sim->RemoveTimer(*entry.TimerID);
    for (const ProtoRef<Proto::ProtoGlobalPowerup>& other : powerup->IncompatiblePowerups)
        if (IsPowerupActive(other.Proto())) DeactivatePowerup(other.Proto());
    _powerups[powerup].TimerID = sim->ScheduleTimer(end, RefTo(this));
    QzLogger::Log(LOG_CHANNEL, Utils::LoggingLevel::Verbose, "Added {0} for powerup {1}; new expiration is {2}.", time,
                  powerup, end);
    Publish(GlobalPowerupActivatedEvent{powerup, isExtension});
}

void GlobalPowerupManager::DeactivatePowerup(const Powerup& powerup) {
    PowerupEntry* entry = _powerups.Find(powerup);
    if (!entry || !entry->TimerID) return;
    Sim()->RemoveTimer(*std::exchange(entry->TimerID, std::nullopt));
    QzLogger::Log(LOG_CHANNEL, Utils::LoggingLevel::Verbose, "Deactivated powerup {0}.", powerup);
    Publish(GlobalPowerupDeactivatedEvent{powerup, false});
}

void GlobalPowerupManager::DeactivateAllPowerups() {
    std::vector<Powerup> all;
    for (const auto& [powerup, entry] : _powerups) all.push_back(powerup.Proto());
    for (const Powerup& powerup : all) DeactivatePowerup(powerup);
}

void GlobalPowerupManager::OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget&) {
    for (auto& [powerup, entry] : _powerups) {
        if (entry.TimerID != dueTimer) continue;
        entry = {std::nullopt, Sim()->Now()};
        QzLogger::Log(LOG_CHANNEL, Utils::LoggingLevel::Verbose, "{0}: Powerup {1} expired.", Sim()->Now(), powerup);
        return Publish(GlobalPowerupDeactivatedEvent{powerup.Proto(), true});
    }
}

void GlobalPowerupManager::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (!oldSim) return;
    for (auto& [powerup, entry] : _powerups)
        if (entry.TimerID) oldSim->RemoveTimer(*std::exchange(entry.TimerID, std::nullopt));
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

COMMAND(DEBUG_ActivateGlobalPowerupCmd, "meta_sim_commands.DEBUG_activate_global_powerup", Powerup, Time)
void DEBUG_ActivateGlobalPowerupCmd::Apply(MetaSimulation& sim) const {
    sim.GlobalPowerups()->AddPowerupTime(Powerup.Proto(), Time);
}

COMMAND(DEBUG_DeactivateGlobalPowerupCmd, "meta_sim_commands.DEBUG_deactivate_global_powerup", Powerup)
void DEBUG_DeactivateGlobalPowerupCmd::Apply(MetaSimulation& sim) const {
    sim.GlobalPowerups()->DeactivatePowerup(Powerup.Proto());
}

} // namespace Brackwen::Sim::Meta::Commands
