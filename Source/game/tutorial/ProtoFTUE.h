#pragma once
// A player's first steps in the game, as content defines them. A tutorial consists of sequences, and a sequence of
// steps. Each step waits for something to happen, and then runs its effects.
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
// Expressions see an FTUEContext. TutorialSimulation.h stores which steps a player has done; Effects.h has the effects.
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

    int32_t Index() const; // in its sequence
    // The next one in its sequence; null after the last one, where ProtoFTUE decides how the tutorial continues. Steps
    // without a name, or with the name of an earlier one, are errors, and are skipped.
    Ref<ProtoFTUEStep> NextStep() const;

    std::string Name, Description;
    ProtoRef<ProtoFTUESequence> Sequence;
    bool IsCheckpoint = false; // an interrupted tutorial continues here
    bool Block = false;        // nothing else is shown until the overlay is hidden
    std::string Event;         // the event that triggers it; "auto" needs none
    Ref<ProtoRequirement<FTUEContext>> EventRequirements;
    // The delay before the effects.
    TimeSpan Delay;
    int32_t DelayFrames = 0;
    bool DelayBlocksPresentation = true;
    Array<Ref<ProtoFTUEEffect>> Effects; // run in this order; null ones are skipped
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
    Step GetFTUEStep(const std::string& key) const; // the first with that name; null if there is none
    int32_t IndexOf(const Step& step) const;        // -1 if it isn't here
    Step Start() const;                             // the last one called "start"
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

    // The step with which the tutorial continues: the next one, or the start of the next ordered sequence. Null at the
    // end.
    Ref<ProtoFTUEStep> GetNextStep(const Ref<ProtoFTUEStep>& step) const;
    int32_t OrderOf(const SequenceRef& sequence) const; // -1 if it has no place in the order

    Ref<ProtoFTUETalkingHeadList> TalkingHeadList;
    Array<SequenceRef> AutoStartSequences;   // for every player
    Array<SequenceRef> OrderedFTUESequences; // the main tutorial
};

} // namespace Brackwen::Sim::Proto
