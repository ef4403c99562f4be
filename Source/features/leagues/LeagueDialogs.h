#pragma once
// The dialogs that can be opened from a league event's page: an explanation of the event, the prizes for each rank in
// each league, and the progress of the season.
//
//     const auto intent = New<LeagueEventInfoIntent>();
//     intent->LeagueEvent = event;
//     panels->ActivatePanel("LeagueEvents/LeagueEventInfo", UILayerId::LocalPopupLayer6,
//                           {{&TypeOf<LeagueEventInfoDataProvider>(), intent}});
#include "features/MetaDataProvider.h"
#include "features/leagues/GuildScoreboardEntryModel.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/loot/LootPreview.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

struct LeagueEventInfoIntent final : IntentRecord {
    Ref<Sim::Meta::LeagueEvent> LeagueEvent;
};

class LeagueEventInfoDataProvider final : public MetaDataProvider {
public:
    class PageModelData final : public NamedModelCollection {
    public:
        explicit PageModelData(const Sim::Proto::ProtoLeagueEvent::EventInfo& page);
        static void Describe(DescriptionOf<PageModelData>& type);

        Own<StringModel> _description;
        Own<SpriteModel> _image;
        Own<StringModel> _buttonText, _buttonAction;
        Own<BoolModel> _descriptionShowing, _imageShowing, _buttonShowing;
    };

    static void Describe(DescriptionOf<LeagueEventInfoDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a LeagueEventInfoIntent

    Own<ArrayModel> _leagueEventInfoPages;
};

struct LeagueEventPayoutsIntent final : IntentRecord {
    Ref<Sim::Proto::ProtoLeagueEvent> ProtoLeagueEvent;
};

class LeagueEventPayoutsDataProvider final : public MetaDataProvider {
public:
    // A single prize.
    class PayoutItemModel final : public NamedModelCollection {
    public:
        explicit PayoutItemModel(const Sim::PotentialLoot& loot);
        static void Describe(DescriptionOf<PayoutItemModel>& type);

        Own<StringModel> Name;
        Own<StringModel> Label; // an amount, the time of a powerup, or a title; empty for a single item
        Own<SpriteModel> Icon;
        Own<IntModel> Amount, Size; // Size is 2 for a single item (without an amount), 1 below 10,000, otherwise 0
    };
    // A range of ranks with the same prizes.
    class PayoutRangeModel final : public NamedModelCollection, public ICellViewTemplateNameProvider {
    public:
        static void Describe(DescriptionOf<PayoutRangeModel>& type);
        std::string GetTemplateName() const override { return "UI/LeagueEvents/Payout/PayoutRangeListItem"; }

        Own<StringModel> RankText;
        Own<IntModel> PreviewRank;
        Own<ArrayModel> Rewards; // PayoutItemModels
    };
    // The prizes in one league.
    class LeagueEventPayoutGroupModel final : public NamedModelCollection, public ICellViewTemplateNameProvider {
    public:
        static void Describe(DescriptionOf<LeagueEventPayoutGroupModel>& type);
        std::string GetTemplateName() const override { return "UI/LeagueEvents/Payout/PayoutGroupListItem"; }

        Own<SpriteModel> LeagueIcon;
        Own<StringModel> LeagueName;
        Own<BoolModel> IsCurrentLeague;
        Own<ArrayModel> PayoutItems; // PayoutRangeModels
    };

    static void Describe(DescriptionOf<LeagueEventPayoutsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a LeagueEventPayoutsIntent

    Own<IntModel> CurrentLeagueIndex; // index of the league of the player's club
    Own<ArrayModel> PayoutGroups;     // LeagueEventPayoutGroupModels, highest league first

private:
    Ref<LeagueEventPayoutGroupModel> GroupOf(const Ref<Sim::Proto::ProtoLeagueEvent>& event, int32_t league) const;
};

struct LeagueEventSeasonProgressIntent final : IntentRecord {
    Ref<Sim::Meta::LeagueEventSeason> LeagueEventSeason;
    Ref<Sim::Meta::LeagueEvent> CurrentLeagueEvent;
};

class LeagueEventSeasonProgressDataProvider final : public MetaDataProvider {
public:
    // An event of the season.
    class SeasonProgressItemModel final : public NamedModelCollection {
    public:
        SeasonProgressItemModel(int32_t index, int32_t current, int32_t count)
            : Index(index), Label(std::to_string(index + 1)), IsComplete(index < current), IsCurrent(index == current),
              IsLast(index == count - 1) {}
        static void Describe(DescriptionOf<SeasonProgressItemModel>& type);

        Own<IntModel> Index;
        Own<StringModel> Label;
        Own<BoolModel> IsComplete, IsCurrent, IsLast;
    };

    static void Describe(DescriptionOf<LeagueEventSeasonProgressDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a LeagueEventSeasonProgressIntent
    void OnRemove() override;

    Own<ArrayModel> SeasonProgressItems;
    Own<IntModel> EventsRemaining;
    Own<ArrayModel> SeasonScoreboardEntries; // GuildScoreboardEntryModels of the top 50 clubs
    Ref<GuildScoreboardEntryModel> MyGuildScoreboardEntry;
    Own<BoolModel> SeasonScoreboardIsLoading;

private:
    Task<> FetchScoreboard(Ref<Sim::Meta::LeagueEventSeason> season);

    bool _isClosed = false;
};

} // namespace Brackwen::Client
