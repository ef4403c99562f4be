#include "screens/ui/scroll/KestruneBinders.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/ui/scroll/ContinuousScrollerController.h"

namespace Brackwen::Client {

QZ_COMPONENT(KestruneBinder, SmartBinder<ArrayModel>, ClearOnDisable, OnPopulateComplete)
QZ_COMPONENT(KestruneJumpToIndexBinder, SmartBinder<IntModel>, ScrollerOffset)
QZ_COMPONENT(VerticalScrollingBinder, SmartBinder<PrimitiveModel>, ScrollRect, Inverse)
QZ_COMPONENT(ContinuousScrollerTargetBinder, SmartBinder<BoolModel>)

void KestruneDataModel::Describe(DescriptionOf<KestruneDataModel>& type) { type.Base<ModelBase>(); }

void KestruneCellViewBinder::Describe(DescriptionOf<KestruneCellViewBinder>& type) {
    type.Base<SmartBinder<ArrayModel>>();
    type.Constructor<>();
    type.Field("OnPopulateComplete", &KestruneCellViewBinder::OnPopulateComplete);
    type.Injects(&KestruneCellViewBinder::_assetLoader);
}

void KestruneJumptoElementBinder::Describe(DescriptionOf<KestruneJumptoElementBinder>& type) {
    type.Base<SmartBinder<KestruneDataModel>>();
    type.Constructor<>();
    type.Field("_kestrune", &KestruneJumptoElementBinder::_kestrune);
    type.Injects(&KestruneJumptoElementBinder::_uiActionRegistry);
}

// Keeps the list's position, and the cells of elements that stay visible.
void KestruneBinder::Apply() {
    if (auto* controller = Owner().Get<ScrollerController>()) {
        controller->DataArray = DataContext();
        controller->DataKey = DataKey;
        controller->Scroller->ReloadData(true);
    }
    Invoke(OnPopulateComplete);
}

void KestruneBinder::Disabled() {
    const auto* controller = ClearOnDisable ? Owner().Get<ScrollerController>() : nullptr;
    if (controller && controller->Scroller) controller->Scroller->ClearAll();
}

void KestruneCellViewBinder::OnDataContextSet() {
    if (auto* controller = Owner().Get<ScrollerController>()) controller->CellViewTemplates.clear();
    for (const Ref<ModelBase>& element : DataContext()->Items()) {
        const auto model = element.As<AssetModel<SceneObject>>();
        if (!model) continue;
        if (model->Asset()) {
            AssetUpdated(*model);
        } else {
            model->AssetUpdated.Add(WeakDelegate(this, &KestruneCellViewBinder::AssetUpdated));
            model->SetAssetLoader(_assetLoader, false);
        }
    }
}

void KestruneCellViewBinder::AssetUpdated(AnyAssetModel& model) {
    const Ref<SceneObject> loaded = RefTo(&model).Cast<AssetModel<SceneObject>>()->Asset();
    if (!loaded) return;
    model.AssetUpdated.Remove(WeakDelegate(this, &KestruneCellViewBinder::AssetUpdated));
    auto* controller = Owner().Get<ScrollerController>();
    if (!controller) return;
    KestruneCellView::Of(*loaded).cellIdentifier = model.ResourceIDModel->Value();
    controller->CellViewTemplates.push_back(loaded);
    controller->Scroller->ReloadData();
}

void KestruneCellViewBinder::RemoveEventFromDataContext(ModelBase& previousModel) {
    SmartBinder::RemoveEventFromDataContext(previousModel);
    for (const Ref<ModelBase>& element : static_cast<ArrayModel&>(previousModel).Items())
        if (const auto model = element.As<AnyAssetModel>())
            model->AssetUpdated.Remove(WeakDelegate(this, &KestruneCellViewBinder::AssetUpdated));
}

void KestruneJumpToIndexBinder::Apply() {
    auto* list = Owner().Get<Kestrune>();
    if (!list) return;
    const int32_t index = DataContext()->Value();
    QzLogger::LogNormal("KestruneJumpToIndexBinder", "index value: {0}", index);
    list->JumpToDataIndex(index, ScrollerOffset, 0, true, TweenType::immediate, 0);
}

std::string KestruneData::ToString() const {
    return Format("DataIndex: {0} TWeenType: {1}", DataIndex, Value(TweenType));
}

void KestruneJumptoElementBinder::Apply() {
    const std::optional<KestruneData>& request = DataContext()->Data();
    if (!request || !_kestrune) return;
    std::function<void()> finish;
    if (!request->JumpFinishAction.empty())
        finish = [registry = _uiActionRegistry, action = request->JumpFinishAction] {
            registry->TriggerAction(action);
        };
    _kestrune->JumpToDataIndex(request->DataIndex, request->ScrollOffset, request->CellOffset, request->UserSpace,
                               request->TweenType, request->Duration, finish);
}

void VerticalScrollingBinder::Apply() {
    if (ScrollRect) {
        ScrollRect->_vertical = DataContext()->AsBool() != Inverse;
        return;
    }
    QzLogger::LogError("VerticalScrollingBinder",
                       "A VerticalScrollingBinder ({0}) does not have its target set. The VerticalScrollingBinder "
                       "should be placed on a parent of the target.  GameObject: {1}",
                       DataKey.GetFullKey().ToString(), Owner().Name);
}

void ContinuousScrollerTargetBinder::Apply() {
    auto* scroller = Owner().GetAbove<ContinuousScrollerController>();
    if (!scroller || !DataContext()->Value()) return;
    scroller->RequestCentering(Owner());
    DataContext()->Set(false);
}

} // namespace Brackwen::Client
