#include "loyalty/TestHost.h"
#include "loyalty/store/UserContext.h"

namespace Orvenna::Testing {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

struct ServicesTest : testing::Test {
    ManualClock clock;
    SynchronizationContext main;
    SynchronizationContext::Scope scope{main};
    TestHost device;
    LoyaltyService service;
    StoreHost host = device.CreateStoreHost(clock, main);
    OrvennaNetworkSettings settings{.serverPath = service.Url(), .apiKey = LoyaltyService::cApiKey};
    Ref<NetworkController> network = New<NetworkController>(settings, host);
    Ref<AwardsUserContext> user = New<AwardsUserContext>(network);

    template<class T> T Await(const Task<T>& task) {
        while (!task.HasEnded()) {
            main.Pump();
            std::this_thread::yield();
        }
        return task.Result();
    }
    AwardsService& SignIn() {
        EXPECT_TRUE(Await(user->Init("T", true, true, nullptr)));
        return *user->Awards;
    }
};

} // namespace

TEST_F(ServicesTest, AnUnknownDeviceRegistersOnce) {
    EXPECT_TRUE(Await(user->Init("", true, true, nullptr)));
    EXPECT_EQ(user->AccessToken, "T");
    EXPECT_THAT(service.TakeRequests(),
                ElementsAre("GET authenticate Basic ZGV2aWNlLUQxOg==", "POST users/device Basic ZGV2aWNlLUQxOg==",
                            "GET authenticate Basic ZGV2aWNlLUQxOnB3"));
    EXPECT_EQ(host.credentials->GetText("user_password"), "pw");

    service.Set("GET authenticate", 401, "{}"); // rejects every password
    EXPECT_FALSE(Await(user->Init("", true, true, nullptr)));
    EXPECT_EQ(service.TakeRequests().size(), 3u);
    service.Set("GET authenticate", 500, "<html>");
    EXPECT_TRUE(Await(user->Init("", true, true, nullptr)));
    EXPECT_EQ(service.TakeRequests().size(), 1u);
}

TEST_F(ServicesTest, ThePasswordMovesFromPreferencesToCredentials) {
    host.preferences->SetText("user_password", "old");
    EXPECT_EQ(network->DeviceProfile().DevicePassword(), "old");
    EXPECT_FALSE(host.preferences->Has("user_password"));
    EXPECT_EQ(host.credentials->GetText("user_password"), "old");
}

TEST_F(ServicesTest, OperationsSendTheirPathsAndHeaders) {
    AwardsService& awards = SignIn();
    const LocationFix fix{.latitude = 10.5f, .longitude = -20.25f};
    Await(awards.Home(fix));
    Await(awards.SectionAwards("Partner", "a/b?c", std::nullopt));
    Await(awards.Search("mug & pen"));
    Await(awards.Save("77"));
    Await(awards.CancelOwnedAward("5"));
    EXPECT_THAT(service.TakeRequests(), ElementsAre("GET awards/home?lat=10.5&lon=-20.25 Token T",
                                                    "GET awards/section/partner/a%2Fb%3Fc Token T",
                                                    "GET awards/search/?clientIp=&q=mug%20%26%20pen Token T",
                                                    "PUT awards/save/77 Token T", "DELETE awards/wallet/5 Token T"));
    EXPECT_THAT(service.Headers(), AllOf(HasSubstr("X-HTTP-Method-Override: DELETE"), HasSubstr("X-Device-ID: D1"),
                                         HasSubstr("X-Device-Type: Phone"), HasSubstr("X-Store-Type: Apple"),
                                         Not(HasSubstr("X-Device-Ad-ID")), Not(HasSubstr("Content-Type"))));

    const Ref<AwardsAccountInfo> ann = New<AwardsAccountInfo>();
    ann->FirstName = "Ann";
    Await(awards.UpdateInfo(*ann));
    EXPECT_THAT(service.Headers(), HasSubstr("Content-Type: application/json"));
    EXPECT_THAT(
        service.SentContent("POST awards/info"),
        AllOf(HasSubstr(R"("FirstName":"Ann")"), HasSubstr(R"("RequiredInfo":{"Address":false,"Email":false})")));
}

TEST_F(ServicesTest, ResponsesAreParsedWithAnyStatusCode) {
    AwardsService& awards = SignIn();
    const auto answer = [&](int code, const char* json) {
        service.Set("GET awards/award/1", code, json);
        return Await(awards.Award("1"));
    };
    EXPECT_TRUE(answer(201, R"({"Title": "Mug", "title": "no", "New": [1]})").successful());
    EXPECT_EQ(answer(200, R"({"Title": "Mug", "title": "no", "New": [1]})").ParseResponse()->Title, "Mug");
    EXPECT_EQ(answer(200, "{}").ParseResponse()->Quantity, -1);
    EXPECT_EQ(answer(200, R"({"Links": [{"URL": "a"}, {"URL": "b"}]})").ParseResponse()->Links[1]->URL, "b");
    EXPECT_FALSE(answer(409, R"({"Message": "no"})").successful());
    EXPECT_EQ(answer(409, R"({"Message": "no"})").ParseResponse()->Message, "no");
    EXPECT_FALSE(answer(200, "<html>").ParseResponse());
    service.LoseAnswers("GET awards/award/1", 1, "HTTP/1.1 200 OK\r\nContent-Length: 5000\r\n\r\n{}");
    EXPECT_EQ(answer(200, "{}").responseCode(), 0); // the answer was cut off
}

TEST_F(ServicesTest, DisposeCancelsOnlyQueuedRequests) {
    AwardsService& awards = SignIn();
    const auto first = awards.Loyalty();
    const auto second = awards.Loyalty();
    network->Dispose();
    EXPECT_EQ(Await(first).responseCode(), 200);
    EXPECT_TRUE(second.WasCancelled());
}

} // namespace Orvenna::Testing
