#pragma once
// Combines several loot providers into one. A modifier applies to all of them, including those added later.
#include "game/loot/providers/LootProvider.h"

namespace Brackwen::Sim::Meta {

class AggregateLootProvider final : public LootProvider {
public:
    static void Describe(DescriptionOf<AggregateLootProvider>& type);

    // Resets the provider to start at `time`, and adds it if it isn't in the list yet.
    void Add(DateTime time, const Ref<LootProvider>& provider);
    bool Remove(DateTime time, const Ref<LootProvider>& provider); // returns false if the provider isn't in the list

    DateTime LastUpdate() const override;
    DateTime NextUpdate() const override;
    DateTime RefreshUpdateTime() override;
    void Reset(DateTime start) override;
    void Disable() override { _disabled = true; }
    void AddModifier(DateTime now, const Ref<LootModifier>& modifier) override;
    void RemoveModifier(DateTime now, const Ref<LootModifier>& modifier) override;
    std::vector<GeneratedLoot> Collect(DateTime now) override;
    std::vector<LootKey> Loot() const override;
    std::vector<LootRate> GetCurrentLootRate() const override;
    std::vector<LootRate> PreviewLootRate(DateTime time, const Modifiers& toAdd,
                                          const Modifiers& toRemove) const override;

private:
    std::vector<Ref<LootProvider>> _lootProviders;
    Modifiers _activeModifiers;
    bool _disabled = false;
};

} // namespace Brackwen::Sim::Meta
