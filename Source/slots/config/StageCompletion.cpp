#include "slots/config/StageCompletion.h"

#include "runtime/text/Strings.h"

#include <unordered_set>

namespace ZodaDerira2 {

namespace {

class StageCompletion {
public:
    explicit StageCompletion(Dictionary<std::string, StageConfig>& stages) : _stages(stages) {}

    // Completes the stages in the order of the document, or earlier if another stage needs them.
    void Run() {
        for (auto& [name, stage] : _stages) {
            Inherit(stage);
            Expand(stage);
        }
    }

private:
    enum class Step : uint8_t { None, Inheriting, Inherited, Expanding, Complete };

    void Inherit(StageConfig& stage) {
        if (_steps[&stage] != Step::None) return;
        _steps[&stage] = Step::Inheriting;
        for (const std::string& name : stage.InheritStages) {
            StageConfig* parent = _stages.Find(name);
            if (!parent) continue;
            if (_steps[parent] != Step::Complete) {
                Inherit(*parent);
                Expand(*parent);
                InheritSounds(stage, *parent);
                _steps[parent] = Step::Inherited; // not Complete, so that the next stage inherits the sounds, too
            }
            for (const auto& [strategy, config] : parent->Strategies) stage.Strategies.TryAdd(strategy, config);
        }
        if (_steps[&stage] == Step::Inheriting) _steps[&stage] = Step::Inherited;
    }

    static void InheritSounds(StageConfig& stage, const StageConfig& parent) {
        if (!parent.MetaData || parent.MetaData->SoundList.Count() == 0) return;
        if (!stage.MetaData) stage.MetaData.emplace();
        for (const auto& [sound, files] : parent.MetaData->SoundList) stage.MetaData->SoundList.TryAdd(sound, files);
    }

    // If a stage is needed while it is still being expanded, its current lines are used.
    void Expand(StageConfig& stage) {
        if (_steps[&stage] == Step::Complete) return;
        if (std::exchange(_steps[&stage], Step::Expanding) == Step::Expanding) {
            _steps[&stage] = Step::Complete;
            return;
        }
        for (auto& [name, state] : stage.States) {
            Expand(stage, name, state.EnterSequence);
            Expand(stage, name, state.LeaveSequence);
        }
        for (auto& [name, lines] : stage.ExternalSequences) Expand(stage, name, lines);
        _steps[&stage] = Step::Complete;
    }

    void Expand(StageConfig& stage, const std::string& sequence, Words& lines) {
        if (!_expanded.insert(&lines).second) return;
        Words expanded;
        for (const std::string& line : Words(lines)) {
            const auto words = Split(line, ' ');
            const bool isDone = words.size() == 4 || TryParse<int32_t>(words.back());
            const std::optional<Words> inserted =
                EqualsIgnoringCase(words[0], "run") && !isDone ? FindLines(stage, sequence, words) : std::nullopt;
            expanded.push_back(inserted ? line + " " + std::to_string(inserted->size()) : line);
            if (inserted) std::ranges::copy(*inserted, std::back_inserter(expanded));
        }
        lines = std::move(expanded);
    }

    std::optional<Words> FindLines(const StageConfig& stage, const std::string& sequence,
                                   const std::vector<std::string_view>& words) {
        StageConfig* target = words.size() > 1 ? _stages.Find(words[1]) : nullptr;
        if (!target) return std::nullopt;
        if (target != &stage && _steps[target] != Step::Complete) {
            Inherit(*target);
            Expand(*target);
        }
        if (Words* named = words.size() > 2 ? target->ExternalSequences.Find(words[2]) : nullptr) {
            Expand(*target, std::string(words[2]), *named);
            return *named;
        }
        StateConfig* state = target->States.Find(sequence);
        if (!state || state->EnterSequence.empty()) return std::nullopt;
        Expand(*target, sequence, state->EnterSequence);
        return state->EnterSequence;
    }

    Dictionary<std::string, StageConfig>& _stages;
    std::unordered_map<const StageConfig*, Step> _steps;
    std::unordered_set<const Words*> _expanded; // sequences expanded or being expanded, to prevent endless recursion
};

} // namespace

void CompleteStages(GameConfiguration& configuration) { StageCompletion(configuration.Stages).Run(); }

} // namespace ZodaDerira2
