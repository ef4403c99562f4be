#include "screens/binding/binders/EffectBinders.h"

#include "core/injection/Container.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

void FTUETargetBinder::Describe(DescriptionOf<FTUETargetBinder>& type) {
    type.Base<SmartBinder<StringModel>>();
    type.Constructor<>();
    DescribeTarget(type);
}
void FlyoffBinderSource::Describe(DescriptionOf<FlyoffBinderSource>& type) {
    type.Base<SmartBinder<FlyoffModel>>();
    type.Constructor<>();
    type.Field("_instant", &FlyoffBinderSource::_instant);
    type.Field("_trackPosition", &FlyoffBinderSource::_trackPosition);
    type.InjectsIfThere(&FlyoffBinderSource::_flyoffs);
}
void LootVomitSource::Describe(DescriptionOf<LootVomitSource>& type) {
    type.Base<SmartBinder<LootVomitModel>>();
    type.Constructor<>();
    type.Injects(&LootVomitSource::_actionRegistry);
}

void FlyoffBinderSource::Apply() {
    const FlyoffData data = DataContext()->Data();
    if (!_flyoffs || data.IsEmpty()) return;
    if (_trackPosition)
        _flyoffs->FlyFrom(Owner().WorldPosition(), data, _instant);
    else
        _flyoffs->FlyFrom(Owner(), data, _instant);
}

// The element may be bound again, for instance because its list has changed. Rewards that were already claimed don't
// fly again.
void LootVomitSource::OnDataContextSet() {
    if (const auto data = DataContext()->Data(); data && !data->Claimed()) TriggerLootVomit(*Model(), {});
    Model()->PropertyChangedImmediate.Add(WeakDelegate(this, &LootVomitSource::TriggerLootVomit));
}

void LootVomitSource::RemoveEventFromDataContext(ModelBase& oldModel) {
    SmartBinder::RemoveEventFromDataContext(oldModel);
    oldModel.PropertyChangedImmediate.Remove(WeakDelegate(this, &LootVomitSource::TriggerLootVomit));
}

void LootVomitSource::TriggerLootVomit(ModelBase&, const std::string&) {
    const Ref<LootVomitData> data = DataContext()->Data();
    if (!data || data->TargetId.empty()) return;
    if (const auto* ui = Owner().GetAbove<UIManager>()) data->UICamera = ui->UICamera;
    data->OriginScreenPosition = ScreenPointOf(Owner(), data->UICamera.Get());
    _actionRegistry->TriggerAction("loot_vomit", data);
}

} // namespace Brackwen::Client
