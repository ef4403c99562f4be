#pragma once
// Let sequences write what the machine keeps by name.
//
//     "call Model AddValue Lives 3"          what the text says: 3, 0.5, true, (1,2,3) a list, <1,2,3> a vector, or a text
//     "call Model ValueExists Lives"         CHANGE_STATE with "LivesExists" if there is such a value
//     "call State SetCurrentState Bonus"     under "CurrentState"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class WritableModelUtilityStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WritableModelUtilityStrategy>& type);

private:
    void ClearValue(const Words& words) { Values().Unset(Word(words, 0)); }
    void AddLongValue(const Words& words);
    void AddValue(const Words& words);
    void AddValueFromModel(const Words&) {} // sequences of older machines call it, and expect nothing of it
    void ValueExists(const Words& words);
};

class StateAccessStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<StateAccessStrategy>& type);

private:
    void SetCurrentState(const Words& words) {
        if (!words.empty()) Values().Set("CurrentState", words[0]);
    }
};

} // namespace ZodaDerira2::Strategies
