#pragma once
// Lists the possible results of a loot table without rolling it, for screens that show rewards before players win them.
//
//     for (const PotentialLoot& loot : PreviewLoot(*quest->Rewards, context, {.Source = "daily_bonus"}))
//         Show(loot.ImageResourceId, loot.LowerRange, loot.UpperRange);
//
// Entries that can't be rolled for the context are left out. Entries with a preview proxy are represented by the proxy.
#include "core/localization/Translated.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/loot/Reward.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim {

// The description of experience is defined here because experience has no content that could supply it.
inline constexpr const char* cAboutExperience =
    Translatable("Earn experience to level up and gain access to more features.");

struct PotentialLoot {
    std::string FriendlyName, FriendlyDescription, ImageResourceId;
    int32_t LowerRange = 0, UpperRange = 0; // amounts; for global powerups, LowerRange is the duration in minutes
    int32_t Weight = 0;
    int32_t ProtoID = 0;
    std::string ProtoName; // only set for resources
    LootType lootType = LootType::None;
    std::string RealmColorHex = "#FFFFFFFF";
    int32_t Quality = 0;
    TimeSpan Time; // the duration of global powerups
};

// Combines all PotentialLoots of the same resource or type into a single line on the screen.
struct PotentialLootCombine {
    int32_t LowerRange = 0, UpperRange = 0;
    std::string ImageResourceId;
    int32_t ProtoID = 0;
    bool ShowQuantity = false;
};

using PreviewedEntries = Enumerable<RandomTablePreviewCursor<ProtoLootTableEntry>>;
std::vector<PotentialLoot> PreviewEntries(const PreviewedEntries& entries, const Express::Context& context,
                                          const RewardOptions& options);

// The only options that affect previews are Source and Multipliers.
template<class TContext>
std::vector<PotentialLoot> PreviewLoot(const Proto::LootTable<TContext>& table,
                                       const std::type_identity_t<Ref<TContext>>& context,
                                       const RewardOptions& options = {}) {
    return PreviewEntries(table.PreviewWithProxies(context), Express::ContextOf<TContext>(context), options);
}

} // namespace Brackwen::Sim
