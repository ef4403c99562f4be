#pragma once
// The state of an action, for example whether it is currently available. The action's buttons reflect this state.
//
//     context->SetContext(ActionContextValue::Spinning);
//     context->ContextChangedDeferred.Add(WeakDelegate(this, &Button::OnContextChanged));   // once a frame at most
//
// Each named UI action (UIActionRegistry.h) and each action of a model has its own ActionContext.
#include "content/Names.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

enum class ActionContextValue : int32_t { Valid, Invalid, Spinning, Blocked };

class ActionContext final : public Object {
public:
    EventList<const Ref<ActionContext>&> ContextChanged;         // raised immediately, even if the value is unchanged
    EventList<const Ref<ActionContext>&> ContextChangedDeferred; // raised by DispatchDeferredChangeEvents()

    ActionContextValue Context() const noexcept { return _context; }
    void SetContext(ActionContextValue context) {
        _context = context;
        OnContextChanged();
    }
    void OnContextChanged() {
        IsContextDirty = true;
        ContextChanged.Raise(RefTo(this));
    }
    void DispatchDeferredChangeEvents() {
        if (std::exchange(IsContextDirty, false)) ContextChangedDeferred.Raise(RefTo(this));
    }

    bool IsContextDirty = false;

private:
    ActionContextValue _context = ActionContextValue::Valid;
};

} // namespace Brackwen::Client
