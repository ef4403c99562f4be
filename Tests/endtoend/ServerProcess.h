#pragma once
// A server in its own process, and the connection to it. Both sides send JSON objects, one per line.
//
//     ServerProcess server;
//     std::string state = server.Ask({{"commands", client.TakeBatch()}});      // throws ServerException on errors
//
//     Connection client(STDIN_FILENO);                                         // in ServerMain.cpp
//     while (std::optional<JsonObject> request = client.Receive()) client.Send(Answer(*request));
#include "runtime/Exception.h"
#include "runtime/json/JsonValue.h"

#include <cstdio>
#include <memory>
#include <optional>

namespace EndToEnd {

using namespace Qz;

class Connection {
public:
    explicit Connection(int socket); // takes ownership of the socket
    void Send(const JsonObject& message);
    std::optional<JsonObject> Receive(); // returns an empty optional once the other side has disconnected

private:
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;
    File _in, _out;
};

QZ_EXCEPTION(ServerException, Exception, "The server has an error.");

class ServerProcess {
public:
    enum class Build { Same, Next }; // the client's build, or the next one

    // Starts `program` from this program's folder. If the environment variable QZ_TOWN_SERVER contains the path of
    // another program, that program's folder is used instead.
    explicit ServerProcess(Build build = Build::Same, std::string_view program = "qz_town_server");
    ~ServerProcess();
    JsonObject Call(const JsonObject& request);
    std::string Ask(const JsonObject& request) { // returns the player's new state
        return Call(request)["state"].As<std::string>();
    }

private:
    int32_t _process = 0;
    std::optional<Connection> _connection;
};

} // namespace EndToEnd
