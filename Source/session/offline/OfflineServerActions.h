#pragma once
// What a command asks of the server's other services (server/actions), done as far as that is possible offline.
//
//     OfflineServerActions actions;
//     actions.Register("set_name", OfflineServerActions::OnlyLog("set_name"));
//     actions.HandleServerActions(result);            // of a batch of commands, inside the offline server's call
//
// Actions without a handler are left out. If the answer depends on one that has none, or that fails, it is a failure.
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
        std::optional<std::string> GameState;           // the player's, in place of the one that the action came with
        JsonValue SessionData;                          // for the client: documents, or null
        JsonValue Response;                             // the same: results by name, or null
        std::string Refusal{"Dependent Action Failed"}; // what the answer says if it depends on this, and isn't done
    };
    // What the handlers change while a call runs.
    struct Records {
        std::function<OfflineSharedDataProvider&()> Documents;
        OfflineMessages Messages;
        std::function<void(std::function<void()> work)> AfterSave; // does it when the player's state is safe
    };
    using Handler = std::function<Outcome(const std::string& gameState, const JsonValue& parameter)>;
    static Handler OnlyLog(std::string action);

    // ArgumentException if the action has one already.
    void Register(const std::string& action, Handler handler) { _handlers.Add(action, std::move(handler)); }
    // Those that every player's game needs and that have no handler yet. What is handed over outlives the handlers.
    void RegisterOthers(const Records& records, Server::ServerHost& host);

    void HandleServerActions(SimResult& result) const;

private:
    void HandleDependent(const JsonValue& action, SimResult& result) const;

    Dictionary<std::string, Handler> _handlers;
};

} // namespace Brackwen::Client
