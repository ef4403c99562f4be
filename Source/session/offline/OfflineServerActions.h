#pragma once
// Does what a command requests from the server's other services (server/actions), as far as that is possible offline.
//
//     OfflineServerActions actions;
//     actions.Register("set_name", OfflineServerActions::OnlyLog("set_name"));
//     actions.HandleServerActions(result);            // of a batch of commands, inside the offline server's call
//
// Actions without a handler are skipped. If the answer depends on an action that has no handler, or that fails, it
// becomes a failure.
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
        std::optional<std::string> GameState;           // replaces the state that the action came with
        JsonValue SessionData;                          // for the client: documents, or null
        JsonValue Response;                             // the same: results by name, or null
        std::string Refusal{"Dependent Action Failed"}; // the failure of an answer that depends on this, if not done
    };
    // The records that the handlers change while a call runs.
    struct Records {
        std::function<OfflineSharedDataProvider&()> Documents;
        OfflineMessages Messages;
        std::function<void(std::function<void()> work)> AfterSave; // runs it once the player's state is stored
    };
    using Handler = std::function<Outcome(const std::string& gameState, const JsonValue& parameter)>;
    static Handler OnlyLog(std::string action);

    // Throws ArgumentException if the action has one already.
    void Register(const std::string& action, Handler handler) { _handlers.Add(action, std::move(handler)); }
    // Registers the handlers that every game needs, for actions that have none yet. What is passed in must outlive the
    // handlers.
    void RegisterOthers(const Records& records, Server::ServerHost& host);

    void HandleServerActions(SimResult& result) const;

private:
    void HandleDependent(const JsonValue& action, SimResult& result) const;

    Dictionary<std::string, Handler> _handlers;
};

} // namespace Brackwen::Client
