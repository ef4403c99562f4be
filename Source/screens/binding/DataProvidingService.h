#pragma once
// Holds all data providers: those of the open screens, and permanent ones, such as those for the device and the player.
//
//     auto service = New<DataProvidingService>();
//     service->AddDataProvider(offers);          // initialise it first; newer providers are searched first
//     service->Update();                         // once a frame, after the action registry's Update()
//     service->RemoveDataProvider(offers);
//
// Update() first updates the models that change on their own, and then notifies the screen of all changes since the
// last update. Changes that are made during the update may be reported in the next frame. If a model or listener
// throws, the others are still called, and the first exception is rethrown at the end.
#include "runtime/collections/HashSet.h"
#include "screens/binding/IDataProvidingService.h"

namespace Brackwen::Client {

class DataProvidingService final : public Object, public IDataProvidingService {
public:
    static void Describe(DescriptionOf<DataProvidingService>& type);

    Ref<IDataProvidingService> OwningService() const override;
    void SetOwningService(const Ref<IDataProvidingService>& service) override; // throws InvalidOperationException

    Ref<ModelBase> FindModel(DataKeyPath key, const Type& wanted) override;
    bool HandleDataAction(DataKeyPath key, const std::string& actionName, const ActionParams& params) override;
    Ref<ActionContext> TryGetActionContext(DataKeyPath key, const std::string& actionName) override;
    void DispatchDeferredChangeEvents() override; // throws NotSupportedException; call Update() instead
    std::vector<Ref<ModelBase>> GetAllModels() override;

    void HandleAction(UIActionRegistry& actionRegistry, const std::string& actionName,
                      const ActionParams& actionParams) override;

    void AddDataProvider(const Ref<IDataProvider>& provider) override;
    void RemoveDataProvider(const Ref<IDataProvider>& provider) override;
    bool HasDataProvider(const Type& type) const override { return GetDataProvider(type) != nullptr; }
    bool HasDataProvider(const Ref<IDataProvider>& provider) const override;
    using IDataProvidingService::GetDataProvider;
    Ref<IDataProvider> GetDataProvider(const Type& type) const override;
    const std::vector<Ref<IDataProvider>>& AllProviders() const { return _dataProviders; } // from oldest to newest

    void RegisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) override;
    void UnregisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) override;
    void RegisterDispatchChangeEvents(const Ref<IDataProvider>& provider) override;

    const Dictionary<std::string, WeakRef<IBackHandler>>& GetActiveBackHandlers() override;
    void ClearAllActiveBackHandlers() override { _activeBackHandlers.Clear(); }
    void AddActiveBackHandler(const std::string& backHandlerKey, const Ref<IBackHandler>& backHandler) override;
    void RemoveActiveBackHandler(const std::string& backHandlerKey) override;

    void Update() override;

private:
    std::vector<Ref<IDataProvider>> _dataProviders;
    HashSet<WeakRef<IPerFrameDataModelUpdate>> _perFrameUpdates;
    HashSet<WeakRef<IDataProvider>> _changedProviders;
    Dictionary<std::string, WeakRef<IBackHandler>> _activeBackHandlers;
};

} // namespace Brackwen::Client
