#pragma once
// The loyalty service on this machine. It knows one device, D1, which has 500 points.
//
//     LoyaltyService service;
//     settings.serverPath = service.Url();
//     service.Set("GET awards/award/77", 409, R"({"Message": "SPErrorTypeID = 9400"})");
//     EXPECT_THAT(service.Heard(), ElementsAre("GET authenticate Basic ZGV2aWNlLUQxOg==", …));
#include "engine/LoopbackServer.h"
#include "runtime/text/Format.h"

#include <mutex>

namespace Orvenna::Testing {

class LoyaltyService {
public:
    static constexpr const char* cApiKey = "key-of-the-tests";

    std::string Url() const { return _server.Url() + "/"; }

    void Set(const std::string& request, int code, const std::string& json) {
        const std::lock_guard lock(_mutex);
        _answers[request] = {code, json};
    }
    // What was asked since the last time, each with its "Authorization".
    std::vector<std::string> Heard() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_heard, {});
    }
    std::string Headers() { // of the last request
        const std::lock_guard lock(_mutex);
        return _headers;
    }
    std::string Sent(const std::string& request) { // its content, when it was last asked
        const std::lock_guard lock(_mutex);
        return _sent[request];
    }
    double Points() {
        const std::lock_guard lock(_mutex);
        return _points;
    }

private:
    using Request = Qz::Engine::Testing::LoopbackServer::Request;
    struct Answer {
        int code;
        std::string json;
    };

    static std::string HeaderOf(const Request& request, std::string_view name) {
        for (const std::string_view line : Qz::Split(request.Headers, '\n'))
            if (Qz::StartsWithIgnoringCase(line, name)) return std::string(Qz::Trim(line.substr(name.size() + 1)));
        return {};
    }

    std::string Reply(const Request& request) {
        const std::lock_guard lock(_mutex);
        _headers = request.Headers;
        const std::string asked =
            request.Line.substr(0, request.Line.find(' ')) + " " + request.Target().substr(1); // "GET awards/home"
        const std::string caller = HeaderOf(request, "Authorization");
        _sent[asked] = request.Content;
        _heard.push_back(asked + " " + caller);
        const Answer answer = HeaderOf(request, "x-api-key") == cApiKey ? Find(asked, caller) : Answer{403, "{}"};
        return Qz::Engine::Testing::LoopbackServer::Answer(answer.code, answer.json);
    }

    Answer Find(const std::string& asked, const std::string& caller) {
        if (const Answer* answer = _answers.Find(asked)) return *answer;
        if (asked == "POST users/device") return {201, R"({"Password": "pw"})"};
        if (asked == "GET authenticate" && caller == "Basic ZGV2aWNlLUQxOnB3") return {200, R"({"AccessToken": "T"})"};
        if (caller != "Token T") return {401, "{}"};
        if (asked == "GET awards/loyalty") return {200, Qz::Format(R"({{"Loyalty": {0}}})", _points)};
        if (asked == "POST awards/purchase/77") {
            _points -= 500;
            return {200,
                    Qz::Format(R"({{{0}, "TransactionID": 5, "UserCanCancel": true, "ConfirmationCode": "BINGO-5"}})",
                               cMug)};
        }
        return {404, "{}"};
    }

    static constexpr const char* cMug = R"("OfferID": 77, "Title": "Bingo Mug", "SubTitle": "For your coffee",
        "Price": 500, "Quantity": 3, "Description": "Holds a whole round of coffee.", "SnipeText": "New")";

    std::mutex _mutex;
    Qz::Dictionary<std::string, Answer> _answers{
        {"GET awards/home",
         {200, Qz::Format(R"({{"Lanes": [{{"Meta": {{"Type": "awards", "Title": "For You"}}, "Awards": [{{{0}}},
                {{"OfferID": 78, "Title": "Gift Card", "SubTitle": "At the corner shop", "Price": 1200}},
                {{"OfferID": 79, "Title": "Night at the Opera", "SubTitle": "Two seats", "Price": 9000, "Quantity": 0}}
            ]}}, {{"Meta": {{"Type": "partners", "Title": "Partners"}}, "Sections": [
                {{"ID": "12", "Type": "partner", "Title": "Corner Shop", "SubTitle": "Around your corner"}}]}}]}})",
                          cMug)}},
        {"GET awards/award/77", {200, "{" + std::string(cMug) + "}"}},
        {"GET awards/info", {200, R"({"FirstName": "Ann"})"}},
    };
    std::vector<std::string> _heard;
    std::string _headers;
    Qz::Dictionary<std::string, std::string> _sent;
    double _points = 500;
    Qz::Engine::Testing::LoopbackServer _server{[this](const Request& request) { return Reply(request); }};
};

} // namespace Orvenna::Testing
