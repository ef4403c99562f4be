#include "game/tutorial/ProtoFTUE.h"

#include "game/MetaSimulation.h"
#include "game/tutorial/Effects.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

ProtoFTUEStep::ProtoFTUEStep() = default;
ProtoFTUEStep::~ProtoFTUEStep() = default;

void ProtoFTUEStep::Describe(DescriptionOf<ProtoFTUEStep>& type) {
    using Self = ProtoFTUEStep;
    ProtoDescription b(type);
    b.Category("ftue_step");
    QZ_KEY(Name, "name");
    QZ_KEY(Description, "description");
    QZ_KEY(IsCheckpoint, "is_checkpoint");
    QZ_KEY(Block, "block");
    QZ_KEY(Event, "event");
    QZ_KEY(EventRequirements, "event_requirements");
    QZ_KEY(Delay, "delay");
    QZ_KEY(DelayFrames, "delay_frames");
    QZ_KEY(DelayBlocksPresentation, "delay_blocks_presentation");
    QZ_KEY(Effects, "effects");
    QZ_EACH(QZ_SERIALIZED_FIELD, Sequence)
    b.Property("NextStep", &Self::NextStep);
    b.Property("Index", &Self::Index);
}

void ProtoFTUEStep::Validate(IValidationServices& services) {
    // The events that the client publishes, and some that are accepted although nothing publishes them.
    static const std::vector<std::string_view> cEvents{
        "auto",
        "on_ui_state_change",
        "on_character_tier_up",
        "on_ultimate_ready",
        "on_panel_preshow",
        "on_panel_shown",
        "on_panel_hidden",
        "on_panel_closed",
        "on_adventure_unlocked",
        "on_adventure_activated",
        "on_adventure_completed",
        "on_adventure_point_unlocked",
        "on_adventure_point_completed",
        "on_loot_granted",
        "on_celebration_displayed",
        "on_castle_presentation_completed",
        "on_gacha_presentation_completed",
        "on_encounter_begin",
        "on_encounter_end",
        "on_damage_taken",
        "on_scene_marker",
        "on_ftue_named_event",
        "on_dungeon_post_intro",
        "on_prebingo_shown",
        "on_camera_ready",
        "on_terms_of_service_displayed",
        "on_terms_of_service_accepted",
        "on_club_zidor_shown",
        "on_enter_slots_select_from_slots",
        "on_zidor_ball_called",
        "on_called_ball_found_on_space",
        "on_local_player_called_zidor",
        "on_daubed_space",
        "on_powerup_ready",
        "on_powerup_card_activated",
        "on_swapped_cards",
    };
    ProtoObject::Validate(services);
    if (!Event.empty() && std::ranges::find(cEvents, Event) == cEvents.end())
        services.RecordError(Format("'{0}' is not a valid event. Valid events are:\n{1}", Event, Join(cEvents, "\n")));
}

int32_t ProtoFTUEStep::Index() const { return Sequence->IndexOf(RefTo(const_cast<ProtoFTUEStep*>(this))); }

Ref<ProtoFTUEStep> ProtoFTUEStep::NextStep() const {
    for (int32_t next = Index() + 1; next < Sequence->Count(); ++next) {
        const Ref<ProtoFTUEStep>& step = Sequence->Item(next);
        if (step && !step->Name.empty() && Sequence->GetFTUEStep(step->Name) == step) return step;
    }
    return {};
}

void ProtoFTUESequence::Describe(DescriptionOf<ProtoFTUESequence>& type) {
    using Self = ProtoFTUESequence;
    ProtoDescription b(type);
    b.Category("ftue_sequence");
    QZ_KEY(Version, "version");
    QZ_KEY(Tags, "tags");
    QZ_KEY(Steps, "sequence").Validated();
    b.Property("Count", &Self::Count);
    b.Property("Start", &Self::Start);
    b.Property("End", &Self::End);
    b.Method("GetFTUEStep", &Self::GetFTUEStep, {"key"});
}

void ProtoFTUESequence::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (const Step& step : Steps)
        if (step) step->Sequence = this;
}

