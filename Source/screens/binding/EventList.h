#pragma once
// An event of the user interface, with its handlers.
//
//     EventList<const Ref<ActionContext>&> ContextChanged;                        // a public member of its owner
//     context->ContextChanged.Add(WeakDelegate(this, &Button::OnContextChanged)); // doesn't keep the button alive
//     context->ContextChanged.Remove(WeakDelegate(this, &Button::OnContextChanged));
//     ContextChanged.Raise(RefTo(this));
//
// Handlers run in the order in which they were added, and all of them run, whatever the others do. Raise uses the list
// as it was when the event was raised, so a handler that is removed in the meantime is still called this once. Handlers
// whose target no longer exists are skipped, and so are those of destroyed components. The first exception is rethrown
// after the last handler has run.
#include "engine/scene/Handle.h"
#include "runtime/types/Delegate.h"
#include "screens/binding/FirstFailure.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Brackwen::Client {

template<class... A> class EventList {
public:
    using Handler = Qz::Delegate<void(A...)>;

    void Add(Handler handler) {
        std::vector<Handler>& handlers = Own();
        if (handlers.size() == handlers.capacity()) // only removes dead handlers when the list has to grow
            std::erase_if(handlers, [](const Handler& known) { return !known.IsAlive(); });
        handlers.push_back(std::move(handler));
    }
    // Removes the first equal handler. Returns false if there is none.
    bool Remove(const Handler& handler) {
        if (!Contains(handler)) return false;
        std::vector<Handler>& handlers = Own();
        const auto found = std::find(handlers.begin(), handlers.end(), handler);
        const Handler removed = std::move(*found); // destroyed last: its destructor may use this list
        handlers.erase(found);
        return true;
    }
    // Removes all handlers that call this object.
    void RemoveAllOf(const Qz::Ref<Qz::Object>& target) {
        if (!_handlers) return;
        std::vector<Handler>& handlers = Own();
        std::erase_if(handlers, [&](const Handler& handler) { return handler.Target() == target; });
    }
    bool Contains(const Handler& handler) const {
        return _handlers && std::find(_handlers->begin(), _handlers->end(), handler) != _handlers->end();
    }

    void Raise(A... arguments) const {
        FirstFailure failure;
        ForEach([&](const Handler& handler) { failure.Try([&] { handler(arguments...); }); });
        failure.Raise();
    }
    // For callers that handle exceptions in their own way: `visit` has to call the handler.
    template<class Visit> void ForEach(const Visit& visit) const {
        const std::shared_ptr<std::vector<Handler>> snapshot = _handlers;
        if (!snapshot) return;
        for (const Handler& handler : *snapshot)
            if (handler.IsAlive() && !IsDestroyed(handler.Target())) visit(handler);
    }

private:
    // A component that was destroyed may still be held by a Ref.
    static bool IsDestroyed(const Qz::Ref<Qz::Object>& target) {
        const Qz::Ref<Qz::Engine::EngineObject> seen = target.template As<Qz::Engine::EngineObject>();
        return seen && seen->IsDestroyed();
    }
    // The handlers, for changing them: a copy if an iteration is still using the list.
    std::vector<Handler>& Own() {
        if (!_handlers)
            _handlers = std::make_shared<std::vector<Handler>>();
        else if (_handlers.use_count() > 1)
            _handlers = std::make_shared<std::vector<Handler>>(*_handlers);
        return *_handlers;
    }

    std::shared_ptr<std::vector<Handler>> _handlers;
};

} // namespace Brackwen::Client
