#pragma once
// A reward as the screens show it: a resource, or experience. Its amount counts up, and when it is collected, it flies
// to its counter.
//
//     const auto chips = New<AwardItemModel>(chipsProto, 400, services);
//     chips->Aggregate(50);
//     chips->UpdateDisplayQuantity(1.8f);                  // counts from what it shows to 450
//     chips->Fly(LootVomitType::ChipsSplashSmall, [] { … });     // when the first piece has arrived
#include "features/MetaServices.h"
#include "game/resources/ProtoResource.h"
#include "screens/binding/Models.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

class AwardItemModel final : public NamedModelCollection, public IPerFrameDataModelUpdate, public IExplained {
public:
    using Resource = Ref<ProtoResource>;

    // If `proto` is null, the reward is experience.
    AwardItemModel(const Resource& proto, int32_t quantity, const MetaServices& services, bool isShowing = false);
    static void Describe(DescriptionOf<AwardItemModel>& type);

    bool IsXPLoot() const noexcept { return !Proto; }

    void Aggregate(int32_t quantity) { Quantity->Set(Quantity->Value() + quantity); }
    void UpdateDisplayQuantity(float seconds);             // counts to the quantity; immediately if 0
    void DisplayHalf() { Display(Quantity->Value() / 2); } // until a live event's boost doubles the amount
    void Fly(LootVomitType type, const std::function<void()>& arrived);

    void Update() override;
    TapTip Explain() const override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Resource Proto;

    Own<IntModel> Id;
    Own<StringModel> LootVomitId; // the target of its flight
    Own<LootVomitModel> LootVomitData;
    Own<StringModel> Name;
    Own<SpriteModel> Icon;
    Own<IntModel> Quantity;
    Own<BoolModel> ShowQuantity{true};
    Own<IntModel> DisplayQuantity; // counts towards the quantity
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

// Makes the HUD's counter for a resource, or for experience if `proto` is null, count up to what the player has. If
// `amount` is set, the counter only goes up by that amount.
void CreditHUD(UIActionRegistry& registry, const AwardItemModel::Resource& proto, float seconds,
               std::optional<int32_t> amount = {});

} // namespace Brackwen::Client
