#pragma once
// The commands for league events. If the player is in a club, the client sends the following commands for each event:
//
//     RequestLeagueEventBucketCmd             once, to be assigned a group of opposing clubs
//     FetchLeagueEventScoreboardEntryCmd      from time to time, to update the club's rank, along with
//                                             UpdateLeagueEventGroupSizeCmd
//     EndLeagueEventCmd                       at the end of play, to promote or demote the club and send the player the
//                                             rewards mail, based on the server's current data about the club
//     GrantLeagueEventRewardsCmd              when the player opens the mail
//
// Seasons work the same way: FetchLeagueSeasonScoreboardEntryCmd, EndLeagueEventSeasonCmd, and their rewards.
#include "game/MetaSimulation.h"
#include "game/clubs/GuildViews.h"
#include "game/commands/SimCommand.h"
#include "game/leagues/LeagueReports.h"
#include "game/leagues/LeagueViews.h"
#include "game/leagues/Leagues.h"
#include "simulation/SimInstanceRef.h"

namespace Brackwen::Sim::Meta {

struct LeagueEventRewardsGrantedEvent {
    LeagueEventEndReport Report;
    std::vector<GeneratedLoot> Rewards;
    static void Describe(DescriptionOf<LeagueEventRewardsGrantedEvent>& type);
};
struct LeagueEventSeasonRewardsGrantedEvent {
    LeagueEventSeasonEndReport Report;
    std::vector<GeneratedLoot> Rewards;
    static void Describe(DescriptionOf<LeagueEventSeasonRewardsGrantedEvent>& type);
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

// The base class of commands that refer to a league event.
class LeagueEventCmd : public MetaCommand {
public:
    explicit LeagueEventCmd(const Ref<LeagueEvent>& event = {}) : LeagueEventRef(event) {}
    void ResolveSimInstances(Simulation& sim) override { LeagueEventRef.RequireResolve(sim); }

    SimInstanceRef<Meta::LeagueEvent> LeagueEventRef;
};

class UpdateLeagueEventGroupSizeCmd final : public LeagueEventCmd {
public:
    explicit UpdateLeagueEventGroupSizeCmd(const Ref<LeagueEvent>& event = {}, int32_t groupSize = 0)
        : LeagueEventCmd(event), GroupSize(groupSize) {}
    static void Describe(DescriptionOf<UpdateLeagueEventGroupSizeCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t GroupSize;
};
class SeenStartLeagueEventCmd final : public LeagueEventCmd {
public:
    using LeagueEventCmd::LeagueEventCmd;
    static void Describe(DescriptionOf<SeenStartLeagueEventCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};
class SeenEndLeagueEventCmd final : public LeagueEventCmd {
public:
    using LeagueEventCmd::LeagueEventCmd;
    static void Describe(DescriptionOf<SeenEndLeagueEventCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};
class ClaimLeagueEventScoreThresholdRewardCmd final : public LeagueEventCmd {
public:
    using LeagueEventCmd::LeagueEventCmd;
    static void Describe(DescriptionOf<ClaimLeagueEventScoreThresholdRewardCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;
};
class ContributeLeagueEventResourceCmd final : public LeagueEventCmd { // contributes the player's entire balance
public:
    using LeagueEventCmd::LeagueEventCmd;
    static void Describe(DescriptionOf<ContributeLeagueEventResourceCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;
};
class DEBUG_AddLeagueEventScoreCmd final : public LeagueEventCmd {
public:
    using LeagueEventCmd::LeagueEventCmd;
    static void Describe(DescriptionOf<DEBUG_AddLeagueEventScoreCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t Amount = 0;
};

// The context of commands that fetch documents. The server applies these commands before the client does.
template<class TView> class LeagueContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<LeagueContext>& type) {
        type.template Base<MetaCommandContext>();
        type.Field(std::string(TypeOf<TView>().Name()), &LeagueContext::View);
    }

