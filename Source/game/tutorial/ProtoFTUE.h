#pragma once
// A player's first steps in the game, as content tells them. A tutorial is made of sequences, and each of these of
// steps: a step waits for something to happen, and then does what its effects say.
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
// Expressions see an FTUEContext. What a player has done of it is his TutorialProgress; Effects.h has the effects.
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
    // In its sequence; empty after the last one. ProtoFTUE knows how the tutorial goes on from there. Steps without a
    // name, or with that of an earlier one, are errors, and are passed over.
    Ref<ProtoFTUEStep> NextStep() const;

    std::string Name, Description;
    ProtoRef<ProtoFTUESequence> Sequence; // that it belongs to
    bool IsCheckpoint = false;            // here an interrupted tutorial goes on
    bool Block = false;                   // nothing else is shown until the overlay is hidden
    std::string Event;                    // that wakes it; "auto" needs none
    Ref<ProtoRequirement<FTUEContext>> EventRequirements;
    // Before the effects.
    TimeSpan Delay;
    int32_t DelayFrames = 0;
    bool DelayBlocksPresentation = true;
    Array<Ref<ProtoFTUEEffect>> Effects; // one after the other; an empty one does nothing
};

class ProtoFTUESequence final : public ProtoObject {
public:
    using Step = Ref<ProtoFTUEStep>;
    static constexpr std::string_view START_NAME = "start";

    static void Describe(DescriptionOf<ProtoFTUESequence>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    int32_t Count() const { return static_cast<int32_t>(Steps.size()); }
    const Step& Item(int32_t index) const;          // ArgumentOutOfRangeException
    Step GetFTUEStep(const std::string& key) const; // the first of that name; empty if there is none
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

    // Where the tutorial goes on: at the next step, or with the next of the ordered sequences. Empty at the end.
    Ref<ProtoFTUEStep> GetNextStep(const Ref<ProtoFTUEStep>& step) const;
    int32_t OrderOf(const SequenceRef& sequence) const; // -1 for one that has no place in the order

    Ref<ProtoFTUETalkingHeadList> TalkingHeadList;
    Array<SequenceRef> AutoStartSequences;   // of every player
    Array<SequenceRef> OrderedFTUESequences; // the main tutorial
};

} // namespace Brackwen::Sim::Proto
