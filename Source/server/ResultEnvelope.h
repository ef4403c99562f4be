#pragma once
// The answer to a server call: a JSON object that always has the same members.
//
//     ResultEnvelope answer{.data = state, .actions = actions};
//     ResultEnvelope failed = ResultEnvelope::Failed(std::current_exception());
//     JsonObject json = failed.ToJson();                      // {"error_code": null, "error": "…", …}
#include "game/ContentOfState.h"

namespace Brackwen::Server {

struct ResultEnvelope {
    JsonValue error_code, error; // strings
    JsonValue failure;           // a string: a negative answer that isn't an error
    JsonValue data;
    JsonValue actions;          // tasks for the backend: lists of records by action
    JsonValue dependent_action; // {"name", "data"}: the player's new state is only valid if this action succeeds
    JsonValue response;         // data for the client
    std::optional<JsonObject> plain = {}; // the whole answer, for callers that don't expect an envelope

    static ResultEnvelope Failed(std::string error) { return {.error = std::move(error)}; }
    static ResultEnvelope Failed(const std::exception_ptr& failure);
    static ResultEnvelope InvalidVersion(const ContentVersion& version); // the server doesn't have this version

    static ResultEnvelope Plain(JsonObject answer) { return {.plain = std::move(answer)}; }
    // Describes the exception that is being handled. The administrators' tools display it if a player's state can't be
    // read.
    static JsonObject UnreadableState();

    JsonObject ToJson() const;
};

// Returns a hash that is the same for all reports of an error, so that operators can group them.
std::string HashOfError(std::string_view error);

// An exception with findings that help to investigate it. The findings keep their order.
class DiagnosedException : public Exception {
public:
    DiagnosedException(JsonObject findings, const std::exception_ptr& cause)
        : Exception(MessageOf(cause), cause), Findings(std::move(findings)) {}

    const JsonObject Findings;
};

} // namespace Brackwen::Server
