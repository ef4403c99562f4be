#pragma once
// The result of a call to the server (ServerHost.h), parsed from its JSON.
//
//     const SimResult result(server.StartSession(player, state, options));
//     if (!result.Success()) throw OfflineServerException(result.ErrorOrFailure());
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

struct SimResult {
    explicit SimResult(std::string_view response);

    bool Success() const { return Error.empty() && Failure.empty(); }
    const std::string& ErrorOrFailure() const { return Error.empty() ? Failure : Error; }

    JsonValue Data; // null if there is none
    std::string Error, ErrorCode, Failure;
    JsonValue DependentServerAction; // an object: the answer is only valid if this action succeeds
    JsonObject ServerActions;        // lists of parameters by the name of the action
    JsonObject ResponseMap;          // for the client
};

} // namespace Brackwen::Client
