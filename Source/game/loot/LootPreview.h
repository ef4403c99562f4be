#pragma once
// Lists what a loot table could give, without a draw: for the screens that show rewards before players win them.
//
//     for (const PotentialLoot& loot : PreviewLoot(*quest->Rewards, context, {.Source = "daily_bonus"}))
//         Show(loot.ImageResourceId, loot.LowerRange, loot.UpperRange);
//
// Entries that can't be rolled for the context are left out; those with a preview proxy are shown as that proxy.
#include "core/localization/Translated.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/loot/Reward.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim {

// Experience has no content that could supply this text.
inline constexpr const char* cAboutExperience =
    Translatable("Earn experience to level up and gain access to more features.");

struct PotentialLoot {
    std::string FriendlyName, FriendlyDescription, ImageResourceId;
    int32_t LowerRange = 0, UpperRange = 0; // amounts, or the whole minutes of a global powerup
    int32_t Weight = 0;
    int32_t ProtoID = 0;
    std::string ProtoName; // for resources
    LootType lootType = LootType::None;
    std::string RealmColorHex = "#FFFFFFFF";
    int32_t Quality = 0;
    TimeSpan Time; // for global powerups
};

// One line on the screen for all PotentialLoots of the same resource or type.
struct PotentialLootCombine {
    int32_t LowerRange = 0, UpperRange = 0;
    std::string ImageResourceId;
    int32_t ProtoID = 0;
    bool ShowQuantity = false;
};

using PreviewedEntries = Enumerable<RandomTablePreviewCursor<ProtoLootTableEntry>>;
std::vector<PotentialLoot> PreviewEntries(const PreviewedEntries& entries, const Express::Context& context,
                                          const RewardOptions& options);

// Only the options that multiply resources have an effect here.
template<class TContext>
std::vector<PotentialLoot> PreviewLoot(const Proto::LootTable<TContext>& table,
                                       const std::type_identity_t<Ref<TContext>>& context,
                                       const RewardOptions& options = {}) {
    return PreviewEntries(table.PreviewWithProxies(context), Express::ContextOf<TContext>(context), options);
}

} // namespace Brackwen::Sim
