#pragma once
// Lets the player join and leave clubs.
//
//     "guild_show_join_page" with a GuildInfoModel     shows that club
//     "submit_guild_join_request"                      asks to join; players with another club must first confirm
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
    // Returns false if the player can't return, and says that the player has left the club.
    Task<bool> ReturnTo(Guild::GuildDescriptor club, bool wasPending);
    // Returns the club's current privacy. If the club no longer exists or is full, shows a message and returns nullopt.
    Task<std::optional<Guild::Privacy>> CheckIfJoinable(std::string club) const;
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
