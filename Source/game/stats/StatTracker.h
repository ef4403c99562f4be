#pragma once
// Tracks the player's statistics by name. Ignores statistics that the content doesn't define.
//
//     sim->Stats()->ReportStat({"play_zidor", 1, eStatReport::Add, eStatSource::Classic});
//     sim->Stats()->GetStatValue(protoStat)
//
// Bingo rounds can't access the tracker: they publish a RequestStatReportedEvent, and the client sends a ReportStatCmd.
#include "game/stats/ProtoStat.h"
#include "simulation/SimObject.h"

namespace Brackwen::Sim::Meta {

enum class eStatReport : int32_t { Add, Set };        // adds to or replaces the stat's value
enum class eStatSource : int32_t { Classic, Single }; // the type of room; profile statistics ignore Single
void Describe(DescriptionOf<eStatReport>& type);
void Describe(DescriptionOf<eStatSource>& type);

struct StatReportedData {
    std::string Name;
    int32_t Value = 0;
    eStatReport Type = eStatReport::Add;
    eStatSource Source = eStatSource::Classic;
    static void Describe(DescriptionOf<StatReportedData>& type);
};
struct StatReportedEvent {
    StatReportedData Data;
    bool Triggered = false; // whether the stat just reached its TriggerValue within the LimitedTriggerSpan

    // These accessors let content read the fields of Data directly.
    const std::string& Name() const noexcept { return Data.Name; }
    int32_t Value() const noexcept { return Data.Value; }
    eStatReport Type() const noexcept { return Data.Type; }
    static void Describe(DescriptionOf<StatReportedEvent>& type);
};
struct RequestStatReportedEvent {
    StatReportedData Data;
    static void Describe(DescriptionOf<RequestStatReportedEvent>& type);
};

class StatTracker final : public SimObject {
public:
    struct StatItem {
        ProtoRef<ProtoStat> Proto;
        int32_t Value = 0;
        static void Describe(DescriptionOf<StatItem>& type);
    };

    StatTracker() = default; // for deserialization
    explicit StatTracker(IProtoResolver& protoResolver);
    static void Describe(DescriptionOf<StatTracker>& type);

    const Dictionary<std::string, StatItem>& Stats() const noexcept { return _statItems; }
    int32_t GetStatValue(const Ref<ProtoStat>& stat) const; // 0 if the player doesn't have the stat yet
    bool IsShowInProfile(const std::string& name) const;
    void ReportStat(const StatReportedData& data);
    void Reset(ProtoStat::ResetFrequency frequency); // resets stats with this frequency without publishing events

private:
    ProtoRef<ProtoStat> FindProto(const std::string& name) const;

    Dictionary<std::string, StatItem> _statItems;
};

} // namespace Brackwen::Sim::Meta
