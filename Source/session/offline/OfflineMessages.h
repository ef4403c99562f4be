#pragma once
// The player's messages while there is no server to keep them: a folder for each box, a file for each message.
//
//     OfflineMessages messages(dataFolder + "/offline_messages");
//     messages.Add("zidor_game_results:1234", "message0", json);       // offline_messages/zidor_game_results/1234/…
//     JsonArray all = messages.Read("zidor_game_results:1234");
//
// Throws ArgumentException for names that would lead out of the folder. Any thread may call these functions.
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
    std::vector<std::string> Names(std::string_view boxID) const; // the ids of the messages, in their order
    JsonArray Read(std::string_view boxID) const;                 // as the server returns them, without unreadable ones
    void Add(std::string_view boxID, std::string_view messageID, const JsonValue& data) const;
    void Delete(std::string_view boxID, std::string_view messageID) const; // a failure is logged

private:
    std::string BoxFolder(std::string_view boxID) const;
    std::string FileOf(std::string_view boxID, std::string_view messageID) const;

    std::string _folder;
};

} // namespace Brackwen::Client
