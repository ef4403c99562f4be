#pragma once
// Display data for a reward that the player may receive, for quests, offers and previews.
//
//     for (const PotentialLoot& loot : PreviewLoot(*quest->Rewards, context))
//         Rewards->Add(New<PotentialLootItemData>(actions, index++, loot));
//     PotentialLootItemData::SetQuantityString(1000, 2500)                       // "1,000 - 2,500"
//
// See GeneratedLootItemData.h for rewards that the player has received.
#include "features/TapTips.h"
#include "game/loot/LootPreview.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Additional display data for a reward, provided by the list that shows it.
struct LootDisplay {
    int32_t ParentID = 0;
    std::string DropChance = {};
    WeakRef<ModelBase> Offered = {}; // the shop item that contains this reward
    bool ShowClaimLabel = false, IsShowing = true;
    bool FromStore = false;            // shows 25,000 chips as "25K"
    bool HidesUncertainAmount = false; // hides amounts that may be 0, such as "0 - 50"
    bool NamesTitle = false;           // shows the name of a player's title instead of an image
};

class PotentialLootItemData final : public NamedModelCollection, public IHasTapTip {
public:
    using Actions = Ref<UIActionRegistry>;

    PotentialLootItemData(const Actions& actions, int32_t index, const Sim::PotentialLoot& loot,
                          const LootDisplay& display = {});
    PotentialLootItemData(const Actions& actions, const PotentialLootCombine& loot);
    PotentialLootItemData(const Actions& actions, int32_t protoId, const std::string& imageResourceId,
                          int32_t lowerRange, int32_t upperRange, const std::string& friendlyName,
                          const std::string& friendlyDescription);
    static void Describe(DescriptionOf<PotentialLootItemData>& type);

    // Returns a string such as "5", or "5 - 10" if `higher` exceeds `lower`.
    static std::string SetQuantityString(int32_t lower, int32_t higher);
    static std::string SetQuantityStringWithAbbreviate(int32_t lower, int32_t higher);
    static std::string SetQuantityStringIfRoundedWithAbbreviate(int32_t lower, int32_t higher);
    // Returns a string such as "12.5%". It is empty if `totalWeight` is 0, for example because all rewards are given
    // together.
    static std::string GetDropChance(int32_t weight, int32_t totalWeight);
    static int32_t TotalWeight(const std::vector<Sim::PotentialLoot>& loot);

    // "preview_prizebox_loot" previews the contents of a prize box in an offer.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip CreateTapTip() const override;

    const int32_t ProtoID;
    const std::optional<Sim::PotentialLoot> PotentialLoot; // the loot that the item was created from

    Own<StringModel> friendlyName, friendlyDescription;
    Own<SpriteModel> imageResourceId;
    Own<IntModel> lowerRange, upperRange;
    Own<StringModel> quantity;
    Own<BoolModel> isGear, showQuantity;
    Own<BoolModel> isTitle; // shows the name instead of an image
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
