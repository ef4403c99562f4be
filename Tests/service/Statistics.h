#pragma once
// The statistics of all games are in one file, one record a line. Games report what they do, and what their players
// see. The server reports what happens to the players: its records have a number, "seq", and contain each chip that
// comes or goes exactly once. A game can't know what the server gave before it started, and its last records are lost
// if it crashes.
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

    // Opens a session ("/session"), or stores the events that a game sends: {"events": […]}
    JsonObject Answer(const std::string& path, const std::string& content);
    void Write(const JsonArray& records);
    // The country that this machine is set to, such as "DE". Real services derive it from the player's address.
    static std::string Country();

private:
    const std::string _file;
    std::mutex _mutex;
};

} // namespace Brackwen::Client::Testing
