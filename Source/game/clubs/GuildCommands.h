#pragma once
// What the player does with his club. The commands change what he knows of it, and tell the backend, which keeps the
// club itself (GuildEvents.h).
//
// The backend may refuse: a name that is taken, a club that is full. So the server applies these first, and the
// player's new state counts only if the backend has agreed.
//
// Who manages a club believes so by Sim.Guild.IsEditingAllowed. The backend knows whether he still does: the content of
// the commands asks for both, and tells him.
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

// The second step: the club begins, with what the descriptor says beside the name and the leader.
class InitializeGuildCmd final : public MetaCommand {
public:
    explicit InitializeGuildCmd(Guild::GuildDescriptor descriptor = {}) : Descriptor(std::move(descriptor)) {}
    static void Describe(DescriptionOf<InitializeGuildCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    Guild::GuildDescriptor Descriptor;
};

// Into a private club somebody has to let him in.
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

    const Ref<GuildCollectableRequestsSharedView> StickerRequests; // the backend shows none to who isn't a member
    Ref<GuildSharedView> Club;                                     // as it is now
};

// Also for who still waits to be let in. Stickers that others have given lie with the club, where only members reach
// them: the command that leaves takes them along.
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
};

// Of the leader and the officers. The ranks are those that the backend tells of now: what the player knows of his club
// may be old, and he may have been thrown out meanwhile.
class ManageGuildCmd : public ContextualMetaCommand<FetchGuildContext> {
public:
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const final { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const final;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const final;
    void Apply(Context& context) const final;

protected:
    // What keeps the manager from it; empty if nothing does.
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

    int64_t MemberId;

private:
    std::string WhyNot(const Guild::Member& manager, const Guild::MembersById& members,
                       const MetaSimulation& sim) const override;
    void Manage(MetaSimulation& sim) const override;
};

// These two change only what the player knows of his club.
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

// A club that nobody refreshes is gone some day.
class RefreshGuildTTLCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<RefreshGuildTTLCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t MemberId = 0;
};

// Brings the club as it is now.
class FetchGuildCmd final : public ContextualMetaCommand<FetchGuildContext> {
public:
    explicit FetchGuildCmd(bool publishSample = false) : PublishSample(publishSample) {}
    static void Describe(DescriptionOf<FetchGuildCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>&) const override { return {New<GuildFetchRequest>()}; }
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    bool PublishSample; // for those who look for a club
};

// For the telemetry alone: the client sends the invitation.
class SendGuildInviteCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SendGuildInviteCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int64_t guildId = 0, playerId = 0;
};

} // namespace Brackwen::Sim::Meta::Commands
