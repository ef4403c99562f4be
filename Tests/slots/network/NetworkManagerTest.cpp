#include "slots/network/NetworkManager.h"

#include "engine/TestWorld.h"

#include <gtest/gtest.h>

namespace ZodaDerira2::Testing {
namespace {

// Knows one access token, and forgets it when told to.
struct Server final : Object, IQzHttpClient {
    Task<QzHttpResponse> StartRequest(QzHttpRequest request, CancellationToken) override {
        const std::string path = request.Url.substr(request.Url.rfind("api/") + 4);
        Seen += path + " ";
        if (path == "authenticate" && request.Headers.At("WyToken") == "ann")
            co_return QzHttpResponse{R"({"AccessToken": "open"})", 200};
        if (request.Headers.At("Authorization") != "Token open") throw QzHttpException("no", {"", 401});
        Sent = request;
        co_return QzHttpResponse{R"({"credits": 70, "Level": 3})", 200};
    }
    std::string Seen;
    QzHttpRequest Sent;
};

TEST(NetworkManagerTest, LogsInAnewAndGivesUpInTheEnd) {
    Engine::Testing::TestWorld test;
    const auto server = New<Server>();
    const auto manager = New<NetworkManager>(server, NetworkSettings{.Host = "localhost"});
    manager->SetUserToken("ann");
    std::string answers;
    const auto note = [&](const std::string& text) { answers += text + "; "; };
    test.world.Routines.Start(manager->PerformRequest({.BasePath = "fruit/spin", .PostData = "{}"}, note, note));
    test.Play(2.5);
    EXPECT_EQ(std::exchange(server->Seen, ""), "games/fruit/spin authenticate games/fruit/spin ");
    EXPECT_EQ(server->Sent.Method, "POST");
    EXPECT_EQ(answers, R"({"credits": 70, "Level": 3}; )");

    Balances balances;
    test.world.Routines.Start(manager->GetBalance([&](const Balances& answer) { balances = answer; }));
    test.Play(0.1);
    EXPECT_EQ(balances.Credits, Decimal(70));
    balances.Deltas.push_back({.Amount = -5, .Reason = "spin"});
    test.world.Routines.Start(manager->PutBalance(balances));
    test.Play(0.1);
    EXPECT_EQ(server->Sent.Headers.At("X-HTTP-Method-Override"), "PUT");
    EXPECT_EQ(server->Sent.Content,
              R"({"Credits":70,"Experience":0,"LevelIndexPoint":0,"Level":3,"Loyalty":0,)"
              R"("Premium":0,"Deltas":[{"Amount":-5,"CurrencyType":0,"Reason":"spin","MetaData":""}]})");

    test.world.Routines.Start(manager->PerformRequest({.BasePath = "fruit/cheat?cheat=1"}, note, note));
    test.Play(0.1);
    EXPECT_EQ(server->Sent.Method, "POST"); // without a body, too
    test.world.Routines.Start(
        manager->PerformRequest({.BasePath = "fruit/state", .Method = RequestData::HttpMethod::Get}, note, note));
    test.Play(0.1);
    EXPECT_EQ(server->Sent.Method + server->Sent.Headers.At("X-HTTP-Method-Override"), "POSTGET");

    const auto stranger = New<NetworkManager>(server, NetworkSettings{.Host = "localhost"});
    answers.clear();
    test.world.Routines.Start(stranger->PerformRequest({.BasePath = "fruit/spin"}, note, note));
    test.Play(10);
    EXPECT_EQ(answers, "Network Error. Please restart client; ");
}

} // namespace
} // namespace ZodaDerira2::Testing
