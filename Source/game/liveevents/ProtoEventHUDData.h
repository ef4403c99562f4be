#pragma once
// Defines how the client presents a live event: its templates, links, sounds, texts and images.
//
//     "event_hud_data": {"party": {"main_page_prefab": "Events/Party", "popup_triggers": [{"trigger": "PostLogin"}],
//         "strings": {"title": "Party!"}, "infinite_bar": {"entries": [{"resource_cap": 20, "loot": {…}}]}}}
//
//     if (event->Proto()->HUDData->EligibleForPopupTrigger(EventPopupTrigger::PostLogin, context)) …
#include "core/localization/LocalizedString.h"
#include "game/ProtoRequirement.h"
#include "game/effects/ProtoScheduledEventEffect.h"

namespace Brackwen::Sim::Proto {

class ProtoBattlePass;
class ProtoResource;

enum class EventPopupTrigger : int32_t {
    Unknown = -1,
    PostLogin,
    PostZidorGame,
    EnterPreZidor,
    PostLevelUp,
    OnActivate
};
void Describe(DescriptionOf<EventPopupTrigger>& type);

enum class AudioCueFrequency : int32_t { OnceEver, OncePerSession, EveryTime };
void Describe(DescriptionOf<AudioCueFrequency>& type);

class ProtoEventHUDData final : public ProtoObject {
public:
    using Requirement = Ref<ProtoRequirement<ScheduledEventContext>>; // null if there is no requirement

    class PopupTrigger final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<PopupTrigger>& type);

        EventPopupTrigger Trigger = EventPopupTrigger::PostLogin;
        ProtoEventHUDData::Requirement Requirement;
    };
    class AudioCue final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<AudioCue>& type);

        std::string AudioName;
        AudioCueFrequency Frequency = AudioCueFrequency::EveryTime;
    };
    class AudioData final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<AudioData>& type);

        Array<std::string> AdditionalSoundbanks;
        Dictionary<std::string, Ref<AudioCue>> AudioCues;
    };

    static void Describe(DescriptionOf<ProtoEventHUDData>& type);
    void Validate(IValidationServices& services) override;
    bool EligibleForPopupTrigger(EventPopupTrigger moment, const Ref<ScheduledEventContext>& context) const;

    // The event's pages.
    std::string MainPageViewTemplate, PopupViewTemplate, RewardsOverviewViewTemplate;
    std::vector<Ref<PopupTrigger>> PopupTriggers;

    // The places in the lobby and before a round where the event is shown. Places without a template are skipped.
    std::string CarouselViewTemplate, CarouselDeepLinkURI;
    Requirement CarouselRequirement;
    std::string RoundelViewTemplate, RoundelDeepLinkURI;
    Requirement RoundelRequirement, PreZidorRoundelRequirement;
    bool IsRoundelVisibleAtCardSelect = false; // if true, only shown in the centre of the card selection
    int32_t RoundelPriority = 0;
    std::string RoomSelectBannerViewTemplate, RoomSelectBannerDeepLinkURI;
    Requirement RoomSelectBannerRequirement;
    std::string DealDeepLinkURI, DealDeepLinkURI2;
    Requirement DealRequirement, DealRequirement2;

    ProtoRef<ProtoResource> ResetSweepstakeEntry; // reset to 0 when the event starts
    Ref<ProtoBattlePass> BattlePass;              // may be null
    std::string BoostTimerIcon, PassPointBoostTimerIcon;
    std::string SpecialBetBarModifierViewTemplate;
    Ref<Express::CompiledExpression<MetaSimContext, int32_t>> SpecialBetBarModifierMultiplierExp;

    Ref<AudioData> EventAudioData = New<AudioData>();
    Dictionary<std::string, Ref<LocalizedString>> StringFields;
    Dictionary<std::string, std::string> ImageFields, ColorFields;
};

} // namespace Brackwen::Sim::Proto
