#include "game/tutorial/TutorialSimulation.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/tutorial/Effects.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;

void TutorialSimulation::Describe(DescriptionOf<TutorialSimulation>& type) {
    using Self = TutorialSimulation;
    type.Base<BrackwenSimulation>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _activeFTUESteps, _reachedFTUESteps, _ftueStepCount, _isFTUEDisabled, GrantedFTUELoot,
            _scriptedGameInProgress, _scriptedGameCompletions)
    type.Property("FTUEComplete", &Self::FTUEComplete);
    type.Property("ActiveFTUESteps", &Self::ActiveFTUESteps);
    type.Property("FTUEStepCount", &Self::FTUEStepCount);
    type.Property("IsFTUEDisabled", &Self::IsFTUEDisabled);
    type.Method("HasSeenFTUESequence", &Self::HasSeenFTUESequence, {"sequence"});
    type.Method("IsOnFTUESequence", &Self::IsOnFTUESequence, {"protoSequence"});
    type.Method("IsOnFTUEStep", &Self::IsOnFTUEStep, {"protoSequence", "stepName"});
    type.Method("IsFTUEStepComplete", &Self::IsFTUEStepComplete, {"protoSequence", "stepName"});
    type.Method("HasReachSequenceInFTUESession", &Self::HasReachSequenceInFTUESession, {"protoSequence", "stepName"});
    type.Method("ScriptedGameIsInProgress", &Self::ScriptedGameIsInProgress, {"scriptedGame"});
    type.Method("ScriptedGameRequirementsMet", &Self::ScriptedGameRequirementsMet, {"scriptedGame"});
    type.Method("HasCompletedScriptedGame", &Self::HasCompletedScriptedGame, {"scriptedGame"});
}

TutorialSimulation::Sequence TutorialSimulation::Current(const SequenceRef& sequence) const {
    return ProtoResolver()->GetOrDefaultByID<ProtoFTUESequence>(sequence.ProtoID());
}

TutorialSimulation::SequenceRef TutorialSimulation::LastSequence() const {
    const auto misc = ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    return misc && misc->MetaSim ? misc->MetaSim->LastFTUESequence : nullptr;
}

bool TutorialSimulation::FTUEComplete() const {
    const SequenceRef last = LastSequence();
    return !last.HasValue() || HasSeenFTUESequence(last.Proto());
}

bool TutorialSimulation::HasSeenFTUESequence(const Sequence& sequence) const {
    if (_isFTUEDisabled) return true;
    const Steps* steps = sequence ? _activeFTUESteps.Find(sequence) : nullptr;
    return steps && steps->IsEmpty();
}

// Returns null if the sequence was never started.
const TutorialSimulation::Steps* TutorialSimulation::FindSteps(const Sequence& sequence,
                                                               std::string_view caller) const {
    if (sequence) return _activeFTUESteps.Find(sequence);
    QzLogger::LogError(LogChannel, "{0} passed null protoSequence", caller);
    return nullptr;
}

int32_t TutorialSimulation::IndexOf(const ProtoFTUESequence& sequence, const std::string& stepName) {
    const int32_t index = sequence.IndexOf(sequence.GetFTUEStep(stepName));
    if (index < 0)
        QzLogger::LogError(LogChannel, "ProtoFTUEStep {0} wasn't found in its owning sequence {1}", stepName,
                           sequence.ProtoName());
    return index;
}

bool TutorialSimulation::IsOnFTUESequence(const Sequence& protoSequence) const {
    const Steps* steps = FindSteps(protoSequence, "IsOnFTUESequence");
    return steps && !steps->IsEmpty();
}

bool TutorialSimulation::IsOnFTUEStep(const Sequence& protoSequence, const std::string& stepName) const {
    const Steps* steps = FindSteps(protoSequence, "IsOnFTUEStep");
    return steps && steps->Contains(IndexOf(*protoSequence, stepName));
}

bool TutorialSimulation::IsFTUEStepComplete(const Sequence& protoSequence, const std::string& stepName) const {
    const Steps* steps = FindSteps(protoSequence, "IsFTUEStepComplete");
    if (!steps || steps->IsEmpty()) return steps;
    const int32_t index = IndexOf(*protoSequence, stepName);
    return index >= 0 && std::ranges::any_of(*steps, [&](int32_t active) { return active > index; });
}

bool TutorialSimulation::HasReachSequenceInFTUESession(const Sequence& protoSequence,
                                                       const std::string& stepName) const {
    const Steps* reached = protoSequence ? _reachedFTUESteps.Find(protoSequence) : nullptr;
    return reached && reached->Contains(IndexOf(*protoSequence, stepName));
}

