#include "game/telemetry/TelemetryChain.h"

#include "core/config/Json.h"
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/telemetry/PlayerFields.h"
#include "game/telemetry/ProtoTelemetry.h"
#include "game/telemetry/RecordRows.h"
#include "runtime/text/TimeText.h"
#include "runtime/time/SystemClock.h"
#include "simulation/telemetry/TelemetryReceivers.h"

#include <algorithm>

namespace Brackwen::Sim {

namespace {

using Parts = TelemetryChainParts;

Ref<ProtoTelemetry> Rules(const Parts& parts) {
    return parts.Content->GetOrDefaultByID<ProtoTelemetry>(HardCodedProtoIDs::Telemetry);
}

bool IsListed(const ProtoTelemetry::Blocks& blocks, TelemetryType type) {
    if (blocks.empty()) return false;
    const std::string name = TextOf(type);
    return std::ranges::any_of(blocks,
                               [&](const auto& block) { return block && block->IsForAll() && block->Type == name; });
}

Ref<MetaSimulation> LoadPlayer(IPersistencyStore& store) {
    Ref<MetaSimulation> sim;
    store.TryLoad<MetaSimulation>(MetaSimulation::PID(), PersistentLoadOp::ReadOnly, sim);
    return sim;
}

// Whether both backends store records of this type in the same format, as is the case for most types.
bool IsStoredAlike(TelemetryType type) {
    return RecordRow::Find(type, TelemetryStream::Publisher) == RecordRow::Find(type, TelemetryStream::Stats);
}

void WriteRow(TelemetryEvent& record, TelemetryStream stream, IPersistencyStore& store,
              const Ref<MetaSimulation>& sim) {
    const RecordRow* row = RecordRow::Find(record.EventType, stream);
    if (!row) return;
    const char* const cNames[] = {"cat_01", "cat_02", "cat_03"};
    for (size_t index = 0; index < row->Categories.size(); ++index)
        if (row->Categories[index]) record.Categories.Set(cNames[index], row->Categories[index]);
    Ref<LinkIdManager> links;
    store.TryLoad<LinkIdManager>(LinkIdManager::PID(), links);
    for (const RecordField& write : row->Fields) write({record, sim, links});
}

void WriteStandardFields(JsonObject& details, const Ref<MetaSimulation>& sim) {
    const DateTime now = sim ? sim->Now().ToDateTime() : SystemClock::Now();
    if (sim)
        PlayerFields::Standard(*sim, details);
    else
        details.Set("early_event", true);
    details.Set("msgdate", TextOf(now, "yyyy-MM-dd"));
    details.Set("tse", now.ToUnixMilliseconds());
}

void WriteFields(TelemetryEvent& record, TelemetryStream stream, IPersistencyStore& store,
                 const Ref<MetaSimulation>& sim) {
    WriteRow(record, stream, store, sim);
    WriteStandardFields(record.AdditionalDetails, sim);
}

// Errors are only logged, because they mustn't make the player's command fail.
template<class Write> void TryWrite(const Parts& parts, const TelemetryEvent& record, const Write& write) {
    try {
        const Ref<IPersistencyStore> store = parts.Store();
        write(*store, LoadPlayer(*store));
    } catch (...) {
        QzLogger::LogError("Telemetry", "ProcessEvent{0} failed, ex: {1}", record.EventType, std::current_exception());
    }
}

JsonValue JsonOf(const Value& value) {
    if (value.IsEmpty()) return nullptr;
    if (value.Is<bool>()) return value.As<bool>();
    if (value.Is<int32_t>()) return value.As<int32_t>();
    if (value.Is<int64_t>()) return value.As<int64_t>();
    if (value.Is<float>()) return static_cast<double>(value.As<float>());
    if (value.Is<double>()) return value.As<double>();
    if (value.Is<FixedPointNumber>()) return value.As<FixedPointNumber>().ToDouble();
    return TextOf(value);
}

void Decorate(TelemetryEvent& record, const Ref<MetaSimulation>& sim, const ProtoTelemetry::Details& details) {
    const std::string type = TextOf(record.EventType);
    for (const Ref<TelemetryDetail>& detail : details) {
        if (detail->Type != type) continue;
        const auto context = New<TelemetryDecorationContext>(sim);
        context->ExistingValue = Value(ViewOf(record.AdditionalDetails[detail->Key]));
        const JsonValue value = JsonOf(detail->Expression->Evaluate(context));
        if (value.IsNull())
            record.AdditionalDetails.Remove(detail->Key);
        else
            record.AdditionalDetails.Set(detail->Key, value);
    }
}

class LocationFilter final : public TelemetryReceiver {
public:
    explicit LocationFilter(const Parts& parts) : _parts(parts) {}

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& record) override {
        const Ref<ProtoTelemetry> rules = Rules(_parts);
        const bool isBlocked =
            rules && IsListed(_parts.IsServer ? rules->BlockedOnServer : rules->BlockedOnClient, record->EventType);
        if (isBlocked) return ChainProcessingDecision::Stop;
        JsonObject& inputs = record->InputParams;
        if (int32_t quest = 0; _parts.SegmentOf && Json::TryGetValue(inputs, "quest_id", quest))
            inputs.Set("segment", _parts.SegmentOf(quest));
        return ChainProcessingDecision::Continue;
    }

private:
    const Parts _parts;
};

bool IsBlocked(const Parts& parts, TelemetryStream stream, TelemetryType type) {
    const Ref<ProtoTelemetry> rules = Rules(parts);
    return rules &&
           IsListed(stream == TelemetryStream::Publisher ? rules->DebugEvents : rules->BlockedForQuillmoor, type);
}

// Writes the fields of records that both streams store in the same format, before the publisher's copy is made.
class CommonReceiver final : public TelemetryReceiver {
public:
    explicit CommonReceiver(const Parts& parts) : _parts(parts) {}

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& record) override {
        const TelemetryType type = record->EventType;
        if (IsBlocked(_parts, TelemetryStream::Publisher, type) && IsBlocked(_parts, TelemetryStream::Stats, type))
            return ChainProcessingDecision::Stop;
        if (IsStoredAlike(type))
            TryWrite(_parts, *record, [&](IPersistencyStore& store, const Ref<MetaSimulation>& sim) {
                WriteFields(*record, TelemetryStream::Both, store, sim);
            });
        return ChainProcessingDecision::Continue;
    }

private:
    const Parts _parts;
};

