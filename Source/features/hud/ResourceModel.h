#pragma once
// The data of one of the player's resources: the amount and its maximum, the time until the next refill, and whether
// the amount covers a price. The model is updated as soon as the player's amount changes.
//
//     const auto chips = New<ResourceModel>(services, player->Resources()->Chips(), 500);      // 500 is the price
//     chips->Set(diamonds);                                       // shows another resource, without a price
//     ResourceModel::AbbreviateNumber(12345)                      // "12.3k"
//     ResourceModel::AbbreviateRoundedNumber(25000)               // "25K"; 25100 stays "25,100"
#include "core/weak/WeakToken.h"
#include "features/MetaServices.h"
#include "features/TapTips.h"
#include "game/resources/Resource.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Opens the store that sells a resource. If the container doesn't have this service, resources don't link to a store.
class IResourceStores {
public:
    virtual ~IResourceStores() = default;
    virtual bool IsOpen() const = 0; // whether the player is in a store
    virtual bool Sells(const ProtoResource& resource) const = 0;
    virtual void Open(const ProtoResource& resource) = 0;
};

class ResourceModel final : public NamedModelCollection, public IHasTapTip {
public:
    using Resource = Ref<Resource>;

    explicit ResourceModel(const Ref<Container>& services, const Resource& resource = {},
                           std::optional<int32_t> cost = {});
    static void Describe(DescriptionOf<ResourceModel>& type);

    static std::string AbbreviateNumber(int32_t num);
    static std::string AbbreviateRoundedNumber(int32_t num);

    const Resource& Value() const noexcept { return _value; }
    void Set(const Resource& resource, std::optional<int32_t> cost = {});
    void SetCostAmount(int32_t amount); // updates Cost and CostString, but not the comparisons with the player's amount
    void Update();                      // restarts the countdown to the next refill

    // "tap_tip_triggered" and "tap_tip_released" show and hide an explanation of the resource. "open_store" opens the
    // store that sells it.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    bool TryOpenStore();
    TapTip CreateTapTip() const override;

    Own<StringModel> AbbreviatedNumber{"0"};
    Own<BoundedNumberModel> Owned{0, 0, 0};
    Own<IntModel> Cost;
    Own<StringModel> CostString; // includes the resource's icon
    Own<IntModel> Max;           // timed refills stop at this amount
    Own<IntModel> Quality, SpriteIndex;
    Own<SpriteModel> Icon;
    Own<StringModel> Id;
    Own<StringModel> FriendlyName, FriendlyDescription;
    Own<StringModel> ValueOverMax, ValueOverCost;          // "20/50"
    Ref<ActionHandlingModel<WeakRef<ResourceModel>>> self; // triggers actions with this model as their parameter
    Own<FloatModel> Fill;
    Own<BoolModel> ShowFill, ShowMax, ShowCost, ShowCountdown;
    Own<BoolModel> OwnedGreaterThanMax, CostLessThanOwned, CostLessThanEqualOwned;
    Ref<TimerModel> Countdown; // time until the next refill
    Own<BoolModel> CanOpenStore;

private:
    void Show(const Resource& resource, std::optional<int32_t> cost);
    void CompareWithCost(std::optional<int32_t> cost);
    void SetValue(int32_t value);
    void SetMax(int32_t max);
    void ShowRatios();

    const Ref<MetaSimulation> _player;
    const Ref<UIActionRegistry> _actions;
    const Ref<ITimeProvider> _time;
    const Ref<IResourceStores> _stores; // may be null

    Resource _value; // null if no resource is shown
    std::optional<int32_t> _cost;
    const Ref<WeakToken> _removalToken = New<WeakToken>();
};

} // namespace Brackwen::Client
