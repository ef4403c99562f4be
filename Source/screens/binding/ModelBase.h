#pragma once
// A model holds a value that a screen shows. DataProvider.h explains how to write the models of a feature, and models/
// contains common ones.
//
//     class StarsModel final : public ModelBase {              // contains no other models
//     public:
//         int32_t Stars() const { return _stars; }
//         void Set(int32_t stars) { _stars = stars; OnPropertyChanged(); }
//         bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
//     private:
//         int32_t _stars = 0;
//     };
//
// Each change is reported twice: immediately, and in the service's next Update(). That update reports each property
// only once, no matter how often it has changed. If a property changes again after it was reported, the change is
// reported in the following Update(). If the model's whole value changes, the property name is empty.
#include "screens/binding/Announcements.h"
#include "screens/binding/DataProvider.h"

namespace Brackwen::Client {

class ModelBase : public DataProviderBase {
public:
    using ActionListener = Delegate<void(ModelBase&, const std::string& actionName, const ActionParams&)>;

    static void Describe(DescriptionOf<ModelBase>& type);

    EventList<ModelBase&, const std::string&> PropertyChangedImmediate;
    EventList<ModelBase&, const std::string&> PropertyChanged; // raised in the service's Update()

    bool IsModelDirty() const noexcept { return !_dirtyProperties.IsEmpty(); }
    void DispatchDeferredChangeEvents() override;

    // Handles an action that was sent to the model. Returns false if the model doesn't support the action.
    virtual bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params);

    // The states of the model's actions. The default is Valid.
    void SetActionContextValue(const std::string& action, ActionContextValue newValue);
    Ref<ActionContext> TryGetOwnActionContext(const std::string& action);
    void CopyActionContextsFrom(const ModelBase& other);

    // Listeners are notified of every action that is sent to the model, whether or not it was handled.
    void AddActionListener(const ActionListener& listener);
    void RemoveActionListener(const ActionListener& listener);
    void NotifyActionListeners(const std::string& actionName, const ActionParams& params);

protected:
    virtual void OnPropertyChanged(const std::string& propertyName);
    void OnPropertyChanged() { OnPropertyChanged({}); }
    void OnOwningServiceChanged(const Ref<IDataProvidingService>& oldService,
                                const Ref<IDataProvidingService>& newService) override;

private:
    Ref<ActionContext> GetOrCreateContext(const std::string& action);
    void MarkContextAsDirty(const Ref<ActionContext>& dirtyContext);
    void RequestDispatch();

    Announcements<std::string> _dirtyProperties;
    Announcements<Ref<ActionContext>> _dirtyContexts;
    Dictionary<std::string, Ref<ActionContext>> _actionContexts;
    EventList<ModelBase&, const std::string&, const ActionParams&> _actionListeners;
};

// A model that only groups other models, and has no value of its own.
class NamedModelCollection : public ModelBase {
public:
    static void Describe(DescriptionOf<NamedModelCollection>& type);
};

} // namespace Brackwen::Client