// Writes the fields of records that the streams store in different formats, and adds the details that the content
// defines for the stream.
class StreamReceiver final : public TelemetryReceiver {
public:
    StreamReceiver(const Parts& parts, TelemetryStream stream) : _parts(parts), _stream(stream) {}

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& record) override {
        if (IsBlocked(_parts, _stream, record->EventType)) return ChainProcessingDecision::Stop;
        TryWrite(_parts, *record, [&](IPersistencyStore& store, const Ref<MetaSimulation>& sim) {
            if (!IsStoredAlike(record->EventType)) WriteFields(*record, _stream, store, sim);
            if (const Ref<ProtoTelemetry> rules = Rules(_parts))
                Decorate(*record, sim,
                         _stream == TelemetryStream::Publisher ? rules->PublisherDetails : rules->QuillmoorDetails);
        });
        return ChainProcessingDecision::Continue;
    }

private:
    const Parts _parts;
    const TelemetryStream _stream;
};

} // namespace

Ref<TelemetryReceiver> MakeTelemetryChain(TelemetryChainParts parts) {
    const auto publisher = New<StreamReceiver>(parts, TelemetryStream::Publisher);
    publisher->SetNextReceiver(parts.Publisher);
    const auto stats = New<StreamReceiver>(parts, TelemetryStream::Stats);
    stats->SetNextReceiver(parts.Stats);
    const auto fork = New<ForkingTelemetryReceiver>(publisher);
    fork->SetNextReceiver(stats);
    const auto common = New<CommonReceiver>(parts);
    common->SetNextReceiver(fork);
    const auto first = New<LocationFilter>(parts);
    first->SetNextReceiver(common);
    return first;
}

} // namespace Brackwen::Sim
