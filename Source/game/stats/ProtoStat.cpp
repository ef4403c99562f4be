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
    QZ_KEY(FriendlyName, "friendly_name").Required("All stats must have a friendly_name");
    QZ_KEY(FriendlyDescription, "friendly_description").Required("All stats must have a friendly_description");
    QZ_KEY(Id, "id");
    QZ_KEY(Icon, "icon").Required("All stats must have an icon");
    QZ_KEY(IsPercentile, "is_percentile");
    QZ_KEY(DefaultValue, "default_value");
    QZ_KEY(ResetFreq, "reset_frequency");
    QZ_KEY(Requirements, "requirements");
    QZ_KEY(TriggerValue, "trigger_value");
    QZ_KEY(LimitedTriggerSpan, "limited_accrual_span");
    QZ_KEY(ShowInPlayerProfile, "show_in_profile");
    b.Property("HasTriggerValue", &ProtoStat::HasTriggerValue);
    b.Property("HasLimitedTriggerSpan", &ProtoStat::HasLimitedTriggerSpan);
}

void ProtoStatTrackingConfig::Describe(DescriptionOf<ProtoStatTrackingConfig>& type) {
    ProtoDescription b(type);
    b.Instance("stat_tracking_config");
    QZ_KEY(Stats, "stats");
    QZ_KEY(Badges, "portrait_options");
}

} // namespace Brackwen::Sim::Proto
