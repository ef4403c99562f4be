#pragma once
// Operations that change a club's sticker requests. The backend runs them one at a time, while the document is locked,
// because two members may donate the last sticker at the same time.
//
//     PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{New<FillGuildCollectableRequestOpCmd>(requestID, donor, 2)});
#include "game/quests/Stickers.h"
#include "game/shared/SharedOperations.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Sim::Meta::Commands {

class CreateGuildCollectableRequestOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit CreateGuildCollectableRequestOpCmd(int64_t requesterQzID = 0, ProtoRef<ProtoSticker> sticker = {},
                                                DateTime expiration = {})
        : RequesterQzID(requesterQzID), CollectableRequested(std::move(sticker)), Expiration(expiration) {}
    static void Describe(DescriptionOf<CreateGuildCollectableRequestOpCmd>& type);

    int64_t RequesterQzID;
    ProtoRef<ProtoSticker> CollectableRequested;
    DateTime Expiration;
};

class FillGuildCollectableRequestOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit FillGuildCollectableRequestOpCmd(std::string requestID = {}, int64_t senderID = 0, int32_t quantity = 0)
        : RequestID(std::move(requestID)), SenderID(senderID), QuantityFilled(quantity) {}
    static void Describe(DescriptionOf<FillGuildCollectableRequestOpCmd>& type);

    std::string RequestID;
    int64_t SenderID;
    int32_t QuantityFilled;
};

class ClaimGuildCollectableRequestOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit ClaimGuildCollectableRequestOpCmd(std::string requestID = {}, int32_t quantity = 0)
        : RequestID(std::move(requestID)), QuantityClaimed(quantity) {}
    static void Describe(DescriptionOf<ClaimGuildCollectableRequestOpCmd>& type);

    std::string RequestID;
    int32_t QuantityClaimed; // the number that the player received; others may have donated more since
};

class CancelGuildCollectableRequestOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit CancelGuildCollectableRequestOpCmd(std::string requestID = {}, int64_t senderID = 0)
        : RequestID(std::move(requestID)), SenderID(senderID) {}
    static void Describe(DescriptionOf<CancelGuildCollectableRequestOpCmd>& type);

    std::string RequestID;
    int64_t SenderID; // must be the member who made the request
};

// The clock must outlive the registry.
void RegisterGuildCollectableOperations(SharedOperationHandlerRegistry& registry, const IClock& clock);

} // namespace Brackwen::Sim::Meta::Commands
