#include "features/clubs/GuildSearchModel.h"

#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "screens/frame/TaskExtensions.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

QZ_SCREEN_DATA(GuildSearchModel, GuildModelBase, _searchResults, SearchCriteria, _searchCriteriaIsValid, _hasResults,
               IsLoading)

GuildSearchModel::GuildSearchModel(const ClubSystems& systems)
    : GuildModelBase(systems, HardCodedProtoIDs::Strings::GuildGenericError) {
    const auto onText = WeakDelegate(this, &GuildSearchModel::SetSearchCriteria);
    SearchCriteria->OnValueChanged.Add(onText);
    SearchCriteria->OnValueSubmit.Add(onText);
}

void GuildSearchModel::OnAdd() {
    GuildModelBase::OnAdd();
    for (const char* action : {"guild_show_search_page", "Clear"})
        _actions.On(_systems.Actions, action, this, [](GuildSearchModel& self) { ForgetTask(self.SearchForAny()); });
    _actions.On(_systems.Actions, "submit_guild_search_request", this,
                [](GuildSearchModel& self) { ForgetTask(self.Search()); });
    // Every input field triggers this action, including the chat's.
    _actions.On(_systems.Actions, "onscreen_input_dismissed", this, [](GuildSearchModel& self) {
        if (self._searchCriteria != self._lastCriteria) ForgetTask(self.Search());
    });
}

// Ignores the space that phones add after a suggested word.
void GuildSearchModel::SetSearchCriteria(const std::string& value) {
    const std::string_view text = Trim(value);
    const int32_t length = CountUtf16(text);
    const bool isValid = length >= 3 && length <= 255;
    _searchCriteriaIsValid->Set(isValid);
    _searchCriteria = isValid ? text : "";
}

Task<> GuildSearchModel::SearchForAny() {
    SearchCriteria->Set("");
    SetSearchCriteria("");
    return Search();
}

Task<> GuildSearchModel::Search() {
    const int32_t search = ++_lastSearch;
    const std::string criteria = _lastCriteria = _searchCriteria;
    _searchResults->Clear(); // old results must not remain if the search fails
    _hasResults->Set(true);
    IsLoading->Set(true);
    const auto clubs = FindClubs(criteria);
    co_await clubs.End();
    if (search != _lastSearch) co_return;
    IsLoading->Set(false);
    ArrayModel::Elements rows;
    for (const Guild::GuildDescriptor& club : clubs.Result()) {
        if (!CanJoin(club) || (criteria.empty() && club.Privacy == Guild::Privacy::Private)) continue;
        const auto row = New<GuildInfoModel>(_systems);
        row->InitFrom(club, club.MemberCount);
        row->IsRecommended->Set(rows.empty());
        ForgetTask(row->UpdateLeaderInfo());
        rows.push_back(row);
    }
    _hasResults->Set(!rows.empty());
    _searchResults->AddRange(rows);
}

Task<std::vector<Guild::GuildDescriptor>> GuildSearchModel::FindClubs(std::string criteria) const {
    const Ref<IMetaServerSession> session = _systems.Sessions->Session();
    std::vector<Guild::GuildDescriptor> clubs;
    if (!criteria.empty()) // no club has an empty id
        clubs = co_await session->SearchGuilds(GuildSearchType::GroupId, criteria);
    if (clubs.empty()) clubs = co_await session->SearchGuilds(GuildSearchType::GroupName, criteria);
    co_return clubs;
}

bool GuildSearchModel::CanJoin(const Guild::GuildDescriptor& club) const {
    if (club.MemberCount < 1 || club.MemberCount >= _systems.Rules->MaxMembers) return false;
    if (IsBlank(club.LevelRequirement) || EqualsIgnoringCase(club.LevelRequirement, "None")) return true;
    const std::optional<int32_t> level = TryParse<int32_t>(club.LevelRequirement);
    return level && _systems.Player->Player()->Level() >= *level;
}

} // namespace Brackwen::Client
