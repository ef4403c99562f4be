#pragma once
// Writes the statistics of all games to one file, with one record per line. Games report their own actions, and what
// their players see. The server reports what happens to the players. Its records are numbered ("seq"), and contain
// every gained or spent chip exactly once. The games' records are incomplete: a game doesn't know what the server
// granted before the game started, and loses its last records if it crashes.
//
//     Statistics statistics(folder + "/statistics.txt");                              // thread-safe
//     const JsonObject answer = statistics.Answer("/session", request.Content);
//     statistics.Write(records);                                                      // records from the server
#include "runtime/json/JsonValue.h"

#include <mutex>
#include <string>

namespace Brackwen::Client::Testing {

using namespace Qz;

class Statistics {
public:
    explicit Statistics(std::string file) : _file(std::move(file)) {}

    // Opens a session if `path` is "/session". Otherwise, stores the events that a game has sent: {"events": […]}.
    JsonObject Answer(const std::string& path, const std::string& content);
    void Write(const JsonArray& records);
    // Returns the country from this machine's language settings, such as "DE". Real services derive it from the
    // player's IP address.
    static std::string Country();

private:
    const std::string _file;
    std::mutex _mutex;
};

} // namespace Brackwen::Client::Testing
