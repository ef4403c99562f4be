#pragma once
// One reward that the player may get, as quests, offers and previews show it.
//
//     for (const PotentialLoot& loot : PreviewLoot(*quest->Rewards, context))
//         Rewards->Add(New<PotentialLootItemData>(actions, index++, loot));
//     PotentialLootItemData::SetQuantityString(1000, 2500)                       // "1,000 - 2,500"
//
// GeneratedLootItemData.h has the rewards that the player has received.
#include "features/TapTips.h"
#include "game/loot/LootPreview.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Additional data on a reward, from the list that shows it.
struct LootDisplay {
    int32_t ParentID = 0;
    std::string DropChance = {};
    WeakRef<ModelBase> Offered = {}; // the shop item that contains this reward
    bool ShowClaimLabel = false, IsShowing = true;
    bool FromStore = false;            // shows 25,000 chips as "25K"
    bool HidesUncertainAmount = false; // hides amounts that may be 0, such as "0 - 50"
    bool NamesTitle = false;           // shows a player's title by its name, not by a picture
};

class PotentialLootItemData final : public NamedModelCollection, public IExplained {
public:
    using Actions = Ref<UIActionRegistry>;

    PotentialLootItemData(const Actions& actions, int32_t index, const Sim::PotentialLoot& loot,
                          const LootDisplay& display = {});
    PotentialLootItemData(const Actions& actions, const PotentialLootCombine& loot);
    PotentialLootItemData(const Actions& actions, int32_t protoId, const std::string& imageResourceId,
                          int32_t lowerRange, int32_t upperRange, const std::string& friendlyName,
                          const std::string& friendlyDescription);
    static void Describe(DescriptionOf<PotentialLootItemData>& type);

    // "5", or "5 - 10" if the second is higher.
    static std::string SetQuantityString(int32_t lower, int32_t higher);
    static std::string SetQuantityStringWithAbbreviate(int32_t lower, int32_t higher);
    static std::string SetQuantityStringIfRoundedWithAbbreviate(int32_t lower, int32_t higher);
    // "12.5%"; empty if there is no total weight, for instance because all rewards are given together.
    static std::string GetDropChance(int32_t weight, int32_t totalWeight);
    static int32_t TotalWeight(const std::vector<Sim::PotentialLoot>& loot);

    // "preview_prizebox_loot" lets the player look into a box of an offer.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip Explain() const override;

    const int32_t ProtoID;
    const std::optional<Sim::PotentialLoot> PotentialLoot; // the loot from which it was made

    Own<StringModel> friendlyName, friendlyDescription;
    Own<SpriteModel> imageResourceId;
    Own<IntModel> lowerRange, upperRange;
    Own<StringModel> quantity;
    Own<BoolModel> isGear, showQuantity;
    Own<BoolModel> isTitle; // the name is shown instead of a picture
    Own<BoolModel> ShowClaimLabel;
    Own<ColorModel> RealmColor;
    Own<IntModel> _quality, IndexModel;
    Own<StringModel> UniqueId, DropChance;
    Own<BoolModel> IsOfferedBox;
    Own<BoolModel> IsShowing{true};
    Own<Client::LootVomitModel> LootVomitModel;

private:
    const Actions _actions;
    const WeakRef<ModelBase> _offered;
};

} // namespace Brackwen::Client
