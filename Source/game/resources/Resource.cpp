#include "game/resources/Resource.h"

#include "content/IProtoResolver.h"
#include "game/MetaSimContext.h"
#include "game/MetaSimulation.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Sim::Meta {

void Resource::Describe(DescriptionOf<Resource>& type) {
    using Self = Resource;
    type.Implements<ISpendable>().Implements<ICreditable>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _stackCount, _maximum, _stackSoftLimit, _prevStackSoftLimit,
            _additionalStorage, _owningInventory)
    QZ_EACH(QZ_PROPERTY, Proto, Quality, StackCount, StackSoftLimit, StackHardLimit, IsAtSoftCap, Min, Max, Current,
            FriendlyName, FriendlyDescription, SpriteIndex, PercentFull, PrevStackSoftLimit)
    QZ_EACH(QZ_METHOD, GetAmount, CanSpend)
}

Resource::Resource(SimObject& inventory, const Ref<Proto::ProtoResource>& proto, int32_t initialStackCount)
    : _protoRef(proto), _owningInventory(WeakTo(&inventory)) {
    _maximum = StackHardLimit();
    _stackCount = std::min(std::max(initialStackCount, 0), _maximum);
    _stackSoftLimit = _prevStackSoftLimit = Evaluate(&Proto::ProtoResource::SoftLimit);
}

std::string Resource::GetName() const {
    const std::string& path = _protoRef->ProtoPath();
    return path.substr(path.rfind('.') + 1);
}

// Uses the simulation's current content because the player may have been loaded with a different version.
int32_t Resource::Evaluate(Proto::ProtoResource::Limit Proto::ProtoResource::*limit) const {
    const Ref<SimObject> inventory = _owningInventory.Lock();
    const Ref<Simulation> sim = inventory ? inventory->Sim() : nullptr;
    const Ref<Proto::ProtoResource> proto = (sim ? TryResolve(sim, _protoRef) : _protoRef).Proto();
    if (proto && (*proto).*limit) return ((*proto).*limit)->Evaluate(New<MetaSimContext>(sim.As<MetaSimulation>()));
    if (proto && &proto->GetType() != &TypeOf<Proto::ProtoResource>()) return INT32_MAX;
    throw InvalidOperationException(Format("Resource {0} needs both a 'soft_limit' and a 'hard_limit'", _protoRef));
}

void Resource::SetStackCount(int32_t count) {
    count = std::min(std::max(count, 0), _maximum);
    if (count == _stackCount) return;
    _stackCount = count;
    InvokeChangeEvents();
}

void Resource::InvokeChangeEvents() {
    _onChangeResource.Invoke(RefTo(this));
    _onChange.Invoke(_stackCount);
}

void Resource::Spend(int32_t amount) {
    if (!CanSpend(amount)) throw InvalidOperationException("Unable to spend the requested amount");
    Credit(-amount);
}

void Resource::Credit(int32_t amount) {
    SetStackCount(static_cast<int32_t>(std::clamp<int64_t>(int64_t{_stackCount} + amount, 0, _maximum)));
}

FixedPointNumber Resource::PercentFull() const {
    if (_stackSoftLimit == 0) return {};
    return FixedPointNumber(static_cast<double>(static_cast<float>(_stackCount) / static_cast<float>(_stackSoftLimit)));
}

void Resource::StartSession() {
    if (const int32_t maximum = StackHardLimit(); maximum != _maximum) {
        _maximum = maximum;
        const int32_t before = std::exchange(_stackCount, std::min(_stackCount, maximum));
        InvokeChangeEvents();
        ReportCorrection(before, "hard_limit");
    }
    EvaluateLimits();
}

void Resource::ReportCorrection(int32_t before, std::string_view source) const {
    const Ref<SimObject> inventory = _owningInventory.Lock();
    const Ref<MetaSimulation> sim = inventory ? inventory->Sim().As<MetaSimulation>() : nullptr;
    if (!sim || _stackCount == before) return;
    BrackwenTelemetry::Emit(sim->TelemetryReceiver(), TelemetryType::ItemDelta,
                            {{"player_action", _stackCount > before ? "collect" : "spend"},
                             {"category", "currency"},
                             {"unit_name", GetName()},
                             {"unit_id", GetProtoId()},
                             {"unit_instance", 0},
                             {"amount", std::abs(_stackCount - before)},
                             {"balance", _stackCount},
                             {"source_sink_01", source}},
                            sim->Now());
}

void Resource::EvaluateLimits() { SetAdditionalStorage(RefTo(this), 0); }

void Resource::SetAdditionalStorage(const Ref<Object>& source, int32_t size) {
    if (!source) return;
    if (size != 0)
        _additionalStorage[source] = size;
    else
        _additionalStorage.Remove(source);
    EvaluateSoftLimit();
}

void Resource::EvaluateSoftLimit() {
    int64_t total = Evaluate(&Proto::ProtoResource::SoftLimit);
    for (const auto& [source, size] : _additionalStorage) total += size;
    const int32_t hardLimit = StackHardLimit();
    _prevStackSoftLimit = _stackSoftLimit;
    _stackSoftLimit = total < 0 ? 0 : static_cast<int32_t>(std::min<int64_t>(total, hardLimit));
    if (_stackSoftLimit != _prevStackSoftLimit) _onSoftLimitChanged.Invoke(_stackSoftLimit);
}

std::string Resource::ToString() const {
    const Ref<Proto::ProtoResource> proto = _protoRef.Proto();
    return Format("[{0}]x{1}", proto ? proto->ProtoPath() : "", _stackCount);
}

} // namespace Brackwen::Sim::Meta
