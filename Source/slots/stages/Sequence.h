#pragma once
// Lines of a configuration that call strategies one after another.
//
//     Sequence enter({"wait Reels StartSpin", "call Sounds Play spin 0.5", "Message Clear"}, strategies);
//     co_await enter.Run(game);
//
//     wait      its routine ends before the next line begins
//     call      continues immediately, but the sequence waits for the routine at its end. The same without a verb
//     continue  continues immediately, and nothing waits for the routine
//     group     only checks whether the line is valid
//
// The words after the method's name are passed to it. An invalid line is logged and left out. Once a request to the
// host has failed, no further line begins.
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

// Sequences by name. Those of the state "Spin" are "Spin_enter" and "Spin_leave".
using Sequences = Dictionary<std::string, Ref<Sequence>>;
Sequences ParseSequences(const StageConfig& stage, const StageStrategies& strategies);

// The method of that name that sequences can call: one that takes words. Null if there is none.
const Method* FindStep(const Type& strategy, std::string_view name);
// Calls the method. Returns null if it has no routine.
Ref<PendingRoutine> CallStep(AViewStrategy& strategy, const Method& method, const Words& words);

} // namespace ZodaDerira2
