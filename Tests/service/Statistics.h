#pragma once
// The statistics of all games: what they record of themselves lies in a file, each record in a line.
//
//     Statistics statistics(folder + "/statistics.txt");
//     const JsonObject answer = statistics.Answer("/session", request.Content);       // one thread
#include "runtime/json/JsonValue.h"

#include <string>

namespace Brackwen::Client::Testing {

using namespace Qz;

class Statistics {
public:
    explicit Statistics(std::string file) : _file(std::move(file)) {}

    // Who opens a session sends its events then: {"events": […]}
    JsonObject Answer(const std::string& path, const std::string& content);
    // Elsewhere a player's address says where he is. Here all are where this machine is: "DE".
    static std::string Country();

private:
    const std::string _file;
};

} // namespace Brackwen::Client::Testing
