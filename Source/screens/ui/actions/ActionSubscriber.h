#pragma once
// Listens to named actions for as long as it lives, so it is a member of whoever answers them.
//
//     _actions.On(registry, "show_metahud", this, [](Hud& self) { self.IsVisible->Set(true); });
//     _actions.On<bool>(registry, "set_visible", this, [](Hud& self, bool visible) { … });  // nothing for other values
//     _actions.UnsubscribeAll();
//
// A button sends its parameters as a list: On<bool> takes the first of them, too. On<Value> takes anything.
#include "screens/binding/DataProvider.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class ActionSubscriber {
public:
    ActionSubscriber() = default;
    ActionSubscriber(const ActionSubscriber&) = delete;
    ~ActionSubscriber() { UnsubscribeAll(); }

    template<class Param = void, class T, class Handler>
    void On(const Ref<IUIActionRegistry>& registry, const std::string& action, T* listener, Handler handler) {
        const UIActionHandler listening = [weak = WeakTo(listener), handler](const std::string&, const Value& param) {
            const Ref<T> self = weak.Lock();
            if (!self) return;
            if constexpr (std::is_void_v<Param>) {
                std::invoke(handler, *self);
            } else if constexpr (std::same_as<Param, Value>) {
                std::invoke(handler, *self, param);
            } else if (param.Is<Param>()) {
                std::invoke(handler, *self, param.As<Param>());
            } else if (param.Is<ActionParams>()) {
                const ActionParams& sent = param.As<ActionParams>();
                if (!sent.empty() && sent.front().Is<Param>()) std::invoke(handler, *self, sent.front().As<Param>());
            }
        };
        registry->AddActionListener(action, listening);
        _listening.push_back({registry, action, listening});
    }

    void UnsubscribeAll() {
        for (const auto& [registry, action, handler] : std::exchange(_listening, {}))
            registry->RemoveActionListener(action, handler);
    }

private:
    struct Listening {
        Ref<IUIActionRegistry> registry;
        std::string action;
        UIActionHandler handler;
    };
    std::vector<Listening> _listening;
};

} // namespace Brackwen::Client
