#include "service/Statistics.h"

#include "engine/device/Device.h"

#include <filesystem>
#include <fstream>

namespace Brackwen::Client::Testing {

static constexpr uintmax_t cMaxSize = 20'000'000; // maximum size of the file, in bytes

JsonObject Statistics::Answer(const std::string& path, const std::string& content) {
    if (path == "/session") return {{"sid", "local"}, {"country", Country()}};
    Write(JsonValue::Parse(content)["events"].As<JsonArray>());
    return {};
}

void Statistics::Write(const JsonArray& records) {
    const std::lock_guard lock(_mutex);
    std::error_code error;
    if (std::filesystem::file_size(_file, error) > cMaxSize && !error)
        std::filesystem::rename(_file, _file + ".old"); // replaces the previous .old file
    std::ofstream file(_file, std::ios::app);
    for (const JsonValue& record : records) file << record.ToJson() << "\n";
}

std::string Statistics::Country() {
    const std::string language = Engine::Device::ThisOne().Language; // for example, "de-DE"
    const size_t dash = language.find('-');
    return dash == language.npos ? "" : language.substr(dash + 1);
}

} // namespace Brackwen::Client::Testing
