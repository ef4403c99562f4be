#pragma once
// The state of an action: whether it can be used now. The action's buttons show this.
//
//     context->SetContext(ActionContextValue::Spinning);
//     context->ContextChangedDeferred.Add(WeakDelegate(this, &Button::OnContextChanged));   // once a frame at most
//
// Each named action of the user interface has an ActionContext (UIActionRegistry.h), and so has each action of a model.
#include "content/Names.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

enum class ActionContextValue : int32_t { Valid, Invalid, Spinning, Blocked };

class ActionContext final : public Object {
public:
    EventList<const Ref<ActionContext>&> ContextChanged;         // immediately, also when the same value is set again
    EventList<const Ref<ActionContext>&> ContextChangedDeferred; // sent by DispatchDeferredChangeEvents()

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
