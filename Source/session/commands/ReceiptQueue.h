#pragma once
// The queue for commands that check a receipt. The platform's store may take long to confirm it, or be down for hours.
// So the confirmation is fetched before the command joins the usual queue, where it would block all other commands.
//
//     routes->AssociateTypeWithCommandQueue(TypeOf<VerifyReceiptCmd>(), New<ReceiptQueue>(documents, commands));
#include "screens/frame/ICommandQueue.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

class ReceiptQueue final : public Object, public DeferredClient::ICommandQueue {
public:
    ReceiptQueue(Ref<SharedValueFetcher> documents, Ref<DeferredClient::ICommandQueue> commands)
        : _documents(std::move(documents)), _commands(std::move(commands)) {}

    // Returns false if nobody can check the receipt now. Throws SoftServerFirstFailureException if it is refused.
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

private:
    const Ref<SharedValueFetcher> _documents;
    const Ref<DeferredClient::ICommandQueue> _commands;
};

} // namespace Brackwen::Client
