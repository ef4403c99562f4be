#pragma once
// The result of a call to the server (ServerHost.h), parsed from JSON.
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
    JsonValue DependentServerAction; // an object, or null; the response is only valid if this action succeeds
    JsonObject ServerActions;        // parameter lists by action name
    JsonObject ResponseMap;          // data for the client
};

} // namespace Brackwen::Client
