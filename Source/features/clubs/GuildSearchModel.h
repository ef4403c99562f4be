#pragma once
// Finds clubs that would take the player: by their ids, or else by their names. The first one is recommended.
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
    Own<BoolModel> _hasResults{true};

private:
    void SetSearchCriteria(const std::string& value);
    Task<> SearchForAny();
    Task<> Search();
    bool IsOpen(const Guild::GuildDescriptor& club) const; // whether it has room, and takes players of this level

    std::string _searchCriteria, _lastCriteria;
    int32_t _lastSearch = 0; // results of earlier searches are ignored
};

} // namespace Brackwen::Client
