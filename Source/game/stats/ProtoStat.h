#pragma once
// A statistic that is tracked for each player, such as games, bingos or wins.
//
//     "stat_tracking_config": {"stats": {"play_zidor": "stats.games"}},
//     "stats": {"games": {"id": "play_zidor", "friendly_name": "Games", "friendly_description": "…", "icon": "g",
//                         "reset_frequency": "Weekly", "trigger_value": 10, "limited_accrual_span": "7d"}}
#include "game/ProtoRequirement.h"
#include "game/SimContext.h"
#include "game/player/PortraitItems.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

class ProtoStat final : public ProtoObject {
public:
    enum class ResetFrequency : int32_t { Never, Daily, Weekly };

    static void Describe(DescriptionOf<ProtoStat>& type);

    // Returns whether the change reaches TriggerValue. This milestone is reported to the attribution service.
    bool ThresholdCrossed(int32_t previous, int32_t value) const {
        return HasTriggerValue() && value >= TriggerValue && previous < TriggerValue;
    }
    bool TriggerTimeSpanExceeded(TimeSpan sinceInstall) const {
        return HasLimitedTriggerSpan() && sinceInstall > LimitedTriggerSpan;
    }
    bool HasTriggerValue() const { return TriggerValue > 0; }
    bool HasLimitedTriggerSpan() const { return LimitedTriggerSpan != TimeSpan(); }

    Ref<LocalizedString> FriendlyName, FriendlyDescription;
    std::string Id; // identifies the stat in reports
    std::string Icon;
    bool IsPercentile = false;
    int32_t DefaultValue = 0;
    ResetFrequency ResetFreq = ResetFrequency::Never; // QuestManager resets the stat
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> Requirements;
    int32_t TriggerValue = 0;
    TimeSpan LimitedTriggerSpan; // the trigger expires this long after installation; zero for no limit
    bool ShowInPlayerProfile = false;
};
void Describe(DescriptionOf<ProtoStat::ResetFrequency>& type);

class ProtoStatTrackingConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoStatTrackingConfig>& type);

    Dictionary<std::string, ProtoRef<ProtoStat>> Stats; // by the name used in reports
    Dictionary<std::string, ProtoRef<ProtoPortraitOption>> Badges;
};

} // namespace Brackwen::Sim::Proto
