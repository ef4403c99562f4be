#include "features/clubs/GuildMemberModel.h"

#include "core/localization/Translated.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(GuildMemberModel, NamedModelCollection, Name, Portrait, Rank, QzIDModel, Presence, ShowMembersOptions,
               ShowMembersOptionsPlaceholder, ShowRequestOptions, ShowInviteOptions, CanBePromoted, CanBeDemoted,
               CanBeRemoved, CanBeApproved, CanBeDenied)

std::string GuildMemberModel::NameOf(Guild::MemberRank rank) {
    static constexpr const char* cNames[] = {Translatable("Leader"), Translatable("Officer"), Translatable("Member"),
                                             Translatable("Pending")};
    const auto index = static_cast<size_t>(rank);
    return index < std::size(cNames) ? Translated(cNames[index]) : ""; // stored ranks may be invalid
}

void GuildMemberModel::Set(const Guild::Member& member, Guild::MemberRank playerRank, OptionType optionType) {
    QzID = member.MemberId;
    QzIDModel->Set(member.MemberId);
    Name->Set(member.Name);
    Rank->Set(NameOf(member.Rank));
    Presence->Set(Translated("Online"));
    Portrait->Set({}, {}, {}, false);

    const bool isLeader = playerRank == Guild::MemberRank::Leader;
    const bool mayManage = isLeader || playerRank == Guild::MemberRank::Officer;
    const bool isInRoster = optionType == OptionType::Roster, isRequest = optionType == OptionType::Request;
    ShowMembersOptions->Set(isInRoster && mayManage);
    ShowMembersOptionsPlaceholder->Set(isInRoster && !mayManage);
    ShowRequestOptions->Set(isRequest && mayManage);
    ShowInviteOptions->Set(optionType == OptionType::Invite);
    CanBePromoted->Set(isInRoster && mayManage && (isLeader ? !member.IsLeader() : member.IsMember()));
    CanBeDemoted->Set(isInRoster && mayManage && member.IsOfficer());
    CanBeRemoved->Set(isInRoster && mayManage && !member.IsLeader());
    CanBeApproved->Set(isRequest && mayManage);
    CanBeDenied->Set(isRequest && mayManage);
}

void GuildMemberModel::DisableControls() {
    for (const auto& can : {CanBePromoted, CanBeDemoted, CanBeRemoved, CanBeApproved, CanBeDenied}) can->Set(false);
}

Task<> GuildMemberModel::LoadSocialData(Ref<SocialPlayerManager> people, Ref<IProtoResolver> content) {
    const int64_t id = QzID;
    const auto profile = co_await people->FindProfile(id);
    if (profile && id == QzID) Portrait->Set(*profile, *content);
}

} // namespace Brackwen::Client
