#include "screens/ui/actions/UIActionRegistry.h"

#include "core/logging/QzLogger.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Client {

void UIActionRegistry::Describe(DescriptionOf<UIActionRegistry>& type) {
    type.Base<Object>();
    type.Constructor<>();
}

UIActionRegistry::Entry* UIActionRegistry::Find(const std::string& actionName, MissingEntryPolicy policy) {
    using enum MissingEntryPolicy;
    if (Entry* entry = _entries.Find(actionName)) return entry;
    if (policy == CreateAndWarn)
        QzLogger::LogWarning("UIActionRegistry", "Failed to find entry for action named {0}. Creating one now.",
                             actionName);
    else if (policy == LogError)
        QzLogger::LogWarning("UIActionRegistry", "Failed to find entry for action named {0}", actionName);
    if (policy == FailSilently || policy == LogError) return nullptr;

    Entry& entry = _entries[actionName];
    entry.context = New<ActionContext>();
    entry.context->ContextChanged.Add(WeakDelegate(this, &UIActionRegistry::MarkDirty));
    return &entry;
}

Ref<ActionContext> UIActionRegistry::GetActionContext(const std::string& actionName) {
    return Find(actionName, MissingEntryPolicy::CreateAndWarn)->context;
}

void UIActionRegistry::SetActionContext(const std::string& actionName, ActionContextValue newValue) {
    const Ref<ActionContext> context = Find(actionName, MissingEntryPolicy::Create)->context;
    context->SetContext(newValue);
}

void UIActionRegistry::AddActionListener(const std::string& actionName, const UIActionHandler& handler) {
    Entry& entry = *Find(actionName, MissingEntryPolicy::Create);
    if (entry.listeners.Contains(handler))
        QzLogger::LogVerbose("UIActionRegistryEntry", "Listener already added for action {0}", actionName);
    else
        entry.listeners.Add(handler);
}

void UIActionRegistry::RemoveActionListener(const std::string& actionName, const UIActionHandler& handler) {
    if (Entry* entry = Find(actionName, MissingEntryPolicy::LogError)) entry->listeners.Remove(handler);
}

void UIActionRegistry::RemoveActionListeners(const std::string& actionName, const Ref<Object>& listener) {
    if (Entry* entry = Find(actionName, MissingEntryPolicy::LogError)) entry->listeners.RemoveAllOf(listener);
}

void UIActionRegistry::TriggerAction(const std::string& actionName, const Value& actionParam) {
    Trigger(actionName, actionParam, MissingEntryPolicy::LogError);
}

bool UIActionRegistry::TryTriggerAction(const std::string& actionName, const Value& actionParam) {
    return Trigger(actionName, actionParam, MissingEntryPolicy::FailSilently);
}

bool UIActionRegistry::Trigger(const std::string& actionName, const Value& actionParam, MissingEntryPolicy policy) {
    const Entry* entry = Find(actionName, policy);
    if (!entry) return false;
    const auto listeners = entry->listeners; // a copy, because a listener may add entries, which invalidates `entry`
    listeners.ForEach([&](const UIActionHandler& listener) {
        try {
            listener(actionName, actionParam);
        } catch (...) {
            ReportUnseenFailure(std::current_exception());
        }
    });
    return true;
}

void UIActionRegistry::Update() {
    _dirtyContexts.Deliver([](const Ref<ActionContext>& context) { context->DispatchDeferredChangeEvents(); });
}

} // namespace Brackwen::Client