    Ref<TView> View;
    Ref<GuildSharedView> Club; // null if the command doesn't request it
};
template<class TView> class FetchingLeagueCmd : public ContextualMetaCommand<LeagueContext<TView>> {
public:
    using Context = LeagueContext<TView>;

    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override {
        return {MakeRequest(*sim.Cast<MetaSimulation>())};
    }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const final {
        auto context = New<Context>(sim, *this);
        for (const auto& [key, view] : fetched)
            if (const auto club = view.template As<GuildSharedView>())
                context->Club = club;
            else
                context->View = view.template As<TView>();
        if (!context->View) context->View = New<TView>(); // the server didn't return the document
        return context;
    }

protected:
    virtual Ref<FetchRequest> MakeRequest(const MetaSimulation& sim) const = 0;
};
template<class TView> class FetchingEventCmd : public FetchingLeagueCmd<TView> {
public:
    explicit FetchingEventCmd(const Ref<LeagueEvent>& event = {}) : LeagueEventRef(event) {}
    void ResolveSimInstances(Simulation& sim) override { LeagueEventRef.RequireResolve(sim); }

    SimInstanceRef<Meta::LeagueEvent> LeagueEventRef;
};
class FetchingSeasonCmd : public FetchingLeagueCmd<GroupScoreboardEntrySharedView> {
public:
    explicit FetchingSeasonCmd(const Ref<LeagueEventSeason>& season = {}) : LeagueEventSeasonRef(season) {}
    void ResolveSimInstances(Simulation& sim) override { LeagueEventSeasonRef.RequireResolve(sim); }

    SimInstanceRef<LeagueEventSeason> LeagueEventSeasonRef;

protected:
    Ref<FetchRequest> MakeRequest(const MetaSimulation& sim) const final;
};

class RequestLeagueEventBucketCmd final : public FetchingEventCmd<GuildTournamentBucketSharedView> {
public:
    using FetchingEventCmd::FetchingEventCmd;
    static void Describe(DescriptionOf<RequestLeagueEventBucketCmd>& type);
    void Apply(Context& context) const override;

protected:
    Ref<FetchRequest> MakeRequest(const MetaSimulation& sim) const override;
};
class FetchingStandingCmd : public FetchingEventCmd<GroupScoreboardEntrySharedView> {
public:
    using FetchingEventCmd::FetchingEventCmd;

protected:
    Ref<FetchRequest> MakeRequest(const MetaSimulation& sim) const final;
};
class FetchLeagueEventScoreboardEntryCmd final : public FetchingStandingCmd {
public:
    using FetchingStandingCmd::FetchingStandingCmd;
    static void Describe(DescriptionOf<FetchLeagueEventScoreboardEntryCmd>& type);
    void Apply(Context& context) const override;
};
class EndLeagueEventCmd final : public FetchingStandingCmd {
public:
    using FetchingStandingCmd::FetchingStandingCmd;
    static void Describe(DescriptionOf<EndLeagueEventCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    void Apply(Context& context) const override;
};
class FetchLeagueSeasonScoreboardEntryCmd final : public FetchingSeasonCmd {
public:
    using FetchingSeasonCmd::FetchingSeasonCmd;
    static void Describe(DescriptionOf<FetchLeagueSeasonScoreboardEntryCmd>& type);
    void Apply(Context& context) const override;
};
class EndLeagueEventSeasonCmd final : public FetchingSeasonCmd {
public:
    using FetchingSeasonCmd::FetchingSeasonCmd;
    static void Describe(DescriptionOf<EndLeagueEventSeasonCmd>& type);
    void Apply(Context& context) const override;
};

// Grants the rewards of a league event. Requires an unclaimed mail with the same report, so that each mail pays out
// only once.
class GrantLeagueEventRewardsCmd final : public MetaCommand {
public:
    explicit GrantLeagueEventRewardsCmd(LeagueEventEndReport report = {}) : Report(std::move(report)) {}
    static void Describe(DescriptionOf<GrantLeagueEventRewardsCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    LeagueEventEndReport Report;
};
class GrantLeagueEventSeasonRewardsCmd final : public MetaCommand {
public:
    explicit GrantLeagueEventSeasonRewardsCmd(LeagueEventSeasonEndReport report = {}) : Report(std::move(report)) {}
    static void Describe(DescriptionOf<GrantLeagueEventSeasonRewardsCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    LeagueEventSeasonEndReport Report;
};
class DEBUG_SendFakeLeagueEventMessagesCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SendFakeLeagueEventMessagesCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
