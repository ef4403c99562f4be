// The part of MetaSimulation that computes waiting times, for screens and notifications.
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/providers/LootAccumulator.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Sim::Meta {

SimTimeSpan MetaSimulation::TimeTillResourceRefill(const Ref<Proto::ProtoResource>& resource) const {
    const Ref<Resource>& stack = _resourceInventory->At(resource->ProtoID());
    const int32_t missing = stack->StackSoftLimit() - stack->Current();
    if (missing <= 0) return TimeSpan();
    FixedPointNumber perSecond;
    for (const LootRate& rate : _lootAccumulator->LootProvider()->GetCurrentLootRate())
        if (rate.Key.Proto.ProtoID() == resource->ProtoID()) perSecond += rate.GetAverageLoot(TimeSpan::FromSeconds(1));
    if (perSecond <= 0) return TimeSpan();
    return TimeSpan{FixedPointNumber::DivideToLong(missing, perSecond) * TimeSpan::cTicksPerSecond};
}

SimTimeSpan MetaSimulation::TimeTillNextResource(const Ref<Proto::ProtoResource>& resource) const {
    const std::optional<DateTime> next = _lootAccumulator->NextUpdateOf(resource->ProtoID());
    return next ? *next - Now().ToDateTime() : TimeSpan();
}

SimTimeSpan MetaSimulation::TimeTillNextNewPlayerNotification(float hours) const {
    return TimeSpan::FromHours(hours) - TimeSinceInstall();
}

static Ref<ProtoGlobalPowerup> DaubHints(MetaSimulation& sim) {
    return sim.ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(HardCodedProtoIDs::GlobalPowerups::DaubHints);
}

SimTimeSpan MetaSimulation::TimeTillNextDaubHintExpireNotification() const {
    const auto hints = DaubHints(*Sim());
    return hints && _globalPowerupManager->IsPowerupActive(hints) ? _globalPowerupManager->RemainingPowerupTime(hints)
                                                                  : SimTimeSpan::MaxValue;
}

bool MetaSimulation::DaubHintAboutToExpire(int32_t minuteThreshold) const {
    const SimTimeSpan left = TimeTillNextDaubHintExpireNotification();
    return left != SimTimeSpan::MaxValue && left < TimeSpan{minuteThreshold * TimeSpan::cTicksPerMinute};
}

} // namespace Brackwen::Sim::Meta
