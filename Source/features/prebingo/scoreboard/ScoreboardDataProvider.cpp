#include "features/prebingo/scoreboard/ScoreboardDataProvider.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/injection/Container.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "screens/frame/TaskExtensions.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ScoreboardTabModel, NamedModelCollection, Index, TabName, IsActive)
QZ_SCREEN_DATA(ScoreboardEntryModel, NamedModelCollection, Qzid, Rank, Score, PlayerName, IsInGuild, GuildName,
               GuildRankName, PlayerPortrait, IsSelf)
QZ_SCREEN_DATA(ScoreboardDataModel, NamedModelCollection, _title, _subtitle, _isLoading, _isEmpty, _showConnectOffer,
               _entries, _nonTopThreeEntries, _tabs, _currentTab)

static constexpr int32_t cTopPlaces = 3;

std::string ScoreboardEntryModel::NameOf(const Client::ScoreboardEntry& entry, IProtoResolver& content) {
    if (!entry.Name.empty()) return entry.Name;
    const auto unnamed =
        content.GetOrDefaultByID<InterpolatedLocString>(HardCodedProtoIDs::Strings::LeaderboardDefaultPlayerName);
    return unnamed ? TextOf(unnamed->Evaluate()->Format(entry.Qzid ? std::to_string(entry.Qzid) : entry.Id))
                   : "???????????????";
}

// Returns a partial profile with the data that is stored in the scoreboard.
static Ref<SocialPlayerProfile> ProfileIn(const ScoreboardEntry& entry) {
    auto profile = New<SocialPlayerProfile>(entry.Qzid);
    profile->GroupName = entry.GroupName;
    profile->PortraitKey = entry.PortraitKey;
    profile->BadgeKey = entry.BadgeKey;
    profile->FrameKey = entry.FrameKey;
    profile->BadgeSet = entry.BadgeKey != 0;
    return profile;
}

// The name and club come from the profile if possible, because those in the entry are as old as the last score.
ScoreboardEntryModel::ScoreboardEntryModel(const Client::ScoreboardEntry& entry, const SocialPlayerProfile& profile,
                                           bool isSelf, IProtoResolver& content)
    : ScoreboardEntry(entry), Qzid(entry.Qzid), Rank(entry.Rank), Score(entry.Score),
      PlayerName(profile.Name.empty() ? NameOf(entry, content) : profile.Name), IsInGuild(!profile.GroupName.empty()),
      GuildName(profile.GroupName), IsSelf(isSelf) {
    PlayerPortrait->Set(profile, content);
}

void ScoreboardDataModel::Initialize(const ScoreboardIntent& intent, const Services& services) {
    _services = services;
    _title->Set(intent.Title);
    _subtitle->Set(intent.Subtitle);
    _isLoading->Set(!intent.Scoreboards.empty());
    _showConnectOffer->Set(!services.Player->HasClaimedFacebookReward);
    for (const ScoreboardIntent::Tab& tab : intent.Scoreboards)
        _tabs->Add(New<ScoreboardTabModel>(_tabs->Count(), tab));
    SetTab(0);
}

void ScoreboardDataModel::SetTab(int32_t index) {
    if (index == _currentTab->Value()) return;
    const bool hasTab = index >= 0 && index < _tabs->Count();
    _currentTab->Set(hasTab ? index : -1);
    for (int32_t i = 0; i < _tabs->Count(); ++i) _tabs->At<ScoreboardTabModel>(i)->IsActive->Set(i == index);
    if (hasTab) DeferredClient::ForgetTask(Fetch(_tabs->At<ScoreboardTabModel>(index)->Tab));
}

Task<> ScoreboardDataModel::Fetch(ScoreboardIntent::Tab tab) {
    const int32_t fetchNumber = ++_lastFetch;
    _isLoading->Set(true);
    _isEmpty->Set(false);
    _entries->Clear();
    _nonTopThreeEntries->Clear();
    try {
        co_await AddRows(tab, fetchNumber);
    } catch (...) {
        if (_services.Exceptions)
            _services.Exceptions->HandleException(std::current_exception(), ExceptionPresentation::Minor);
    }
    if (fetchNumber != _lastFetch) co_return;
    _isLoading->Set(false);
    _isEmpty->Set(_entries->Count() == 0);
}

Task<> ScoreboardDataModel::AddRows(ScoreboardIntent::Tab tab, int32_t fetchNumber) {
    const int64_t ownID = _services.Player->Player()->QzID();
    const std::vector<ScoreboardEntry> rows = co_await _services.Scoreboards->GetIndividualScoreboard(
        {tab.ScoreboardName, tab.NumItems, std::to_string(ownID)});
    std::vector<int64_t> players;
    for (const ScoreboardEntry& row : rows) players.push_back(row.Qzid);
    Dictionary<int64_t, Ref<SocialPlayerProfile>> profiles;
    if (_services.Profiles)
        for (const auto& profile : co_await _services.Profiles->FindProfiles(players))
            profiles[profile->Qzid()] = profile;
    if (fetchNumber != _lastFetch) co_return;
    for (const ScoreboardEntry& row : rows) {
        const auto* const found = profiles.Find(row.Qzid);
        const auto profile = found ? *found : ProfileIn(row);
        const auto model = New<ScoreboardEntryModel>(
            row, *profile, row.Qzid == ownID || row.Id == std::to_string(ownID), *_services.Content);
        _entries->Add(model);
        if (_entries->Count() > cTopPlaces) _nonTopThreeEntries->Add(model);
    }
}

bool ScoreboardDataModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "show_tab" && !params.empty() && params.front().Is<Ref<ModelBase>>())
        if (const auto index = params.front().As<Ref<ModelBase>>().As<IntModel>()) SetTab(index->Value());
    return actionName == "show_tab" || actionName == "Select";
}

void ScoreboardDataProvider::Describe(DescriptionOf<ScoreboardDataProvider>& type) {
    using Self = ScoreboardDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("Scoreboard", &Self::Scoreboard);
    type.Injects(&Self::_metaSimProvider, &Self::_protoResolver, &Self::_scoreboards)
        .InjectsIfThere(&Self::_profiles, &Self::_exceptions);
}

void ScoreboardDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto opened = intent.As<ScoreboardIntent>())
        Scoreboard->Initialize(*opened,
                               {_metaSimProvider->Sim(), _protoResolver, _scoreboards, _profiles, _exceptions});
}

} // namespace Brackwen::Client
