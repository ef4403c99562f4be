// The game's server as a program. It serves several clients through a single connection (ServerProcess.h). Each request
// contains the name of an entry point, its arguments, and the current time.
//
//     server.Call({{"now", clock.UtcNow().Ticks()}, {"entry", "StartSession"}, {"texts", JsonArray{"42", state, "", ""}}})
#include "endtoend/ServerProcess.h"
#include "runtime/time/ManualClock.h"
#include "server/EntryPoints.h"
#include "server/ServerHost.h"

#include <unistd.h>

using namespace Brackwen::Server;

static std::string Call(ServerHost& server, std::string_view entry, const JsonArray& texts) {
    const auto call = [&]<class... Texts>(std::string (ServerHost::*method)(Texts...)) {
        return [&]<size_t... Index>(std::index_sequence<Index...>) {
            return (server.*method)(Texts(texts[Index].As<std::string>())...);
        }(std::index_sequence_for<Texts...>());
    };
#define CALL(NAME, COUNT)                                                                                              \
    if (entry == #NAME) return call(&ServerHost::NAME);
    QZ_SERVER_ENTRY_POINTS(CALL)
#undef CALL
    throw ArgumentException(Format("The server has no '{0}'", entry));
}

int main() {
    ManualClock clock;
    ServerHost server(clock);
    EndToEnd::Connection clients(STDIN_FILENO);
    while (const std::optional<JsonObject> request = clients.Receive()) {
        clock.Advance(DateTime((*request)["now"].As<int64_t>(), DateTimeKind::Utc) - clock.UtcNow());
        const std::string answer =
            Call(server, (*request)["entry"].As<std::string>(), (*request)["texts"].As<JsonArray>());
        clients.Send(JsonValue::Parse(answer).As<JsonObject>());
    }
}
