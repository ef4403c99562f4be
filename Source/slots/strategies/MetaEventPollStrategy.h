#pragma once
// Processes the pending events of its sub-strategies, one after another. Polling ends once CHANGE_STATE has been sent
// and no events are pending.
//
//     class LevelUps final : public AMetaEventPollSubStrategy { … };
//
//     "Polling": {"Type": "MetaEventPollStrategy", "Strategies": {"SubStrategies": ["LevelUps", "Gifts"]}}
//     "wait Polling Init", "wait Polling Poll"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AMetaEventPollSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AMetaEventPollSubStrategy>& type);
    virtual void PollingStarted() {}
    virtual void PollingEnded() {}
    virtual bool HasEvent() = 0;
    virtual Routine ProcessEvent() = 0;
};

class MetaEventPollStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MetaEventPollStrategy>& type);

private:
    void Init() { On(CoreEvents::CHANGE_STATE, &MetaEventPollStrategy::Handle_CHANGE_STATE); }
    void Handle_CHANGE_STATE() { _isStateToChange = true; }
    Routine Poll();

    std::vector<Handle<AMetaEventPollSubStrategy>> SubStrategies;
    bool _isStateToChange = false;
};

} // namespace ZodaDerira2::Strategies
