#pragma once
// Performs the actions that commands request from the backend (server/actions), as far as possible offline.
//
//     OfflineServerActions actions;
//     actions.Register("set_name", OfflineServerActions::CreateLoggingHandler("set_name"));
//     actions.HandleServerActions(result);            // the result of a batch, before the client receives it
//
// Actions without a handler are skipped. A result that depends on a skipped or failed action becomes a failure.
#include "runtime/collections/Dictionary.h"
#include "session/SimResult.h"
#include "session/offline/OfflineSharedDataProvider.h"

#include <functional>
#include <optional>

namespace Brackwen::Server {
class ServerHost;
}

namespace Brackwen::Client {

class OfflineServerActions {
public:
    struct Outcome {
        bool IsDone = true;
        std::optional<std::string> GameState;           // if set, replaces the player's state
        JsonValue SessionData;                          // for the client: documents, or null
        JsonValue Response;                             // for the client: results by name, or null
        std::string Refusal{"Dependent Action Failed"}; // if not done, the Failure of the dependent result
    };
    // The data that handlers read and change during a call.
    struct Records {
        std::function<OfflineSharedDataProvider&()> Documents;
        OfflineMessages Messages;
        std::function<void(std::function<void()> work)> AfterSave; // runs `work` after the player's state is stored
    };
    using Handler = std::function<Outcome(const std::string& gameState, const JsonValue& parameter)>;
    static Handler CreateLoggingHandler(std::string action);

    // Throws ArgumentException if the action already has a handler.
    void Register(const std::string& action, Handler handler) { _handlers.Add(action, std::move(handler)); }
    // Registers the default handlers, except for actions that already have one. `host` and everything that `records`
    // refers to must outlive the handlers.
    void RegisterDefaults(const Records& records, Server::ServerHost& host);

    void HandleServerActions(SimResult& result) const;

private:
    void HandleDependent(const JsonValue& action, SimResult& result) const;

    Dictionary<std::string, Handler> _handlers;
};

} // namespace Brackwen::Client
