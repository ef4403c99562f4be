#pragma once
// Grants rewards to the player. Reward() rolls a loot table, merges the loot, and grants it. The client then
// celebrates.
//
//     void ClaimQuestCmd::Apply(MetaSimulation& sim) const {
//         const std::vector<GeneratedLoot> loot = Reward(sim, *quest->Rewards, context);
//         …                                                      // the rolled loot, merged
//     }
//
// TContext provides the table's expressions with values, and the roll with random numbers. It is often a
// MetaSimContext, which uses the random numbers of the player's simulation. If the table may be null, check that first:
// `if (quest->Rewards) Reward(…)`.
//
// A command can't be rolled back after it has been applied. So check whether the player may have the reward before the
// command's costs are paid. Reward() itself only throws if the content is invalid or the mail system isn't ready.
//
// Code that combines loot from several sources, or creates loot without a table, calls the steps separately:
//
//     std::vector<GeneratedLoot> loot = RollLoot(*table, context);
//     loot.push_back({.Type = LootType::Resource, .Proto = chips, .Amount = FixedPointNumber(50)});
//     GrantLoot(sim, loot, {.Celebration = false});
//
// Roll only once, and grant the loot from that roll. A second roll would return different loot.
#include "game/loot/GeneratedLoot.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Meta {
class IMailSystem;
class IResourceMultiplierTable;
class MetaSimulation;
} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim {

// Optional settings for rolling and granting loot.
struct RewardOptions {
    // The source of the loot: "offers", "store_bonus", "daily_bonus" or "hourly_bonus". `Multipliers` may contain a
    // factor for resources from this source.
    std::string Source = {};
    const IResourceMultiplierTable* Multipliers = nullptr;

    IMailSystem* Mail = nullptr;                         // receives mails in the loot instead of the player's mailbox
    bool Celebration = true;                             // whether the client plays a celebration
    std::string Title = {};                              // replaces the celebration's default title
    Dictionary<std::string, std::string> ExtraData = {}; // for telemetry

    // Caps resources and powerups at their soft limits. Excess resources are replaced with other rewards if the content
    // defines them.
    bool HonorSoftCap = true;
    bool IgnoreUnclaimedResources = false; // if true, excess resources are neither reported nor replaced
};

// Rolls the table once, and returns the loot without granting it.
template<class TContext>
std::vector<GeneratedLoot> RollLoot(const Proto::LootTable<TContext>& table,
                                    const std::type_identity_t<Ref<TContext>>& context,
                                    const RewardOptions& options = {});

// Merges the loot, grants it to the player, and publishes a LootGrantedEvent (LootEvents.h).
void GrantLoot(MetaSimulation& sim, const std::vector<GeneratedLoot>& loot, const RewardOptions& options = {});

// Rolls the table, grants the loot, and returns the merged loot.
template<class TContext>
std::vector<GeneratedLoot> Reward(MetaSimulation& sim, const Proto::LootTable<TContext>& table,
                                  const std::type_identity_t<Ref<TContext>>& context,
                                  const RewardOptions& options = {}) {
    std::vector<GeneratedLoot> loot = AggregateLoot(RollLoot(table, context, options));
    GrantLoot(sim, loot, options);
    return loot;
}

// Grants each reward separately without merging, and publishes only the events of the individual rewards. Returns the
// loot with the amounts that the player received.
std::vector<GeneratedLoot> ClaimLoot(MetaSimulation& sim, std::vector<GeneratedLoot> loot,
                                     const RewardOptions& options = {});

using RolledEntries = Enumerable<RandomTableCursor<ProtoLootTableEntry>>;
std::vector<GeneratedLoot> MakeLoot(const RolledEntries& entries, const Express::Context& context,
                                    IRandomNumberGenerator& random, const RewardOptions& options);

template<class TContext>
std::vector<GeneratedLoot> RollLoot(const Proto::LootTable<TContext>& table,
                                    const std::type_identity_t<Ref<TContext>>& context, const RewardOptions& options) {
    return MakeLoot(table.Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), context),
                    Express::ContextOf<TContext>(context), *context->Random(), options);
}

} // namespace Brackwen::Sim
