#pragma once
// The commands with which players found, join, run and leave clubs. They change the player's copy of the club, and tell
// the backend, which keeps the club itself (GuildEvents.h).
//
// The backend may refuse, for instance because a name is taken or a club is full. So the server applies these commands
// first, and the player's new state only counts if the backend has agreed.
//
// Commands that manage the club need two conditions in the content: `Sim.Guild.IsEditingAllowed` is what the player's
// game knows, and `PlayerManages` is what the backend knows now.
#include "game/clubbingo/ClubZidorSharedView.h"
#include "game/clubs/Guild.h"
#include "game/clubs/GuildCollectableRequests.h"
#include "game/clubs/GuildViews.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Meta::Commands {

// The first step of founding a club: the name, and a new id.
class ReserveGuildNameCmd final : public MetaCommand {
public:
    explicit ReserveGuildNameCmd(std::string requestedName = {}) : RequestedName(std::move(requestedName)) {}
    static void Describe(DescriptionOf<ReserveGuildNameCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    std::string RequestedName;
};

// The second step: the club is founded with the properties of the descriptor, except for the name and the leader.
class InitializeGuildCmd final : public MetaCommand {
public:
    explicit InitializeGuildCmd(Guild::GuildDescriptor descriptor = {}) : Descriptor(std::move(descriptor)) {}
    static void Describe(DescriptionOf<InitializeGuildCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    Guild::GuildDescriptor Descriptor;
};

// To enter a private club, the player has to be let in.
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

    const Ref<GuildCollectableRequestsSharedView> StickerRequests; // the backend only shows them to members
    Ref<GuildSharedView> Club;                                     // as it is now
};

// Also for pending members. Stickers that others have given are kept with the club, where only members can reach them,
// so this command claims them first.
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
    Guild::MembersById Members() const; // as the backend knows them
    bool PlayerManages() const;

    Ref<GuildSharedView> GuildSharedView;
    // Null unless the command fetches them.
    Ref<GuildCollectableRequestsSharedView> StickerRequests;
    Ref<ClubZidorSharedView> Bingo;
};

// For the leader and the officers. The ranks are fetched from the backend, because the player's copy of the club may be
// outdated, and the player may have been removed from the club.
class ManageGuildCmd : public ContextualMetaCommand<FetchGuildContext> {
public:
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const final;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const final;
    void Apply(Context& context) const override;

protected:
    // Why the manager can't do it; empty if nothing is in the way.
    virtual std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                               const MetaSimulation& sim) const {
        return {};
    }
    virtual void Manage(MetaSimulation& sim) const = 0;
};

class RenameGuildCmd final : public ManageGuildCmd {
public:
    explicit RenameGuildCmd(std::string requestedName = {}) : RequestedName(std::move(requestedName)) {}
    static void Describe(DescriptionOf<RenameGuildCmd>& type);

    std::string RequestedName;

private:
    void Manage(MetaSimulation& sim) const override;
};

// Lets a pending member in, too.
class PromoteGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit PromoteGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<PromoteGuildMemberCmd>& type);

    int64_t MemberId;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

class DemoteGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit DemoteGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<DemoteGuildMemberCmd>& type);

    int64_t MemberId;
    Ref<SocialPlayerProfile> Profile;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

class RemoveGuildMemberCmd final : public ManageGuildCmd {
public:
    explicit RemoveGuildMemberCmd(int64_t memberId = 0) : MemberId(memberId) {}
    static void Describe(DescriptionOf<RemoveGuildMemberCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override;
    void Apply(Context& context) const override;

    int64_t MemberId;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

// These two only change the player's copy of the club.
class SetGuildLeaderCmd final : public ManageGuildCmd {
public:
    explicit SetGuildLeaderCmd(int64_t qzID = 0) : QzID(qzID) {}
    static void Describe(DescriptionOf<SetGuildLeaderCmd>& type);

    int64_t QzID;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};
class SetGuildNationalityCmd final : public ManageGuildCmd {
public:
    explicit SetGuildNationalityCmd(std::string nationality = {}) : Nationality(std::move(nationality)) {}
    static void Describe(DescriptionOf<SetGuildNationalityCmd>& type);

    std::string Nationality;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

class UpdateGuildInfoCmd final : public ManageGuildCmd {
public:
    explicit UpdateGuildInfoCmd(Guild::GuildDescriptor descriptor = {}) : Descriptor(std::move(descriptor)) {}
    static void Describe(DescriptionOf<UpdateGuildInfoCmd>& type);

    Guild::GuildDescriptor Descriptor;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

// Tells the club of the player's level and name.
class SyncGuildMemberCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SyncGuildMemberCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

// Keeps the club alive: a club that isn't refreshed is deleted some day.
class RefreshGuildTTLCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<RefreshGuildTTLCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t MemberId = 0;
};

// Fetches the club's current state.
class FetchGuildCmd final : public ContextualMetaCommand<FetchGuildContext> {
public:
    explicit FetchGuildCmd(bool publishSample = false) : PublishSample(publishSample) {}
    static void Describe(DescriptionOf<FetchGuildCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    bool PublishSample; // whether to show the club to players who are looking for one
};

// For the telemetry alone: the client sends the invitation.
class SendGuildInviteCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SendGuildInviteCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t guildId = 0, playerId = 0;
};

} // namespace Brackwen::Sim::Meta::Commands
