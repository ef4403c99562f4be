#pragma once
// The base class of strategies that can temporarily ignore some of their sub-strategies. Sequences specify which:
//
//     "call Reels SetIgnoredSubStrategies Anticipation StopSounds", "call Reels ClearIgnoredSubStrategies"
//
//     for (const auto& sound : Sounds)
//         if (!IsIgnored(*sound)) …
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class IgnoringStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<IgnoringStrategy>& type);

    bool IsIgnored(const AViewStrategy& other) const {
        return std::ranges::find(IgnoredSubStrategyNames, other.Owner().Name) != IgnoredSubStrategyNames.end();
    }

    virtual void SetIgnoredSubStrategies(const Words& names) { IgnoredSubStrategyNames = names; }
    void RemoveIgnoredSubStrategies(const Words& names);
    void ClearIgnoredSubStrategies() { IgnoredSubStrategyNames.clear(); }

    Words IgnoredSubStrategyNames;
};

} // namespace ZodaDerira2::Strategies
