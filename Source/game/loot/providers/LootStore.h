#pragma once
// Keeps loot until the player collects it. It is a handler for the accumulator (LootAccumulator.h). Content says what
// it takes and how much fits (ProtoLootStore.h); without content, it takes everything.
//
//     const auto vault = AddChild(New<LootStore>(content, now));
//     sim->LootAccumulator()->AddHandler(vault);
//     vault->OnUpdate().Add({this, &Hud::ShowVault}, _removalToken);
//     if (vault->CanCollect()) const std::vector<GeneratedLoot> got = vault->Collect();
//
// Loot that the player has no room for stays in the store.
#include "content/IProtoResolver.h"
#include "core/weak/WeakEvent.h"
#include "game/loot/providers/ProtoLootStore.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim {

class LootStore final : public MetaSimObject, public ILootHandler, public ISimTimerCallbackHandler {
public:
    struct StoredLoot {
        std::optional<GeneratedLoot> Loot; // empty if the store has refused all loot of this kind
        bool IsFull = false;

        FixedPointNumber Amount() const { return Loot && Loot->HasAmount() ? Loot->Amount : FixedPointNumber(); }
        static void Describe(DescriptionOf<StoredLoot>& type);
    };
    // One kind of loot in the store, as screens show it.
    struct LootStoreItem {
        FixedPointNumber Amount;
        std::optional<FixedPointNumber> Max;
        bool IsFull = false, ShouldDisplayCollectionIcon = false;
    };

    LootStore() = default; // for loading, or for a store without content
    LootStore(const Ref<ProtoLootStore>& proto, DateTime now) : _proto(proto), _lastCollectTime(now) {}
    static void Describe(DescriptionOf<LootStore>& type);

    Ref<ProtoLootStore> Proto() const { return TryResolve(Sim(), _proto).Proto(); }
    bool SetProto(const Ref<ProtoLootStore>& proto); // false if it already has that one

    const Dictionary<LootKey, StoredLoot>& Loot() const noexcept { return _loot; }
    LootStoreItem Item(const LootKey& key) const;
    // What remains of the stored amount under the current caps. Empty without caps, or without such loot.
    std::optional<FixedPointNumber> GetResourceCap(const LootKey& key) const;
    DateTime LastCollectTime() const noexcept { return _lastCollectTime; }
    const HashSet<LootKey>& LastUnclaimedLoot() const noexcept { return _lastUnclaimedLoot; } // left by Collect()
    bool IsFull() const noexcept { return _isFull; }                                          // a kind of loot is full
    bool CanCollect() const;                                                                  // the store isn't empty
    bool ShowIcon() const;

    std::vector<GeneratedLoot> Collect(); // returns what the player got
    void Clear();                         // the player gets nothing

    bool CanHandleType(LootType type) const override;
    bool CanHandleLoot(const LootKey& key) const override;
    bool HandleLoot(const GeneratedLoot& loot) override;
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

    WeakEvent<>& OnUpdate() { return _onUpdate; }
    // Only invoked for the first kind of loot that is full, until the store is emptied.
    WeakEvent<const LootKey&, const LootStoreItem&>& OnItemFull() { return _onItemFull; }

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void AddStartingLoot();
    void CloseGate();
    void ScheduleGate();
    void UpdateGate();
    void RemoveTimer(const Ref<Simulation>& sim);

    ProtoRef<ProtoLootStore> _proto;
    Dictionary<LootKey, StoredLoot> _loot;
    DateTime _lastCollectTime;
    std::optional<SimTimerID> _startCollectTimerID; // when the gate may open again
    // The "gate": opens after CollectTimeout, once CanStartCollect is met. Icons are only shown while it is open.
    bool _canCollect = false;
    bool _isFull = false;
    bool _needsStartingLoot = true;
    HashSet<LootKey> _lastUnclaimedLoot;

    WeakEvent<> _onUpdate;
    WeakEvent<const LootKey&, const LootStoreItem&> _onItemFull;
};

} // namespace Brackwen::Sim
