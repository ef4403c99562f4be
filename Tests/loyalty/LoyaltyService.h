#pragma once
// LoyaltyService is a local loyalty service for tests. It has one device, D1, with 500 points. The records of a game's
// players stay in the game's own service, and are changed through ChangePlayer.
//
//     LoyaltyService service;
//     settings.serverPath = service.Url();
//     service.Set("GET awards/award/77", 409, R"({"Message": "SPErrorTypeID = 9400"})");
//     EXPECT_THAT(service.TakeRequests(), ElementsAre("GET authenticate Basic ZGV2aWNlLUQxOg==", …));
#include "engine/LoopbackServer.h"
#include "runtime/io/Base64.h"
#include "runtime/json/JsonValue.h"
#include "runtime/text/Format.h"

#include <condition_variable>
#include <functional>
#include <mutex>

namespace Orvenna::Testing {

class LoyaltyService {
public:
    static constexpr const char* cApiKey = "key-of-the-tests";

    ~LoyaltyService() { Release(); }

    std::string Url() const { return _server.Url() + std::string(cFolder); }
    std::string GameUrl() const { return _server.Url(); } // URL of the game's server; the store is in its `cFolder`

    void Set(const std::string& request, int code, const std::string& json) {
        const std::lock_guard lock(_mutex);
        _answers[request] = {code, json};
    }
    // Returns the requests since the last call, each with its Authorization header.
    std::vector<std::string> TakeRequests() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_heard, {});
    }
    // Processes `count` requests, starting with `firstRequest`, but loses the responses. If `instead` isn't empty, it
    // is sent in their place, like the error page of a gateway.
    void LoseAnswers(const std::string& firstRequest, int count, const std::string& instead = "") {
        const std::lock_guard lock(_mutex);
        _firstLost = firstRequest, _lostAnswers = count, _instead = instead;
    }
    // Delays the response to `request` until Release() is called.
    void Hold(const std::string& request) {
        const std::lock_guard lock(_mutex);
        _held = request;
    }
    void Release() {
        Hold({});
        _released.notify_all();
    }
    std::string Headers() { // returns the headers of the latest request
        const std::lock_guard lock(_mutex);
        return _headers;
    }
    std::string SentContent(const std::string& request) { // returns the content of the latest such request
        const std::lock_guard lock(_mutex);
        return _sent[request];
    }
    int64_t Points() {
        const std::lock_guard lock(_mutex);
        return _device[cPoints].As<int64_t>();
    }
    // ChangePlayer finds the player to whom a game's token belongs, calls `change` with the player's record, and stores
    // the changes. The record has the player's awards and address, and also cPoints if the balance is known. Set
    // ChangePlayer before the first request.
    static constexpr const char* cPoints = "loyalty_points";
    std::function<void(const std::string& token, const std::function<void(Qz::JsonObject& player)>& change)>
        ChangePlayer;

    // A server that includes the loyalty service must pass all requests below cFolder to Reply().
    static constexpr std::string_view cFolder = "/play/store/";
    using Request = Qz::Engine::Testing::LoopbackServer::Request;
    std::string Reply(const Request& request) {
        std::unique_lock lock(_mutex);
        _headers = request.Headers;
        const std::string asked = request.Line.substr(0, request.Line.find(' ')) + " " +
                                  request.Target().substr(cFolder.size()); // such as "GET awards/home"
        const std::string authorization = HeaderOf(request, "Authorization");
        _sent[asked] = request.Content;
        _heard.push_back(asked + " " + authorization);
        _released.wait(lock, [&] { return asked != _held; });
        const Answer answer = HeaderOf(request, "x-api-key") == cApiKey
                                  ? Find(asked.substr(0, asked.find('?')), authorization, request)
                                  : Answer{403, "{}"};
        if (asked == _firstLost) _firstLost.clear();
        if (_firstLost.empty() && _lostAnswers > 0 && _lostAnswers-- > 0) return _instead;
        return Qz::Engine::Testing::LoopbackServer::Answer(answer.code, answer.json);
    }

