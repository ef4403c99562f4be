#pragma once
// The display model of a reward: a resource or experience. The amount counts up, and the reward flies to its HUD
// counter when it is collected.
//
//     const auto chips = New<AwardItemModel>(chipsProto, 400, services);
//     chips->Aggregate(50);
//     chips->UpdateDisplayQuantity(1.8f);                  // counts from the shown amount to 450
//     chips->Fly(LootVomitType::ChipsSplashSmall, [] { … });     // called when the first chip arrives
#include "features/MetaServices.h"
#include "game/resources/ProtoResource.h"
#include "screens/binding/Models.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class AwardItemModel final : public NamedModelCollection, public IPerFrameDataModelUpdate, public IHasTapTip {
public:
    using Resource = Ref<ProtoResource>;

    // If `proto` is null, the reward is experience.
    AwardItemModel(const Resource& proto, int32_t quantity, const MetaServices& services, bool isShowing = false);
    static void Describe(DescriptionOf<AwardItemModel>& type);

    bool IsXPLoot() const noexcept { return !Proto; }

    void Aggregate(int32_t quantity) { Quantity->Set(Quantity->Value() + quantity); }
    void UpdateDisplayQuantity(float seconds); // counts up to the quantity, or shows it immediately if `seconds` is 0
    void DisplayHalf() { Display(Quantity->Value() / 2); } // for amounts that a live event's boost will double
    void Fly(LootVomitType type, const std::function<void()>& arrived);

    void Update() override;
    TapTip CreateTapTip() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Resource Proto;

    Own<IntModel> Id;
    Own<StringModel> LootVomitId; // id of the target to which the reward flies
    Own<LootVomitModel> LootVomitData;
    Own<StringModel> Name;
    Own<SpriteModel> Icon;
    Own<IntModel> Quantity;
    Own<BoolModel> ShowQuantity{true};
    Own<IntModel> DisplayQuantity; // the displayed amount; counts up to Quantity
    Own<StringModel> DisplayQuantityString{"0"};
    Own<BoolModel> IsShowing, Boosted, Centered;

private:
    void Display(int32_t amount);
    void EndCount();

    struct Count {
        TimeSpan start, duration;
        int32_t from, to;
    };
    std::optional<Count> _count;
    const MetaServices _services;
};

// Makes the HUD counter of a resource count up to the player's current amount, or by `amount` if it is set. If `proto`
// is null, the counter for experience is used.
void CreditHUD(UIActionRegistry& registry, const AwardItemModel::Resource& proto, float seconds,
               std::optional<int32_t> amount = {});

} // namespace Brackwen::Client
