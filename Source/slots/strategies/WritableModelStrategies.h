#pragma once
// Strategies that let sequences set and check the machine's named values.
//
//     "call Model AddValue Lives 3"          a number, true or false, a list (1,2,3), a vector <1,2,3>, or a string
//     "call Model ValueExists Lives"         sends CHANGE_STATE with "LivesExists" if the value exists
//     "call State SetCurrentState Bonus"     sets the value "CurrentState"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class WritableModelUtilityStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WritableModelUtilityStrategy>& type);

private:
    void ClearValue(const Words& words) { Values().Unset(Word(words, 0)); }
    void AddLongValue(const Words& words);
    void AddValue(const Words& words);
    void AddValueFromModel(const Words&) {} // does nothing, but sequences may call it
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
