#pragma once
// The named actions of the user interface: whoever wants something triggers it by name, whoever can do it listens.
//
//     _actions.On(registry, "start_zidor_game", this, &Lobby::OnStartGame);         // ActionSubscriber.h
//     registry->TriggerAction("start_zidor_game", StartZidorGameParam{…});
//     registry->SetActionContext("start_zidor_game", ActionContextValue::Spinning); // what its buttons show
//
// Listeners run in the order in which they came, as they were when the action began. They aren't kept alive, and one
// that fails keeps nobody from running.
#include "runtime/collections/Dictionary.h"
#include "screens/binding/Announcements.h"
#include "screens/ui/actions/ActionContext.h"

namespace Brackwen::Client {

using UIActionHandler = Delegate<void(const std::string& actionName, const Value& actionParam)>;

class IUIActionRegistry {
public:
    virtual ~IUIActionRegistry() = default;

    virtual Ref<ActionContext> GetActionContext(const std::string& actionName) = 0;
    virtual void SetActionContext(const std::string& actionName, ActionContextValue newValue) = 0;
    virtual void AddActionListener(const std::string& actionName, const UIActionHandler& handler) = 0;
    virtual void RemoveActionListener(const std::string& actionName, const UIActionHandler& handler) = 0;
    virtual void RemoveActionListeners(const std::string& actionName, const Ref<Object>& listener) = 0;
    virtual void TriggerAction(const std::string& actionName, const Value& actionParam = {}) = 0;
    // Gives false if nobody ever listened to the name.
    virtual bool TryTriggerAction(const std::string& actionName, const Value& actionParam = {}) = 0;
};

class UIActionRegistry final : public Object, public IUIActionRegistry {
public:
    static void Describe(DescriptionOf<UIActionRegistry>& type);

    Ref<ActionContext> GetActionContext(const std::string& actionName) override;
    void SetActionContext(const std::string& actionName, ActionContextValue newValue) override;
    void AddActionListener(const std::string& actionName, const UIActionHandler& handler) override;
    void RemoveActionListener(const std::string& actionName, const UIActionHandler& handler) override;
    void RemoveActionListeners(const std::string& actionName, const Ref<Object>& listener) override;
    void TriggerAction(const std::string& actionName, const Value& actionParam = {}) override;
    bool TryTriggerAction(const std::string& actionName, const Value& actionParam = {}) override;

    void Update(); // once a frame: tells which actions have another state

private:
    // What happens when nobody has used a name yet.
    enum class MissingEntryPolicy { FailSilently, Create, LogError, CreateAndWarn };
    struct Entry {
        Ref<ActionContext> context;
        EventList<const std::string&, const Value&> listeners;
    };
    Entry* Find(const std::string& actionName, MissingEntryPolicy policy);
    bool Trigger(const std::string& actionName, const Value& actionParam, MissingEntryPolicy policy);
    void MarkDirty(const Ref<ActionContext>& context) { _dirtyContexts.Add(context); }

    Dictionary<std::string, Entry> _entries;
    Announcements<Ref<ActionContext>> _dirtyContexts;
};

} // namespace Brackwen::Client
