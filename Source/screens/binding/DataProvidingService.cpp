#include "screens/binding/DataProvidingService.h"

#include "core/logging/QzLogger.h"
#include "screens/binding/FirstFailure.h"
#include "screens/binding/ModelBase.h"
#include "screens/ui/actions/UIActionRegistry.h"

#include <ranges>

namespace Brackwen::Client {

void DataProvidingService::Describe(DescriptionOf<DataProvidingService>& type) {
    type.Base<Object>().Implements<IDataProvidingService>();
    type.Constructor<>();
}

Ref<IDataProvidingService> DataProvidingService::OwningService() const {
    return RefTo(const_cast<DataProvidingService*>(this));
}
void DataProvidingService::SetOwningService(const Ref<IDataProvidingService>&) {
    throw InvalidOperationException("Root DataProvidingService can't have an OwningService set");
}
void DataProvidingService::DispatchDeferredChangeEvents() {
    throw NotSupportedException("The DataProvidingService delivers changes in Update().");
}

Ref<ModelBase> DataProvidingService::FindModel(DataKeyPath key, const Type& wanted) {
    for (const Ref<IDataProvider>& provider : _dataProviders | std::views::reverse)
        if (Ref<ModelBase> model = provider->FindModel(key, wanted)) return model;
    return nullptr;
}

bool DataProvidingService::HandleDataAction(DataKeyPath key, const std::string& actionName,
                                            const ActionParams& params) {
    const std::vector<Ref<IDataProvider>> providers = _dataProviders; // a copy, because the action may change the list
    for (const Ref<IDataProvider>& provider : providers | std::views::reverse)
        if (provider->HandleDataAction(key, actionName, params)) return true;
    QzLogger::LogVerbose("DataProvidingService", "Action \"{0}\" went unhandled for key \"{1}\"", actionName,
                         TextOfPath(key));
    return false;
}

Ref<ActionContext> DataProvidingService::TryGetActionContext(DataKeyPath key, const std::string& actionName) {
    for (const Ref<IDataProvider>& provider : _dataProviders | std::views::reverse)
        if (Ref<ActionContext> context = provider->TryGetActionContext(key, actionName)) return context;
    QzLogger::LogWarning("DataProvidingService", "Unable to find action context for action \"{0}\" with key \"{1}\"",
                         actionName, TextOfPath(key));
    return nullptr;
}

std::vector<Ref<ModelBase>> DataProvidingService::GetAllModels() {
    std::vector<Ref<ModelBase>> models;
    for (const Ref<IDataProvider>& provider : _dataProviders)
        for (Ref<ModelBase>& model : provider->GetAllModels()) models.push_back(std::move(model));
    return models;
}

void DataProvidingService::HandleAction(UIActionRegistry& actionRegistry, const std::string& actionName,
                                        const ActionParams& actionParams) {
    actionRegistry.TriggerAction(actionName, actionParams.empty() ? Value() : ReplaceKeys(*this, actionParams));
}

void DataProvidingService::AddDataProvider(const Ref<IDataProvider>& provider) {
    _dataProviders.push_back(provider);
    provider->SetOwningService(RefTo(this));
    if (const auto base = provider.As<DataProviderBase>()) base->OnAdd();
    if (const auto handler = provider.As<IBackHandler>())
        AddActiveBackHandler(provider.AsObject()->ToString(), handler);
}

void DataProvidingService::RemoveDataProvider(const Ref<IDataProvider>& provider) {
    const Ref<IDataProvider> removed = provider; // a copy, because `provider` may refer to an element of the list
    if (const auto handler = removed.As<IBackHandler>()) {
        // Another provider of the same class may have replaced it as the handler.
        const std::string key = removed.AsObject()->ToString();
        if (const auto* active = _activeBackHandlers.Find(key); active && *active == handler)
            RemoveActiveBackHandler(key);
    }
    if (const auto base = removed.As<DataProviderBase>()) {
        base->SetOwningService(nullptr);
        base->OnRemove();
    }
    const auto found = std::find(_dataProviders.begin(), _dataProviders.end(), removed);
    if (found != _dataProviders.end()) _dataProviders.erase(found);
}

bool DataProvidingService::HasDataProvider(const Ref<IDataProvider>& provider) const {
    return std::find(_dataProviders.begin(), _dataProviders.end(), provider) != _dataProviders.end();
}

Ref<IDataProvider> DataProvidingService::GetDataProvider(const Type& type) const {
    for (const Ref<IDataProvider>& provider : _dataProviders)
        if (&provider.AsObject()->GetType() == &type) return provider;
    return nullptr;
}

void DataProvidingService::RegisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) {
    _perFrameUpdates.Add(updated);
}
void DataProvidingService::UnregisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) {
    _perFrameUpdates.Remove(updated);
}
void DataProvidingService::RegisterDispatchChangeEvents(const Ref<IDataProvider>& provider) {
    _changedProviders.Add(provider);
}

const Dictionary<std::string, WeakRef<IBackHandler>>& DataProvidingService::GetActiveBackHandlers() {
    _activeBackHandlers.RemoveWhere([](const auto& entry) { return !entry.second.IsAlive(); });
    return _activeBackHandlers;
}

void DataProvidingService::AddActiveBackHandler(const std::string& backHandlerKey,
                                                const Ref<IBackHandler>& backHandler) {
    _activeBackHandlers.Remove(backHandlerKey);
    _activeBackHandlers.Add(backHandlerKey, backHandler);
}
void DataProvidingService::RemoveActiveBackHandler(const std::string& backHandlerKey) {
    _activeBackHandlers.Remove(backHandlerKey);
}

void DataProvidingService::Update() {
    FirstFailure failure;
    _perFrameUpdates.RemoveWhere([](const auto& updated) { return !updated.IsAlive(); });
    const std::vector<WeakRef<IPerFrameDataModelUpdate>> updates(_perFrameUpdates.begin(), _perFrameUpdates.end());
    for (const auto& each : updates)
        if (const Ref<IPerFrameDataModelUpdate> updated = each.Lock()) failure.Try([&] { updated->Update(); });

    const HashSet<WeakRef<IDataProvider>> changed = std::exchange(_changedProviders, {});
    for (const WeakRef<IDataProvider>& each : changed)
        if (const Ref<IDataProvider> provider = each.Lock())
            failure.Try([&] { provider->DispatchDeferredChangeEvents(); });
    failure.Raise();
}

} // namespace Brackwen::Client
