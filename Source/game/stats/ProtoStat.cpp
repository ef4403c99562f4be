#include "game/stats/ProtoStat.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<ProtoStat::ResetFrequency>& type) {
    using enum ProtoStat::ResetFrequency;
    type.Inside<ProtoStat>();
    type.Enumerator("Never", Never).Enumerator("Daily", Daily).Enumerator("Weekly", Weekly);
}

void ProtoStat::Describe(DescriptionOf<ProtoStat>& type) {
    ProtoDescription b(type);
    b.Category("stats");
    KEY(FriendlyName, "friendly_name").Required("All stats must have a friendly_name");
    KEY(FriendlyDescription, "friendly_description").Required("All stats must have a friendly_description");
    KEY(Id, "id");
    KEY(Icon, "icon").Required("All stats must have an icon");
    KEY(IsPercentile, "is_percentile");
    KEY(DefaultValue, "default_value");
    KEY(ResetFreq, "reset_frequency");
    KEY(Requirements, "requirements");
    KEY(TriggerValue, "trigger_value");
    KEY(LimitedTriggerSpan, "limited_accrual_span");
    KEY(ShowInPlayerProfile, "show_in_profile");
}

void ProtoStatTrackingConfig::Describe(DescriptionOf<ProtoStatTrackingConfig>& type) {
    ProtoDescription b(type);
    b.Instance("stat_tracking_config");
    KEY(Stats, "stats");
    KEY(Badges, "portrait_options");
}

} // namespace Brackwen::Sim::Proto
