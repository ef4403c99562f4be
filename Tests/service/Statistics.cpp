#include "service/Statistics.h"

#include <fstream>

namespace Brackwen::Client::Testing {

JsonObject Statistics::Answer(const std::string& path, const std::string& content) {
    if (path == "/session") return {{"sid", "local"}};
    const JsonValue sent = JsonValue::Parse(content);
    std::ofstream file(_file, std::ios::app);
    for (const JsonValue& record : sent["events"].As<JsonArray>()) file << record.ToJson() << "\n";
    return {};
}

} // namespace Brackwen::Client::Testing