std::vector<Ref<ProtoFTUEStep>> TutorialSimulation::ActiveFTUESteps() const {
    std::vector<Ref<ProtoFTUEStep>> active;
    for (const auto& [ref, steps] : _activeFTUESteps)
        if (const Sequence sequence = Current(ref))
            for (const int32_t index : steps)
                if (index < sequence->Count()) active.push_back(sequence->Item(index));
    return active;
}

bool TutorialSimulation::StartFTUEStep(const Sequence& sequence, int32_t stepIndex) {
    if (!sequence || stepIndex < 0 || stepIndex >= sequence->Count()) return false;
    _activeFTUESteps[sequence].Add(stepIndex);
    _reachedFTUESteps[sequence].Add(stepIndex);
    return true;
}

bool TutorialSimulation::EndFTUEStep(const Sequence& sequence, int32_t stepIndex) {
    Steps* steps = sequence ? _activeFTUESteps.Find(sequence) : nullptr;
    if (steps) steps->Remove(stepIndex);
    return steps;
}

void TutorialSimulation::EndAllFTUESteps() {
    for (auto& [sequence, steps] : _activeFTUESteps) steps.Clear();
}

void TutorialSimulation::EndAllFTUEs() {
    const auto all =
        ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoFTUESequence>>(IDs::FTUESequence::Collection);
    if (!all) return;
    for (const Sequence& sequence : *all) _activeFTUESteps[sequence].Clear();
}

void TutorialSimulation::DisableFtue() {
    EndAllFTUEs();
    _isFTUEDisabled = true;
    Publish(FTUEDisabledEvent());
}

void TutorialSimulation::MarkFTUEComplete() {
    if (const SequenceRef last = LastSequence(); last.HasValue()) _activeFTUESteps[last].Clear();
}

void TutorialSimulation::StartAutomaticFTUEs() {
    const auto ftue = ProtoResolver()->GetOrDefaultByID<ProtoFTUE>(IDs::FTUE);
    if (!ftue) return;
    for (const SequenceRef& sequence : ftue->AutoStartSequences)
        if (sequence && !_activeFTUESteps.Contains(sequence)) StartFTUEStep(sequence.Proto(), sequence->StartIndex());
}

void TutorialSimulation::StartFTUESession() {
    _isFTUEDisabled = false;
    _scriptedGameInProgress = {};
    _activeFTUESteps.RemoveWhere([this](const auto& entry) { return !Current(entry.first); });
    StartAutomaticFTUEs();
    RollbackFTUE();
    _reachedFTUESteps = _activeFTUESteps;
}

// Moves each active step back to the last checkpoint of its sequence. If there is none, the step stays active. For the
// main tutorial, the finished steps that the player has to repeat are subtracted from _ftueStepCount.
void TutorialSimulation::RollbackFTUE() {
    const auto ftue = ProtoResolver()->GetOrDefaultByID<ProtoFTUE>(IDs::FTUE);
    for (auto& [ref, steps] : _activeFTUESteps) {
        const Sequence sequence = Current(ref);
        Steps kept, repeated;
        for (const int32_t active : steps) {
            const int32_t last = std::min(active, sequence->Count() - 1);
            int32_t index = last;
            while (index >= 0 && !sequence->Item(index)->IsCheckpoint) --index;
            if (index < 0) index = last; // there is no checkpoint: the step stays active
            kept.Add(index);
            for (; index < last; ++index)
                if (!steps.Contains(index)) repeated.Add(index);
        }
        steps = std::move(kept);
        if (ftue && ftue->OrderOf(ref) >= 0) _ftueStepCount -= repeated.Count();
    }
}

bool TutorialSimulation::ScriptedGameIsInProgress(const ScriptedGame& scriptedGame) const {
    return _scriptedGameInProgress == ProtoRef<ProtoScriptedZidorGame>(scriptedGame);
}

bool TutorialSimulation::ScriptedGameRequirementsMet(const ScriptedGame& scriptedGame) const {
    const auto self = RefTo(const_cast<TutorialSimulation*>(this)).Cast<MetaSimulation>();
    return scriptedGame->Requirement->CheckRequirements(New<MetaSimContext>(self));
}

bool TutorialSimulation::HasCompletedScriptedGame(const ScriptedGame& scriptedGame) const {
    return _isFTUEDisabled || (scriptedGame && _scriptedGameCompletions.Contains(scriptedGame->ProtoID()));
}

void TutorialSimulation::MarkScriptedGameComplete(const ScriptedGame& scriptedGame) {
    if (!scriptedGame || !ScriptedGameIsInProgress(scriptedGame))
        return QzLogger::LogError(
            MetaSimulation::cLogChannel,
            "Attempted to complete scripted game {0} that was already completed or not in progress.",
            scriptedGame ? scriptedGame->ProtoName() : "");
    _scriptedGameCompletions.Add(scriptedGame->ProtoID());
    _scriptedGameInProgress = {};
}

} // namespace Brackwen::Sim::Meta
