#pragma once
// Commands for founding, joining, managing and leaving clubs. They change the player's copy of the club, and notify the
// backend, which has the original (GuildEvents.h).
//
// The backend may reject a change, for instance because a name is taken or a club is full. So the server applies these
// commands before the client does, and the player's new state only takes effect if the backend accepts the change.
//
// Commands that manage the club need two requirements in the content: `Sim.Guild.IsEditingAllowed` checks the player's
// copy of the club, and `PlayerManages` checks the backend's current data.
#include "game/clubbingo/ClubZidorSharedView.h"
#include "game/clubs/Guild.h"
#include "game/clubs/GuildCollectableRequests.h"
#include "game/clubs/GuildViews.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Meta::Commands {

// The first step of founding a club: reserves the name and a new id.
class ReserveGuildNameCmd final : public MetaCommand {
public:
    explicit ReserveGuildNameCmd(std::string requestedName = {}) : RequestedName(std::move(requestedName)) {}
    static void Describe(DescriptionOf<ReserveGuildNameCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    std::string RequestedName;
};

// The second step of founding a club: creates it with the properties of the descriptor, except for the name and the
// leader.
class InitializeGuildCmd final : public MetaCommand {
public:
    explicit InitializeGuildCmd(Guild::GuildDescriptor descriptor = {}) : Descriptor(std::move(descriptor)) {}
    static void Describe(DescriptionOf<InitializeGuildCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    Guild::GuildDescriptor Descriptor;
};

// Joins a public club, or requests admission to a private one.
class JoinGuildRequestCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<JoinGuildRequestCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    std::string GroupId, GuildName;
    int32_t LevelRequirement = 0;
    Guild::Privacy Privacy = Guild::Privacy::Public;
};

class LeaveGuildContext final : public MetaCommandContext {
public:
    LeaveGuildContext(const Ref<MetaSimulation>& sim, const SimCommand& command, const SharedViews& fetched);
    static void Describe(DescriptionOf<LeaveGuildContext>& type);

    const Ref<GuildCollectableRequestsSharedView> StickerRequests; // the backend only returns them to members
    Ref<GuildSharedView> Club;                                     // the club's current data
};

// Leaves the club, or withdraws a pending request to join it. Claims donated stickers first, because only members can
// access them.
class LeaveGuildCmd final : public ContextualMetaCommand<LeaveGuildContext> {
public:
    static void Describe(DescriptionOf<LeaveGuildCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override {
        return {New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests), New<GuildFetchRequest>()};
    }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override {
        return New<Context>(sim, *this, fetched);
    }
    void Apply(Context& context) const override;
};

class DisbandGuildCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DisbandGuildCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class FetchGuildContext final : public MetaCommandContext {
public:
    FetchGuildContext(const Ref<MetaSimulation>& sim, const SimCommand& command, const SharedViews& fetched);
    static void Describe(DescriptionOf<FetchGuildContext>& type);
    Guild::MembersById Members() const; // the members according to the backend
    bool PlayerManages() const;

    Ref<GuildSharedView> GuildSharedView;
    // Null unless the command fetches them.
    Ref<GuildCollectableRequestsSharedView> StickerRequests;
    Ref<ClubZidorSharedView> Bingo;
};

// The base class of commands for the leader and the officers. Ranks are fetched from the backend, because the player's
// copy of the club may be outdated, and the player may have been removed from the club.
class ManageGuildCmd : public ContextualMetaCommand<FetchGuildContext> {
public:
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const final;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const final;
    void Apply(Context& context) const override;

protected:
    // Returns why the manager can't execute the command, or an empty string if the command is allowed.
    virtual std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                                       const MetaSimulation& sim) const {
        return {};
    }
    virtual void ApplyToClub(MetaSimulation& sim) const = 0;
};

class RenameGuildCmd final : public ManageGuildCmd {
public:
    explicit RenameGuildCmd(std::string requestedName = {}) : RequestedName(std::move(requestedName)) {}
    static void Describe(DescriptionOf<RenameGuildCmd>& type);

    std::string RequestedName;

private:
    void ApplyToClub(MetaSimulation& sim) const override;
};

// Promoting a pending member admits them to the club.
class PromoteGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit PromoteGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<PromoteGuildMemberCmd>& type);

    int64_t MemberId;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};

class DemoteGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit DemoteGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<DemoteGuildMemberCmd>& type);

    int64_t MemberId;
    Ref<SocialPlayerProfile> Profile;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};

class RemoveGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit RemoveGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<RemoveGuildMemberCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override;
    void Apply(Context& context) const override;

    int64_t MemberId;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};

// SetGuildLeaderCmd and SetGuildNationalityCmd only change the player's copy of the club.
class SetGuildLeaderCmd final : public ManageGuildCmd {
public:
    explicit SetGuildLeaderCmd(int64_t qzID = 0) : QzID(qzID) {}
    static void Describe(DescriptionOf<SetGuildLeaderCmd>& type);

    int64_t QzID;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};
class SetGuildNationalityCmd final : public ManageGuildCmd {
public:
    explicit SetGuildNationalityCmd(std::string nationality = {}) : Nationality(std::move(nationality)) {}
    static void Describe(DescriptionOf<SetGuildNationalityCmd>& type);

    std::string Nationality;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};

class UpdateGuildInfoCmd final : public ManageGuildCmd {
public:
    explicit UpdateGuildInfoCmd(Guild::GuildDescriptor descriptor = {}) : Descriptor(std::move(descriptor)) {}
    static void Describe(DescriptionOf<UpdateGuildInfoCmd>& type);

    Guild::GuildDescriptor Descriptor;

private:
    std::string ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const override;
    void ApplyToClub(MetaSimulation& sim) const override;
};

// Updates the player's level and name in the club.
class SyncGuildMemberCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SyncGuildMemberCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Extends the club's lifetime. The backend deletes clubs that aren't refreshed.
class RefreshGuildTTLCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<RefreshGuildTTLCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t MemberId = 0;
};

// Updates the player's copy of the club from the backend.
class FetchGuildCmd final : public ContextualMetaCommand<FetchGuildContext> {
public:
    explicit FetchGuildCmd(bool publishSample = false) : PublishSample(publishSample) {}
    static void Describe(DescriptionOf<FetchGuildCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    bool PublishSample; // whether to publish the club for players who are looking for one
};

// Only reports the invitation to telemetry. The client sends the invitation itself.
class SendGuildInviteCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SendGuildInviteCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t guildId = 0, playerId = 0;
};

} // namespace Brackwen::Sim::Meta::Commands
