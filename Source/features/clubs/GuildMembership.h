#pragma once
// Lets a player join a club, and leave it.
//
//     "guild_show_join_page" with a GuildInfoModel     shows that club
//     "submit_guild_join_request"                      asks to join; players with another club must confirm that
//     "guild_show_leave_page"                          asks for confirmation, and leaves the club
#include "features/clubs/GuildInfoModel.h"

namespace Brackwen::Client {

class GuildJoinModel final : public GuildModelBase {
public:
    explicit GuildJoinModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildJoinModel>& type);
    void OnAdd() override;

    Ref<GuildInfoModel> GuildInfo;
    Own<BoolModel> RequestPending;

private:
    void Show(const Value& club);
    Task<> Join();
    // Checks that the club still exists and has a free place. Returns its present privacy. If the player can't join it,
    // says why, and returns an empty result.
    Task<std::optional<Guild::Privacy>> FindRoom(std::string club) const;
};

class GuildLeaveModel final : public GuildModelBase {
public:
    explicit GuildLeaveModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildLeaveModel>& type);
    void OnAdd() override;

private:
    Task<> Leave();
};

} // namespace Brackwen::Client
