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
    QZ_KEY(Trigger, "trigger");
    QZ_KEY(Requirement, "requirement").Validated();
}
void ProtoEventHUDData::AudioCue::Describe(DescriptionOf<AudioCue>& type) {
    type.Inside<ProtoEventHUDData>();
    ProtoDescription b(type);
    QZ_KEY(AudioName, "audio_name");
    QZ_KEY(Frequency, "frequency");
}
void ProtoEventHUDData::AudioData::Describe(DescriptionOf<AudioData>& type) {
    type.Inside<ProtoEventHUDData>();
    ProtoDescription b(type);
    QZ_KEY(AdditionalSoundbanks, "additional_soundbanks");
    QZ_KEY(AudioCues, "audio_cues");
}

void ProtoEventHUDData::Describe(DescriptionOf<ProtoEventHUDData>& type) {
    ProtoDescription b(type);
    b.Category("event_hud_data");
    QZ_KEY(MainPageViewTemplate, "main_page_prefab");
    QZ_KEY(PopupViewTemplate, "popup_prefab");
    QZ_KEY(RewardsOverviewViewTemplate, "rewards_overview_prefab");
    QZ_KEY(PopupTriggers, "popup_triggers").Validated();
    QZ_KEY(CarouselViewTemplate, "carousel_prefab");
    QZ_KEY(CarouselRequirement, "carousel_requirement").Validated();
    QZ_KEY(CarouselDeepLinkURI, "carousel_deep_link_uri");
    QZ_KEY(RoundelViewTemplate, "roundel_prefab");
    QZ_KEY(RoundelRequirement, "roundel_requirement").Validated();
    QZ_KEY(IsRoundelVisibleAtCardSelect, "only_visible_at_center_of_card_select");
    QZ_KEY(RoundelPriority, "roundel_priority");
    QZ_KEY(RoomSelectBannerViewTemplate, "room_select_banner_prefab");
    QZ_KEY(RoomSelectBannerRequirement, "room_select_banner_requirement").Validated();
    QZ_KEY(RoomSelectBannerDeepLinkURI, "room_select_link_uri");
    QZ_KEY(PreZidorRoundelRequirement, "pre_zidor_roundel_requirement").Validated();
    QZ_KEY(RoundelDeepLinkURI, "roundel_deep_link_uri");
    QZ_KEY(DealRequirement, "deal_requirement").Validated();
    QZ_KEY(DealDeepLinkURI, "deal_deep_link_uri");
    QZ_KEY(DealRequirement2, "deal_requirement_2").Validated();
    QZ_KEY(DealDeepLinkURI2, "deal_deep_link_uri_2");
    QZ_KEY(ResetSweepstakeEntry, "reset_sweepstake_entry").Resolved();
    QZ_KEY(BoostTimerIcon, "boost_timer_icon");
    QZ_KEY(PassPointBoostTimerIcon, "pass_point_boost_timer_icon");
    QZ_KEY(SpecialBetBarModifierViewTemplate, "special_bet_bar_modifier_prefab");
    QZ_KEY(SpecialBetBarModifierMultiplierExp, "special_bet_bar_modifier_multiplier_exp");
    QZ_KEY(EventAudioData, "audio_data");
    QZ_KEY(StringFields, "strings");
    QZ_KEY(ImageFields, "images");
    QZ_KEY(ColorFields, "colors");
    QZ_KEY(BattlePass, "infinite_bar").Validated();
}

void ProtoEventHUDData::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    const auto requireAsset = [&](const char* name, const char* folder, const std::string& prefab) {
        const std::string path = folder + prefab;
        if (!prefab.empty() && !services.DoesAssetExist(path))
            services.RecordError(Format("{0} prefab {1} does not exist. If this event doesn't need one, leave the "
                                        "field empty or remove it entirely.",
                                        name, path));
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
