#pragma once
// The lists in which a club's leader and officers manage its members, and the requests to join.
//
//     "guild_show_roster_page"                  fetches and lists the members
//     "submit_guild_member_promote_request"     and similar actions take a row, and ask for confirmation
//
// The decisions are defined in tables in GuildMemberPages.cpp.
#include "core/events/Subscriber.h"
#include "features/clubs/GuildMemberModel.h"
#include "features/clubs/GuildModelBase.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Client {

class GuildMemberPage : public GuildModelBase {
public:
    struct Decision; // an operation on a member

    explicit GuildMemberPage(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildMemberPage>& type);
    virtual void ListMembers() = 0; // lists the members known so far, in the club's order

protected:
    void ListenTo(std::span<const Decision> decisions);
    Task<> FetchAndList(Ref<ArrayModel> rows);
    void FillRows(ArrayModel& rows, GuildMemberModel::OptionType rowsFor) const;
    // Returns false while another decision is in progress.
    virtual bool MayDecide(int64_t member) const { return _deciding.IsEmpty(); }
    virtual void OnConfirmed() {}
    static void DisableControls(const ArrayModel& rows);

    HashSet<int64_t> _deciding; // members about whom a decision is in progress

private:
    Task<> Decide(const Decision& decision, int64_t member);

    bool _changedRoster = false; // whether members have changed since the club's search result was last updated
};

class GuildRosterModel final : public GuildMemberPage {
public:
    using GuildMemberPage::GuildMemberPage;
    static void Describe(DescriptionOf<GuildRosterModel>& type);
    void OnAdd() override;
    void OnRemove() override;
    void ListMembers() override;

    Own<ArrayModel> Members;

private:
    void OnConfirmed() override { DisableControls(*Members); }

    Subscriber _subscriber;
};

class GuildJoinRequestsModel final : public GuildMemberPage {
public:
    explicit GuildJoinRequestsModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildJoinRequestsModel>& type);
    void OnAdd() override;
    void ListMembers() override;
    bool UpdatePips(); // returns whether there are pending requests

    Own<ArrayModel> Requests;
    Own<BoolModel> ShowPip;
    Own<StringModel> PipCount;

private:
    bool MayDecide(int64_t member) const override;
};

} // namespace Brackwen::Client
