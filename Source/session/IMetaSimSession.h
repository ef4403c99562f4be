#pragma once
// The connection between the player's simulation and its server. Offline, the server runs on this device.
//
//     co_await session->UploadSimCommandsAsync(batch);              // throws if the server refuses
//     const ServerFirstResponse response = co_await session->UploadServerFirstSimCommandAsync(batch, requests);
//     const FetchedValues values = co_await session->Fetch({New<GuildFetchRequest>()}, FetchOption::RetrieveValuesOnly);
//
// Send commands through session/commands instead of this interface, because they must arrive in order.
#include "game/shared/SharedOperations.h"
#include "runtime/tasks/Task.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Client {

enum class FetchOption : int32_t {
    SynchronizePersistence, // also stores the fetched values in the player's session data, here and on the server
    RetrieveValuesOnly,
};
using FetchedValues = Dictionary<const ISharedKey*, JsonValue>;

// The server's response to a command that it applies before the client does.
struct ServerFirstResponse {
    std::vector<Ref<ISimCommand>> SyncCommands; // other commands that the server applied at the same time
    std::string FailureMessage;                 // empty if the command was applied
    std::optional<SharedOperationResult> SharedOpResult;
    JsonValue SessionData; // updated documents (game/shared/SessionData.h), or null

    bool IsSoftFailure() const noexcept { return !FailureMessage.empty(); }
};

class IMetaSimSession {
public:
    virtual ~IMetaSimSession() = default;

    virtual Task<> UploadSimCommandsAsync(SimCommandBatch commandBatch) = 0;
    // `commandBatch` must contain exactly one command. `fetchRequests` lists the documents that the command needs.
    virtual Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                                       FetchRequests fetchRequests) = 0;
    virtual Task<FetchedValues> Fetch(FetchRequests fetchRequests, FetchOption option) = 0;
    virtual void SetAccessToken(std::string token) = 0;
};

} // namespace Brackwen::Client
