#include "game/powerups/GlobalPowerups.h"

#include "content/ProtoDescription.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoGlobalPowerup, Category("global_powerups"), QZ_KEY(Name, "name"), QZ_KEY(Description, "description"),
           QZ_KEY(Icon, "icon"), QZ_KEY(BoostTitle, "boost_title").Translated(),
           QZ_KEY(IncompatiblePowerups, "incompatible_powerups"))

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
    QZ_EACH(QZ_PROPERTY, GlobalPowerupProtos)
    QZ_EACH(QZ_METHOD, IsPowerupActive, RemainingPowerupTime, LastExpirationTime, ExpiredRecently,
            IsIncompatibleGlobalPowerupActive)
}

SimTimeSpan GlobalPowerupManager::RemainingPowerupTime(const Powerup& powerup) const {
    const PowerupEntry* entry = _powerups.Find(powerup);
    return entry && entry->TimerID ? entry->TimerID->Remaining(Sim()->Now()) : SimTimeSpan();
}

std::optional<SimTime> GlobalPowerupManager::LastExpirationTime(const Powerup& powerup) const {
    const PowerupEntry* entry = _powerups.Find(powerup);
    return entry ? entry->LastExpiration : std::nullopt;
}

bool GlobalPowerupManager::ExpiredRecently(const Powerup& powerup, TimeSpan recently) const {
    const std::optional<SimTime> expired = LastExpirationTime(powerup);
    return expired && Sim()->Now() - *expired <= recently;
}

bool GlobalPowerupManager::IsIncompatibleGlobalPowerupActive(const Powerup& powerup) const {
    return std::ranges::any_of(powerup->IncompatiblePowerups,
                               [this](const auto& other) { return IsPowerupActive(other.Proto()); });
}

std::vector<Ref<ProtoGlobalPowerup>> GlobalPowerupManager::GlobalPowerupProtos() const {
    const Ref<Protos> protos = Current(_protoGlobalPowerupsRef);
    return protos ? protos->Values() : std::vector<Powerup>();
}

SimTimerID* GlobalPowerupManager::FindRunningTimer(const Powerup& powerup) {
    PowerupEntry* entry = _powerups.Find(powerup);
    return entry && entry->TimerID && entry->TimerID->DueTime >= Sim()->Now() ? &*entry->TimerID : nullptr;
}

void GlobalPowerupManager::AddPowerupTime(const Powerup& powerup, TimeSpan time) {
    if (time <= TimeSpan()) return QzLogger::LogWarning(LOG_CHANNEL, "Cannot add 0 or negative powerup time.");
    const SimTimerID* running = FindRunningTimer(powerup);
    RunUntil(powerup, (running ? running->DueTime : Sim()->Now()) + time, time, running != nullptr);
}

void GlobalPowerupManager::SubtractPowerupTimeAdmin(const Powerup& powerup, TimeSpan time) {
    const SimTimerID* running = FindRunningTimer(powerup);
    if (!running) return;
    const SimTime end = running->DueTime + time;
    if (end < Sim()->Now()) return DeactivatePowerup(powerup);
    RunUntil(powerup, end, time, true);
}

void GlobalPowerupManager::RunUntil(const Powerup& powerup, SimTime end, TimeSpan added, bool isExtension) {
    const Ref<Simulation> sim = Sim();
    if (const SimTimerID* running = FindRunningTimer(powerup)) sim->RemoveTimer(*running);
    for (const ProtoRef<ProtoGlobalPowerup>& other : powerup->IncompatiblePowerups)
        if (IsPowerupActive(other.Proto())) DeactivatePowerup(other.Proto());
    _powerups[powerup].TimerID = sim->ScheduleTimer(end, RefTo(this));
    QzLogger::Log(LOG_CHANNEL, Utils::LoggingLevel::Verbose, "Added {0} for powerup {1}; new expiration is {2}.", added,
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

QZ_COMMAND(DEBUG_ActivateGlobalPowerupCmd, "meta_sim_commands.DEBUG_activate_global_powerup", Powerup, Time)
void DEBUG_ActivateGlobalPowerupCmd::Apply(MetaSimulation& sim) const {
    sim.GlobalPowerups()->AddPowerupTime(Powerup.Proto(), Time);
}

QZ_COMMAND(DEBUG_DeactivateGlobalPowerupCmd, "meta_sim_commands.DEBUG_deactivate_global_powerup", Powerup)
void DEBUG_DeactivateGlobalPowerupCmd::Apply(MetaSimulation& sim) const {
    sim.GlobalPowerups()->DeactivatePowerup(Powerup.Proto());
}

QZ_COMMAND(DEBUG_DeactivateAllGlobalPowerupsCmd, "meta_sim_commands.DEBUG_deactivate_all_global_powerups")
void DEBUG_DeactivateAllGlobalPowerupsCmd::Apply(MetaSimulation& sim) const {
    sim.GlobalPowerups()->DeactivateAllPowerups();
}

} // namespace Brackwen::Sim::Meta::Commands
