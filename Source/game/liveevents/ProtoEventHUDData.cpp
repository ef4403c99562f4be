#include "game/liveevents/ProtoEventHUDData.h"

#include "game/MetaSimulation.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/resources/ProtoResource.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(EventPopupTrigger, Unknown, PostLogin, PostZidorGame, EnterPreZidor, PostLevelUp, OnActivate)
QZ_ENUMERATION(AudioCueFrequency, OnceEver, OncePerSession, EveryTime)

void ProtoEventHUDData::PopupTrigger::Describe(DescriptionOf<PopupTrigger>& type) {
    type.Inside<ProtoEventHUDData>();
    ProtoDescription b(type);
    KEY(Trigger, "trigger");
    KEY(Requirement, "requirement").Validated();
}
void ProtoEventHUDData::AudioCue::Describe(DescriptionOf<AudioCue>& type) {
    type.Inside<ProtoEventHUDData>();
    ProtoDescription b(type);
    KEY(AudioName, "audio_name");
    KEY(Frequency, "frequency");
}
void ProtoEventHUDData::AudioData::Describe(DescriptionOf<AudioData>& type) {
    type.Inside<ProtoEventHUDData>();
    ProtoDescription b(type);
    KEY(AdditionalSoundbanks, "additional_soundbanks");
    KEY(AudioCues, "audio_cues");
}

void ProtoEventHUDData::Describe(DescriptionOf<ProtoEventHUDData>& type) {
    ProtoDescription b(type);
    b.Category("event_hud_data");
    KEY(MainPageViewTemplate, "main_page_prefab");
    KEY(PopupViewTemplate, "popup_prefab");
    KEY(RewardsOverviewViewTemplate, "rewards_overview_prefab");
    KEY(PopupTriggers, "popup_triggers").Validated();
    KEY(CarouselViewTemplate, "carousel_prefab");
    KEY(CarouselRequirement, "carousel_requirement").Validated();
    KEY(CarouselDeepLinkURI, "carousel_deep_link_uri");
    KEY(RoundelViewTemplate, "roundel_prefab");
    KEY(RoundelRequirement, "roundel_requirement").Validated();
    KEY(IsRoundelVisibleAtCardSelect, "only_visible_at_center_of_card_select");
    KEY(RoundelPriority, "roundel_priority");
    KEY(RoomSelectBannerViewTemplate, "room_select_banner_prefab");
    KEY(RoomSelectBannerRequirement, "room_select_banner_requirement").Validated();
    KEY(RoomSelectBannerDeepLinkURI, "room_select_link_uri");
    KEY(PreZidorRoundelRequirement, "pre_zidor_roundel_requirement").Validated();
    KEY(RoundelDeepLinkURI, "roundel_deep_link_uri");
    KEY(DealRequirement, "deal_requirement").Validated();
    KEY(DealDeepLinkURI, "deal_deep_link_uri");
    KEY(DealRequirement2, "deal_requirement_2").Validated();
    KEY(DealDeepLinkURI2, "deal_deep_link_uri_2");
    KEY(ResetSweepstakeEntry, "reset_sweepstake_entry").Resolved();
    KEY(BoostTimerIcon, "boost_timer_icon");
    KEY(PassPointBoostTimerIcon, "pass_point_boost_timer_icon");
    KEY(SpecialBetBarModifierViewTemplate, "special_bet_bar_modifier_prefab");
    KEY(SpecialBetBarModifierMultiplierExp, "special_bet_bar_modifier_multiplier_exp");
    KEY(EventAudioData, "audio_data");
    KEY(StringFields, "strings");
    KEY(ImageFields, "images");
    KEY(ColorFields, "colors");
    KEY(BattlePass, "infinite_bar").Validated();
}

void ProtoEventHUDData::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    const auto requireAsset = [&](const char* what, const char* folder, const std::string& prefab) {
        const std::string path = folder + prefab;
        if (!prefab.empty() && !services.DoesAssetExist(path))
            services.RecordError(Format("{0} prefab {1} does not exist. If this event doesn't need one, leave the "
                                        "field empty or remove it entirely.",
                                        what, path));
    };
    requireAsset("Popup", "UI/", PopupViewTemplate);
    requireAsset("Carousel", "", CarouselViewTemplate);
    requireAsset("Roundel", "", RoundelViewTemplate);
    requireAsset("Rewards Overview", "UI/", RewardsOverviewViewTemplate);
}

bool ProtoEventHUDData::EligibleForPopupTrigger(EventPopupTrigger moment,
                                                const Ref<ScheduledEventContext>& context) const {
    return std::ranges::any_of(PopupTriggers, [&](const Ref<PopupTrigger>& trigger) {
        return trigger->Trigger == moment &&
               (!trigger->Requirement || trigger->Requirement->CheckRequirements(context));
    });
}

} // namespace Brackwen::Sim::Proto
