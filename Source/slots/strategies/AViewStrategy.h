#pragma once
// Strategies do everything that a slot machine shows and does. They are components that its configuration names, fills
// and links, and whose methods its sequences call.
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
//         Routine Blink(Words words);                           // parameters by value: it outlives the call
//         void Clear() { _lit = 0; }
//         bool IsLit(int32_t lamp) const;                       // for scripts
//
//         float Seconds = 0.5f;                                 // the keys of the configuration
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
//     // ReelTypes.cpp: a line in its list
//     // the machine's configuration
//     "Strategies": {"Lamp1": {"Type": "ReelLamp", "MetaData": {"Seconds": 0.2}, "Tags": {"Lamp": "LeftLamp"},
//                              "Strategies": {"Reels": ["Reel0", "Reel1"]}}},
//     "States": {"Spin": {"EnterSequence": ["wait Lamp1 Blink 5", "call Lamp1 Clear"]}}
//
//     -- its script
//     if Lamp1:IsLit(3) then Yield(Lamp1, "Blink", {"5"}) end
//
// All strategies of a stage first get their keys and links. Then Created() is called for each, in the order of the
// configuration, and after the last one FinalizeStrategy(). A strategy is destroyed with its stage, but the art may
// stay for the next one. Its event handlers are removed with it, and so is what it builds with `*this`
// (scene/SceneObjects.h). It must undo all other changes to the art in Destroyed(), or on UNLOAD_VIEW_ASSETS if it
// needs other strategies for that.
//
// Sequences can also make any strategy wait, change the state or the stage, and send events:
//
//     "wait Lamp1 Wait 0.5", "wait Lamp1 SendStateTransition OnSpin"
//     "wait Lamp1 SendStageTransition Bonus FadeOut true"   stage, transition, and whether the old art goes
//     "call Lamp1 EvaluateTrigger Bonus BonusWon"           to the state Bonus if that trigger is set
//     "call Lamp1 DispatchEvent LampsOn null BonusWon"      event, data, trigger without which it isn't sent
//     "call Lamp1 DispatchSymbolEvent Landed 1,2"           with numbers as data
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

// A routine that hasn't started yet, as an object. Described methods return it to callers that only know them by name.
class PendingRoutine : public Object {
public:
    explicit PendingRoutine(Routine routine) : _routine(std::move(routine)) {}
    static Ref<PendingRoutine> Of(Component& component, Routine routine); // runs on the component, and ends with it
    Routine Take();                                                       // only the first call returns the routine

private:
    Routine _routine;
};

// Maps the C++ types of parameters and results to those that scripts get. Scripts get scene objects and components as
// Handles, which don't keep them alive.
template<class T> struct ForScriptsOf {
    using Type = T;
};
template<> struct ForScriptsOf<std::string_view> {
    using Type = std::string;
};
template<> struct ForScriptsOf<Routine> {
    using Type = Ref<PendingRoutine>;
};
template<std::derived_from<EngineObject> T> struct ForScriptsOf<T> {
    using Type = Handle<T>;
};
template<std::derived_from<EngineObject> T> struct ForScriptsOf<T*> {
    using Type = Handle<T>;
};
template<class T> struct ForScriptsOf<std::vector<T*>> {
    using Type = std::vector<Handle<T>>;
};
template<class T> using ForScripts = typename ForScriptsOf<std::remove_cvref_t<T>>::Type;

class AViewStrategy : public Component {
public:
    static void Describe(DescriptionOf<AViewStrategy>& type);

    virtual void FinalizeStrategy() {}

    SlotGame& Game() const { return *_game; }

    Routine InitializationComplete(); // reports that the machine is ready to be shown
    Routine Wait(Words words);        // 0.1 seconds if no time is given
    Routine WaitRealTime(Words words);
    virtual Routine SendStateTransition(Words words);
    Routine SendStageTransition(Words words);
    void EvaluateTrigger(const Words& words);
    void EvaluateTriggerList(const Words& words);
    void DispatchNamedEvent(const Words& words); // DispatchEvent in sequences
    void DispatchSymbolEvent(const Words& words);
    void ShowHud() { DispatchEvent("ShowHudElementAtomic"); }
    void HideHud() { DispatchEvent("HideHudElements", Words()); }
    Routine WaitForDialogs(); // waits until the host shows none

