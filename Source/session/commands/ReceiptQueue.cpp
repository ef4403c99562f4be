#include "session/commands/ReceiptQueue.h"

#include "game/MetaSimulation.h"
#include "game/store/IAPCommands.h"
#include "session/SessionExceptions.h"

namespace Brackwen::Client {

Task<bool> ReceiptQueue::QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) {
    const Ref<ICommandQueue> commands = _commands; // keeps the queue alive if the client restarts in the meantime
    const auto verify = command.Cast<Sim::Meta::Commands::IAP::VerifyReceiptCmd>();
    const Task<JsonValue> confirmed =
        _documents->FetchDocument(verify->MakeFetchRequests({}).at(0), FetchOption::RetrieveValuesOnly);
    co_await confirmed.End();
    if (confirmed.Failure()) co_return false;
    if (confirmed.Result().IsNull()) throw SoftServerFirstFailureException("The server doesn't confirm the receipt.");
    co_return co_await commands->QueueCommand(std::move(command), std::move(failed));
}

} // namespace Brackwen::Client
