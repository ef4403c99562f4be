#pragma once
// The part of the player's simulation that knows how far he is in the tutorial. A sequence that he never started has no
// entry; one that he has finished has no active steps.
//
//     "exp": "Sim.IsOnFTUEStep(@p{ftue_sequence.welcome}, 'play')"
//     sim->StartFTUEStep(sequence, 0);                                     // by commands: TutorialCommands.h
//
// An interrupted tutorial goes on from its last checkpoint. Some rounds of it are written out; this knows them, too.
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

    bool FTUEComplete() const; // also if there is no last sequence
    bool HasSeenFTUESequence(const Sequence& sequence) const;
    bool IsOnFTUESequence(const Sequence& protoSequence) const;
    bool IsOnFTUEStep(const Sequence& protoSequence, const std::string& stepName) const;
    bool IsFTUEStepComplete(const Sequence& protoSequence, const std::string& stepName) const;
    bool HasReachSequenceInFTUESession(const Sequence& protoSequence, const std::string& stepName) const;
    std::vector<Ref<ProtoFTUEStep>> ActiveFTUESteps() const;
    int32_t FTUEStepCount() const noexcept { return _ftueStepCount; } // that were ended
    bool IsFTUEDisabled() const noexcept { return _isFTUEDisabled; }  // until the next session

    // These two are false if there is no such step, or if nothing of the sequence was started.
    bool StartFTUEStep(const Sequence& sequence, int32_t stepIndex);
    bool EndFTUEStep(const Sequence& sequence, int32_t stepIndex);
    void IncrementFTUEStepCount() { ++_ftueStepCount; }
    void EndAllFTUESteps(); // of what was started
    void EndAllFTUEs();     // of all there is
    void DisableFtue();
    void MarkFTUEComplete();

    bool ScriptedGameIsInProgress(const ScriptedGame& scriptedGame) const;
    bool ScriptedGameRequirementsMet(const ScriptedGame& scriptedGame) const;
    bool HasCompletedScriptedGame(const ScriptedGame& scriptedGame) const;
    void MarkScriptedGameInProgress(const ProtoRef<ProtoScriptedZidorGame>& scriptedGame) {
        _scriptedGameInProgress = scriptedGame;
    }
    void MarkScriptedGameNoLongerInProgress() { _scriptedGameInProgress = {}; }
    void MarkScriptedGameComplete(const ScriptedGame& scriptedGame); // only the one in progress

    HashSet<ProtoRef<GrantLootEffect>> GrantedFTUELoot;

    void StartAutomaticFTUEs(); // those that every player has
    void StartFTUESession();    // goes back to the checkpoints

private:
    using SequenceRef = ProtoRef<ProtoFTUESequence>;
    using Steps = HashSet<int32_t>; // by their places

    const Steps* FindSteps(const Sequence& sequence, std::string_view caller) const;
    static int32_t IndexOf(const ProtoFTUESequence& sequence, const std::string& stepName);
    void RollbackFTUE();
    Sequence Current(const SequenceRef& sequence) const; // as the content has it now; empty if it is gone
    SequenceRef LastSequence() const;

    Dictionary<SequenceRef, Steps> _activeFTUESteps;
    Dictionary<SequenceRef, Steps> _reachedFTUESteps; // in this session
    int32_t _ftueStepCount = 0;
    bool _isFTUEDisabled = false;
    ProtoRef<ProtoScriptedZidorGame> _scriptedGameInProgress;
    HashSet<int32_t> _scriptedGameCompletions;
};

} // namespace Brackwen::Sim::Meta
