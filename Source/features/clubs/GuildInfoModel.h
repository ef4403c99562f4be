#pragma once
// The display model of a club, including the buttons that are available to the player. The club may be the player's
// own, a search result, or a club that the player is about to join.
//
//     const auto row = New<GuildInfoModel>(systems);
//     row->InitFrom(descriptor, descriptor.MemberCount);
//     DeferredClient::ForgetTask(row->UpdateLeaderInfo());              // loads the leader's profile
#include "core/events/Subscriber.h"
#include "features/clubs/GuildBanner.h"
#include "features/clubs/GuildModelBase.h"
#include "features/people/People.h"

namespace Brackwen::Client {

class GuildInfoModel final : public GuildModelBase {
public:
    explicit GuildInfoModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildInfoModel>& type);
    void OnAdd() override;
    void OnRemove() override;

    void InitFrom(const Guild::GuildDescriptor& club, int64_t memberCount);
    void InitFrom(const GuildInfoModel& other);
    Task<> UpdateLeaderInfo(); // loads the leader's profile; keeps the club's own data if that fails

    Own<GuildInsigniaModel> Banner;
    Own<StringModel> GroupId, Name;
    Own<IntModel> MemberCount, MaxMembers;
    Own<BoolModel> IsFull;
    Own<StringModel> Privacy, PlayFrequency;
    Own<StringModel> LevelRequirement, LevelReqSearchResultString, LevelReqDetailsString;
    Own<GuildLocationModel> Location;
    Own<StringModel> LeaderName;
    Own<PlayerPortraitModel> LeaderPortrait;
    Own<StringModel> Description, MOTD;
    Own<BoolModel> IsRecommended;
    // The available buttons. While a request to join is pending, the player can only cancel the request.
    Own<BoolModel> IsJoinEnabled{true}, IsCancelEnabled, IsMemberEnabled, IsLeaderEnabled;

    bool IsPrivate = false; // whether the club decides who may join

private:
    void SetupButtonModels();
    void SetUpLevelReqStrings();

    int64_t _leaderId = 0;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
