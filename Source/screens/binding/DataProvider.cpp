#include "screens/binding/DataProvider.h"

#include "core/logging/QzLogger.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/ModelBase.h"

namespace Brackwen::Client {

void DataProviderBase::Describe(DescriptionOf<DataProviderBase>& type) {
    type.Base<Object>().Implements<IDataProvider>();
}
void BrackwenDataProviderBase::Describe(DescriptionOf<BrackwenDataProviderBase>& type) {
    type.Base<DataProviderBase>();
}

Ref<IDataProvidingService> DataProviderBase::OwningService() const { return _owningService.Lock(); }

void DataProviderBase::SetOwningService(const Ref<IDataProvidingService>& service) {
    const Ref<IDataProvidingService> old = OwningService();
    if (old == service) return;
    _owningService = service;
    OnOwningServiceChanged(old, service);
}

void DataProviderBase::OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                              const Ref<IDataProvidingService>& newService) {
    if (const auto updated = RefTo(this).As<IPerFrameDataModelUpdate>()) {
        if (oldService) oldService->UnregisterForPerFrameUpdates(updated);
        if (newService) newService->RegisterForPerFrameUpdates(updated);
    }
    for (const Ref<ModelBase>& model : GetAllModels()) model->SetOwningService(newService);
}

Dictionary<std::string, Ref<ModelBase>>& DataProviderBase::Models() {
    if (!_hasModelData) AddModelData();
    return _namedModels;
}

void DataProviderBase::AddModelData() {
    _hasModelData = true;
    const Type& modelType = TypeOf<ModelBase>();
    if (!GetType().IsA(TypeOf<DataProviderBase>()))
        throw InvalidOperationException("The screen finds no model of " + GetType().FullName() +
                                        ": the class must name them, with QZ_SCREEN_DATA(…) in its .cpp file.");
    for (const Type* type = &GetType(); type; type = type->Base())
        for (const Field& field : type->Fields())
            if (field.storage->hold == Hold::ByRef && field.GetType().IsA(modelType) &&
                GetType().FindField(field.name) == &field)
                ReplaceModel(field.name, field.Read(*this).As<Ref<ModelBase>>());
}

void DataProviderBase::ReplaceModel(const std::string& name, const Ref<ModelBase>& model) {
    if (const Ref<ModelBase>* known = _namedModels.Find(name)) {
        if (*known == model) return;
        RemoveModel(name);
    }
    AddModel(name, model);
}

void DataProviderBase::AddModel(const std::string& nameKey, const Ref<ModelBase>& model) {
    if (!_namedModels.TryAdd(nameKey, model)) {
        QzLogger::LogVerbose("DataProviderBase", "Data provider already contains child named \"{0}\"", nameKey);
        return;
    }
    if (!model) {
        QzLogger::LogError("ModelData",
                           "Model Uninitialized: {0} Please Ensure all model data is initialized before calling "
                           "AddModelData()",
                           nameKey);
        return;
    }
    model->SetOwningService(OwningService());
    model->OnAdd();
}

void DataProviderBase::RemoveModel(const std::string& name) {
    const Ref<ModelBase>* found = Models().Find(name);
    if (!found) throw ArgumentException("Trying to remove model, but could not find it in provider");
    const Ref<ModelBase> model = *found;
    _namedModels.Remove(name);
    if (!model) return;
    model->OnRemove();
    model->SetOwningService(nullptr);
}

std::vector<Ref<ModelBase>> DataProviderBase::GetAllModels() {
    std::vector<Ref<ModelBase>> models;
    for (const auto& [name, model] : Models())
        if (model) models.push_back(model);
    return models;
}

void DataProviderBase::OnRemove() {
    for (const Ref<ModelBase>& model : GetAllModels()) model->OnRemove();
}

void DataProviderBase::Dispose() {
    for (const Ref<ModelBase>& model : GetAllModels()) model->Dispose();
    _namedModels.Clear();
}

Ref<ModelBase> DataProviderBase::FindModel(DataKeyPath key, const Type& wanted) {
    if (key.empty() || key.front().Index) return nullptr;
    const std::string& name = key.front().Name;
    const Ref<ModelBase>* found = Models().Find(name);
    if (!found || !*found) return nullptr;
    const Ref<ModelBase> model = *found;
    if (key.size() > 1) return model->FindModel(key.subspan(1), wanted);
    if (IsOfType(*model, wanted)) return model;
    QzLogger::LogError("DataProviderBase", "Requested model of type {0} but found model of type {1}. Model name: {2}",
                       wanted.Name(), model->GetType().Name(), name);
    return nullptr;
}

bool DataProviderBase::HandleDataAction(DataKeyPath key, const std::string& actionName, const ActionParams& params) {
    const Ref<ModelBase> model = TryGetModel(key);
    if (!model) return false;
    const ActionParams resolved = ReplaceKeys(*this, params);
    const bool isHandled = HandleOwnModelDataAction(key, *model, actionName, resolved);
    model->NotifyActionListeners(actionName, resolved);
    return isHandled;
}

bool DataProviderBase::HandleOwnModelDataAction(DataKeyPath, ModelBase& model, const std::string& actionName,
                                                const ActionParams& params) {
    return model.TryDefaultActionHandling(actionName, params);
}

Ref<ActionContext> DataProviderBase::TryGetActionContext(DataKeyPath key, const std::string& actionName) {
    const Ref<ModelBase> model = TryGetModel(key);
    return model ? model->TryGetOwnActionContext(actionName) : nullptr;
}

bool DataProviderBase::AttachPropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler) {
    const Ref<ModelBase> model = TryGetModel(key);
    if (model) model->PropertyChanged.Add(handler);
    return static_cast<bool>(model);
}

bool DataProviderBase::RemovePropertyChangeHandler(DataKeyPath key, const PropertyChangeHandler& handler) {
    const Ref<ModelBase> model = TryGetModel(key);
    if (model) model->PropertyChanged.Remove(handler);
    return static_cast<bool>(model);
}

bool IsOfType(const ModelBase& model, const Type& wanted) {
    return wanted.Seed().fromObject(const_cast<ModelBase*>(&model)) != nullptr;
}

ActionParams ReplaceKeys(IDataProvider& provider, const ActionParams& params) {
    ActionParams resolved = params;
    for (Value& param : resolved)
        if (param.Is<DataKey>())
            if (const Ref<ModelBase> model = provider.TryGetModel(param.As<DataKey>())) param = model;
    return resolved;
}

} // namespace Brackwen::Client
