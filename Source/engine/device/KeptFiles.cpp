#include "engine/device/KeptFiles.h"

#include "core/logging/QzLogger.h"
#include "runtime/io/Files.h"
#include "runtime/time/SystemClock.h"

#include <filesystem>
#include <thread>

namespace Qz::Engine {

using Core::QzLogger;

bool TryWriteFileWhole(const std::string& path, std::string_view content) {
    try {
        WriteFileWhole(path, content);
        return true;
    } catch (const UnwritableFileException& e) {
        QzLogger::LogWarning("Files", "{0}", e.Message());
        return false;
    }
}

static constexpr const char* cJournal = "/changes.json"; // holds the new contents of all files until they are written

static void WriteEach(const std::string& folder, const JsonObject& textsByName) {
    for (const auto& [name, text] : textsByName) WriteFileWhole(JoinBelow(folder, name), text.As<std::string>());
}

static void WriteJournaled(const std::string& folder, const JsonObject& textsByName) {
    WriteEach(folder, textsByName);
    const std::string journal = folder + cJournal;
    std::error_code error;
    if (!std::filesystem::remove(journal, error))
        throw UnwritableFileException(journal + " can't be removed: " + error.message());
}

void FinishWriting(const std::string& folder) {
    if (const std::optional<JsonObject> texts = ReadObject(folder + cJournal)) WriteJournaled(folder, *texts);
}

void WriteFilesTogether(const std::string& folder, const JsonObject& textsByName) {
    FinishWriting(folder);
    if (textsByName.Count() < 2) return WriteEach(folder, textsByName);
    WriteFileWhole(folder + cJournal, JsonValue(textsByName).ToJson());
    try {
        WriteJournaled(folder, textsByName);
    } catch (const UnwritableFileException& e) { // FinishWriting can still write all files from the journal
        QzLogger::LogWarning("Files", "{0} It will be written later.", e.Message());
    }
}

bool RenameUnreadableFile(const std::string& path, std::string_view why) {
    const std::string kept = path + ".unreadable_" + std::to_string(SystemClock::Now().Ticks());
    std::error_code error;
    std::filesystem::rename(path, kept, error);
    QzLogger::LogError("Files",
                       error ? "{0} can't be read, and can't be renamed to {1}: {2}"
                             : "{0} can't be read, and is kept as {1}: {2}",
                       path, kept, why);
    return !error;
}

std::optional<std::string> ReadIfThere(const std::string& path) {
    for (int32_t triesLeft = 4;; --triesLeft) {
        std::error_code unknown; // if this is set, the file may still exist
        if (std::filesystem::status(path, unknown).type() == std::filesystem::file_type::not_found) return {};
        try {
            return ReadTextFile(path);
        } catch (const IOException&) {
            if (triesLeft == 0) throw;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(50)); // retries, because the failure may be temporary
    }
}

std::optional<JsonObject> ReadObject(const std::string& path) {
    try {
        const std::optional<std::string> text = ReadIfThere(path);
        if (!text) return {};
        return JsonValue::Parse(*text).As<JsonObject>();
    } catch (const Exception& e) {
        if (!RenameUnreadableFile(path, e.Message()))
            throw UnwritableFileException(path + " can't be read or renamed.");
        return {};
    }
}

} // namespace Qz::Engine
