#include "session/offline/OfflineMessages.h"

#include "core/logging/QzLogger.h"
#include "engine/device/KeptFiles.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

namespace Brackwen::Client {

namespace fs = std::filesystem;

static constexpr std::string_view cExtension = ".json";

static int64_t WrittenAt(const fs::path& file) { // milliseconds since 1970
    std::error_code error;
    const auto time = std::chrono::file_clock::to_sys(fs::last_write_time(file, error));
    return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}

std::string OfflineMessages::BoxFolder(std::string_view boxID) const {
    std::string path(boxID);
    std::ranges::replace(path, ':', '/');
    return Engine::JoinBelow(_folder, path);
}

std::string OfflineMessages::FileOf(std::string_view boxID, std::string_view messageID) const {
    return Engine::JoinBelow(BoxFolder(boxID), std::string(messageID) + std::string(cExtension));
}

std::vector<std::string> OfflineMessages::Names(std::string_view boxID) const {
    std::vector<std::string> names;
    std::error_code error; // a box without messages has no folder
    for (const fs::directory_entry& file : fs::directory_iterator(BoxFolder(boxID), error))
        if (file.path().extension() == cExtension) names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

JsonArray OfflineMessages::Read(std::string_view boxID) const {
    JsonArray messages;
    for (const std::string& name : Names(boxID)) {
        const std::string path = FileOf(boxID, name);
        try {
            const std::optional<std::string> text = Engine::ReadIfThere(path);
            if (!text) continue;
            messages.Add(JsonObject{{"msg_id", name},
                                    {"box_id", boxID},
                                    {"marked", false},
                                    {"ts", WrittenAt(path)},
                                    {"data", JsonValue::Parse(*text)}});
        } catch (const Exception& e) {
            // Otherwise, Count() would include the message, and the client would wait for it.
            Engine::RenameUnreadableFile(path, e.Message());
        }
    }
    return messages;
}

void OfflineMessages::Add(std::string_view boxID, std::string_view messageID, const JsonValue& data) const {
    Engine::WriteFileWhole(FileOf(boxID, messageID), data.ToJson());
}

void OfflineMessages::Delete(std::string_view boxID, std::string_view messageID) const {
    const std::string path = FileOf(boxID, messageID);
    std::error_code error;
    if (fs::remove(path, error)) return;
    if (error)
        QzLogger::LogError("RemoteSim", "unable to delete offline message at {0}\n{1}", path, error.message());
    else
        QzLogger::LogError("RemoteSim", " offline message {0} does not exist", path);
}

} // namespace Brackwen::Client