void ProtoFTUESequence::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Start()) return services.RecordError("FTUE sequence is missing a 'start' step. " + ProtoPath() + "'");
    if (Tags.Contains("")) services.RecordError("Invalid tag in tag list");
    HashSet<std::string> names;
    for (const Step& step : Steps) {
        if (!step || step->Name.empty())
            services.RecordError("Invalid entry in sequence list");
        else if (!names.Add(step->Name))
            services.RecordError("Duplicate key '" + step->Name + "' in sequence list");
    }
}

const ProtoFTUESequence::Step& ProtoFTUESequence::Item(int32_t index) const {
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeException("index");
    return Steps[static_cast<size_t>(index)];
}

ProtoFTUESequence::Step ProtoFTUESequence::GetFTUEStep(const std::string& key) const {
    const auto step = std::ranges::find_if(Steps, [&](const Step& each) { return each && each->Name == key; });
    return step == Steps.end() ? nullptr : *step;
}

int32_t ProtoFTUESequence::IndexOf(const Step& step) const {
    const auto found = std::ranges::find(Steps, step);
    return !step || found == Steps.end() ? -1 : static_cast<int32_t>(found - Steps.begin());
}

ProtoFTUESequence::Step ProtoFTUESequence::Start() const {
    const auto start =
        std::find_if(Steps.rbegin(), Steps.rend(), [](const Step& step) { return step && step->Name == START_NAME; });
    return start == Steps.rend() ? nullptr : *start;
}

void ProtoFTUE::Describe(DescriptionOf<ProtoFTUE>& type) {
    using Self = ProtoFTUE;
    ProtoDescription b(type);
    b.Instance("ftue");
    QZ_KEY(TalkingHeadList, "talking_head_list").Required("Must define a talking head list").Validated();
    QZ_KEY(AutoStartSequences, "auto_start_sequences").Resolved();
    QZ_KEY(OrderedFTUESequences, "ordered_ftue_sequences");
    b.Method("GetNextStep", &Self::GetNextStep, {"step"});
}

void ProtoFTUE::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    for (size_t i = 0; i < AutoStartSequences.size(); ++i)
        if (!AutoStartSequences[i].HasValue())
            services.RecordError(Format("No auto-start sequence defined at index {0}", i));
    services.RequireReferences(OrderedFTUESequences);

    // Each sequence may only lead to one other sequence.
    HashSet<int32_t> linked;
    for (size_t i = 0; i + 1 < OrderedFTUESequences.size(); ++i) {
        const SequenceRef &sequence = OrderedFTUESequences[i], &next = OrderedFTUESequences[i + 1];
        if (linked.Add(sequence.ProtoID()) || !sequence || !next || !sequence->End() || !next->Start()) continue;
        services.RecordError(Format("Processing OrderedFTUESequenceEntrySteps is replacing next step on {0} with {1}.  "
                                    "That value should have previously been null.",
                                    sequence->End()->ProtoPath(), next->Start()->ProtoPath()));
    }
}

int32_t ProtoFTUE::OrderOf(const SequenceRef& sequence) const {
    const auto found = std::ranges::find(OrderedFTUESequences, sequence);
    return found == OrderedFTUESequences.end() ? -1 : static_cast<int32_t>(found - OrderedFTUESequences.begin());
}

Ref<ProtoFTUEStep> ProtoFTUE::GetNextStep(const Ref<ProtoFTUEStep>& step) const {
    if (!step || !step->Sequence) return {};
    if (Ref<ProtoFTUEStep> next = step->NextStep()) return next;
    // If a sequence is listed more than once, the last entry that is followed by another sequence counts.
    for (size_t i = OrderedFTUESequences.size(); i-- > 1;) {
        const SequenceRef& following = OrderedFTUESequences[i];
        if (OrderedFTUESequences[i - 1] != step->Sequence || !following) continue;
        if (Ref<ProtoFTUEStep> start = following->Start()) return start;
    }
    return {};
}

} // namespace Brackwen::Sim::Proto
