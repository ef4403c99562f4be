#pragma once
// The base class of strategies. Strategies implement everything that a slot machine shows and does. They are
// components: the machine's configuration creates, fills and links them, and its sequences call their methods.
//
//     // ReelLamp.h
//     namespace ZodaDerira2::Strategies {
//     class ReelLamp final : public AViewStrategy {
//     public:
//         static void Describe(DescriptionOf<ReelLamp>& type);
//         void Created() override { On(ArtEvent::REEL_STARTED, &ReelLamp::Handle_REEL_STARTED); }
//
//     private:
//         void Handle_REEL_STARTED(const Value& reel);
//         Routine Blink(Words words);                           // by value, because the routine outlives the call
//         void Clear() { _lit = 0; }
//         bool IsLit(int32_t lamp) const;                       // can be called by scripts
//
//         float Seconds = 0.5f;                                 // configuration keys
//         Handle<SceneObject> Lamp;
//         std::vector<Handle<SlotReelStrategy>> Reels;
//         int32_t _lit = 0;
//     };
//
//     // ReelLamp.cpp
//     QZ_STRATEGY(ReelLamp, AViewStrategy, (Seconds, Lamp, Reels), (Blink, Clear, IsLit))
//
//     Routine ReelLamp::Blink(Words words) {
//         for (int32_t times = Word(words, 0, 3); times > 0; --times) {
//             Lamp->SetActive(true);
//             co_await TimeSpan::FromSeconds(Seconds);
//             Lamp->SetActive(false);
//             co_await NextFrame();
//         }
//     }
//
//     // ReelTypes.cpp: add &TypeOf<ReelLamp>() to the list
//     // the machine's configuration
//     "Strategies": {"Lamp1": {"Type": "ReelLamp", "MetaData": {"Seconds": 0.2}, "Tags": {"Lamp": "LeftLamp"},
//                              "Strategies": {"Reels": ["Reel0", "Reel1"]}}},
//     "States": {"Spin": {"EnterSequence": ["wait Lamp1 Blink 5", "call Lamp1 Clear"]}}
//
//     -- the machine's script
//     if Lamp1:IsLit(3) then Yield(Lamp1, "Blink", {"5"}) end
//
// When a stage starts, the keys and links of all its strategies are set first. Then Created() is called on each
// strategy in configuration order, followed by FinalizeStrategy() on each. A strategy is destroyed with its stage,
// along with its event handlers and the objects that it built with `*this` (scene/SceneObjects.h). The next stage may
// use the same art, so the strategy must revert all other changes to the art in Destroyed(), or on UNLOAD_VIEW_ASSETS
// if it needs other strategies for that.
//
// All strategies have methods that let sequences wait, change the state or the stage, and send events:
//
//     "wait Lamp1 Wait 0.5", "wait Lamp1 SendStateTransition OnSpin"
//     "wait Lamp1 SendStageTransition Bonus FadeOut true"   stage, transition, and whether to replace the art
//     "call Lamp1 EvaluateTrigger Bonus BonusWon"           state, and the trigger that must be set
//     "call Lamp1 DispatchEvent LampsOn null BonusWon"      event, data, and the trigger that must be set
//     "call Lamp1 DispatchSymbolEvent Landed 1,2"           event, and numbers as its data
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

// A routine that hasn't started yet. Methods that are called by name return a PendingRoutine instead of a Routine.
class PendingRoutine : public Object {
public:
    explicit PendingRoutine(Routine routine) : _routine(std::move(routine)) {}
    // Wraps a routine so that it runs on `component`, and ends when the component is destroyed.
    static Ref<PendingRoutine> OwnedBy(Component& component, Routine routine);
    Routine Take(); // returns the routine on the first call, and an empty one afterwards

private:
    Routine _routine;
};

// Maps the C++ types of parameters and results to the types that scripts use. For scene objects and components, scripts
// use Handles, so they don't keep them alive.
template<class T> struct ScriptTypeOf {
    using Type = T;
};
template<> struct ScriptTypeOf<std::string_view> {
    using Type = std::string;
};
template<> struct ScriptTypeOf<Routine> {
    using Type = Ref<PendingRoutine>;
};
template<std::derived_from<EngineObject> T> struct ScriptTypeOf<T> {
    using Type = Handle<T>;
};
template<std::derived_from<EngineObject> T> struct ScriptTypeOf<T*> {
    using Type = Handle<T>;
};
template<class T> struct ScriptTypeOf<std::vector<T*>> {
    using Type = std::vector<Handle<T>>;
};
template<class T> using ScriptType = typename ScriptTypeOf<std::remove_cvref_t<T>>::Type;

class AViewStrategy : public Component {
public:
    static void Describe(DescriptionOf<AViewStrategy>& type);

    virtual void FinalizeStrategy() {}

    SlotGame& Game() const { return *_game; }

    Routine InitializationComplete(); // reports that the machine is ready to be shown
    Routine Wait(Words words);        // waits 0.1 seconds by default
    Routine WaitRealTime(Words words);
    virtual Routine SendStateTransition(Words words);
    Routine SendStageTransition(Words words);
    void EvaluateTrigger(const Words& words);
    void EvaluateTriggerList(const Words& words);
    void DispatchNamedEvent(const Words& words); // named DispatchEvent in sequences
    void DispatchSymbolEvent(const Words& words);
    void ShowHud() { DispatchEvent("ShowHudElementAtomic"); }
    void HideHud() { DispatchEvent("HideHudElements", Words()); }
    Routine WaitForDialogs(); // waits until the host's dialogs are closed

