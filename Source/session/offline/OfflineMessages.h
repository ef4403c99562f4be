#pragma once
// Stores the messages of an offline player. Each message box is a folder, and each message is a file.
//
//     OfflineMessages messages(dataFolder + "/offline_messages");
//     messages.Add("zidor_game_results:1234", "message0", json);       // offline_messages/zidor_game_results/1234/…
//     JsonArray all = messages.Read("zidor_game_results:1234");
//
// Throws ArgumentException for ids that would lead outside the folder. All functions can be called on any thread.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

class OfflineMessages {
public:
    explicit OfflineMessages(std::string folder) : _folder(std::move(folder)) {}
    static OfflineMessages Of(const std::string& dataFolder) {
        return OfflineMessages(dataFolder + "/offline_messages");
    }

    int64_t Count(std::string_view boxID) const { return std::ssize(Names(boxID)); }
    std::vector<std::string> Names(std::string_view boxID) const; // returns the sorted ids of the messages
    JsonArray Read(std::string_view boxID) const;                 // in the server's format; skips unreadable messages
    void Add(std::string_view boxID, std::string_view messageID, const JsonValue& data) const;
    void Delete(std::string_view boxID, std::string_view messageID) const; // only logs failures

private:
    std::string BoxFolder(std::string_view boxID) const;
    std::string FileOf(std::string_view boxID, std::string_view messageID) const;

    std::string _folder;
};

} // namespace Brackwen::Client
