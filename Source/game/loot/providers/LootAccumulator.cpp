#include "game/loot/providers/LootAccumulator.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/loot/providers/ProtoLootProvider.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "simulation/Hierarchy.h"

namespace Brackwen::Sim {

void LootAccumulator::Describe(DescriptionOf<LootAccumulator>& type) {
    using Self = LootAccumulator;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _lootProvider, _activeLootProviders, _activeLootHandlers, _handlers, _timerID)
}

void LootAccumulator::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), {this, &LootAccumulator::OnContentChanged});
}

void LootAccumulator::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim && _timerID) oldSim->RemoveTimer(*std::exchange(_timerID, std::nullopt));
    if (!newSim) return;
    if (!_lootProvider) _lootProvider = AddChild(New<AggregateLootProvider>());
    UpdateTimer();
}

// Makes `active` match the listed content. Keeps the existing objects, creates the missing ones, and returns the
// objects whose content is no longer listed.
template<class TProto, class T, class Make>
static std::vector<Ref<T>> Reconcile(Dictionary<ProtoRef<TProto>, Ref<T>>& active,
                                     const Array<ProtoRef<TProto>>& listed, const Make& make) {
    Dictionary<ProtoRef<TProto>, Ref<T>> before = std::exchange(active, {});
    for (const ProtoRef<TProto>& proto : listed) {
        if (!proto || active.Contains(proto)) continue;
        const Ref<T>* running = before.Find(proto);
        active.Add(proto, running ? *running : make(proto));
        before.Remove(proto);
    }
    std::vector<Ref<T>> gone;
    for (const auto& [proto, running] : before) gone.push_back(running);
    return gone;
}

void LootAccumulator::UpdateLootProviders(DateTime sessionNow) {
    const auto misc = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const auto listed = misc && misc->MetaSim ? misc->MetaSim : New<MetaSimData>();

    const auto makeHandler = [this](const ProtoRef<ProtoLootHandler>& proto) {
        const Ref<ClaimLootHandler> handler = AddChild(New<ClaimLootHandler>(proto));
        AddHandler(handler);
        return handler;
    };
    for (const auto& handler : Reconcile(_activeLootHandlers, listed->LootHandlers, makeHandler)) {
        RemoveHandler(handler);
        RemoveFromSimAndHierarchy(handler);
    }

    const auto makeProvider = [&](const ProtoRef<ProtoLootProvider>& proto) {
        const Ref<Meta::LootProvider> provider = Meta::LootProvider::Create(proto.Proto(), *_lootProvider, sessionNow);
        _lootProvider->Add(sessionNow, provider);
        return provider;
    };
    for (const auto& provider : Reconcile(_activeLootProviders, listed->LootProviders, makeProvider)) {
        _lootProvider->Remove(Sim()->Now().ToDateTime(), provider);
        RemoveFromSimAndHierarchy(provider);
    }
    UpdateTimer();
}

std::optional<DateTime> LootAccumulator::NextUpdateOf(int32_t protoID) const {
    for (const auto& [proto, provider] : _activeLootProviders)
        for (const LootKey& key : provider->Loot())
            if (key.Proto.ProtoID() == protoID) return provider->NextUpdate();
    return {};
}

bool LootAccumulator::AddHandler(const Ref<ILootHandler>& handler) {
    if (!handler || std::ranges::count(_handlers, handler)) return false;
    _handlers.push_back(handler);
    return true;
}

bool LootAccumulator::RemoveHandler(const Ref<ILootHandler>& handler) { return std::erase(_handlers, handler) > 0; }

Ref<ILootHandler> LootAccumulator::HandlerOf(const LootKey& key) const {
    const auto find = [this](const auto& takesIt) -> Ref<ILootHandler> {
        const auto found = std::find_if(_handlers.rbegin(), _handlers.rend(), takesIt);
        return found == _handlers.rend() ? nullptr : *found;
    };
    if (auto handler = find([&](const auto& each) { return each->CanHandleLoot(key); })) return handler;
    return find([&](const auto& each) { return each->CanHandleType(key.Type); });
}

void LootAccumulator::UpdateTimer() {
    const Ref<Simulation> sim = Sim();
    if (_timerID) sim->RemoveTimer(*std::exchange(_timerID, std::nullopt));
    const DateTime next = _lootProvider->RefreshUpdateTime();
    if (next <= sim->Now()) return Collect(sim->Now().ToDateTime());
    if (next != DateTime::MaxValue) _timerID = sim->ScheduleTimer(next, RefTo(this));
}

// Collects all loot up to the target time in one go instead of interval by interval, so that returning players receive
// it together.
void LootAccumulator::OnDueTimer(const SimTimerID&, const AdvanceTarget& target) {
    _timerID.reset();
    Collect(target.Time().ToDateTime());
}

void LootAccumulator::Collect(DateTime now) {
    std::vector<GeneratedLoot> merged;
    for (const GeneratedLoot& loot : _lootProvider->Collect(now)) Meta::MergeLoot(merged, loot);
    if (const DateTime next = _lootProvider->NextUpdate(); next != DateTime::MaxValue)
        _timerID = Sim()->ScheduleTimer(next, RefTo(this));
    Publish(SetSourceSinkFieldsEvent{.Cat01 = "loot_providers", .Push = true});
    for (const GeneratedLoot& loot : merged) {
        const Ref<ILootHandler> handler = HandlerOf(loot.Key());
        if (!handler) {
            QzLogger::LogWarning("LootAccumulator", "No loot handler takes {0}: it is lost.", loot);
            continue;
        }
        handler->HandleLoot(loot);
        PublishGlobal(EventDispatcher(), LootAccumulatorTickedEvent{RefTo(this)});
    }
    Publish(PopSourceSinkFieldsEvent());
}

} // namespace Brackwen::Sim
