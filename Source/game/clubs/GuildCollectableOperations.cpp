#include "game/clubs/GuildCollectableOperations.h"

#include "game/clubs/GuildCollectableRequests.h"
#include "game/shared/MetaSharedKeys.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Meta::Commands {

#define OPERATION(TYPE, ...)                                                                                           \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        type.Implements<ISharedValueOperationCommand>().Mark(Serialization::SerializedType());                         \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
OPERATION(CreateGuildCollectableRequestOpCmd, RequesterQzID, CollectableRequested, Expiration)
OPERATION(FillGuildCollectableRequestOpCmd, RequestID, SenderID, QuantityFilled)
OPERATION(ClaimGuildCollectableRequestOpCmd, RequestID, QuantityClaimed)
OPERATION(CancelGuildCollectableRequestOpCmd, RequestID, SenderID)

namespace {

using Requests = GuildCollectableRequestsSharedView;

template<class TCommand> class Operation final : public TypedSharedOpHandler<TCommand> {
public:
    using Change = void (*)(Requests& requests, const TCommand& command, DateTime now);
    Operation(Change change, const IClock& clock) : _change(change), _clock(clock) {}

protected:
    bool IsSimCommitDependent(const TCommand&) const override { return false; }
    FetchRequests MakeLockRequests(const TCommand&) const override {
        return {New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests)};
    }
    SharedOperationResult Handle(TCommand& command, const SharedViews& locked, const SharedViews&) override {
        const auto requests = locked.At(&MetaSharedKeys::GuildCollectableRequests).template Cast<Requests>();
        _change(*requests, command, _clock.UtcNow());
        return {};
    }

private:
    const Change _change;
    const IClock& _clock;
};

// First removes the player's old requests, because all members load the list. Clients normally remove requests by
// claiming them. However, stickers that a patch has removed can't be claimed, and a manipulated client may never claim.
void CreateRequest(Requests& requests, const CreateGuildCollectableRequestOpCmd& command, DateTime now) {
    requests.Cleanup();
    requests.RemoveExpired(command.RequesterQzID, now - TimeSpan::FromDays(1));
    requests.AddRequest(command.RequesterQzID, command.CollectableRequested, now, command.Expiration);
}
void FillRequest(Requests& requests, const FillGuildCollectableRequestOpCmd& command, DateTime) {
    requests.AddContribution(command.RequestID, command.SenderID, command.QuantityFilled);
}
// Keeps the request open if other members have donated since the player's claim.
void ClaimRequest(Requests& requests, const ClaimGuildCollectableRequestOpCmd& command, DateTime now) {
    requests.ClaimContributions(command.RequestID, command.QuantityClaimed);
    const GuildCollectableRequest* request = requests.GetRequest(command.RequestID);
    if (request && request->Contributions.empty() && (request->IsExpired(now) || request->RemainingDonations() < 1))
        requests.RemoveRequest(command.RequestID);
}
// Keeps the request if other members have donated in the meantime, so that the player can claim the stickers.
void CancelRequest(Requests& requests, const CancelGuildCollectableRequestOpCmd& command, DateTime) {
    requests.Cleanup();
    const GuildCollectableRequest* request = requests.GetRequest(command.RequestID);
    if (request && request->MemberId == command.SenderID && request->Contributions.empty())
        requests.RemoveRequest(command.RequestID);
}

} // namespace

void RegisterGuildCollectableOperations(SharedOperationHandlerRegistry& registry, const IClock& clock) {
    registry.RegisterHandler(New<Operation<CreateGuildCollectableRequestOpCmd>>(&CreateRequest, clock));
    registry.RegisterHandler(New<Operation<FillGuildCollectableRequestOpCmd>>(&FillRequest, clock));
    registry.RegisterHandler(New<Operation<ClaimGuildCollectableRequestOpCmd>>(&ClaimRequest, clock));
    registry.RegisterHandler(New<Operation<CancelGuildCollectableRequestOpCmd>>(&CancelRequest, clock));
}

} // namespace Brackwen::Sim::Meta::Commands
