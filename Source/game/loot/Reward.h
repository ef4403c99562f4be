#pragma once
// How every reward reaches the player: a loot table is rolled, what came out is merged and granted, and the client
// celebrates it.
//
//     void ClaimQuestCmd::Apply(MetaSimulation& sim) const {
//         const std::vector<GeneratedLoot> loot = Reward(sim, *quest->Rewards, context);
//         …                                                      // the loot as it was rolled, merged
//     }
//
// TContext is what the expressions of the table see, and what the draws come from: often a MetaSimContext, which draws
// from the player's simulation. If there may be no table, check that first: `if (quest->Rewards) Reward(…)`.
//
// A command that is applied can't be taken back. So check first, before its costs are paid, whether the player may have
// the reward: after that, Reward() throws only for broken content and for a mail system that isn't ready.
//
// The separate steps, for code that combines loot from several sources or creates it without a table:
//
//     std::vector<GeneratedLoot> loot = RollLoot(*table, context);
//     loot.push_back({.Type = LootType::Resource, .Proto = chips, .Amount = FixedPointNumber(50)});
//     GrantLoot(sim, loot, {.Celebration = false});
//
// Roll once, and grant what you rolled: a second roll draws something else.
#include "game/loot/GeneratedLoot.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Meta {
class IMailSystem;
class IResourceMultiplierTable;
class MetaSimulation;
} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim {

// All of these are optional.
struct RewardOptions {
    // Where the loot comes from: "offers", "store_bonus", "daily_bonus", "hourly_bonus". `Multipliers` may multiply
    // rolled resources by a factor for this source.
    std::string Source = {};
    const IResourceMultiplierTable* Multipliers = nullptr;

    IMailSystem* Mail = nullptr;                         // where mails in the loot go, in place of the player's mailbox
    bool Celebration = true;                             // whether the client plays a celebration
    std::string Title = {};                              // replaces the celebration's usual title
    Dictionary<std::string, std::string> ExtraData = {}; // for the telemetry

    // Resources and powerups stop at their soft limits. The rest becomes other rewards, if content says so.
    bool HonorSoftCap = true;
    bool IgnoreUnclaimedResources = false; // the rest of a resource isn't reported, and doesn't become other rewards
};

// Draws one roll of the table.
template<class TContext>
std::vector<GeneratedLoot> RollLoot(const Proto::LootTable<TContext>& table,
                                    const std::type_identity_t<Ref<TContext>>& context,
                                    const RewardOptions& options = {});

// Merges the loot, gives it to the player, and publishes a LootGrantedEvent (LootEvents.h).
void GrantLoot(MetaSimulation& sim, const std::vector<GeneratedLoot>& loot, const RewardOptions& options = {});

// Rolls the table and grants the loot.
template<class TContext>
std::vector<GeneratedLoot> Reward(MetaSimulation& sim, const Proto::LootTable<TContext>& table,
                                  const std::type_identity_t<Ref<TContext>>& context,
                                  const RewardOptions& options = {}) {
    std::vector<GeneratedLoot> loot = AggregateLoot(RollLoot(table, context, options));
    GrantLoot(sim, loot, options);
    return loot;
}

// Gives the player each of these rewards without merging them, and publishes only the events of the single rewards.
// Returns them with the amounts that the player got.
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
