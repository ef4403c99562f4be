#pragma once
// The tutorial, as defined in the content. It consists of sequences, and each sequence consists of steps. A step waits
// for an event, and then runs its effects.
//
//     "ftue": {"talking_head_list": {"default": {…}}, "auto_start_sequences": ["ftue_sequence.welcome"],
//              "ordered_ftue_sequences": ["ftue_sequence.welcome", "ftue_sequence.first_round"]},
//     "ftue_sequence": {"welcome": {"sequence": [
//         {"name": "start", "event": "on_panel_shown", "is_checkpoint": true,
//          "event_requirements": {"exp": "PanelName == 'Town'"},
//          "effects": [{"type": "show_conversation", "script": [{"left": {"message": "^Hello!^"}}]},
//                      {"type": "advance_ftue"}]},
//         {"name": "play", …}]}}
//
// Expressions are evaluated in an FTUEContext. Effects.h contains the effects, TutorialSimulation.h the player's
// progress.
#include "game/ProtoRequirement.h"
#include "game/tutorial/TalkingHeads.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

class FTUEContext;
class ProtoFTUEEffect;
class ProtoFTUESequence;

class ProtoFTUEStep final : public ProtoObject {
public:
    ProtoFTUEStep();
    ~ProtoFTUEStep() override;
    static void Describe(DescriptionOf<ProtoFTUEStep>& type);
    void Validate(IValidationServices& services) override;

    int32_t Index() const; // index in the sequence
    // Returns the next step in the sequence, or null after the last one. ProtoFTUE then determines how the tutorial
    // continues. Skips steps whose name is empty or already used, because these are errors in the content.
    Ref<ProtoFTUEStep> NextStep() const;

    std::string Name, Description;
    ProtoRef<ProtoFTUESequence> Sequence;
    bool IsCheckpoint = false; // whether an interrupted tutorial resumes here
    bool Block = false;        // if true, nothing else is shown until the overlay is hidden
    std::string Event;         // the event that triggers the step, or "auto" to start without one
    Ref<ProtoRequirement<FTUEContext>> EventRequirements;
    // Delay before the effects.
    TimeSpan Delay;
    int32_t DelayFrames = 0;
    bool DelayBlocksPresentation = true;
    Array<Ref<ProtoFTUEEffect>> Effects; // run in this order; null effects are skipped
};

class ProtoFTUESequence final : public ProtoObject {
public:
    using Step = Ref<ProtoFTUEStep>;
    static constexpr std::string_view START_NAME = "start";

    static void Describe(DescriptionOf<ProtoFTUESequence>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    int32_t Count() const { return static_cast<int32_t>(Steps.size()); }
    const Step& Item(int32_t index) const;          // throws ArgumentOutOfRangeException
    Step GetFTUEStep(const std::string& key) const; // the first step with this name, or null
    int32_t IndexOf(const Step& step) const;        // -1 if the step isn't in the sequence
    Step Start() const;                             // the last step called "start"
    int32_t StartIndex() const { return IndexOf(Start()); }
    Step End() const { return Steps.empty() ? nullptr : Steps.back(); }

    int32_t Version = 0;
    HashSet<std::string> Tags;
    Array<Step> Steps;
};

class ProtoFTUE final : public ProtoObject {
public:
    using SequenceRef = ProtoRef<ProtoFTUESequence>;

    static void Describe(DescriptionOf<ProtoFTUE>& type);
    void Validate(IValidationServices& services) override;

    // Returns the step that follows `step` in the tutorial: the next one in its sequence, or the start of the next
    // ordered sequence. Null at the end of the tutorial.
    Ref<ProtoFTUEStep> GetNextStep(const Ref<ProtoFTUEStep>& step) const;
    int32_t OrderOf(const SequenceRef& sequence) const; // index in OrderedFTUESequences, or -1

    Ref<ProtoFTUETalkingHeadList> TalkingHeadList;
    Array<SequenceRef> AutoStartSequences;   // started for every player
    Array<SequenceRef> OrderedFTUESequences; // the main tutorial
};

} // namespace Brackwen::Sim::Proto
