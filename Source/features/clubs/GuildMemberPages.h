#pragma once
// The lists in which a club's leader and officers look after its members: those who are in, and those who want in.
//
//     "guild_show_roster_page"                  fetches and lists them
//     "submit_guild_member_promote_request"     and its like take a row of the list, ask, and do it
//
// One kind of decision is a row of the table in GuildMemberPages.cpp.
#include "core/events/Subscriber.h"
#include "features/clubs/GuildMemberModel.h"
#include "features/clubs/GuildModelBase.h"

namespace Brackwen::Client {

class GuildMemberPage : public GuildModelBase {
public:
    struct Decision; // what may be done to a member

    explicit GuildMemberPage(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildMemberPage>& type);
    virtual void List() = 0; // those who are known to the player, in the club's order

protected:
    void ListenTo(std::span<const Decision> decisions);
    Task<> FetchAndList(Ref<ArrayModel> rows);
    void Fill(ArrayModel& rows, GuildMemberModel::OptionType rowsFor) const;

private:
    Task<> Decide(const Decision& decision, int64_t member);

    bool _changedRoster = false; // those who look for a club don't know of it yet
};

class GuildRosterModel final : public GuildMemberPage {
public:
    using GuildMemberPage::GuildMemberPage;
    static void Describe(DescriptionOf<GuildRosterModel>& type);
    void OnAdd() override;
    void OnRemove() override;
    void List() override;

    Own<ArrayModel> Members;

private:
    Subscriber _subscriber;
};

class GuildJoinRequestsModel final : public GuildMemberPage {
public:
    explicit GuildJoinRequestsModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildJoinRequestsModel>& type);
    void OnAdd() override;
    void List() override;
    bool UpdatePips(); // whether somebody waits

    Own<ArrayModel> Requests;
    Own<BoolModel> ShowPip;
    Own<StringModel> PipCount;
};

} // namespace Brackwen::Client
