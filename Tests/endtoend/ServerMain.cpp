// The server program. It holds the content and the states of its players.
//
//     qz_town_server               serves the client that is connected to its standard input (ServerProcess.h)
//     qz_town_server next-build    the same, but with the types of the game's next build
#include "endtoend/ServerProcess.h"
#include "endtoend/town/TownServer.h"
#include "runtime/io/Base64.h"
#include "serialization/registration/RegisterTypes.h"

#include <unistd.h>

using namespace EndToEnd;

int main(int argumentCount, char**) {
    if (argumentCount > 1) BecomeNextBuild();
    RegisterTypes();
    std::unique_ptr<TownServer> server;
    Dictionary<std::string, std::string> states;
    Connection client(STDIN_FILENO);
    while (const std::optional<JsonObject> request = client.Receive()) {
        const auto find = [&](std::string_view key) { return (*request)[key].TryAs<std::string>(); };
        try {
            if (const auto* types = (*request)["types"].TryAs<JsonObject>())
                Serialization::TypeRegistry::RegisterSerializedTypes(types);
            if (const auto* content = find("content")) server = std::make_unique<TownServer>(DecodeBase64(*content));
            if (const auto* patch = find("patch")) server->AddPatch(*patch);
            const auto* player = find("player");
            std::string& state = states[player ? *player : ""];
            if (const auto* given = find("state")) state = *given;
            if (const auto* commands = find("commands")) state = server->Replay(state, *commands);
            client.Send({{"state", state}});
        } catch (const std::exception&) {
            client.Send({{"error", MessageOf(std::current_exception())}});
        }
    }
}
