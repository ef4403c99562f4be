#pragma once
// An event of the user interface and its handlers.
//
//     EventList<const Ref<ActionContext>&> ContextChanged;                        // a public member of its owner
//     context->ContextChanged.Add(WeakDelegate(this, &Button::OnContextChanged)); // doesn't keep the button alive
//     context->ContextChanged.Remove(WeakDelegate(this, &Button::OnContextChanged));
//     ContextChanged.Raise(RefTo(this));
//
// Handlers are called in the order in which they were added. If a handler throws, the others are still called, and the
// first exception is rethrown at the end. Raise() uses a snapshot of the list, so a handler that is removed in the
// meantime is still called. Handlers are skipped if their target no longer exists, or is a destroyed component.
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
        std::vector<Handler>& handlers = GetModifiableHandlers();
        if (handlers.size() == handlers.capacity()) // dead handlers are only removed if the list would have to grow
            std::erase_if(handlers, [](const Handler& existing) { return !existing.IsAlive(); });
        handlers.push_back(std::move(handler));
    }
    // Removes the first equal handler. Returns false if there is none.
    bool Remove(const Handler& handler) {
        if (!Contains(handler)) return false;
        std::vector<Handler>& handlers = GetModifiableHandlers();
        const auto found = std::find(handlers.begin(), handlers.end(), handler);
        const Handler removed = std::move(*found); // destroyed last, because its destructor may use this list
        handlers.erase(found);
        return true;
    }
    // Removes all handlers whose target is this object.
    void RemoveAllOf(const Qz::Ref<Qz::Object>& target) {
        if (!_handlers) return;
        std::vector<Handler>& handlers = GetModifiableHandlers();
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
    // Passes each handler to `visit`, for callers that handle exceptions differently. `visit` has to call the handler.
    template<class Visit> void ForEach(const Visit& visit) const {
        const std::shared_ptr<std::vector<Handler>> snapshot = _handlers;
        if (!snapshot) return;
        for (const Handler& handler : *snapshot)
            if (handler.IsAlive() && !IsDestroyed(handler.Target())) visit(handler);
    }

private:
    // A destroyed component still exists in memory while a Ref refers to it.
    static bool IsDestroyed(const Qz::Ref<Qz::Object>& target) {
        const Qz::Ref<Qz::Engine::EngineObject> object = target.template As<Qz::Engine::EngineObject>();
        return object && object->IsDestroyed();
    }
    // Returns a list that can be modified. If an iteration is still using the current list, replaces it with a copy
    // first.
    std::vector<Handler>& GetModifiableHandlers() {
        if (!_handlers)
            _handlers = std::make_shared<std::vector<Handler>>();
        else if (_handlers.use_count() > 1)
            _handlers = std::make_shared<std::vector<Handler>>(*_handlers);
        return *_handlers;
    }

    std::shared_ptr<std::vector<Handler>> _handlers;
};

} // namespace Brackwen::Client
