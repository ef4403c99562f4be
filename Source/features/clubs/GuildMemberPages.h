#pragma once
// The lists in which a club's leader and officers manage its members, and the players who want to join.
//
//     "guild_show_roster_page"                  fetches and lists them
//     "submit_guild_member_promote_request"     and similar ones take a row, ask for confirmation, and do it
//
// Each kind of decision is a row in the table in GuildMemberPages.cpp.
#include "core/events/Subscriber.h"
#include "features/clubs/GuildMemberModel.h"
#include "features/clubs/GuildModelBase.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Client {

class GuildMemberPage : public GuildModelBase {
public:
    struct Decision; // what may be done to a member

    explicit GuildMemberPage(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildMemberPage>& type);
    virtual void List() = 0; // lists the members known so far, in the club's order

protected:
    void ListenTo(std::span<const Decision> decisions);
    Task<> FetchAndList(Ref<ArrayModel> rows);
    void Fill(ArrayModel& rows, GuildMemberModel::OptionType rowsFor) const;
    // Returns false while another decision is under way.
    virtual bool MayDecide(int64_t member) const { return _deciding.IsEmpty(); }
    virtual void OnConfirmed() {} // called when a decision is confirmed
    static void DisableControls(const ArrayModel& rows);

    HashSet<int64_t> _deciding; // the members about whom a decision is under way

private:
    Task<> Decide(const Decision& decision, int64_t member);

    bool _changedRoster = false; // members were added or removed, and the search for clubs doesn't show it yet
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
    void OnConfirmed() override { DisableControls(*Members); }

    Subscriber _subscriber;
};

class GuildJoinRequestsModel final : public GuildMemberPage {
public:
    explicit GuildJoinRequestsModel(const ClubSystems& systems);
    static void Describe(DescriptionOf<GuildJoinRequestsModel>& type);
    void OnAdd() override;
    void List() override;
    bool UpdatePips(); // returns whether anybody is waiting

    Own<ArrayModel> Requests;
    Own<BoolModel> ShowPip;
    Own<StringModel> PipCount;

private:
    bool MayDecide(int64_t member) const override;
};

} // namespace Brackwen::Client
