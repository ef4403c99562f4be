#pragma once
// The part of the player's simulation that stores the progress in the tutorial. It has an entry for each sequence that
// was started. A finished sequence has no active steps.
//
//     "exp": "Sim.IsOnFTUEStep(@p{ftue_sequence.welcome}, 'play')"
//     sim->StartFTUEStep(sequence, 0);                                     // called by commands (TutorialCommands.h)
//
// An interrupted tutorial resumes at its last checkpoint. The progress in scripted rounds is stored here, too.
#include "content/ProtoRef.h"
#include "game/BrackwenSimulation.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {
class GrantLootEffect;
class ProtoFTUESequence;
class ProtoFTUEStep;
class ProtoScriptedZidorGame;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class TutorialSimulation : public BrackwenSimulation {
public:
    using Sequence = Ref<ProtoFTUESequence>;
    using ScriptedGame = Ref<ProtoScriptedZidorGame>;

    using BrackwenSimulation::BrackwenSimulation;
    static void Describe(DescriptionOf<TutorialSimulation>& type);

    bool FTUEComplete() const; // also true if the content defines no last sequence
    bool HasSeenFTUESequence(const Sequence& sequence) const;
    bool IsOnFTUESequence(const Sequence& protoSequence) const;
    bool IsOnFTUEStep(const Sequence& protoSequence, const std::string& stepName) const;
    bool IsFTUEStepComplete(const Sequence& protoSequence, const std::string& stepName) const;
    bool HasReachSequenceInFTUESession(const Sequence& protoSequence, const std::string& stepName) const;
    std::vector<Ref<ProtoFTUEStep>> ActiveFTUESteps() const;
    int32_t FTUEStepCount() const noexcept { return _ftueStepCount; } // number of finished steps
    bool IsFTUEDisabled() const noexcept { return _isFTUEDisabled; }  // until the next session

    // StartFTUEStep returns false if the step doesn't exist, and EndFTUEStep if the sequence was never started.
    bool StartFTUEStep(const Sequence& sequence, int32_t stepIndex);
    bool EndFTUEStep(const Sequence& sequence, int32_t stepIndex);
    void IncrementFTUEStepCount() { ++_ftueStepCount; }
    void EndAllFTUESteps(); // ends the steps of all sequences that were started
    void EndAllFTUEs();     // ends all sequences in the content
    void DisableFtue();
    void MarkFTUEComplete();

    bool ScriptedGameIsInProgress(const ScriptedGame& scriptedGame) const;
    bool ScriptedGameRequirementsMet(const ScriptedGame& scriptedGame) const;
    bool HasCompletedScriptedGame(const ScriptedGame& scriptedGame) const;
    void MarkScriptedGameInProgress(const ProtoRef<ProtoScriptedZidorGame>& scriptedGame) {
        _scriptedGameInProgress = scriptedGame;
    }
    void MarkScriptedGameNoLongerInProgress() { _scriptedGameInProgress = {}; }
    void MarkScriptedGameComplete(const ScriptedGame& scriptedGame); // must be the game in progress

    HashSet<ProtoRef<GrantLootEffect>> GrantedFTUELoot;

    void StartAutomaticFTUEs(); // starts the sequences that every player has
    void StartFTUESession();    // returns to the last checkpoints

private:
    using SequenceRef = ProtoRef<ProtoFTUESequence>;
    using Steps = HashSet<int32_t>; // step indexes

    const Steps* FindSteps(const Sequence& sequence, std::string_view caller) const;
    static int32_t IndexOf(const ProtoFTUESequence& sequence, const std::string& stepName);
    void RollbackFTUE();
    Sequence Current(const SequenceRef& sequence) const; // from the current content; null if the sequence was removed
    SequenceRef LastSequence() const;

    Dictionary<SequenceRef, Steps> _activeFTUESteps;
    Dictionary<SequenceRef, Steps> _reachedFTUESteps; // steps that were active in this session
    int32_t _ftueStepCount = 0;
    bool _isFTUEDisabled = false;
    ProtoRef<ProtoScriptedZidorGame> _scriptedGameInProgress;
    HashSet<int32_t> _scriptedGameCompletions;
};

} // namespace Brackwen::Sim::Meta
