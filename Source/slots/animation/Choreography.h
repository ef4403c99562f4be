#pragma once
// Choreographies: longer scenes that a machine plays in response to an event. Each choreography is a strategy.
//
//     "Party": {"Type": "MyParty"},                                        // derives from AGE2ChoreographyEventStrategy
//     "Scenes": {"Type": "DA2ChoreographyEventHandlerStrategy", "Strategies": {"ChoreographyEventStrategies": ["Party"]},
//                "MetaData": {"EventToStrategyMapping": ["BigWin:MyParty,MyOther"]}}
//     "call Scenes DispatchEvent BigWin 5"
//
//     game.Service<DA2ChoreographyEventListener>().RegisterEvents({"BigWin"});     // BigWin then calls all callbacks
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

class DA2ChoreographyEventListener final : public Object {
public:
    using Callback = Delegate<void()>;
    explicit DA2ChoreographyEventListener(SlotGame& game) : _events(game.Events) {}

    void RegisterEvents(const Words& names);
    void UnregisterEvents() { _events.UnRegisterAll(); }
    void RegisterEventDelegate(const Callback& callback); // registering a callback again has no effect
    void UnregisterEventDelegate(const Callback& callback) { std::erase(_callbacks, callback); }

private:
    void OnEvent();

    EventsGroup _events;
    std::vector<Callback> _callbacks;
};

namespace Strategies {

class AGE2ChoreographyEventStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AGE2ChoreographyEventStrategy>& type);
    virtual void ExecuteChoreography(const Value& data) = 0;
    virtual Routine ExecuteChoreographyWait(Value) { co_await NextFrame(); }
    void ExecuteOn(EventName event) { On(event, &AGE2ChoreographyEventStrategy::ExecuteChoreography); }
};

class DA2ChoreographyEventHandlerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<DA2ChoreographyEventHandlerStrategy>& type);
    void FinalizeStrategy() override;
    void DispatchNamedEvent(const Words& words); // event name and data

private:
    std::vector<Handle<AGE2ChoreographyEventStrategy>> ChoreographyEventStrategies;
    Words EventToStrategyMapping;
};

} // namespace Strategies
} // namespace ZodaDerira2
