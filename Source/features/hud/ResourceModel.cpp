#include "features/hud/ResourceModel.h"

#include "features/hud/ResourceDialogs.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ResourceModel, NamedModelCollection, AbbreviatedNumber, Owned, Cost, CostString, Max, Quality,
               SpriteIndex, Icon, Id, FriendlyName, FriendlyDescription, ValueOverMax, ValueOverCost, self, Fill,
               ShowFill, ShowMax, ShowCost, ShowCountdown, OwnedGreaterThanMax, CostLessThanOwned,
               CostLessThanEqualOwned, Countdown, CanOpenStore)

static constexpr int32_t cThousand = 1'000, cMillion = 1'000'000, cBillion = 1'000'000'000;

std::string ResourceModel::AbbreviateNumber(int32_t num) {
    const auto formatted = [&](const char* format, auto amount) { return Format(DeviceCulture(), format, amount); };
    if (num >= 10 * cMillion) return formatted("{0:#,0}m", num / cMillion);
    if (num >= cMillion) return formatted("{0:0.#}m", static_cast<float>(num) / cMillion);
    if (num >= 100 * cThousand) return formatted("{0:#,0}k", num / cThousand);
    if (num >= cThousand) return formatted("{0:0.#}k", static_cast<float>(num) / cThousand);
    return formatted("{0:#,0}", num);
}

std::string ResourceModel::AbbreviateRoundedNumber(int32_t num) {
    if (num != 0)
        for (const auto& [unit, letter] : {std::pair(cBillion, "B"), {cMillion, "M"}, {cThousand, "K"}})
            if (num % unit == 0) return Format(DeviceCulture(), "{0:#,0}", num / unit) + letter;
    return Format(DeviceCulture(), "{0:#,0}", num);
}

ResourceModel::ResourceModel(const Ref<Container>& services, const Resource& resource, std::optional<int32_t> cost)
    : _player(services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim()),
      _actions(services->Resolve<UIActionRegistry>()), _time(services->Resolve<ITimeProvider>()),
      _stores(services->TryResolve<IResourceStores>()) {
    self = New<ActionHandlingModel<WeakRef<ResourceModel>>>(_actions, WeakTo(this));
    Countdown = New<TimerModel>(_time);
    Show(resource, cost);
    if (!resource) return;
    CompareWithCost(cost.value_or(0));
    Id->Set("." + Id->Value()); // binders add a prefix: "Resource.stamina"
    CanOpenStore->Set(_stores && !_stores->IsOpen() && _stores->Sells(*resource->Proto()));
}

void ResourceModel::Set(const Resource& resource, std::optional<int32_t> cost) {
    if (resource == _value && cost == _cost) return;
    Show(resource, cost);
    if (cost)
        SetCostAmount(*cost);
    else
        CostString->Set("");
}

void ResourceModel::Show(const Resource& resource, std::optional<int32_t> cost) {
    _removalToken->Invoke();
    _value = resource;
    _cost = cost;
    const auto proto = resource ? resource->Proto() : New<ProtoResource>();
    const int32_t owned = resource ? resource->Current() : 0;
    AbbreviatedNumber->Set(AbbreviateNumber(owned));
    Owned->Min->SetUntyped(resource ? resource->Min() : 0);
    Owned->Max->SetUntyped(resource ? resource->Max() : 0);
    Owned->Current->SetUntyped(owned);
    Max->Set(resource ? resource->StackSoftLimit() : 0);
    Cost->Set(cost.value_or(0));
    ShowCost->Set(cost.has_value());
    Quality->Set(proto->Quality);
    SpriteIndex->Set(proto->SpriteIndex);
    Icon->Set(proto->Icon);
    Id->Set(resource ? resource->GetName() : "");
    FriendlyName->Set(TextOf(proto->FriendlyName));
    FriendlyDescription->Set(TextOf(proto->FriendlyDescription));
    ShowFill->Set(proto->ShouldShowFill);
    ShowMax->Set(proto->ShouldShowMax);
    OwnedGreaterThanMax->Set(Max->Value() < owned);
    CompareWithCost(resource ? cost : std::nullopt);
    ShowRatios();

    ShowCountdown->Set(resource && proto->ShouldShowCountdown && owned < resource->StackSoftLimit());
    Countdown->AutoUpdate = ShowCountdown->Value();
    Update();
    if (!resource) return;
    resource->OnChange().Add({this, &ResourceModel::SetValue}, _removalToken);
    resource->OnSoftLimitChanged().Add({this, &ResourceModel::SetMax}, _removalToken);
}

void ResourceModel::CompareWithCost(std::optional<int32_t> cost) {
    const int32_t owned = Owned->Current->AsInt();
    CostLessThanOwned->Set(cost && *cost < owned);
    CostLessThanEqualOwned->Set(cost && *cost <= owned);
}

void ResourceModel::ShowRatios() {
    const int32_t owned = Owned->Current->AsInt(), max = Max->Value();
    ValueOverMax->Set(Format("{0}/{1}", owned, max));
    ValueOverCost->Set(Format("{0}/{1}", owned, Cost->Value()));
    Fill->Set(max >= 1 ? static_cast<float>(owned) / static_cast<float>(max) : 0);
}

void ResourceModel::SetCostAmount(int32_t amount) {
    _cost = amount;
    Cost->Set(amount);
    const std::string formatted = Format(DeviceCulture(), "{0:N0}", amount);
    CostString->Set(_value ? Format("<sprite={0}> {1}", SpriteIndex->Value(), formatted) : formatted);
}

void ResourceModel::SetValue(int32_t value) {
    AbbreviatedNumber->Set(AbbreviateNumber(value));
    Owned->Current->SetUntyped(value);
    OwnedGreaterThanMax->Set(Max->Value() < value);
    CompareWithCost(Cost->Value());
    ShowRatios();
}

void ResourceModel::SetMax(int32_t max) {
    Max->Set(max);
    OwnedGreaterThanMax->Set(max < Owned->Current->AsInt());
    ShowRatios();
}

void ResourceModel::Update() {
    if (!ShowCountdown->Value()) return;
    const DateTime now = _time->CoordinatedNow();
    Countdown->Set(now, now + _player->TimeTillNextResource(_value->Proto()).ToTimeSpan());
}

bool ResourceModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return ShowOrHideTapTip(*this, *_actions, actionName, params) || (actionName == "open_store" && TryOpenStore()) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

TapTip ResourceModel::CreateTapTip() const {
    const auto intent = New<ResourceTapTipIntent>();
    intent->ModelData = RefTo(this);
    return {{&TypeOf<ResourceTapTipDataProvider>(), intent}};
}

bool ResourceModel::TryOpenStore() {
    if (!_value || !_stores || !_stores->Sells(*_value->Proto())) return false;
    _stores->Open(*_value->Proto());
    return true;
}

} // namespace Brackwen::Client
