#pragma once
// The commands with which members help each other with stickers: a member asks the club for copies, others give some of
// theirs, and the member who asked claims them.
//
// The commands check the requests in the backend's document, which is fetched right before. The backend changes the
// document itself, with GuildCollectableOperations.h.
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
    int64_t ContributorQZID = -1; // if there was only one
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

    std::optional<GuildCollectableRequest> Request; // empty if it is gone
};

// Ends the player's own request. If nobody has given anything yet, the player may ask again immediately.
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

    int32_t AmountContributed() const; // no more than is missing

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

// For a member who leaves: claims what others have given, and ends the requests.
void EndGuildCollectableRequests(MetaSimulation& sim, const GuildCollectableRequestsSharedView& requests);
// For a member whom the player removes from the club: mails the member what others have given, together with the prize
// for a full card in the club's bingo, and ends the requests.
void SendGuildCollectables(MetaSimulation& sim, int64_t memberId, const GuildCollectableRequestsSharedView& requests,
                           const std::vector<GeneratedLoot>& cardPrize);

} // namespace Brackwen::Sim::Meta::Commands