    // Calls a method for sequences and scripts. It takes Words or nothing, and returns a Routine or nothing.
    template<auto cMethod> Ref<PendingRoutine> CallWithWords(const Words& words);
    // Calls a method with any other signature. Only scripts can use such methods.
    template<auto cMethod, class C, class R, class... A> ScriptType<R> CallFromScript(ScriptType<A>... arguments);

protected:
    // Registers an event handler. `handler` takes the event's data as a `const Value&`, or nothing.
    template<class C> void On(EventName event, void (C::*handler)(const Value&)) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    template<class C> void On(EventName event, void (C::*handler)()) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    void UnRegisterAll() { _events.UnRegisterAll(); } // removes all handlers that were added with On
    void DispatchEvent(EventName event, const Value& data = {}) const { _game->Events->DispatchEvent(event, data); }
    void PlaySound(const std::string& name) const; // a sound in the stage's SoundList; an empty name is ignored
    void StopSound(const std::string& name) const;

    WritableModel& Values() const { return _game->Values; }
    template<class M> Ref<M> Model(std::string_view alias = {}) const { return _game->Models.Get<M>(alias); }

private:
    friend class StrategyController;
    bool IsTriggeredAt(const Words& words, size_t at) const; // also true if `words` is too short

    Ref<SlotGame> _game;
    EventsGroup _events;
};

// Compile-time information about a method's signature.
template<class F> struct MethodTraits;
template<class C, class R, class... A> struct MethodTraits<R (C::*)(A...)> {
    using Class = C;
    static constexpr bool cTakesNothing = sizeof...(A) == 0;
    static constexpr bool cTakesWords = std::same_as<void(std::remove_cvref_t<A>...), void(Words)>;
    static constexpr bool cReturnsNothing = std::is_void_v<R>;
    static constexpr bool cReturnsRoutine = std::same_as<R, Routine>;
    static constexpr bool cIsForSequences = (cTakesNothing || cTakesWords) && (cReturnsNothing || cReturnsRoutine);
    static_assert(!cReturnsRoutine || !(std::is_reference_v<A> || ...),
                  "A routine takes its parameters by value: it outlives the call");
    template<auto cMethod> static constexpr auto cCallFromScript = &AViewStrategy::CallFromScript<cMethod, C, R, A...>;
};
template<class C, class R, class... A> struct MethodTraits<R (C::*)(A...) const> : MethodTraits<R (C::*)(A...)> {};
template<class C, class R, class... A> struct MethodTraits<R (C::*)(A...) noexcept> : MethodTraits<R (C::*)(A...)> {};
template<class C, class R, class... A>
struct MethodTraits<R (C::*)(A...) const noexcept> : MethodTraits<R (C::*)(A...)> {};

template<auto cMethod> Ref<PendingRoutine> AViewStrategy::CallWithWords(const Words& words) {
    using Traits = MethodTraits<decltype(cMethod)>;
    auto& self = static_cast<typename Traits::Class&>(*this);
    const auto run = [&] {
        if constexpr (Traits::cTakesNothing)
            return (self.*cMethod)();
        else
            return (self.*cMethod)(words);
    };
    if constexpr (Traits::cReturnsRoutine) {
        return New<PendingRoutine>(run());
    } else {
        run();
        return {};
    }
}

template<auto cMethod, class C, class R, class... A>
ScriptType<R> AViewStrategy::CallFromScript(ScriptType<A>... arguments) {
    const auto pass = []<class P>(std::type_identity<P>, auto& argument) -> decltype(auto) {
        if constexpr (std::derived_from<std::remove_cvref_t<P>, EngineObject>)
            return *argument;
        else if constexpr (std::is_pointer_v<P>)
            return argument.Get();
        else
            return (argument);
    };
    const auto run = [&]() -> R {
        return (static_cast<C&>(*this).*cMethod)(pass(std::type_identity<A>(), arguments)...);
    };
    if constexpr (std::same_as<R, Routine>) {
        return PendingRoutine::OwnedBy(*this, run());
    } else if constexpr (requires { requires std::is_pointer_v<typename R::value_type>; }) {
        const R found = run();
        return ScriptType<R>(found.begin(), found.end());
    } else {
        return run();
    }
}

template<auto cMethod> void DescribeMethod(TypeDescription& type, const char* name) {
    using Traits = MethodTraits<decltype(cMethod)>;
    if constexpr (Traits::cIsForSequences)
        type.Method(name, &AViewStrategy::CallWithWords<cMethod>, {"words"});
    else
        type.Method(name, Traits::template cCallFromScript<cMethod>);
}

} // namespace ZodaDerira2

// Defines the Describe function of a strategy: its base class, its configuration keys, and the methods that can be
// called by name. Keys and methods of the base class are inherited. Sequences can call methods that take Words or
// nothing and return a Routine or nothing. Scripts can call all methods. Each list is limited to 24 names. Keys with a
// setter and overloaded methods need a handwritten Describe, which adds them with `type.Property` and `type.Method`.
// The lists can be followed by keys to ignore: see IgnoredKeys.h.
#define QZ_STRATEGY(TYPE, BASE, KEYS, METHODS, ...)                                                                    \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, QZ_WITHOUT_PARENS KEYS)                                                               \
        QZ_EACH(QZ_STRATEGY_METHOD, QZ_WITHOUT_PARENS METHODS)                                                         \
        __VA_OPT__(type.Mark(::ZodaDerira2::IgnoredKeys{{__VA_ARGS__}});)                                              \
    }
#define QZ_STRATEGY_METHOD(NAME) ::ZodaDerira2::DescribeMethod<&Self::NAME>(type, #NAME);
