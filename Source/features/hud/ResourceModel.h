#pragma once
// A resource of the player, as screens show it: the amount and its maximum, the time until the next unit comes, and
// whether the amount covers a price. It is updated as soon as the player's amount changes.
//
//     const auto chips = New<ResourceModel>(services, player->Resources()->Chips(), 500);      // 500: a price
//     chips->Set(diamonds);                                       // shows another one, without a price
//     ResourceModel::AbbreviateNumber(12345)                      // "12.3k"
//     ResourceModel::AbbreviateRoundedNumber(25000)               // "25K"; 25100 stays "25,100"
#include "core/weak/WeakToken.h"
#include "features/MetaServices.h"
#include "features/TapTips.h"
#include "game/resources/Resource.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

// Opens the store that sells a resource. If the container has no such service, resources don't lead to a store.
class IResourceStores {
public:
    virtual ~IResourceStores() = default;
    virtual bool IsOpen() const = 0; // whether the player is in a store
    virtual bool Sells(const ProtoResource& resource) const = 0;
    virtual void Open(const ProtoResource& resource) = 0;
};

class ResourceModel final : public NamedModelCollection, public IExplained {
public:
    using Resource = Ref<Resource>;

    explicit ResourceModel(const Ref<Container>& services, const Resource& resource = {},
                           std::optional<int32_t> cost = {});
    static void Describe(DescriptionOf<ResourceModel>& type);

    static std::string AbbreviateNumber(int32_t num);
    static std::string AbbreviateRoundedNumber(int32_t num);

    const Resource& Value() const noexcept { return _value; }
    void Set(const Resource& resource, std::optional<int32_t> cost = {});
    void SetCostAmount(int32_t amount); // sets Cost and CostString, but doesn't compare the price with the amount
    void Update();                      // restarts the countdown to the next unit

    // "tap_tip_triggered" and "tap_tip_released" explain the resource, "open_store" leads to where it is sold.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    bool TryOpenStore();
    TapTip Explain() const override;

    Own<StringModel> AbbreviatedNumber{"0"};
    Own<BoundedNumberModel> Owned{0, 0, 0};
    Own<IntModel> Cost;
    Own<StringModel> CostString; // includes the picture of the resource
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
    Ref<TimerModel> Countdown; // until the next unit comes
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

    Resource _value; // may be null: then nothing is shown
    std::optional<int32_t> _cost;
    const Ref<WeakToken> _removalToken = New<WeakToken>();
};

} // namespace Brackwen::Client
