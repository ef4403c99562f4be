#pragma once
// A club member in a list, with the operations that the player may perform on the member.
//
//     const auto row = New<GuildMemberModel>();
//     row->Set(member, ownRank, GuildMemberModel::OptionType::Roster);
//     DeferredClient::ForgetTask(row->LoadSocialData(systems.People, systems.Resolver));        // loads the portrait
#include "features/people/People.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

class GuildMemberModel final : public NamedModelCollection {
public:
    enum class OptionType : int32_t { Roster, Request, Invite }; // the list that the row is in

    static void Describe(DescriptionOf<GuildMemberModel>& type);
    static std::string NameOf(Guild::MemberRank rank); // the rank's translated name
    void Set(const Guild::Member& member, Guild::MemberRank playerRank, OptionType optionType);
    void DisableControls();
    Task<> LoadSocialData(Ref<SocialPlayerManager> people, Ref<IProtoResolver> content);

    int64_t QzID = -1;
    Own<StringModel> Name;
    Own<PlayerPortraitModel> Portrait;
    Own<StringModel> Rank;
    Own<LongModel> QzIDModel{-1};
    Own<StringModel> Presence;
    Own<BoolModel> ShowMembersOptions, ShowMembersOptionsPlaceholder, ShowRequestOptions, ShowInviteOptions;
    Own<BoolModel> CanBePromoted, CanBeDemoted, CanBeRemoved, CanBeApproved, CanBeDenied;
};

} // namespace Brackwen::Client
