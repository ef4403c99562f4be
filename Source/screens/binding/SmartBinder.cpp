#include "screens/binding/SmartBinder.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void Bindable::Describe(DescriptionOf<Bindable>& type) { type.Base<Component>(); }

void Bindable::SetDataSource(const Ref<ModelBase>& model) {
    if (_model == model) return;
    const Ref<ModelBase> oldModel = std::exchange(_model, model);
    if (oldModel) RemoveEventFromDataContext(*oldModel);
    if (!model) return;
    OnDataContextSet();
    if (_model == model) model->PropertyChanged.Add(WeakDelegate(this, &Bindable::OnModelChanged));
}

void Bindable::PropertyChanged(const std::string&) { Apply(); }

void Bindable::RemoveEventFromDataContext(ModelBase& oldModel) {
    oldModel.PropertyChanged.Remove(WeakDelegate(this, &Bindable::OnModelChanged));
}

void Bindable::OnModelChanged(ModelBase& model, const std::string& propertyName) {
    if (&model == _model.Get()) PropertyChanged(propertyName); // another handler may have replaced the model
}

void SmartBinderBase::Describe(DescriptionOf<SmartBinderBase>& type) {
    type.Base<Bindable>();
    type.Field("DataKey", &SmartBinderBase::DataKey);
    type.InjectsIfThere(&SmartBinderBase::DataProviderService);
    type.Method("EnableBindings", &SmartBinderBase::EnableBindings);
}

void SmartBinderBase::Start() {
    Reorient();
    UpdateBinding();
}

void SmartBinderBase::Destroyed() {
    UnsubscribeFromContainers();
    Unbind();
}

void SmartBinderBase::SetBindingPermitted(bool isPermitted) {
    if (std::exchange(_isBindingPermitted, isPermitted) != isPermitted) UpdateBinding();
}

void SmartBinderBase::SetBindingEnabled(bool isEnabled) {
    _isBindingEnabled = isEnabled;
    UpdateBinding();
}

void SmartBinderBase::EnableBindings() {
    Reorient();
    SetBindingEnabled(true);
}

void SmartBinderBase::UpdateBinding() {
    if (IsBound() != CanBind()) {
        if (IsBound())
            Unbind();
        else
            Bind();
    }
}

void SmartBinderBase::Rebind() {
    if (!IsBound()) return;
    Unbind();
    UpdateBinding();
}

void SmartBinderBase::Bind() {
    if (!DataProviderService) {
        QzLogger::LogNormal("SmartBinder", "Unable to bind without a DataProvider. {0}", Owner().Name);
        return;
    }
    if (!_isOriented) Reorient();
    if (DataKey.Empty()) return;
    const Ref<ModelBase> model = FindModel(DataKey, WantedModelType());
    if (!model)
        QzLogger::LogNormal("SmartBinder", "Unable to bind to: {0} {1}", DataKey.GetFullKey().ToString(), Owner().Name);
    SetDataSource(model);
}

Ref<ModelBase> SmartBinderBase::FindModel(const DataKeyRoot& key, const Type& wanted) const {
    const Ref<IDataOwner> owner = _dataOwner.Lock();
    const Ref<ModelBase> ownModel = owner ? owner->FindOwnModel(key.GetFullKey(), wanted) : nullptr;
    return ownModel ? ownModel : DataProviderService->FindModel(key.GetFullKey(), wanted);
}

void SmartBinderBase::Reorient() {
    UnsubscribeFromContainers();
    _dataOwner = RefTo(Owner().GetAbove<IDataOwner>());
    for (const SceneObject* object = &Owner(); object; object = object->Parent())
        for (const auto& component : object->Components())
            if (const Ref<BindingContainer> container = component.As<BindingContainer>()) {
                _containers.push_back(container);
                _isBindingPermitted = _isBindingPermitted && container->IsBindingPermitted();
                container->BindingPermissionChanged.Add(
                    WeakDelegate(this, &SmartBinderBase::OnBindingPermissionChanged));
            }
    UpdateRelativeBindings();
    _isOriented = true;
}

void SmartBinderBase::UnsubscribeFromContainers() {
    for (const auto& each : std::exchange(_containers, {}))
        if (const Ref<BindingContainer> container = each.Lock())
            container->BindingPermissionChanged.Remove(
                WeakDelegate(this, &SmartBinderBase::OnBindingPermissionChanged));
    _relativeKeys.UnsubscribeFromContainers();
}

void SmartBinderBase::UpdateRelativeBindings() {
    const std::vector<DataKeyRoot*> keys = Keys();
    if (std::ranges::any_of(keys, &DataKeyRoot::IsRelative))
        _relativeKeys.Update(Owner(), WeakDelegate(this, &SmartBinderBase::OnRelativeKeyChanged));
    for (DataKeyRoot* key : keys) _relativeKeys.Complete(*key);
}

void SmartBinderBase::OnBindingPermissionChanged(bool isPermitted) {
    SetBindingPermitted(isPermitted && std::ranges::all_of(_containers, [](const WeakRef<BindingContainer>& each) {
                            const Ref<BindingContainer> container = each.Lock();
                            return !container || container->IsBindingPermitted();
                        }));
}

// Doesn't use Rebind(), because that would ignore binders that found no model for their old key.
void SmartBinderBase::OnRelativeKeyChanged(RelativeBindingContainer&) {
    UpdateRelativeBindings();
    Unbind();
    UpdateBinding();
}

} // namespace Brackwen::Client
