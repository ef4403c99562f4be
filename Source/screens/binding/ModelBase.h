#pragma once
// A model: a value that the screen shows. DataProvider.h shows how features write their models; ready-made ones are in
// models/.
//
//     class StarsModel final : public ModelBase {              // has no other models in it
//     public:
//         int32_t Stars() const { return _stars; }
//         void Set(int32_t stars) { _stars = stars; OnPropertyChanged(); }
//         bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
//     private:
//         int32_t _stars = 0;
//     };
//
// Each change is reported twice: immediately, and in the service's next Update(), where each property is reported once,
// however often it changed. A property that changes again after that is reported in the following Update(). If the
// whole value changes, the reported name is empty.
#include "screens/binding/Announcements.h"
#include "screens/binding/DataProvider.h"

namespace Brackwen::Client {

class ModelBase : public DataProviderBase {
public:
    using ActionListener = Delegate<void(ModelBase&, const std::string& actionName, const ActionParams&)>;

    static void Describe(DescriptionOf<ModelBase>& type);

    EventList<ModelBase&, const std::string&> PropertyChangedImmediate;
    EventList<ModelBase&, const std::string&> PropertyChanged; // in the service's Update()

    bool IsModelDirty() const noexcept { return !_dirtyProperties.IsEmpty(); }
    void DispatchDeferredChangeEvents() override;

    // Lets the model itself handle an action that is sent to it. Returns false if it doesn't know the action.
    virtual bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params);

    // The state of each of its actions: Valid unless it was set otherwise.
    void SetActionContextValue(const std::string& action, ActionContextValue newValue);
    Ref<ActionContext> TryGetOwnActionContext(const std::string& action);
    void CopyActionContextsFrom(const ModelBase& other);

    // Listeners are told of every action that is sent to the model, handled or not.
    void AddActionListener(const ActionListener& listener);
    void RemoveActionListener(const ActionListener& listener);
    void NotifyActionListeners(const std::string& actionName, const ActionParams& params);

protected:
    virtual void OnPropertyChanged(const std::string& propertyName);
    void OnPropertyChanged() { OnPropertyChanged({}); }
    void OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                const Ref<IDataProvidingService>& newService) override;

private:
    Ref<ActionContext> ContextOf(const std::string& action);
    void MarkContextAsDirty(const Ref<ActionContext>& dirtyContext);
    void AskForDelivery();

    Announcements<std::string> _dirtyProperties;
    Announcements<Ref<ActionContext>> _dirtyContexts;
    Dictionary<std::string, Ref<ActionContext>> _actionContexts;
    EventList<ModelBase&, const std::string&, const ActionParams&> _actionListeners;
};

// A model without a value of its own, which only groups other models.
class NamedModelCollection : public ModelBase {
public:
    static void Describe(DescriptionOf<NamedModelCollection>& type);
};

} // namespace Brackwen::Client
