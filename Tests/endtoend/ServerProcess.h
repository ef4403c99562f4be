#pragma once
// The server in a process of its own, and the connection to it: both sides send JSON objects, one a line.
//
//     ServerProcess server;
//     std::string state = server.Ask({{"commands", client.TakeBatch()}});      // ServerException if it refuses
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
    explicit Connection(int socket); // closes the socket
    void Send(const JsonObject& message);
    std::optional<JsonObject> Receive(); // empty when the other side is gone

private:
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;
    File _in, _out;
};

QZ_EXCEPTION(ServerException, Exception, "The server has an error.");

class ServerProcess {
public:
    enum class Build { Same, Next }; // the client's, or a later one

    // The program is beside this one, or beside the one that QZ_TOWN_SERVER names.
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
