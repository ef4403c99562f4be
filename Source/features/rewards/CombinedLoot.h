#pragma once
// Combines rewards into fewer lines, for stores, offers and previews.
//
//     for (const PotentialLootCombine& line : CombineLoot(loot, services)) Lines->Add(New<PotentialLootItemData>(actions, line));
//     ShowLootLayout(*this, Items->Count(), Bonus->Count(), Lines->Count());   // sets "IsSingleItem" and similar flags
//
// For potential rewards, CombineLoot returns one line for each resource and one for each other type of reward. For
// rewards that the player has won, it adds up the amounts of equal rewards.
#include "features/MetaServices.h"
#include "game/loot/LootPreview.h"

namespace Brackwen::Client {

std::vector<PotentialLootCombine> CombineLoot(const std::vector<Sim::PotentialLoot>& loot,
                                              const MetaServices& services);

std::vector<GeneratedLoot> CombineLoot(const std::vector<GeneratedLoot>& won);

// Returns the image of a resource's prize box, or an empty string if there is none.
std::string BoxPictureOf(int32_t resource);

template<class TModels> void ShowLootLayout(TModels& shown, int32_t items, int32_t bonus, int32_t combined) {
    shown.IsSingleItem->Set(items == 1 && bonus == 0);
    shown.IsMultiItem->Set(items > 1 && bonus == 0);
    shown.IsTwoItemBonus->Set(combined == 2 && bonus > 0);
    shown.IsThreeItemBonus->Set(combined == 3 && bonus > 0);
    shown.IsSomeItemBonus->Set(shown.IsTwoItemBonus->Value() || shown.IsThreeItemBonus->Value());
    shown.IsMultiItemBonus->Set(bonus > 0 && items > 0 && !shown.IsSomeItemBonus->Value());
}

} // namespace Brackwen::Client
