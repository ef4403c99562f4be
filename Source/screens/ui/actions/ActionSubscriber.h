#pragma once
// Subscribes to named UI actions until it is destroyed. Make it a member of the class that handles the actions.
//
//     _actions.On(registry, "show_metahud", this, [](Hud& self) { self.IsVisible->Set(true); });
//     _actions.On(registry, this,
//                 {{"play_daub_animation", &Hud::OnDaub},     // void OnDaub(const DaubedSpaceEvent& daub)
//                  {"hide_zidor_room", &Hud::OnHideRoom}});   // void OnHideRoom()
//     _actions.UnsubscribeAll();
//
// A handler declares the type of parameter that it needs, and is called only for parameters of that type. If a button
// sends a list of parameters, the handler receives the first one. A handler that takes a `const Value&` is called for
// any parameter, even if there is none. It can also take the action's name, as a `const std::string&` before the
// parameter.
#include "core/events/EventHandler.h"
#include "screens/binding/DataProvider.h"
#include "screens/ui/actions/UIActionRegistry.h"

#include <functional>

namespace Brackwen::Client {

// The handler of one action in a listener of class T.
template<class T> struct ActionHandler {
    template<class F>
    ActionHandler(std::string action_, F function)
        : action(std::move(action_)), bindTo([function](T* listener) { return Bind(listener, function); }) {}

    std::string action;
    std::function<UIActionHandler(T* listener)> bindTo;

private:
    template<class... P> using Parameters = Core::Detail::Parameters<P...>;

    // Calls the function with the parameters that it declares.
    template<class F> struct Invoker {
        F function;

        void operator()(T& self, const std::string& name, const Value& param) const {
            using Declared = typename Core::Detail::ParametersOf<F>::Type;
            if constexpr (std::is_member_pointer_v<F>)
                Call(self, name, param, Declared());
            else // the function takes the listener as its first parameter
                Call(self, name, param, typename Core::Detail::WithoutFirst<Declared>::Type());
        }
        void Call(T& self, const std::string&, const Value&, Parameters<>) const { Core::Detail::Run(function, self); }
        template<class Name, class Param>
        void Call(T& self, const std::string& name, const Value& param, Parameters<Name, Param>) const {
            Core::Detail::Run(function, self, name, param);
        }
        template<class Param> void Call(T& self, const std::string&, const Value& param, Parameters<Param>) const {
            using Wanted = std::remove_cvref_t<Param>;
            if constexpr (std::same_as<Wanted, Value>) {
                Core::Detail::Run(function, self, param);
            } else if (param.Is<Wanted>()) {
                Core::Detail::Run(function, self, param.As<Wanted>());
            } else if (param.Is<ActionParams>()) {
                const ActionParams& sent = param.As<ActionParams>();
                if (!sent.empty() && sent.front().Is<Wanted>())
                    Core::Detail::Run(function, self, sent.front().As<Wanted>());
            }
        }
    };

    // Returns a comparable delegate, so that the same handler isn't added twice.
    template<class F> static UIActionHandler Bind(T* listener, const F& function) {
        if constexpr (std::is_pointer_v<F> || std::is_member_pointer_v<F>)
            return UIActionHandler::template Bound<T>(WeakTo(listener), Invoker<F>{function});
        else if constexpr (requires { +function; })
            return Bind(listener, +function);
        else // a lambda with captures only equals its own copies
            return UIActionHandler::template Bound<T>(
                WeakTo(listener),
                [invoker = std::make_shared<const Invoker<F>>(function)](
                    T& self, const std::string& name, const Value& param) { (*invoker)(self, name, param); });
    }
};

class ActionSubscriber {
public:
    ActionSubscriber() = default;
    ActionSubscriber(const ActionSubscriber&) = delete;
    ~ActionSubscriber() { UnsubscribeAll(); }

    template<class T>
    void On(const Ref<UIActionRegistry>& registry, T* listener,
            std::initializer_list<ActionHandler<std::type_identity_t<T>>> handlers) {
        for (const ActionHandler<T>& handler : handlers) Add(registry, handler.action, handler.bindTo(listener));
    }
    template<class T, class F>
    void On(const Ref<UIActionRegistry>& registry, const std::string& action, T* listener, F function) {
        Add(registry, action, ActionHandler<T>(action, std::move(function)).bindTo(listener));
    }

    void UnsubscribeAll() {
        for (const auto& [registry, action, handler] : std::exchange(_subscriptions, {}))
            registry->RemoveActionListener(action, handler);
    }

private:
    struct Subscription {
        Ref<UIActionRegistry> registry;
        std::string action;
        UIActionHandler handler;
    };

    void Add(const Ref<UIActionRegistry>& registry, const std::string& action, const UIActionHandler& handler) {
        registry->AddActionListener(action, handler);
        _subscriptions.push_back({registry, action, handler});
    }

    std::vector<Subscription> _subscriptions;
};

} // namespace Brackwen::Client
