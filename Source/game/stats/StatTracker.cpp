#include "game/stats/StatTracker.h"

#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "expressions/EnumRegistry.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

void Describe(DescriptionOf<eStatReport>& type) {
    using Self = eStatReport;
    type.Mark(Express::EnumRegistryName{"ReportStatCmd.eType"});
    QZ_ENUMERATORS(Add, Set)
}
void Describe(DescriptionOf<eStatSource>& type) {
    using Self = eStatSource;
    type.Mark(Express::EnumRegistryName{"ReportStatCmd.eSource"});
    QZ_ENUMERATORS(Classic, Single)
}
QZ_SERIALIZED_RECORD(StatReportedData, Name, Value, Type, Source)
QZ_RECORD(RequestStatReportedEvent, Data)

void StatReportedEvent::Describe(DescriptionOf<StatReportedEvent>& type) {
    using Self = StatReportedEvent;
    QZ_EACH(QZ_RECORD_FIELD, Data, Triggered)
    QZ_EACH(QZ_PROPERTY, Name, Value, Type)
}

void StatTracker::StatItem::Describe(DescriptionOf<StatItem>& type) {
    using Self = StatItem;
    type.Inside<StatTracker>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Proto, Value)
}

static Ref<ProtoStatTrackingConfig> FindConfig(IProtoResolver& resolver) {
    return resolver.GetOrDefaultByID<ProtoStatTrackingConfig>(HardCodedProtoIDs::Stats::Config);
}

void StatTracker::Describe(DescriptionOf<StatTracker>& type) {
    using Self = StatTracker;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _statItems)
    QZ_EACH(QZ_PROPERTY, Stats)
    QZ_EACH(QZ_METHOD, GetStatValue, IsShowInProfile)
}

StatTracker::StatTracker(IProtoResolver& protoResolver) {
    const Ref<ProtoStatTrackingConfig> config = FindConfig(protoResolver);
    if (!config) return;
    for (const auto& [name, stat] : config->Stats)
        if (stat) _statItems.Add(name, {stat, stat->DefaultValue});
}

ProtoRef<ProtoStat> StatTracker::FindProto(const std::string& name) const {
    const Ref<Simulation> sim = Sim();
    const Ref<ProtoStatTrackingConfig> config = sim ? FindConfig(*sim->ProtoResolver()) : nullptr;
    const ProtoRef<ProtoStat>* stat = config ? config->Stats.Find(name) : nullptr;
    return stat ? *stat : nullptr;
}

int32_t StatTracker::GetStatValue(const Ref<ProtoStat>& stat) const {
    if (!stat) {
        QzLogger::LogError("StatTracker", "Null incoming stat requested from StatTracker.GetStatValue()");
        return 0;
    }
    for (const auto& [name, item] : _statItems)
        if (item.Proto.ProtoID() == stat->ProtoID()) return item.Value;
    return 0;
}

bool StatTracker::IsShowInProfile(const std::string& name) const {
    const ProtoRef<ProtoStat> stat = FindProto(name);
    return (stat && stat->ShowInPlayerProfile) || name.starts_with("casino_largest_win_");
}

void StatTracker::Reset(ProtoStat::ResetFrequency frequency) {
    for (auto& [name, item] : _statItems)
        if (item.Proto && item.Proto->ResetFreq == frequency) item.Value = 0;
}

void StatTracker::ReportStat(const StatReportedData& data) {
    const ProtoRef<ProtoStat> stat = FindProto(data.Name);
    if (!stat || (data.Source == eStatSource::Single && IsShowInProfile(data.Name))) return;
    const bool isKnown = _statItems.Contains(data.Name);
    StatItem& item = _statItems[data.Name];
    const int32_t previous = item.Value;
    const int64_t value = data.Type == eStatReport::Add ? int64_t{previous} + data.Value : data.Value;
    item = {stat, static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX))};
    if (isKnown && data.Type == eStatReport::Set) return;

    const TimeSpan sinceInstall = Sim().Cast<MetaSimulation>()->TimeSinceInstall();
    Publish(StatReportedEvent{data, stat->ThresholdCrossed(previous, item.Value) &&
                                        !stat->TriggerTimeSpanExceeded(sinceInstall)});
}

} // namespace Brackwen::Sim::Meta
