#include "screens/binding/lists/ArrayBinders.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/ScrollView.h"

namespace Brackwen::Client {

void TemplateListBinder::Describe(DescriptionOf<TemplateListBinder>& type) {
    type.Base<RelativeListBinder>();
    type.Field("_parentTransform", &TemplateListBinder::_parentTransform);
    type.Field("_maxElements", &TemplateListBinder::_maxElements);
}
QZ_COMPONENT(ArrayTemplateBinder, TemplateListBinder, _template)
void ArrayTemplateAssetBinder::Describe(DescriptionOf<ArrayTemplateAssetBinder>& type) {
    type.Base<TemplateListBinder>();
    type.Constructor<>();
    type.Field("_fallbackTemplate", &ArrayTemplateAssetBinder::_fallbackTemplate);
    type.Field("_destroyTemplatesOnRefresh", &ArrayTemplateAssetBinder::_destroyTemplatesOnRefresh);
    type.Injects(&ArrayTemplateAssetBinder::_assetLoader);
}
QZ_COMPONENT(ScrollSnapBinder, ArrayTemplateBinder)
QZ_COMPONENT(ScrollSnapJumpToIndexBinder, SmartBinder<IntModel>)
QZ_COMPONENT(ArrayAssociationBinder, RelativeListBinder, _members, _forceActive)
QZ_COMPONENT(MilestoneGraphCellsRelativeListBinder, RelativeListBinder, milestonePositions)
using LengthTarget = ArrayLengthVisibilityBinder::LengthTarget;
QZ_RECORD(LengthTarget, ArrayLength, Target, Inverse)
QZ_COMPONENT(ArrayLengthVisibilityBinder, SmartBinder<ArrayModel>, LengthTargets)

int32_t TemplateListBinder::DataCount() const {
    const int32_t count = DataContext()->Count();
    return _maxElements < 0 ? count : std::min(_maxElements, count);
}

void TemplateListBinder::Populate() {
    // Drops objects that were destroyed elsewhere.
    std::erase_if(_instances, [](const Handle<SceneObject>& instance) { return !instance; });
    std::vector<int32_t> shown; // the indexes of the elements that have a template
    for (int32_t i = 0; i < DataCount(); ++i) {
        if (const Ref<SceneObject> rowTemplate = TemplateOf(i)) {
            if (shown.size() == _instances.size())
                _instances.emplace_back(rowTemplate->Instantiate(&ParentOfCopies()).Get());
            shown.push_back(i);
        } else {
            QzLogger::LogWarning(GetType().Name(), "There is no template for {0}.", KeyOf(i).GetFullKey().ToString());
        }
    }
    _activeInstances = static_cast<int32_t>(shown.size());
    for (size_t i = 0; const Handle<SceneObject>& instance : std::vector(_instances)) {
        const bool isNeeded = i < shown.size();
        if (isNeeded) BindElementTo(shown[i], *instance); // before activation, so that its old element is never visible
        if (instance->IsActiveSelf() != isNeeded) instance->SetActive(isNeeded);
        ++i;
    }
}

void ArrayTemplateBinder::SetInstancesBindingPermissions(bool isPermitted) const {
    for (int32_t i = 0; const Handle<SceneObject>& instance : std::vector(_instances)) {
        auto* container = instance ? instance->Get<RelativeBindingContainer>() : nullptr;
        if (container) container->SetBindingPermitted(isPermitted && i < _activeInstances);
        ++i;
    }
}

void ArrayTemplateBinder::Populate() {
    SetInstancesBindingPermissions(false);
    if (!_template) return;
    TemplateListBinder::Populate();
    SetInstancesBindingPermissions(true);
}

void ArrayTemplateAssetBinder::Clear() {
    if (!_destroyTemplatesOnRefresh) return;
    for (const Handle<SceneObject>& instance : std::exchange(_instances, {}))
        if (instance) GetWorld().Destroy(*instance);
}

Ref<SceneObject> ArrayTemplateAssetBinder::TemplateOf(int32_t element) const {
    const Ref<ModelBase> model = DataContext()->At(element);
    if (const auto asset = model.As<TemplateModel>())
        return _assetLoader->Load<SceneObject>(asset->ResourceIDModel->Value());
    if (const auto provider = model.As<ICellViewTemplateNameProvider>())
        return _assetLoader->Load<SceneObject>(provider->GetTemplateName());
    return _fallbackTemplate;
}

SceneObject& ScrollSnapBinder::ParentOfCopies() const {
    const auto* view = Owner().Get<ScrollView>();
    return !_parentTransform && view && view->_content ? *view->_content : ArrayTemplateBinder::ParentOfCopies();
}

void ScrollSnapJumpToIndexBinder::Apply() {
    if (auto* view = Owner().Get<ScrollView>()) view->GoToPage(DataContext()->Value());
}

// Also binds inactive objects, because the binder that activates them may be updated after this one.
void ArrayAssociationBinder::Populate() {
    const int32_t count = DataContext()->Count();
    for (int32_t i = 0; const Handle<SceneObject>& member : std::vector(_members)) {
        if (member && _forceActive) member->SetActive(true);
        if (member && i < count) BindElementTo(i, *member);
        ++i;
    }
}

void MilestoneGraphCellsRelativeListBinder::Populate() {
    for (size_t i = 0; const Ref<ModelBase>& element : ArrayModel::Elements(DataContext()->Items())) {
        const auto cell = element.As<IMilestoneCell>();
        const Vec2 position = milestonePositions.at(i++)->Place.position;
        if (cell) cell->OnSetMilestonePositions({position.x, position.y});
    }
}

void ArrayLengthVisibilityBinder::Apply() {
    const int32_t count = DataContext()->Count();
    for (const LengthTarget& each : std::vector(LengthTargets)) {
        if (!each.Target)
            QzLogger::LogWarning("VisibilityBinder",
                                 "A VisibilityBinder ({0}) does not have its target set. The VisibilityBinder should "
                                 "be placed on a parent of the target. {1}",
                                 DataKey.GetFullKey().ToString(), Owner().Name);
        SceneObject& target = each.Target ? *each.Target : Owner();
        const bool isShown = (count >= each.ArrayLength) != each.Inverse;
        if (target.IsActiveSelf() != isShown) target.SetActive(isShown);
    }
}

} // namespace Brackwen::Client
