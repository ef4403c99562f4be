#pragma once
// The answer of every server call: one JSON object, always with the same members.
//
//     ResultEnvelope answer{.data = state, .actions = actions};
//     ResultEnvelope failed = ResultEnvelope::Failed(std::current_exception());
//     JsonObject json = failed.ToJson();                      // {"error_code": null, "error": "…", …, "error_hash": "…"}
#include "game/ContentOfState.h"

namespace Brackwen::Server {

struct ResultEnvelope {
    JsonValue error_code, error; // strings
    JsonValue failure;           // a string: the answer is no, but nothing went wrong
    JsonValue data;
    JsonValue actions;          // what the backend is to do: lists of records by action
    JsonValue dependent_action; // {"name", "data"}: the player's new state counts only if the backend can do this
    JsonValue response;         // for the client
    std::optional<JsonObject> plain = {}; // the whole answer, where callers expect no envelope

    static ResultEnvelope Failed(std::string error) { return {.error = std::move(error)}; }
    static ResultEnvelope Failed(const std::exception_ptr& failure);
    static ResultEnvelope InvalidVersion(const ContentVersion& version); // the server doesn't have this version

    static ResultEnvelope Plain(JsonObject answer) { return {.plain = std::move(answer)}; }
    // Describes the failure that is being handled. Administrators' tools show this if a player's state can't be read.
    static JsonObject UnreadableState();

    JsonObject ToJson() const;
};

// Equal for reports of the same error, so that operators find them together.
std::string HashOfError(std::string_view error);

// A failure with findings for the people who investigate it. The findings keep their order.
class DiagnosedException : public Exception {
public:
    DiagnosedException(JsonObject findings, const std::exception_ptr& cause)
        : Exception(MessageOf(cause), cause), Findings(std::move(findings)) {}

    const JsonObject Findings;
};

} // namespace Brackwen::Server
