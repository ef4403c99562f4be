#pragma once
// Commands for sharing stickers within a club: a member requests copies of a sticker, others donate theirs, and the
// requesting member claims them.
//
// The commands check the requests in a newly fetched copy of the backend's document. The backend changes the document
// with the operations in GuildCollectableOperations.h.
#include "game/clubs/GuildCollectableRequests.h"
#include "game/commands/SimCommand.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Meta::Commands {

struct ContributedGuildCollectableRequestEvent {
    int32_t QuantityContributed = 0;
    bool CompletedRequest = false;
    std::vector<GeneratedLoot> Loot; // the donor's reward
    static void Describe(DescriptionOf<ContributedGuildCollectableRequestEvent>& type);
};
struct ClaimedGuildCollectableRequestEvent {
    ProtoRef<ProtoSticker> Collectable;
    bool MultipleContributors = false;
    int64_t ContributorQZID = -1; // -1 if there were several contributors, or none
    int32_t QuantityReceived = 0;
    bool CompletedRequest = false, RequestExpired = false;
    std::vector<GeneratedLoot> Loot;
    static void Describe(DescriptionOf<ClaimedGuildCollectableRequestEvent>& type);
};

class RequestCollectableFromGuildCmd final : public MetaCommand {
public:
    explicit RequestCollectableFromGuildCmd(ProtoRef<ProtoSticker> sticker = {}) : Collectable(std::move(sticker)) {}
    static void Describe(DescriptionOf<RequestCollectableFromGuildCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoSticker> Collectable;
};

class GuildCollectableRequestContext : public MetaCommandContext {
public:
    GuildCollectableRequestContext(const Ref<MetaSimulation>& sim, const SimCommand& command,
                                   const SharedViews& fetched, const std::string& requestID);
    static void Describe(DescriptionOf<GuildCollectableRequestContext>& type);

    std::optional<GuildCollectableRequest> Request; // empty if the request no longer exists
};

// Cancels the player's own request. If nobody has donated yet, the player may make another request immediately.
class CancelGuildCollectableRequestCmd final : public ContextualMetaCommand<GuildCollectableRequestContext> {
public:
    explicit CancelGuildCollectableRequestCmd(std::string requestID = {}) : RequestID(std::move(requestID)) {}
    static void Describe(DescriptionOf<CancelGuildCollectableRequestCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    std::string RequestID;
};

class FillGuildCollectableRequestContext final : public GuildCollectableRequestContext {
public:
    using GuildCollectableRequestContext::GuildCollectableRequestContext;
    static void Describe(DescriptionOf<FillGuildCollectableRequestContext>& type);

    int32_t AmountContributed() const; // limited to the number that is still needed

    int32_t QuantityFilled = 0;
};
class FillGuildCollectableRequestCmd final : public ContextualMetaCommand<FillGuildCollectableRequestContext> {
public:
    explicit FillGuildCollectableRequestCmd(std::string requestID = {}, int32_t quantity = 0)
        : RequestID(std::move(requestID)), QuantityFilled(quantity) {}
    static void Describe(DescriptionOf<FillGuildCollectableRequestCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    std::string RequestID;
    int32_t QuantityFilled;
};

class ClaimGuildCollectableRequestCmd final : public ContextualMetaCommand<GuildCollectableRequestContext> {
public:
    explicit ClaimGuildCollectableRequestCmd(std::string requestID = {}) : RequestID(std::move(requestID)) {}
    static void Describe(DescriptionOf<ClaimGuildCollectableRequestCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const override;
    void Apply(Context& context) const override;

    std::string RequestID;
};

// Claims the donations to the player's requests, and cancels the requests. Used when the player leaves the club.
void EndGuildCollectableRequests(MetaSimulation& sim, const GuildCollectableRequestsSharedView& requests);
// Mails the member the donations to their requests, together with the rewards for a completed card in the club's bingo,
// and cancels the requests. Used when the player removes the member from the club.
void SendGuildCollectables(MetaSimulation& sim, int64_t memberId, const GuildCollectableRequestsSharedView& requests,
                           const std::vector<GeneratedLoot>& cardPrize);

} // namespace Brackwen::Sim::Meta::Commands
