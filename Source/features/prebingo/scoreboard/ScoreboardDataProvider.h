#pragma once
// Data for the dialog that lists the biggest winners. It has a tab for each scoreboard, such as today's and
// yesterday's.
//
//     const auto intent = New<ScoreboardIntent>();
//     intent->Scoreboards = {{"Today", room->GetTodayScoreboardName(*sim), 10}, …};
//     panels->Open<ScoreboardDataProvider>(intent);
#include "features/people/People.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/layers/UILayerId.h"
#include "session/Scoreboards.h"
#include "session/SocialPlayerManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ExceptionManager;

class ScoreboardTabModel final : public NamedModelCollection {
public:
    ScoreboardTabModel(int32_t index, const ScoreboardIntent::Tab& tab)
        : Tab(tab), Index(index), TabName(tab.TabName) {}
    static void Describe(DescriptionOf<ScoreboardTabModel>& type);

    const ScoreboardIntent::Tab Tab;
    Own<IntModel> Index;
    Own<StringModel> TabName;
    Own<BoolModel> IsActive;
};

class ScoreboardEntryModel final : public NamedModelCollection {
public:
    ScoreboardEntryModel(const Client::ScoreboardEntry& entry, const SocialPlayerProfile& profile, bool isSelf,
                         IProtoResolver& content);
    static void Describe(DescriptionOf<ScoreboardEntryModel>& type);
    // Returns a name such as "Player 42" if the player has none.
    static std::string NameOf(const Client::ScoreboardEntry& entry, IProtoResolver& content);

    const Client::ScoreboardEntry ScoreboardEntry;
    Own<LongModel> Qzid; // the player's id
    Own<IntModel> Rank, Score;
    Own<StringModel> PlayerName;
    Own<BoolModel> IsInGuild;
    Own<StringModel> GuildName, GuildRankName{Translated("Club Member")};
    Own<PlayerPortraitModel> PlayerPortrait;
    Own<BoolModel> IsSelf;
};

class ScoreboardDataModel final : public NamedModelCollection {
public:
    struct Services {
        Ref<MetaSimulation> Player;
        Ref<IProtoResolver> Content;
        Ref<ScoreboardsClient> Scoreboards;
        Ref<SocialPlayerManager> Profiles; // Profiles and Exceptions may be null
        Ref<ExceptionManager> Exceptions;
    };
    static void Describe(DescriptionOf<ScoreboardDataModel>& type);

    void Initialize(const ScoreboardIntent& intent, const Services& services);
    void SetTab(int32_t index); // deactivates all tabs if `index` is out of range
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<StringModel> _title, _subtitle;
    Own<BoolModel> _isLoading, _isEmpty, _showConnectOffer;
    Own<ArrayModel> _entries, _nonTopThreeEntries, _tabs;
    Own<IntModel> _currentTab{-1};

private:
    Task<> Fetch(ScoreboardIntent::Tab tab);
    Task<> AddRows(ScoreboardIntent::Tab tab, int32_t fetchNumber);

    Services _services;
    int32_t _lastFetch = 0; // identifies the latest call of Fetch(); earlier calls add no rows
};

class ScoreboardDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"Scoreboards/ScoreboardDialog", UILayerId::LocalPopupLayer5};
    static void Describe(DescriptionOf<ScoreboardDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a ScoreboardIntent

    Own<ScoreboardDataModel> Scoreboard;

private:
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IProtoResolver> _protoResolver;
    Ref<ScoreboardsClient> _scoreboards;
    Ref<SocialPlayerManager> _profiles; // _profiles and _exceptions may be null
    Ref<ExceptionManager> _exceptions;
};

} // namespace Brackwen::Client
