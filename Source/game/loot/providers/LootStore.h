#pragma once
// Stores loot until the player collects it. The store receives its loot as a handler of the accumulator
// (LootAccumulator.h). Its content (ProtoLootStore.h) defines which loot it accepts, and how much. Without content, it
// accepts everything.
//
//     const auto vault = AddChild(New<LootStore>(content, now));
//     sim->LootAccumulator()->AddHandler(vault);
//     vault->OnUpdate().Add({this, &Hud::ShowVault}, _removalToken);
//     if (vault->CanCollect()) const std::vector<GeneratedLoot> got = vault->Collect();
//
// Collect() leaves loot above the player's limits in the store.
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
    // A kind of loot in the store, as shown on screens.
    struct LootStoreItem {
        FixedPointNumber Amount;
        std::optional<FixedPointNumber> Max;
        bool IsFull = false, ShouldDisplayCollectionIcon = false;
    };

    LootStore() = default; // for deserialization, or for a store without content
    LootStore(const Ref<ProtoLootStore>& proto, DateTime now) : _proto(proto), _lastCollectTime(now) {}
    static void Describe(DescriptionOf<LootStore>& type);

    Ref<ProtoLootStore> Proto() const { return TryResolve(Sim(), _proto).Proto(); }
    bool SetProto(const Ref<ProtoLootStore>& proto); // returns false if the store already has this content

    const Dictionary<LootKey, StoredLoot>& Loot() const noexcept { return _loot; }
    LootStoreItem Item(const LootKey& key) const;
    // The amount of this loot that a full store holds. Empty if there is no cap, or if the store has none of this loot.
    std::optional<FixedPointNumber> GetResourceCap(const LootKey& key) const;
    DateTime LastCollectTime() const noexcept { return _lastCollectTime; }
    // The kinds of loot that the last Collect() left in the store.
    const HashSet<LootKey>& LastUnclaimedLoot() const noexcept { return _lastUnclaimedLoot; }
    bool IsFull() const noexcept { return _isFull; } // whether any kind of loot has reached its cap
    bool CanCollect() const;                         // whether there is loot to collect; ignores amounts below 1
    bool ShowIcon() const;                           // whether any amount exceeds its AmountToDisplayCollectionIcon

    std::vector<GeneratedLoot> Collect(); // returns the loot that the player received
    void Clear();                         // discards all loot

    bool CanHandleType(LootType type) const override;
    bool CanHandleLoot(const LootKey& key) const override;
    bool HandleLoot(const GeneratedLoot& loot) override;
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

    WeakEvent<>& OnUpdate() { return _onUpdate; }
    // Invoked when the first kind of loot reaches its cap, and not again until the store is emptied.
    WeakEvent<const LootKey&, const LootStoreItem&>& OnItemFull() { return _onItemFull; }

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void AddStartingLoot();
    void ResetCollectState();
    void ScheduleCollectTimer();
    void UpdateCollectState();
    void RemoveTimer(const Ref<Simulation>& sim);

    ProtoRef<ProtoLootStore> _proto;
    Dictionary<LootKey, StoredLoot> _loot;
    DateTime _lastCollectTime;
    std::optional<SimTimerID> _startCollectTimerID; // runs until CollectTimeout has passed
    // Set once CollectTimeout has passed since the last collection and CanStartCollect is true. Items only show their
    // icons while this flag is set.
    bool _canCollect = false;
    bool _isFull = false;
    bool _needsStartingLoot = true;
    HashSet<LootKey> _lastUnclaimedLoot;

    WeakEvent<> _onUpdate;
    WeakEvent<const LootKey&, const LootStoreItem&> _onItemFull;
};

} // namespace Brackwen::Sim
