#pragma once
// Combines several loot providers into one. Its modifiers apply to all of them, including those that are added later.
#include "game/loot/providers/LootProvider.h"

namespace Brackwen::Sim::Meta {

class AggregateLootProvider final : public LootProvider {
public:
    static void Describe(DescriptionOf<AggregateLootProvider>& type);

    // Restarts the provider at `time`, and adds it unless it was added before.
    void Add(DateTime time, const Ref<LootProvider>& provider);
    bool Remove(DateTime time, const Ref<LootProvider>& provider); // false if it isn't in the list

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
