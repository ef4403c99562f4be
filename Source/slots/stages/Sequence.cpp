#include "slots/stages/Sequence.h"

#include "runtime/text/Strings.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2 {

const Method* FindStep(const Type& strategy, std::string_view name) {
    for (const Type* type = &strategy; type; type = type->Base())
        for (const Method& method : type->Methods())
            if (method.name == name && method.parameters.size() == 1 &&
                method.parameters[0].storage == &StorageOf<Words>::cStorage &&
                method.result == &StorageOf<Ref<PendingRoutine>>::cStorage)
                return &method;
    return nullptr;
}

std::optional<Sequence::Step> Sequence::Parse(const std::string& line, const StageStrategies& strategies) {
    static constexpr std::pair<std::string_view, Verb> cVerbs[] = {
        {"call", Verb::Call}, {"wait", Verb::Wait}, {"continue", Verb::Continue}, {"group", Verb::Group}};
    const auto fault = [&](std::string_view what) {
        QzLogger::LogError("Slots", "{0}: [{1}]", what, line);
        return std::nullopt;
    };

    const auto words = Split(line, ' ');
    if (words.size() < 2) return fault("Parsed Sequence Element has too few arguments");
    // "run" lines are skipped, because CompleteStages() has already inserted the lines to which they refer.
    if (EqualsIgnoringCase(words[0], "run")) return std::nullopt;
    const auto* verb =
        std::ranges::find_if(cVerbs, [&](const auto& v) { return EqualsIgnoringCase(v.first, words[0]); });
    const size_t name = verb == std::end(cVerbs) ? 0 : 1;
    const auto* strategy = strategies.Find(words[name]);
    if (!strategy) return fault("Strategy Refrenced by Sequence Does not exist");
    if (!*strategy) return fault("Strategy Refrenced by Sequence is null");
    if (words.size() < name + 2) return fault("Parsed Sequence Element has too few arguments");
    const Method* method = FindStep((*strategy)->GetType(), words[name + 1]);
    if (!method) return fault("Method Refrenced in Strategy does not exist on Strategy");
    return Step{name ? verb->second : Verb::Call, *strategy, method,
                Words(words.begin() + static_cast<ptrdiff_t>(name) + 2, words.end())};
}

Sequence::Sequence(const Words& lines, const StageStrategies& strategies) {
    for (const std::string& line : lines)
        if (auto step = Parse(line, strategies)) _steps.push_back(std::move(*step));
}

// Logs the failed line and the missing objects, because a strategy's exception contains neither. Must be called in a
// catch block.
static void LogFailedStep(SlotGame& game, const std::string& line) {
    QzLogger::LogError("Slots", "{0}, {1}: [{2}] has failed: {3}", game.Name, game.CurrentState, line,
                       MessageOf(std::current_exception()));
    game.Service<StrategyController>().LogMissingTags();
}

static Routine RunOrLogFailure(Ref<SlotGame> game, std::string line, Routine step) {
    try {
        co_await std::move(step);
    } catch (...) {
        LogFailedStep(*game, line);
        throw;
    }
}

Ref<PendingRoutine> CallStep(AViewStrategy& strategy, const Method& method, const Words& words) {
    const Ref<SlotGame> game = RefTo(&strategy.Game());
    std::string line = strategy.Owner().Name + " " + method.name;
    for (const std::string& word : words) line += " " + word;
    try {
        Value argument(words);
        const auto routine = method.Invoke(strategy, {&argument, 1}).As<Ref<PendingRoutine>>();
        return routine ? New<PendingRoutine>(RunOrLogFailure(game, std::move(line), routine->Take())) : routine;
    } catch (...) {
        LogFailedStep(*game, line);
        throw;
    }
}

Routine Sequence::Run(SlotGame& game) const {
    const auto self = RefTo(this);
    std::vector<RoutineId> called;
    const auto areRunning = [&] {
        return std::ranges::any_of(called, [&](RoutineId id) { return game.GetWorld().Routines.IsRunning(id); });
    };
    // Transitions send no requests. If another request has failed, the transition continues, because it would cover the
    // screen forever otherwise.
    const bool isOfTransition = !_steps.empty() && _steps.front().strategy &&
                                _steps.front().strategy->Owner().GetAbove<GenericTransitionView>();
    for (const Step& step : _steps) {
        if (game.HasRequestFailed && !isOfTransition) {
            QzLogger::LogError("Slots", "lastEventDidFail true!");
            co_return;
        }
        const auto strategy = RefTo(step.strategy.Get()); // kept alive, because a strategy may destroy itself
        if (!strategy || step.verb == Verb::Group) continue;
        const auto routine = CallStep(*strategy, *step.method, step.words);
        if (!routine) continue;
        if (step.verb == Verb::Wait) {
            co_await routine->Take();
            continue;
        }
        const bool wasUnawaited = std::exchange(game.IsStepUnawaited, step.verb == Verb::Continue);
        const RoutineId id = strategy->StartRoutine(routine->Take());
        game.IsStepUnawaited = wasUnawaited;
        if (step.verb == Verb::Call) called.push_back(id);
    }
    while (areRunning() && (isOfTransition || !game.HasRequestFailed)) co_await NextFrame();
    co_await NextFrame();
}

Sequences ParseSequences(const StageConfig& stage, const StageStrategies& strategies) {
    Sequences sequences;
    const auto parse = [&](const std::string& name, const Words& lines) {
        sequences.TryAdd(name, New<Sequence>(lines, strategies));
    };
    for (const auto& [name, state] : stage.States) {
        if (!state.EnterSequence.empty()) parse(name + "_enter", state.EnterSequence);
        if (!state.LeaveSequence.empty()) parse(name + "_leave", state.LeaveSequence);
    }
    for (const auto& [name, lines] : stage.ExternalSequences) parse(name, lines);
    return sequences;
}

} // namespace ZodaDerira2
