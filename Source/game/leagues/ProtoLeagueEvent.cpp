#include "game/leagues/ProtoLeagueEvent.h"

#include "game/MetaSimulation.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/resources/ProtoResource.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

CONTENT(ProtoLeagueEventMailTemplate,
        Category("league_event_mail").Base<ProtoMailMessageTemplate<LeagueEventContext>>())
CONTENT(ProtoLeagueEventSeasonMailTemplate,
        Category("league_event_season_mail").Base<ProtoMailMessageTemplate<LeagueSeasonContext>>())
CONTENT(ProtoLeagueEventThresholdLoot, Category("league_event_threshold_loot").Base<LootTable<ILootTableContext>>())

void Describe(DescriptionOf<ProtoLeagueEvent::ScoreType>& type) {
    using Self = ProtoLeagueEvent::ScoreType;
    type.Inside<ProtoLeagueEvent>();
    QZ_EACH(QZ_ENUMERATOR, AutoFromLoot, ByContribution)
}

void ProtoLeagueEvent::ScoreThresholdReward::Describe(DescriptionOf<ScoreThresholdReward>& type) {
    type.Inside<ProtoLeagueEvent>();
    ProtoDescription b(type);
    KEY(Name, "name");
    KEY(Score, "score");
    KEY(Rewards, "rewards").Required("Score threshold reward tier's 'rewards' field must be set.").Validated();
}
void ProtoLeagueEvent::EventInfo::Describe(DescriptionOf<EventInfo>& type) {
    type.Inside<ProtoLeagueEvent>();
    ProtoDescription b(type);
    KEY(Description, "description");
    KEY(Image, "image");
    KEY(ButtonText, "button_text");
    KEY(ButtonAction, "button_action");
}

CONTENT(ProtoLeagueEvent, Category("league_events"), KEY(Name, "name"), KEY(Type, "score_type"),
        KEY(ScoreLootProto, "score_loot_proto").Resolved(),
        KEY(ContributionResource, "contribution_resource").Resolved(), KEY(ScoreboardViewTemplate, "scoreboard_prefab"),
        KEY(CarouselViewTemplate, "carousel_prefab"), KEY(ScoreIcon, "score_icon"),
        KEY(EventBannerIcon, "event_banner_icon"), KEY(StartToaster, "start_toaster").Resolved(),
        KEY(EndToaster, "end_toaster").Resolved(), KEY(RewardMail, "reward_mail").Resolved(),
        KEY(Rewards, "rewards").Validated(), KEY(ScoreThresholdRewards, "score_threshold_rewards").Validated(),
        KEY(StartRestPeriod, "start_rest_period"), KEY(EndRestPeriod, "end_rest_period"), KEY(EventInfoPages, "info"))

void ProtoLeagueEvent::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    std::ranges::stable_sort(ScoreThresholdRewards, {}, [](const auto& reward) { return reward->Score; });
}

CONTENT(ProtoLeagueEventSeason, Category("league_seasons"), KEY(Name, "name"), KEY(Rewards, "rewards").Validated(),
        KEY(SeasonEndRewardMail, "season_end_reward_mail").Resolved(), KEY(ScoreIcon, "score_icon"))

} // namespace Brackwen::Sim::Proto
