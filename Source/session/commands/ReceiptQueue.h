#pragma once
// The queue for commands that verify a receipt. The platform's store may take a long time to confirm a receipt, or be
// down for hours. The confirmation is therefore fetched before the command joins the regular queue, where it would
// block all other commands.
//
//     routes->AssociateTypeWithCommandQueue(TypeOf<VerifyReceiptCmd>(), New<ReceiptQueue>(documents, commands));
#include "screens/frame/ICommandQueue.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

class ReceiptQueue final : public Object, public DeferredClient::ICommandQueue {
public:
    ReceiptQueue(Ref<SharedValueFetcher> documents, Ref<DeferredClient::ICommandQueue> commands)
        : _documents(std::move(documents)), _commands(std::move(commands)) {}

    // Returns false if the receipt can't be verified at the moment. Throws SoftServerFirstFailureException if the
    // receipt is rejected.
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

private:
    const Ref<SharedValueFetcher> _documents;
    const Ref<DeferredClient::ICommandQueue> _commands;
};

} // namespace Brackwen::Client
