#pragma once
// Searches for clubs that the player can join, by id, or by name if there is no match. The first result is recommended.
//
//     "submit_guild_search_request", "onscreen_input_dismissed"       search
//     "guild_show_search_page", "Clear"                               search for any club
#include "features/clubs/GuildInfoModel.h"

namespace Brackwen::Client {

class GuildSearchModel final : public GuildModelBase {
public:
    explicit GuildSearchModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildSearchModel>& type);
    void OnAdd() override;

    Own<ArrayModel> _searchResults; // GuildInfoModel
    Own<InputModel> SearchCriteria{"", true};
    Own<BoolModel> _searchCriteriaIsValid;
    Own<BoolModel> _hasResults{true}; // also true during a search
    Own<BoolModel> IsLoading;

private:
    void SetSearchCriteria(const std::string& value);
    Task<> SearchForAny();
    Task<> Search();
    Task<std::vector<Guild::GuildDescriptor>> FindClubs(std::string criteria) const;
    bool CanJoin(const Guild::GuildDescriptor& club) const; // false if the club is full or requires a higher level

    std::string _searchCriteria, _lastCriteria;
    int32_t _lastSearch = 0; // number of the latest search; results of earlier searches are ignored
};

} // namespace Brackwen::Client
