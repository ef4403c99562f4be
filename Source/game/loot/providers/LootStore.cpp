#include "game/loot/providers/LootStore.h"

#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim {

void LootStore::StoredLoot::Describe(DescriptionOf<StoredLoot>& type) {
    using Self = StoredLoot;
    type.Inside<LootStore>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Loot, IsFull)
}

void LootStore::Describe(DescriptionOf<LootStore>& type) {
    using Self = LootStore;
    type.Base<SimObject>().Implements<ILootHandler>().Implements<ISimTimerCallbackHandler>();
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _proto, _loot, _lastCollectTime, _startCollectTimerID, _canCollect, _isFull,
            _needsStartingLoot, _lastUnclaimedLoot)
}

bool LootStore::CanHandleType(LootType type) const {
    if (!_proto.HasValue()) return true;
    const Ref<ProtoLootStore> proto = Proto();
    return proto && std::ranges::any_of(proto->Loot, [&](const auto& entry) { return entry->TakesAll(type); });
}

bool LootStore::CanHandleLoot(const LootKey& key) const {
    const Ref<ProtoLootStore> proto = Proto();
    return proto && std::ranges::any_of(proto->Loot, [&](const auto& entry) { return entry->Takes(key); });
}

bool LootStore::HandleLoot(const GeneratedLoot& loot) {
    const LootKey key = loot.Key();
    StoredLoot& stored = _loot[key];
    if (stored.IsFull) return false;

    const Ref<ProtoLootStore> proto = Proto();
    const FixedPointNumber sum = loot.HasAmount() ? loot.Amount + stored.Amount() : FixedPointNumber();
    const auto context = New<Proto::LootStoreContext>(RefTo(this), key, sum);
    stored.IsFull = proto && proto->ShouldCapAmount(context);
    if (stored.IsFull) {
        const auto cappedAmount = loot.HasAmount() ? proto->GetCappedAmount(context) : std::nullopt;
        if (!cappedAmount) {
            _onUpdate.Invoke();
            return false;
        }
        if (!stored.Loot) stored.Loot = loot;
        stored.Loot->Amount = *cappedAmount;
    } else if (stored.Loot) {
        stored.Loot->Aggregate(loot);
    } else {
        stored.Loot = loot;
    }
    UpdateCollectState();
    _onUpdate.Invoke();
    return true;
}

LootStore::LootStoreItem LootStore::Item(const LootKey& key) const {
    LootStoreItem item;
    const Ref<ProtoLootStore> proto = Proto();
    const LootStoreEntry* entry = proto ? proto->Find(key) : nullptr;
    if (entry) item.Max = entry->Max;
    const StoredLoot* stored = _loot.Find(key);
    if (!stored) {
        item.IsFull = item.Max && *item.Max <= 0;
        return item;
    }
    item.Amount = stored->Amount();
    item.IsFull = stored->IsFull;
    const auto minAmountForIcon = entry ? entry->AmountToDisplayCollectionIcon : std::nullopt;
    item.ShouldDisplayCollectionIcon = _canCollect && stored->Loot && stored->Loot->HasAmount() &&
                                       item.Amount >= minAmountForIcon.value_or(item.Amount);
    return item;
}

std::optional<FixedPointNumber> LootStore::GetResourceCap(const LootKey& key) const {
    const Ref<ProtoLootStore> proto = Proto();
    const StoredLoot* stored = _loot.Find(key);
    if (!proto || !stored) return {};
    return proto->GetCappedAmount(
        New<Proto::LootStoreContext>(RefTo(const_cast<LootStore*>(this)), key, stored->Amount()));
}

bool LootStore::CanCollect() const {
    return std::ranges::any_of(_loot, [](const auto& item) {
        return item.second.Loot && (!item.second.Loot->HasAmount() || item.second.Loot->Amount >= 1);
    });
}