    // How sequences and scripts see a method that takes words or nothing, and returns a routine or nothing.
    template<auto cMethod> Ref<PendingRoutine> Step(const Words& words);
    // How scripts see all other methods.
    template<auto cMethod, class C, class R, class... A> ForScripts<R> Member(ForScripts<A>... arguments);

protected:
    // `handler` takes the event's `const Value&`, or nothing.
    template<class C> void On(EventName event, void (C::*handler)(const Value&)) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    template<class C> void On(EventName event, void (C::*handler)()) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    void UnRegisterAll() { _events.UnRegisterAll(); } // stops listening
    void DispatchEvent(EventName event, const Value& data = {}) const { _game->Events->DispatchEvent(event, data); }
    void PlaySound(const std::string& name) const; // from the stage's SoundList; an empty name is ignored
    void StopSound(const std::string& name) const;

    WritableModel& Values() const { return _game->Values; }
    template<class M> Ref<M> Model(std::string_view alias = {}) const { return _game->Models.Get<M>(alias); }

private:
    friend class StrategyController;
    bool IsTriggeredAt(const Words& words, size_t at) const; // also true if no trigger is named there

    Ref<SlotGame> _game;
    EventsGroup _events;
};

// The parameters and the result of a described method.
template<class F> struct MethodForm;
template<class C, class R, class... A> struct MethodForm<R (C::*)(A...)> {
    using Class = C;
    static constexpr bool cTakesNothing = sizeof...(A) == 0;
    static constexpr bool cTakesWords = std::same_as<void(std::remove_cvref_t<A>...), void(Words)>;
    static constexpr bool cGivesNothing = std::is_void_v<R>;
    static constexpr bool cGivesRoutine = std::same_as<R, Routine>;
    static constexpr bool cIsStep = (cTakesNothing || cTakesWords) && (cGivesNothing || cGivesRoutine);
    static_assert(!cGivesRoutine || !(std::is_reference_v<A> || ...),
                  "A routine takes its parameters by value: it outlives the call");
    template<auto cMethod> static constexpr auto cMember = &AViewStrategy::Member<cMethod, C, R, A...>;
};
template<class C, class R, class... A> struct MethodForm<R (C::*)(A...) const> : MethodForm<R (C::*)(A...)> {};
template<class C, class R, class... A> struct MethodForm<R (C::*)(A...) noexcept> : MethodForm<R (C::*)(A...)> {};
template<class C, class R, class... A> struct MethodForm<R (C::*)(A...) const noexcept> : MethodForm<R (C::*)(A...)> {};

template<auto cMethod> Ref<PendingRoutine> AViewStrategy::Step(const Words& words) {
    using Form = MethodForm<decltype(cMethod)>;
    auto& self = static_cast<typename Form::Class&>(*this);
    const auto run = [&] {
        if constexpr (Form::cTakesNothing)
            return (self.*cMethod)();
        else
            return (self.*cMethod)(words);
    };
    if constexpr (Form::cGivesRoutine) {
        return New<PendingRoutine>(run());
    } else {
        run();
        return {};
    }
}

template<auto cMethod, class C, class R, class... A> ForScripts<R> AViewStrategy::Member(ForScripts<A>... arguments) {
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
        return PendingRoutine::Of(*this, run());
    } else if constexpr (requires { requires std::is_pointer_v<typename R::value_type>; }) {
        const R found = run();
        return ForScripts<R>(found.begin(), found.end());
    } else {
        return run();
    }
}

template<auto cMethod> void DescribeMethod(TypeDescription& type, const char* name) {
    using Form = MethodForm<decltype(cMethod)>;
    if constexpr (Form::cIsStep)
        type.Method(name, &AViewStrategy::Step<cMethod>, {"words"});
    else
        type.Method(name, Form::template cMember<cMethod>);
}

} // namespace ZodaDerira2

// Describes a strategy: its base class, the keys of its configuration, and the methods that others call by name. Those
// of the base class are included. Sequences can call methods that take words or nothing and return a routine or
// nothing; scripts can call all of them. A list takes up to 24 names. Write a Describe of your own for keys with a
// setter, as a `type.Property`, and for overloaded methods, each as a `type.Method`. Keys that are ignored can follow
// the lists: see IgnoredKeys.h.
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
