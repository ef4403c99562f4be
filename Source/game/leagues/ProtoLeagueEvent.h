#pragma once
// Competitions between clubs. In a league event, a small group of clubs from the same league competes for a few days.
// The best clubs are promoted to the next league, the worst are demoted, and the members win rewards. A season is a
// series of events.
//
//     "league_events": {"weekend_cup": {"name": "Club Cup", "score_loot_proto": "resources.stamina",
//         "reward_mail": "league_event_mail.result", "rewards": {…},
//         "score_threshold_rewards": [{"name": "1000 chips", "score": 1000, "rewards": {…}}]}},
//     "league_seasons": {"spring": {"name": "Spring", "season_end_reward_mail": "league_event_season_mail.result"}}
//
// When the event or season ends, players receive the rewards by mail (LeagueReports.h).
#include "game/leagues/LeagueReports.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/mail/ProtoMailMessageTemplate.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;
class ProtoToaster;

class ProtoLeagueEventMailTemplate final : public ProtoMailMessageTemplate<LeagueEventContext> {
public:
    static void Describe(DescriptionOf<ProtoLeagueEventMailTemplate>& type);
};
class ProtoLeagueEventSeasonMailTemplate final : public ProtoMailMessageTemplate<LeagueSeasonContext> {
public:
    static void Describe(DescriptionOf<ProtoLeagueEventSeasonMailTemplate>& type);
};
// A loot table that several score thresholds can share.
class ProtoLeagueEventThresholdLoot final : public LootTable<IRandomContext> {
public:
    static void Describe(DescriptionOf<ProtoLeagueEventThresholdLoot>& type);
};

class ProtoLeagueEvent final : public ProtoObject {
public:
    enum class ScoreType : int32_t { AutoFromLoot, ByContribution };

    // A reward that every member can claim once the club has reached the given score.
    class ScoreThresholdReward final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<ScoreThresholdReward>& type);

        Ref<LocalizedString> Name;
        int64_t Score = 0;
        Ref<LootTable<ILootTableContext>> Rewards;
    };
    // A page of the dialog that explains the event.
    class EventInfo final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<EventInfo>& type);

        std::string Description, Image, ButtonText, ButtonAction;
    };

    static void Describe(DescriptionOf<ProtoLeagueEvent>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Ref<LocalizedString> Name;
    ScoreType Type = ScoreType::AutoFromLoot;
    ProtoRef<ProtoIdentifiable> ScoreLootProto;   // AutoFromLoot: loot from rounds that adds to the score
    ProtoRef<ProtoResource> ContributionResource; // ByContribution: resource that members contribute
    Ref<LootTable<LeagueEventContext>> Rewards;   // granted at the end of the event
    std::vector<Ref<ScoreThresholdReward>> ScoreThresholdRewards; // in ascending order of score
    ProtoRef<ProtoMailMessageTemplate<LeagueEventContext>> RewardMail;
    TimeSpan StartRestPeriod, EndRestPeriod;

    // Presentation on the client.
    std::string ScoreboardViewTemplate, CarouselViewTemplate, ScoreIcon, EventBannerIcon;
    ProtoRef<ProtoToaster> StartToaster, EndToaster;
    std::vector<Ref<EventInfo>> EventInfoPages;
};
void Describe(DescriptionOf<ProtoLeagueEvent::ScoreType>& type);

class ProtoLeagueEventSeason final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoLeagueEventSeason>& type);
    void Validate(IValidationServices& services) override;

    Ref<LocalizedString> Name;
    Ref<LootTable<LeagueSeasonContext>> Rewards;
    ProtoRef<ProtoMailMessageTemplate<LeagueSeasonContext>> SeasonEndRewardMail;
    std::string ScoreIcon;
};

} // namespace Brackwen::Sim::Proto
