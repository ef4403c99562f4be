#pragma once
// A sequence of configuration lines that call methods of strategies one after another.
//
//     Sequence enter({"wait Reels StartSpin", "call Sounds Play spin 0.5", "Message Clear"}, strategies);
//     co_await enter.Run(game);
//
//     wait      the next line begins when the method's routine has ended
//     call      the next line begins immediately, but the sequence only ends after the routine
//     continue  the next line begins immediately, and nothing waits for the routine
//     group     the line is only checked, but not executed
//
// A line without a verb is a "call". The words after the method's name are passed to the method. Invalid lines are
// logged and skipped. Once a request to the host has failed, no further lines are executed.
#include "slots/strategies/StrategyController.h"

namespace ZodaDerira2 {

class Sequence : public Object {
public:
    Sequence(const Words& lines, const StageStrategies& strategies);

    Routine Run(SlotGame& game) const; // an exception in a line ends the sequence

private:
    enum class Verb : uint8_t { Call, Wait, Continue, Group };
    struct Step {
        Verb verb;
        Handle<AViewStrategy> strategy;
        const Method* method;
        Words words;
    };
    static std::optional<Step> Parse(const std::string& line, const StageStrategies& strategies);

    std::vector<Step> _steps;
};

// Sequences by name. The sequences of the state "Spin" are "Spin_enter" and "Spin_leave".
using Sequences = Dictionary<std::string, Ref<Sequence>>;
Sequences ParseSequences(const StageConfig& stage, const StageStrategies& strategies);

// Returns the method with that name that sequences can call, or null if there is none. Such a method takes the words of
// a line.
const Method* FindStep(const Type& strategy, std::string_view name);
// Calls the method and returns its routine, or null if it returns no routine.
Ref<PendingRoutine> CallStep(AViewStrategy& strategy, const Method& method, const Words& words);

} // namespace ZodaDerira2
