#pragma once
// What a slot machine shows and does is done by strategies: components that its configuration names, fills and links,
// and whose methods its sequences call.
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
//
//         float Seconds = 0.5f;                                 // the keys of the configuration
//         Handle<SceneObject> Lamp;
//         std::vector<Handle<SlotReelStrategy>> Reels;
//         int32_t _lit = 0;
//     };
//
//     // ReelLamp.cpp
//     QZ_STRATEGY(ReelLamp, AViewStrategy, (Seconds, Lamp, Reels), (Blink, Clear))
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
// All strategies of a stage have their keys and links before the first is Created(), in the order of the configuration;
// after the last one, each gets FinalizeStrategy(). A strategy ends with its stage, but the art may stay for the next
// one. What it listens to ends with it, and so does what it builds with `*this` (scene/SceneObjects.h). Whatever else
// it has changed on the art it puts back in Destroyed(), or on UNLOAD_VIEW_ASSETS if it needs other strategies for
// that.
//
// Whatever else they do, sequences can let all of them wait, change the state or the stage, and send events:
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

// A routine that hasn't begun yet, as a value: what a described method gives to those who know it by name alone.
class PendingRoutine : public Object {
public:
    explicit PendingRoutine(Routine routine) : _routine(std::move(routine)) {}
    static Ref<PendingRoutine> Of(Component& component, Routine routine); // one of its own, which ends with it
    Routine Take() { return std::move(_routine); }                        // once

private:
    Routine _routine;
};

class AViewStrategy : public Component {
public:
    static void Describe(DescriptionOf<AViewStrategy>& type);

    virtual void FinalizeStrategy() {}

    SlotGame& Game() const { return *_game; }

    Routine InitializationComplete(); // the machine may be shown
    Routine Wait(Words words);        // a tenth of a second without a word
    Routine WaitRealTime(Words words);
    virtual Routine SendStateTransition(Words words);
    Routine SendStageTransition(Words words);
    void EvaluateTrigger(const Words& words);
    void EvaluateTriggerList(const Words& words);
    void DispatchNamedEvent(const Words& words); // DispatchEvent in sequences
    void DispatchSymbolEvent(const Words& words);
    void ShowHud() { DispatchEvent("ShowHudElementAtomic"); }
    void HideHud() { DispatchEvent("HideHudElements", Words()); }
    Routine WaitForDialogs(); // of the host

    // How sequences and scripts see a method that takes words or nothing, and gives a routine or nothing.
    template<auto cMethod> Ref<PendingRoutine> Step(const Words& words);

protected:
    // `handler` takes the event's `const Value&`, or nothing.
    template<class C> void On(EventName event, void (C::*handler)(const Value&)) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    template<class C> void On(EventName event, void (C::*handler)()) {
        _events.RegisterEvent(event, HandlerOf(static_cast<C*>(this), handler));
    }
    void UnRegisterAll() { _events.UnRegisterAll(); } // hears nothing more
    void DispatchEvent(EventName event, const Value& data = {}) const { _game->Events->DispatchEvent(event, data); }
    void PlaySound(const std::string& name) const; // of the stage's SoundList; an empty one is none
    void StopSound(const std::string& name) const;

    WritableModel& Values() const { return _game->Values; }
    template<class M> Ref<M> Model(std::string_view alias = {}) const { return _game->Models.Get<M>(alias); }

private:
    friend class StrategyController;
    bool IsTriggeredAt(const Words& words, size_t at) const; // or no trigger is named there

    Ref<SlotGame> _game;
    EventsGroup _events;
};

template<auto cMethod> Ref<PendingRoutine> AViewStrategy::Step(const Words& words) {
    const auto call = [&]<class C, class R, class... A>(R (C::*)(A...)) -> Ref<PendingRoutine> {
        C& self = static_cast<C&>(*this);
        const auto run = [&] {
            if constexpr (sizeof...(A) == 0)
                return (self.*cMethod)();
            else
                return (self.*cMethod)(words);
        };
        if constexpr (std::same_as<R, Routine>) {
            static_assert(!(std::is_reference_v<A> || ...), "A routine takes its Words by value: it outlives the call");
            return New<PendingRoutine>(run());
        } else {
            run();
            return {};
        }
    };
    return call(cMethod);
}

} // namespace ZodaDerira2

// A strategy's description: its base, the keys of its configuration, and the methods that sequences call. Those of the
// base are there anyway. A list takes up to 24 names; a key with a setter is a `type.Property` in a Describe of one's
// own. After them may stand keys of which nothing follows: see IgnoredKeys.h.
#define QZ_STRATEGY(TYPE, BASE, KEYS, METHODS, ...)                                                                    \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, QZ_WITHOUT_PARENS KEYS)                                                               \
        QZ_EACH(QZ_SEQUENCE_METHOD, QZ_WITHOUT_PARENS METHODS)                                                         \
        __VA_OPT__(type.Mark(::ZodaDerira2::IgnoredKeys{{__VA_ARGS__}});)                                              \
    }
#define QZ_SEQUENCE_METHOD(NAME) type.Method(#NAME, &::ZodaDerira2::AViewStrategy::Step<&Self::NAME>, {"words"});
