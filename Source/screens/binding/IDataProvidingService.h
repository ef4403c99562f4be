#pragma once
// The interface of the client's DataProvidingService for models and controls. Finds models by their keys, and sends
// actions to them.
//
//     Ref<IntModel> coins = service->TryGetModel<IntModel>(DataKey{"Hud", "Coins"});
//     service->HandleDataAction(DataKey{"Hud", "Coins"}, "Set", {IntParam{5}});
//
//     class Countdown final : public ModelBase, public IPerFrameDataModelUpdate {…}     // Update() runs once a frame
#include "screens/binding/DataProvider.h"

namespace Brackwen::Client {

class UIActionRegistry;

// A provider or model that is updated every frame while it belongs to the service.
class IPerFrameDataModelUpdate {
public:
    virtual ~IPerFrameDataModelUpdate() = default;
    virtual void Update() = 0;
};

// A part of the user interface that the device's back button closes.
class IBackHandler {
public:
    virtual ~IBackHandler() = default;
    virtual void OnBackButtonPressed() = 0;
    virtual bool IsCovered() const { return false; } // whether something else on its panel has to be closed first
};

class IDataProvidingService : public IDataProvider {
public:
    // Triggers a named action of the user interface, with the whole list as its parameter. If the list is empty, the
    // action has no parameter.
    virtual void HandleAction(UIActionRegistry& actionRegistry, const std::string& actionName,
                              const ActionParams& actionParams) = 0;

    virtual void AddDataProvider(const Ref<IDataProvider>& provider) = 0;
    virtual void RemoveDataProvider(const Ref<IDataProvider>& provider) = 0;
    virtual bool HasDataProvider(const Type& type) const = 0; // ignores derived classes
    virtual bool HasDataProvider(const Ref<IDataProvider>& provider) const = 0;
    virtual Ref<IDataProvider> GetDataProvider(const Type& type) const = 0; // the oldest provider of exactly this class
    template<class T> Ref<T> GetDataProvider() const { return GetDataProvider(TypeOf<T>()).template As<T>(); }

    virtual void RegisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) = 0;
    virtual void UnregisterForPerFrameUpdates(const Ref<IPerFrameDataModelUpdate>& updated) = 0;
    // Makes the next Update() call the provider's DispatchDeferredChangeEvents().
    virtual void RegisterDispatchChangeEvents(const Ref<IDataProvider>& provider) = 0;

    // Returns the handlers from the oldest to the newest. A handler that is added again becomes the newest.
    virtual const Dictionary<std::string, WeakRef<IBackHandler>>& GetActiveBackHandlers() = 0;
    virtual void ClearAllActiveBackHandlers() = 0;
    virtual void AddActiveBackHandler(const std::string& backHandlerKey, const Ref<IBackHandler>& backHandler) = 0;
    virtual void RemoveActiveBackHandler(const std::string& backHandlerKey) = 0;

    virtual void Update() = 0; // must be called once a frame
};

} // namespace Brackwen::Client
