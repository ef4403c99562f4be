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
    // Returns whether the club is private now; empty if the player can't join it, and was told why.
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
