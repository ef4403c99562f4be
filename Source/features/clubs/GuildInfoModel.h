#pragma once
// A club as the player looks at it, and what he can do there: his own, one that a search has found, or one that he is
// about to join.
//
//     const auto row = New<GuildInfoModel>(systems);
//     row->InitFrom(descriptor, descriptor.MemberCount);
//     DeferredClient::ForgetTask(row->UpdateLeaderInfo());              // asks who leads it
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
    Task<> UpdateLeaderInfo(); // without an answer the leader stays as the club knows him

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
    // Which buttons the player has. To a club for which he waits he can only say that he doesn't want in any more.
    Own<BoolModel> IsJoinEnabled{true}, IsCancelEnabled, IsMemberEnabled, IsLeaderEnabled;

private:
    void SetupButtonModels();
    void SetUpLevelReqStrings();

    int64_t _leaderId = 0;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
