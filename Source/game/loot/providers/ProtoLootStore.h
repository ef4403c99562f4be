#pragma once
// The content of a loot store (LootStore.h): which loot it accepts, and how much of it.
//
//     "loot_stores": {"vault": {
//         "loot": [{"type": "Resource", "key": "resources.stamina", "max": 500, "starting_amount": 50},
//                  {"type": "PlayerExperience", "all_loot": true}],
//         "collect_timeout": "4h", "can_start_collect": "GetAmount(@p{resources.stamina}) >= 100"}}
//
// An amount is capped by "max", or by two expressions: "should_cap_amount" returns whether the amount is too high, and
// "get_capped_amount" returns the amount to keep. An entry that names the loot takes precedence over an entry for its
// type. Both take precedence over the caps of the whole store.
#include "expressions/CompiledExpression.h"
#include "game/loot/providers/LootHandler.h"

namespace Brackwen::Sim {
class LootStore;
}

namespace Brackwen::Sim::Proto {

// The context of a store's expressions.
class LootStoreContext final : public Object {
public:
    explicit LootStoreContext(Ref<LootStore> store = {}, const Sim::LootKey& key = {}, FixedPointNumber value = {});
    ~LootStoreContext() override;
    static void Describe(DescriptionOf<LootStoreContext>& type);

    using Proto = Ref<ProtoIdentifiable>;
    bool HasLoot(Sim::LootType type) const;
    bool HasLoot(Sim::LootType type, const Proto& proto) const;
    bool HasLoot(const Proto& proto) const;
    FixedPointNumber GetAmount(Sim::LootType type) const;
    // For expressions in content, where types are written as numbers.
    FixedPointNumber GetAmount(int32_t type) const { return GetAmount(static_cast<Sim::LootType>(type)); }
    FixedPointNumber GetAmount(Sim::LootType type, const Proto& proto) const;
    FixedPointNumber GetAmount(const Proto& proto) const;

    // The loot whose amount may be capped. Not set for "can_start_collect".
    Sim::LootType LootType;
    Proto LootKey;
    FixedPointNumber Value;

private:
    Ref<LootStore> _store;
};

class LootStoreEntry final : public LootEntry {
public:
    static void Describe(DescriptionOf<LootStoreEntry>& type);
    void Validate(IValidationServices& services) override;

    std::optional<FixedPointNumber> Max, AmountToDisplayCollectionIcon;
    Ref<Express::CompiledExpression<LootStoreContext, bool>> ShouldCapAmount;
    Ref<Express::CompiledExpression<LootStoreContext, FixedPointNumber>> GetCappedAmount;
    int32_t StartingAmount = 0;
};

class ProtoLootStore final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoLootStore>& type);
    void Validate(IValidationServices& services) override;

    const LootStoreEntry* Find(const LootKey& key) const; // null if the store doesn't take this loot
    // Both functions apply to the loot in the context. If there is no cap, ShouldCapAmount returns false, and
    // GetCappedAmount returns an empty optional.
    bool ShouldCapAmount(const Ref<LootStoreContext>& context) const;
    std::optional<FixedPointNumber> GetCappedAmount(const Ref<LootStoreContext>& context) const;

    Array<Ref<LootStoreEntry>> Loot;
    TimeSpan CollectTimeout;
    Ref<Express::CompiledExpression<LootStoreContext, bool>> CanStartCollect;

private:
    const LootStoreEntry* FindNamed(const LootKey& key) const;
    const LootStoreEntry* FindType(LootType type) const;

    Ref<Express::CompiledExpression<LootStoreContext, bool>> _shouldCapAmount;
    Ref<Express::CompiledExpression<LootStoreContext, FixedPointNumber>> _getCappedAmount;
};

} // namespace Brackwen::Sim::Proto