private:
    struct Answer {
        int code;
        std::string json;
    };

    static std::string HeaderOf(const Request& request, std::string_view name) {
        for (const std::string_view line : Qz::Split(request.Headers, '\n'))
            if (Qz::StartsWithIgnoringCase(line, name)) return std::string(Qz::Trim(line.substr(name.size() + 1)));
        return {};
    }

    struct Offer {
        std::string id;
        int64_t price;
        const char* fields;
    };

    static std::string PasswordIn(std::string_view credentials) { // `credentials` is "device-D1:pw" in base64
        const std::vector<uint8_t> bytes = Qz::DecodeBase64(credentials);
        const std::string text(bytes.begin(), bytes.end());
        return text.substr(text.find(':') + 1);
    }

    Answer Find(const std::string& asked, const std::string& authorization, const Request& request) {
        if (const Answer* answer = _answers.Find(asked)) return *answer;
        if (asked == "POST users/device") return {201, R"({"Password": "pw"})"};
        if (asked == "GET authenticate" && authorization.starts_with("Basic ") &&
            PasswordIn(authorization.substr(6)) == "pw")
            return {200, R"({"AccessToken": "T"})"};
        if (!authorization.starts_with("Token ")) return {401, "{}"};
        for (const Offer& offer : _offers)
            if (asked == "GET awards/award/" + offer.id) return {200, TextOf(offer)};

        Answer answer{404, "{}"};
        const auto findAnswer = [&](Qz::JsonObject& player) { answer = Find(asked, request.Content, player); };
        const std::string token = HeaderOf(request, "qze-access-token"); // empty if the request isn't from a game
        if (ChangePlayer && !token.empty())
            ChangePlayer(token, findAnswer);
        else
            findAnswer(_device);
        return answer;
    }

    Answer Find(const std::string& asked, const std::string& content, Qz::JsonObject& player) const {
        static constexpr const char* cDetails = "award_details"; // key of the player's address
        if (asked == "GET awards/loyalty")
            return player.Contains(cPoints) ? Answer{200, Qz::Format(R"({{"Loyalty": {0}}})", player[cPoints])}
                                            : Answer{404, "{}"};
        if (asked == "POST awards/info") player.Set(cDetails, content);
        if (asked.ends_with(" awards/info"))
            return {200, player.Contains(cDetails) ? player[cDetails].As<std::string>() : R"({"FirstName": "Ann"})"};
        for (const Offer& offer : _offers)
            if (asked == "POST awards/purchase/" + offer.id) return Sell(offer, player);

        const Qz::JsonValue& owned = player[cAwards];
        if (asked == "GET awards/wallet" && owned.IsNull()) return {200, "{}"};
        if (asked == "GET awards/wallet")
            return {200,
                    Qz::Format(R"({{"Available": [{{"Meta": {{"Title": "Yours"}}, "AwardsOwned": {0}}}]}})", owned)};
        if (const auto* awards = owned.TryAs<Qz::JsonArray>())
            for (const Qz::JsonValue& award : *awards)
                if (asked.ends_with("/" + award["TransactionID"].ToJson())) return {200, award.ToJson()};
        return {404, "{}"};
    }

    static Answer Sell(const Offer& offer, Qz::JsonObject& player) {
        const int64_t points = player.Contains(cPoints) ? player[cPoints].As<int64_t>() : 0;
        if (points < offer.price) return {409, R"({"DisplayMessage": "You need more points for this."})"};
        player.Set(cPoints, points - offer.price);
        if (!player.Contains(cAwards)) player.Set(cAwards, Qz::JsonArray());
        auto& owned = player.Edit(cAwards).Edit<Qz::JsonArray>();
        owned.Add(Qz::JsonValue::Parse(Qz::Format(R"({{"TransactionID": {0}, "ConfirmationCode": "BINGO-{0}", {1})",
                                                  5 + owned.Count(), TextOf(offer).substr(1))));
        return {200, owned[owned.Count() - 1].ToJson()};
    }

    static std::string TextOf(const Offer& offer) {
        return Qz::Format(R"({{"OfferID": {0}, "Price": {1}, {2}}})", offer.id, offer.price, offer.fields);
    }
    std::string Home() const {
        return Qz::Format(
            R"({{"Lanes": [{{"Meta": {{"Type": "awards", "Title": "For You"}}, "Awards": [{0}, {1}, {2}]}},
            {{"Meta": {{"Type": "partners", "Title": "Partners"}}, "Sections": [
                {{"ID": "12", "Type": "partner", "Title": "Corner Shop", "SubTitle": "Around your corner"}}]}}]}})",
            TextOf(_offers[0]), TextOf(_offers[1]), TextOf(_offers[2]));
    }

    std::mutex _mutex;
    std::condition_variable _released;
    const std::vector<Offer> _offers{
        {"77", 500, R"("Title": "Bingo Mug", "SubTitle": "For your coffee", "Quantity": 3, "SnipeText": "New",
                       "Description": "Holds a whole round of coffee.")"},
        {"78", 1200, R"("Title": "Gift Card", "SubTitle": "At the corner shop")"},
        {"79", 9000, R"("Title": "Night at the Opera", "SubTitle": "Two seats", "Quantity": 0)"},
    };
    Qz::Dictionary<std::string, Answer> _answers{
        {"GET awards/home", {200, Home()}},
        {"GET awards/section/partner/12",
         {200, Qz::Format(R"({{"Meta": {{"Title": "Corner Shop", "SubTitle": "Around your corner"}},
                              "Lanes": [{{"Meta": {{"Title": "All of it"}}, "Awards": [{0}]}}]}})",
                          TextOf(_offers[1]))}},
    };
    static constexpr const char* cAwards = "awards";
    Qz::JsonObject _device{{cPoints, 500}}; // the device's record, in the same format as a player's
    std::vector<std::string> _heard;
    std::string _headers, _firstLost, _instead, _held;
    int _lostAnswers = 0;
    Qz::Dictionary<std::string, std::string> _sent;
    Qz::Engine::Testing::LoopbackServer _server{[this](const Request& request) { return Reply(request); }};
};

} // namespace Orvenna::Testing
