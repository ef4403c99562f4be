#pragma once
// Display data for a reward that the player has received.
//
//     for (const GeneratedLoot& loot : granted)
//         if (const auto item = GeneratedLootItemData::Create(loot, actions)) Rewards->Add(item);
//     item->LootVomitModel->Set(burst);                          // makes the reward fly to the HUD
//
// See PotentialLootItemData.h for rewards that the player may receive.
#include "features/TapTips.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class GeneratedLootItemData final : public NamedModelCollection, public IHasTapTip {
public:
    struct Details {
        int32_t Id = 0; // the id of the content object, or of the tip that explains the reward
        std::string Name = {}, Description = {}, Icon = {};
        int32_t Amount = 0;
        std::string FriendlyAmount = {};
        int32_t Level = 0, Quality = 0;
        bool IsTitle = false;                       // shows the name instead of an image
        std::string TipTitle = {}, TipMessage = {}; // override the name and description in the tap tip
    };

    GeneratedLootItemData(const Details& shown, const Ref<UIActionRegistry>& actions);
    static void Describe(DescriptionOf<GeneratedLootItemData>& type);

    // Returns null for rewards that aren't shown to the player.
    static Ref<GeneratedLootItemData> Create(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                                             bool show = true);

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip CreateTapTip() const override;

    GeneratedLoot Loot; // the loot that the item was created from

    Own<IntModel> Id;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<SpriteModel> Icon;
    Own<IntModel> Amount;
    Own<StringModel> FriendlyAmount;
    Own<BoolModel> IsTitle;
    Own<IntModel> QualityInt, Level;
    Own<ColorModel> RealmColor;
    Own<BoolModel> Show{true};
    Own<Client::LootVomitModel> LootVomitModel;

private:
    const std::string _tipTitle, _tipMessage;
    const Ref<UIActionRegistry> _actions;
};

} // namespace Brackwen::Client
