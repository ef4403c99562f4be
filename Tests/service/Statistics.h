#pragma once
// The statistics of all games lie in a file, each record in a line. Games tell what they do, and what their players
// see. The server tells what has become of the players: its records have a number, "seq", and each chip that comes or
// goes is in them once. A game can't know what the server gave before it began, and takes its last records along if it
// breaks down.
//
//     Statistics statistics(folder + "/statistics.txt");                              // any thread may use it
//     const JsonObject answer = statistics.Answer("/session", request.Content);
//     statistics.Write(records);                                                      // of the server
#include "runtime/json/JsonValue.h"

#include <mutex>
#include <string>

namespace Brackwen::Client::Testing {

using namespace Qz;

class Statistics {
public:
    explicit Statistics(std::string file) : _file(std::move(file)) {}

    // Who opens a session sends its events then: {"events": […]}
    JsonObject Answer(const std::string& path, const std::string& content);
    void Write(const JsonArray& records);
    // Elsewhere a player's address says where he is. Here all are where this machine is: "DE".
    static std::string Country();

private:
    const std::string _file;
    std::mutex _mutex;
};

} // namespace Brackwen::Client::Testing
