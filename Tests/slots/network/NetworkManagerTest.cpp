#include "slots/network/NetworkManager.h"

#include "engine/TestWorld.h"

#include <gtest/gtest.h>

namespace ZodaDerira2::Testing {
namespace {

// A server that accepts only the access token "open", and issues this token only to the user "ann".
struct Server final : Object, IQzHttpClient {
    Task<QzHttpResponse> StartRequest(QzHttpRequest request, CancellationToken) override {
        const std::string path = request.Url.substr(request.Url.rfind("api/") + 4);
        RequestedPaths += path + " ";
        if (path == "authenticate" && request.Headers.At("WyToken") == "ann")
            co_return QzHttpResponse{R"({"AccessToken": "open"})", 200};
        if (request.Headers.At("Authorization") != "Token open") throw QzHttpException("no", {"", 401});
        LastRequest = request;
        co_return QzHttpResponse{R"({"credits": 70, "Level": 3})", 200};
    }
    std::string RequestedPaths;
    QzHttpRequest LastRequest;
};

TEST(NetworkManagerTest, LogsInWhenRefusedAndReportsAnErrorIfThatFails) {
    Engine::Testing::TestWorld test;
    const auto server = New<Server>();
    const auto manager = New<NetworkManager>(server, NetworkSettings{.Host = "localhost"});
    manager->SetUserToken("ann");
    std::string answers;
    const auto addAnswer = [&](const std::string& text) { answers += text + "; "; };
    test.world.Routines.Start(
        manager->PerformRequest({.BasePath = "fruit/spin", .PostData = "{}"}, addAnswer, addAnswer));
    test.Play(2.5);
    EXPECT_EQ(std::exchange(server->RequestedPaths, ""), "games/fruit/spin authenticate games/fruit/spin ");
    EXPECT_EQ(server->LastRequest.Method, "POST");
    EXPECT_EQ(answers, R"({"credits": 70, "Level": 3}; )");

    Balances balances;
    test.world.Routines.Start(manager->GetBalance([&](const Balances& answer) { balances = answer; }));
    test.Play(0.1);
    EXPECT_EQ(balances.Credits, Decimal(70));
    balances.Deltas.push_back({.Amount = -5, .Reason = "spin"});
    test.world.Routines.Start(manager->PutBalance(balances));
    test.Play(0.1);
    EXPECT_EQ(server->LastRequest.Headers.At("X-HTTP-Method-Override"), "PUT");
    EXPECT_EQ(server->LastRequest.Content,
              R"({"Credits":70,"Experience":0,"LevelIndexPoint":0,"Level":3,"Loyalty":0,)"
              R"("Premium":0,"Deltas":[{"Amount":-5,"CurrencyType":0,"Reason":"spin","MetaData":""}]})");

    test.world.Routines.Start(manager->PerformRequest({.BasePath = "fruit/cheat?cheat=1"}, addAnswer, addAnswer));
    test.Play(0.1);
    EXPECT_EQ(server->LastRequest.Method, "POST"); // even without a body
    test.world.Routines.Start(manager->PerformRequest(
        {.BasePath = "fruit/state", .Method = RequestData::HttpMethod::Get}, addAnswer, addAnswer));
    test.Play(0.1);
    EXPECT_EQ(server->LastRequest.Method + server->LastRequest.Headers.At("X-HTTP-Method-Override"), "POSTGET");

    const auto stranger = New<NetworkManager>(server, NetworkSettings{.Host = "localhost"});
    answers.clear();
    test.world.Routines.Start(stranger->PerformRequest({.BasePath = "fruit/spin"}, addAnswer, addAnswer));
    test.Play(10);
    EXPECT_EQ(answers, "Network Error. Please restart client; ");
}

} // namespace
} // namespace ZodaDerira2::Testing
