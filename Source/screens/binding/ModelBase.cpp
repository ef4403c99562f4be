#include "screens/binding/ModelBase.h"

#include "core/logging/QzLogger.h"
#include "runtime/tasks/UnseenFailures.h"
#include "screens/binding/IDataProvidingService.h"

namespace Brackwen::Client {

void ModelBase::Describe(DescriptionOf<ModelBase>& type) { type.Base<DataProviderBase>(); }
void NamedModelCollection::Describe(DescriptionOf<NamedModelCollection>& type) { type.Base<ModelBase>(); }

void ModelBase::RequestDispatch() {
    if (const Ref<IDataProvidingService> service = OwningService()) service->RegisterDispatchChangeEvents(RefTo(this));
}

void ModelBase::OnPropertyChanged(const std::string& propertyName) {
    if (_dirtyProperties.Add(propertyName)) RequestDispatch();
    PropertyChangedImmediate.Raise(*this, propertyName);
}

void ModelBase::DispatchDeferredChangeEvents() {
    FirstFailure failure;
    failure.Try(
        [&] { _dirtyProperties.Deliver([&](const std::string& name) { PropertyChanged.Raise(*this, name); }); });
    failure.Try([&] {
        _dirtyContexts.Deliver([](const Ref<ActionContext>& context) { context->DispatchDeferredChangeEvents(); });
    });
    failure.Raise();
}

void ModelBase::OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                       const Ref<IDataProvidingService>& newService) {
    DataProviderBase::OnOwningServiceChanged(oldService, newService);
    if (!_dirtyProperties.IsEmpty() || !_dirtyContexts.IsEmpty()) RequestDispatch();
}

bool ModelBase::TryDefaultActionHandling(const std::string&, const ActionParams&) { return false; }

Ref<ActionContext> ModelBase::GetOrCreateContext(const std::string& action) {
    Ref<ActionContext>& context = _actionContexts[action];
    if (!context) {
        context = New<ActionContext>();
        context->ContextChanged.Add(WeakDelegate(this, &ModelBase::MarkContextAsDirty));
    }
    return context;
}

void ModelBase::SetActionContextValue(const std::string& action, ActionContextValue newValue) {
    GetOrCreateContext(action)->SetContext(newValue);
}

Ref<ActionContext> ModelBase::TryGetOwnActionContext(const std::string& action) {
    if (!_actionContexts.Contains(action)) {
        QzLogger::LogVerbose("ModelBase", "Adding default action context (Valid) to action named {0} in model", action);
        SetActionContextValue(action, ActionContextValue::Valid);
    }
    return GetOrCreateContext(action);
}

void ModelBase::CopyActionContextsFrom(const ModelBase& other) {
    if (&other == this) return;
    for (const auto& [action, context] : other._actionContexts) SetActionContextValue(action, context->Context());
}

void ModelBase::MarkContextAsDirty(const Ref<ActionContext>& dirtyContext) {
    _dirtyContexts.Add(dirtyContext);
    RequestDispatch();
}

void ModelBase::AddActionListener(const ActionListener& listener) {
    if (_actionListeners.Contains(listener))
        QzLogger::LogVerbose("ModelBase", "Action listener already added for model");
    else
        _actionListeners.Add(listener);
}

void ModelBase::RemoveActionListener(const ActionListener& listener) {
    if (!_actionListeners.Remove(listener))
        QzLogger::LogVerbose("ModelBase", "Trying to remove an action listener that wasn't found from model");
}

void ModelBase::NotifyActionListeners(const std::string& actionName, const ActionParams& params) {
    _actionListeners.ForEach([&](const ActionListener& listener) {
        try {
            listener(*this, actionName, params);
        } catch (...) {
            ReportUnseenFailure(std::current_exception());
        }
    });
}

} // namespace Brackwen::Client
