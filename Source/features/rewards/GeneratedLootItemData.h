#pragma once
// One reward that the player has got, as the screens of rewards show it.
//
//     for (const GeneratedLoot& loot : granted)
//         if (const auto item = GeneratedLootItemData::Create(loot, actions)) Rewards->Add(item);
//     item->LootVomitModel->Set(burst);                          // and it flies to the HUD
//
// PotentialLootItemData.h has the rewards that the player may get.
#include "features/TapTips.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class GeneratedLootItemData final : public NamedModelCollection, public IExplained {
public:
    struct Shown {
        int32_t Id = 0; // the id of the content object, or of the tip that explains the reward
        std::string Name = {}, Description = {}, Icon = {};
        int32_t Amount = 0;
        std::string FriendlyAmount = {};
        int32_t Level = 0, Quality = 0;
        bool IsTitle = false;                       // the name is shown instead of a picture
        std::string TipTitle = {}, TipMessage = {}; // in place of the name and the description
    };

    GeneratedLootItemData(const Shown& shown, const Ref<UIActionRegistry>& actions);
    static void Describe(DescriptionOf<GeneratedLootItemData>& type);

    // Returns null for rewards that no screen shows.
    static Ref<GeneratedLootItemData> Create(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                                             bool show = true);

    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    TapTip Explain() const override;

    GeneratedLoot Loot; // the loot from which it was made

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