bool LootStore::ShowIcon() const {
    const Ref<ProtoLootStore> proto = Proto();
    return proto && std::ranges::any_of(_loot, [&](const auto& item) {
               const LootStoreEntry* entry = proto->Find(item.first);
               return entry && entry->AmountToDisplayCollectionIcon &&
                      item.second.Amount() > *entry->AmountToDisplayCollectionIcon;
           });
}

std::vector<GeneratedLoot> LootStore::Collect() {
    const auto loot = std::exchange(_loot, {});
    Clear();
    std::vector<GeneratedLoot> claimed, rest;
    for (const auto& [key, stored] : loot) {
        if (!stored.Loot) continue;
        // Loot above the player's limit stays in the store, so it must not be converted into other rewards as well.
        GeneratedLoot got = ClaimLoot(*MetaSim(), {*stored.Loot}, {.IgnoreUnclaimedResources = true}).at(0);
        GeneratedLoot left = *stored.Loot;
        left.Amount -= got.Amount;
        const bool isContentGone = !got.HasAmount() && !got.Proto; // a later patch may restore the content
        if (isContentGone || left.Amount > 0) rest.push_back(left);
        if (got.HasAmount() ? got.Amount > 0 : !isContentGone) claimed.push_back(std::move(got));
    }
    for (const GeneratedLoot& left : rest) {
        if (!left.HasAmount() || left.Amount >= 1) _lastUnclaimedLoot.Add(left.Key());
        HandleLoot(left);
    }
    _onUpdate.Invoke();
    return claimed;
}

void LootStore::Clear() {
    _loot.Clear();
    _lastUnclaimedLoot.Clear();
    _lastCollectTime = Sim()->Now().ToDateTime();
    ResetCollectState();
    _onUpdate.Invoke();
}

bool LootStore::SetProto(const Ref<ProtoLootStore>& proto) {
    if (_proto == ProtoRef<ProtoLootStore>(proto)) return false;
    _proto = proto;
    AddStartingLoot();
    ResetCollectState();
    return true;
}

void LootStore::AddStartingLoot() {
    const Ref<ProtoLootStore> proto = Proto();
    if (!proto) return;
    for (const Ref<LootStoreEntry>& entry : proto->Loot)
        if (entry->StartingAmount > 0)
            HandleLoot(
                {.Type = LootType::Resource, .Proto = entry->Key, .Amount = FixedPointNumber(entry->StartingAmount)});
}

void LootStore::ResetCollectState() {
    _canCollect = _isFull = false;
    ScheduleCollectTimer();
    UpdateCollectState();
}

void LootStore::ScheduleCollectTimer() {
    const Ref<Simulation> sim = Sim();
    RemoveTimer(sim);
    const Ref<ProtoLootStore> proto = Proto();
    if (const DateTime due = _lastCollectTime + (proto ? proto->CollectTimeout : TimeSpan()); sim->Now() < due)
        _startCollectTimerID = sim->ScheduleTimer(due, RefTo(this));
}

void LootStore::UpdateCollectState() {
    if (!_canCollect && !_startCollectTimerID) {
        const Ref<ProtoLootStore> proto = Proto();
        _canCollect = !proto || !proto->CanStartCollect ||
                      proto->CanStartCollect->Evaluate(New<Proto::LootStoreContext>(RefTo(this)));
        if (_canCollect) _onUpdate.Invoke();
    }
    const auto full = std::ranges::find_if(_loot, [](const auto& item) { return item.second.IsFull; });
    if (_isFull || full == _loot.end()) return;
    _isFull = true;
    const LootKey key = full->first;
    _onItemFull.Invoke(key, Item(key));
}

void LootStore::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _startCollectTimerID.reset();
    UpdateCollectState();
}

void LootStore::RemoveTimer(const Ref<Simulation>& sim) {
    if (_startCollectTimerID) sim->RemoveTimer(*std::exchange(_startCollectTimerID, std::nullopt));
}

void LootStore::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim) RemoveTimer(oldSim);
    if (!newSim) return;
    if (std::exchange(_needsStartingLoot, false)) AddStartingLoot();
    ScheduleCollectTimer(); // doesn't change _canCollect
}

} // namespace Brackwen::Sim
