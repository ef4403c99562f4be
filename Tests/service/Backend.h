#pragma once
// The service around the game's server: it keeps players, their clubs, chats, mail and scoreboards in the files of a
// folder, and answers their games.
//
//     Backend backend({.Clock = clock, .Folder = folder, .Files = files});
//     const JsonValue answer = backend.Answer("/game/simulate", fields);        // any thread; one call runs at a time
//     backend.Rooms().Frame();                                                   // regularly: see Rooms.h
//
// To add a request, add a row in Requests.cpp; to add one of the server's actions, a row in Actions.cpp.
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
        const IClock& Clock; // outlives the backend
        std::string Folder;
        StreamingAssets Files; // with the compiled content
        Testing::Statistics& Statistics;
    };
    explicit Backend(Services services);

    // An unknown or failed request is answered with an "error", and none of its changes are kept.
    JsonValue Answer(const std::string& path, const Form& form);
    Testing::Rooms& Rooms() noexcept { return _rooms; }

    std::string Url;                   // where games reach it; some answers contain it
    JsonObject ClubOf(int64_t player); // the club as it is stored; empty if the player has none
    // Changes the record of the player with this token, and stores it.
    void ChangePlayer(const std::string& token, const std::function<void(JsonObject& player)>& change);
    // Refuses this action the next time that the server's answer depends on it: ("update_group", "GroupFullError").
    void RefuseOnce(const std::string& action, const std::string& reason);

private:
    using Outcome = OfflineServerActions::Outcome;
    using Request = JsonValue (*)(Backend&, const Form&);
    static const Dictionary<std::string, Request>& Requests();
    void RegisterActions();

    JsonObject CreateSession(const Form& form);
    JsonObject Simulate(const Form& form, bool isServerFirst);
    JsonObject ShowDocuments(const Form& form);
    JsonObject FetchDocuments(const JsonObject& requests); // for a command: this claims some of the documents
    JsonValue FindDocument(const std::string& kind, const JsonValue& request);
    void OpenClub();
    void Keep();
    void Undo();

    static constexpr const char* cLoyaltyPoints = Orvenna::Testing::LoyaltyService::cPoints;

    // The record of the player who sent the request.
    JsonObject& Player() {
        if (_player == 0) throw InvalidOperationException("Unauthorized");
        return _records.Edit("player_" + std::to_string(_player));
    }
    void SetClub(const JsonValue& id); // null for none
    JsonObject ClubAsSeenByPlayer();
    int64_t SayInClub(const JsonValue& written);
    JsonObject HearChat(const Form& form);

    const Services _services;
    std::recursive_mutex _mutex;
    Records _records{_services.Folder + "/records"};
    const OfflineMessages _messages = OfflineMessages::Of(_services.Folder);
    Server::ServerHost _host{_services.Clock};
    OfflineServerActions _actions;
    const ServerCalls _server{_host, _actions};
    Testing::Rooms _rooms{_services.Files, _services.Clock, _messages};

    int64_t _player = 0;                              // 0 if the request names no player
    std::string _club;                                // the player's club when the request arrived; empty if none
    std::optional<OfflineSharedDataProvider> _shared; // the club's documents, with the request's changes
    std::vector<JsonObject> _said;                    // messages from the server to the player's club
    std::vector<std::function<void()>> _afterKeep;
    Dictionary<std::string, std::string> _refusals; // by action
    std::vector<std::function<void()>> _atUndo;     // takes back what isn't in the records
};

} // namespace Brackwen::Client::Testing
