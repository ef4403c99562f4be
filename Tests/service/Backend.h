#pragma once
// The service that hosts the game's server. It stores players, clubs, chats, mail and scoreboards in a folder, and
// answers the games' requests.
//
//     Backend backend({.Clock = clock, .Folder = folder, .Files = files});
//     const JsonValue answer = backend.Answer("/game/simulate", fields);        // thread-safe; calls run one at a time
//     backend.Rooms().Frame();                                                  // call regularly, see Rooms.h
//
// Requests are defined in Requests.cpp, and the server's actions in Actions.cpp.
#include "loyalty/LoyaltyService.h"
#include "server/ServerHost.h"
#include "service/Accounts.h"
#include "service/Rooms.h"
#include "service/Statistics.h"
#include "session/offline/ServerCalls.h"

namespace Brackwen::Client::Testing {

class Backend {
public:
    struct Services {
        const IClock& Clock; // must outlive the backend
        std::string Folder;
        StreamingAssets Files; // the installed files, including the compiled content
        Testing::Statistics& Statistics;
    };
    explicit Backend(Services services);

    // Answers a request. If the request is unknown or fails, returns an "error", and discards all of its changes.
    JsonValue Answer(const std::string& path, const Form& form);
    Testing::Rooms& Rooms() noexcept { return _rooms; }

    std::string Url;                   // the service's address, which some answers contain
    JsonObject ClubOf(int64_t player); // returns an empty object if the player has no club
    // Changes and saves the record of the player with the given token.
    void ChangePlayer(const std::string& token, const std::function<void(JsonObject& player)>& change);
    // Refuses the action the next time that the server requests it: ("update_group", "GroupFullError").
    void RefuseOnce(const std::string& action, const std::string& reason);

private:
    using Outcome = OfflineServerActions::Outcome;
    using Request = JsonValue (*)(Backend&, const Form&);
    static const Dictionary<std::string, Request>& Requests();
    void RegisterActions();

    JsonObject CreateSession(const Form& form);
    JsonObject Simulate(const Form& form, bool isServerFirst);
    JsonObject ReadDocuments(const Form& form);
    JsonObject FetchDocuments(const JsonObject& requests); // may change records, such as a club's league bucket
    JsonValue FindDocument(const std::string& kind, const JsonValue& request);
    void OpenClub();
    void Save();
    void Undo();

    static constexpr const char* cLoyaltyPoints = Orvenna::Testing::LoyaltyService::cPoints;

    // Returns the record of the player who sent the request.
    JsonObject& Player() {
        if (_player == 0) throw InvalidOperationException("Unauthorized");
        return _records.Edit("player_" + std::to_string(_player));
    }
    void SetClub(const JsonValue& id); // null if the player leaves the club
    JsonObject ClubAsSeenByPlayer();
    int64_t PostToClubChat(const JsonValue& written);
    JsonObject PollClubChat(const Form& form);

    const Services _services;
    std::recursive_mutex _mutex;
    Records _records{_services.Folder + "/records"};
    const OfflineMessages _messages = OfflineMessages::Of(_services.Folder);
    Server::ServerHost _host{_services.Clock};
    OfflineServerActions _actions;
    const ServerCalls _server{_host, _actions};
    Testing::Rooms _rooms{_services.Files, _services.Clock, _messages};

    int64_t _player = 0;                              // id of the player who sent the request; 0 if unknown
    std::string _club;                                // id of the player's club when the request arrived; empty if none
    std::optional<OfflineSharedDataProvider> _shared; // the club's documents, including the request's changes
    std::vector<JsonObject> _clubMessages;            // chat messages from the server to the player's club
    std::vector<std::function<void()>> _afterSave;
    Dictionary<std::string, std::string> _refusals; // reasons for the refusals, by action
    std::vector<std::function<void()>> _atUndo;     // reverts changes that aren't part of the records
};

} // namespace Brackwen::Client::Testing
