#pragma once
// The connection between the player's simulation and its server, wherever that is.
//
//     co_await session->UploadSimCommandsAsync(batch);              // what the client has done; throws if refused
//     const ServerFirstResponse response = co_await session->UploadServerFirstSimCommandAsync(batch, requests);
//     const FetchedValues values = co_await session->Fetch({New<GuildFetchRequest>()}, FetchOption::RetrieveValuesOnly);
//
// Send commands through session/commands: they must arrive in the order in which they were done.
#include "game/shared/SharedOperations.h"
#include "runtime/tasks/Task.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Client {

enum class FetchOption : int32_t {
    SynchronizePersistence, // the fetched values become session data of the player, here and on the server
    RetrieveValuesOnly,
};
using FetchedValues = Dictionary<const ISharedKey*, JsonValue>;

// The server's answer to a command that it applies before the client does.
struct ServerFirstResponse {
    std::vector<Ref<ISimCommand>> SyncCommands; // further commands that the server applied with it
    std::string FailureMessage;                 // empty if the command was applied
    std::optional<SharedOperationResult> SharedOpResult;
    JsonValue SessionData; // documents (game/shared/SessionData.h), or null

    bool IsSoftFailure() const noexcept { return !FailureMessage.empty(); }
};

class IMetaSimSession {
public:
    virtual ~IMetaSimSession() = default;

    virtual Task<> UploadSimCommandsAsync(SimCommandBatch commandBatch) = 0;
    // The batch must have one command. The fetch requests name the documents that the command needs.
    virtual Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                                       FetchRequests fetchRequests) = 0;
    virtual Task<FetchedValues> Fetch(FetchRequests fetchRequests, FetchOption option) = 0;
    virtual void SetAccessToken(std::string token) = 0;
};

} // namespace Brackwen::Client
