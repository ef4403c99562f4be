#pragma once
// Registry of the named actions of the user interface (UI actions). Code triggers an action by name, and the listeners
// of the action perform it.
//
//     _actions.On(registry, "start_zidor_game", this, &Lobby::OnStartGame);         // see ActionSubscriber.h
//     registry->TriggerAction("start_zidor_game", StartZidorGameParam{…});
//     registry->SetActionContext("start_zidor_game", ActionContextValue::Spinning); // shown by the action's buttons
//
// Listeners run in the order in which they were added. If one throws, the others still run. Listeners that are added
// while an action runs aren't called for it. The registry doesn't keep listeners alive.
#include "runtime/collections/Dictionary.h"
#include "screens/binding/Announcements.h"
#include "screens/ui/actions/ActionContext.h"

namespace Brackwen::Client {

using UIActionHandler = Delegate<void(const std::string& actionName, const Value& actionParam)>;

class UIActionRegistry final : public Object {
public:
    static void Describe(DescriptionOf<UIActionRegistry>& type);

    Ref<ActionContext> GetActionContext(const std::string& actionName);
    void SetActionContext(const std::string& actionName, ActionContextValue newValue);
    void AddActionListener(const std::string& actionName, const UIActionHandler& handler);
    void RemoveActionListener(const std::string& actionName, const UIActionHandler& handler);
    void RemoveActionListeners(const std::string& actionName, const Ref<Object>& listener);
    void TriggerAction(const std::string& actionName, const Value& actionParam = {});
    // Returns false if the name has never had a listener or a context.
    bool TryTriggerAction(const std::string& actionName, const Value& actionParam = {});

    void Update(); // must be called once per frame; reports changed contexts

private:
    // What Find() does if there is no entry for the name.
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
