#include "game/leagues/ProtoLeagueEvent.h"

#include "game/MetaSimulation.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/resources/ProtoResource.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoLeagueEventMailTemplate,
           Category("league_event_mail").Base<ProtoMailMessageTemplate<LeagueEventContext>>())
QZ_CONTENT(ProtoLeagueEventSeasonMailTemplate,
           Category("league_event_season_mail").Base<ProtoMailMessageTemplate<LeagueSeasonContext>>())
QZ_CONTENT(ProtoLeagueEventThresholdLoot, Category("league_event_threshold_loot").Base<LootTable<IRandomContext>>())

void Describe(DescriptionOf<ProtoLeagueEvent::ScoreType>& type) {
    using Self = ProtoLeagueEvent::ScoreType;
    type.Inside<ProtoLeagueEvent>();
    QZ_ENUMERATORS(AutoFromLoot, ByContribution)
}

void ProtoLeagueEvent::ScoreThresholdReward::Describe(DescriptionOf<ScoreThresholdReward>& type) {
    type.Inside<ProtoLeagueEvent>();
    ProtoDescription b(type);
    QZ_KEY(Name, "name");
    QZ_KEY(Score, "score");
    QZ_KEY(Rewards, "rewards").Required("Score threshold reward tier's 'rewards' field must be set.").Validated();
}
void ProtoLeagueEvent::EventInfo::Describe(DescriptionOf<EventInfo>& type) {
    type.Inside<ProtoLeagueEvent>();
    ProtoDescription b(type);
    QZ_KEY(Description, "description").Translated();
    QZ_KEY(Image, "image");
    QZ_KEY(ButtonText, "button_text").Translated();
    QZ_KEY(ButtonAction, "button_action");
}

QZ_CONTENT(ProtoLeagueEvent, Category("league_events"), QZ_KEY(Name, "name"), QZ_KEY(Type, "score_type"),
           QZ_KEY(ScoreLootProto, "score_loot_proto").Resolved(),
           QZ_KEY(ContributionResource, "contribution_resource").Resolved(),
           QZ_KEY(ScoreboardViewTemplate, "scoreboard_prefab"), QZ_KEY(CarouselViewTemplate, "carousel_prefab"),
           QZ_KEY(ScoreIcon, "score_icon"), QZ_KEY(EventBannerIcon, "event_banner_icon"),
           QZ_KEY(StartToaster, "start_toaster").Resolved(), QZ_KEY(EndToaster, "end_toaster").Resolved(),
           QZ_KEY(RewardMail, "reward_mail").Resolved(), QZ_KEY(Rewards, "rewards").Validated(),
           QZ_KEY(ScoreThresholdRewards, "score_threshold_rewards").Validated(),
           QZ_KEY(StartRestPeriod, "start_rest_period"), QZ_KEY(EndRestPeriod, "end_rest_period"),
           QZ_KEY(EventInfoPages, "info"))

void ProtoLeagueEvent::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    std::ranges::stable_sort(ScoreThresholdRewards, {}, [](const auto& reward) { return reward->Score; });
}

void ProtoLeagueEvent::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Rewards && !RewardMail) services.RecordError("'rewards' come with a letter: 'reward_mail' must be defined.");
    if (Type == ScoreType::ByContribution && !ContributionResource)
        services.RecordError("Nobody could win a point: 'contribution_resource' must be defined.");
}

QZ_CONTENT(ProtoLeagueEventSeason, Category("league_seasons"), QZ_KEY(Name, "name"),
           QZ_KEY(Rewards, "rewards").Validated(), QZ_KEY(SeasonEndRewardMail, "season_end_reward_mail").Resolved(),
           QZ_KEY(ScoreIcon, "score_icon"))

void ProtoLeagueEventSeason::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Rewards && !SeasonEndRewardMail)
        services.RecordError("'rewards' come with a letter: 'season_end_reward_mail' must be defined.");
}

} // namespace Brackwen::Sim::Proto
