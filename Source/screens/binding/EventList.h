#pragma once
// An event of the user interface, and who listens to it.
//
//     EventList<const Ref<ActionContext>&> ContextChanged;                        // a public member of its owner
//     context->ContextChanged.Add(WeakDelegate(this, &Button::OnContextChanged)); // doesn't keep the button alive
//     context->ContextChanged.Remove(WeakDelegate(this, &Button::OnContextChanged));
//     ContextChanged.Raise(RefTo(this));
//
// Handlers run in the order in which they were added, and each is told, whatever the others do: the list is walked as
// it stood when the event was raised, so who is removed meanwhile is still told this once. Handlers whose target is
// gone are left out, and so are components that were destroyed. The first failure is raised after the last handler has
// run.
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
        if (handlers.size() == handlers.capacity()) // looks through all: not for each of a thousand rows
            std::erase_if(handlers, [](const Handler& known) { return !known.IsAlive(); });
        handlers.push_back(std::move(handler));
    }
    // The first that is equal. Gives false if there is none.
    bool Remove(const Handler& handler) {
        if (!Contains(handler)) return false;
        std::vector<Handler>& handlers = Own();
        const auto found = std::find(handlers.begin(), handlers.end(), handler);
        const Handler removed = std::move(*found); // dies last: what dies with it may use this list
        handlers.erase(found);
        return true;
    }
    // All that call this object.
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
    // For who treats failures in his own way: `visit` calls the handler.
    template<class Visit> void ForEach(const Visit& visit) const {
        const std::shared_ptr<std::vector<Handler>> snapshot = _handlers;
        if (!snapshot) return;
        for (const Handler& handler : *snapshot)
            if (handler.IsAlive() && !IsDestroyed(handler.Target())) visit(handler);
    }

private:
    // Someone may still hold the memory of a component that is no longer on any screen.
    static bool IsDestroyed(const Qz::Ref<Qz::Object>& target) {
        const Qz::Ref<Qz::Engine::EngineObject> seen = target.template As<Qz::Engine::EngineObject>();
        return seen && seen->IsDestroyed();
    }
    // The handlers, to be changed: a walk that goes on keeps the list that it began with.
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
