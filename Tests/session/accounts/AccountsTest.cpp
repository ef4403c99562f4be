// Tests signing in, with an account server that runs in this process.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameService.h"
#include "game/player/FriendsList.h"
#include "runtime/io/Files.h"
#include "runtime/time/ManualClock.h"
#include "runtime/time/SharedClock.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/accounts/QzFacebookAuthProvider.h"
#include "session/accounts/QzManualAuthService.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <sys/stat.h>

namespace Brackwen::Client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using Testing::HeadlessClient;
using testing::Not;

// An account server that identifies players by "provider uuid".
struct TestAccounts {
    std::map<std::string, std::string> players;
    std::vector<std::string> asked;
    std::string refusal; // if set, every login with the social network fails with this error
    std::string secret = "secret of ";

    std::string Answer(const Engine::Testing::LoopbackServer::Request& request) {
        auto form = request.Fields();
        const std::string command = request.Target();
        asked.push_back(command + " " + form["provider"]);
        if (!refusal.empty() && form["provider"] == "facebook") return R"({"error": ")" + refusal + R"("})";
        std::string& player = players[form["provider"] + " " + form["uuid"]];
        if (command == "/bind" && !player.empty() && player != form["qzid"] && form["merge"].empty())
            return R"({"error": "ExistingAuthBinding", "data": [{"qzid": 7}, {"qzid": 8}]})";
        if (command == "/bind" && form["auth_token"] != secret + form["qzid"]) return R"({"error": "Unauthorized"})";
        if (command == "/bind") player = form["qzid"];
        if (command == "/create") player = std::to_string(6 + players.size());
        return player.empty() ? R"({"error": "UnboundProviderUUID"})"
                              : R"({"qzid": ")" + player + R"(", "token": ")" + secret + player + R"("})";
    }
    const Engine::Testing::LoopbackServer http{[this](const Engine::Testing::LoopbackServer::Request& request) {
        return Engine::Testing::LoopbackServer::Answer(200, Answer(request));
    }};
};

struct TestNetwork final : FacebookSDKManager {
    bool IsLoggedIn() const override { return isLoggedIn; }
    Task<AuthResult> Login(std::vector<std::string>) override {
        isLoggedIn = result.Success;
        return CompletedTask(result);
    }
    void Logout() override { isLoggedIn = false; }
    AccessToken CurrentAccessToken() const override { return {.TokenString = "network token", .UserId = user}; }
    Task<std::string> Get(std::string path) override {
        return CompletedTask<std::string>(path.starts_with("/me/friends") ? R"({"data": [{"name": "Ben"}]})" : "");
    }

    AuthResult result{.Success = true};
    std::string user = "ann";
    bool isLoggedIn = false;
};

struct AccountsTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const std::string folder = testing::TempDir() + "accounts";
    TestAccounts server;
    HeadlessClient client{clock};
    const Ref<TestNetwork> network = New<TestNetwork>();
    Ref<UIActionRegistry> actions = New<UIActionRegistry>();
    const Ref<Container> services = New<Container>();
    const Ref<SimpleSimulationProvider<MetaSimulation>> player = New<SimpleSimulationProvider<MetaSimulation>>();
    Ref<Engine::Preferences> preferences;
    Ref<SecureStorage> secrets;
    Ref<QzAuth> accounts;
    Ref<IAuthService> auth;
    Ref<QzManualAuthService> manual;
    std::vector<std::string> triggered;
    ActionSubscriber listening;

    AccountsTest() {
        std::filesystem::remove_all(folder);
        client.SignInOffline(folder); // signs in as player 7
        player->SetSim(client.sim);
        StartProcess();
        for (const char* action : {"qzauth_profile_conflict", "logged_in_successfully"})
            listening.On(actions, action, network.Get(), [=, this](TestNetwork&) { triggered.push_back(action); });
    }
    void StartProcess() {
        // Destroys the old objects first, because they save their data when they are destroyed.
        manual = nullptr, auth = nullptr, accounts = nullptr, secrets = nullptr, preferences = nullptr;
        preferences = New<Engine::Preferences>(folder + "/preferences.json", clock, client.main);
        secrets = New<SecureStorage>(folder, clock, client.main);
        accounts = New<QzAuth>(
            New<AccountServer>(New<SharedClock>(clock), New<Engine::HttpClient>(), server.http.Url(), "test"), secrets);
        accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(QzFacebookAuthProvider::Services{
            network, {}, client.game.Commands, player, actions, preferences, secrets}));
        const auto links = New<QzHexabondManager>();
        const AccountNotices notices(services);
        auth = New<QzAuthService>(
            QzAuthService::Services{accounts, network, links, preferences, secrets, actions, notices});
        manual = New<QzManualAuthService>(QzManualAuthService::Services{auth,
                                                                        accounts,
                                                                        client.game.Sessions,
                                                                        client.game.Batch,
                                                                        player,
                                                                        links,
                                                                        preferences,
                                                                        secrets,
                                                                        actions,
                                                                        notices,
                                                                        {}});
    }
    int64_t SignIn(const std::string& provider = {}) { return client.Await(auth->AuthenticateAsync(provider)).QzID; }
    template<class T> void Await(Task<T> task) { client.Await(std::move(task)); }
};

TEST_F(AccountsTest, AGuestKeepsTheAccountAfterARestart) {
    EXPECT_EQ(SignIn(), 7);
    StartProcess();
    EXPECT_EQ(SignIn(), 7);
    EXPECT_THAT(server.asked, ElementsAre("/login qzguest", "/create qzguest", "/login qzguest"));

    const std::string file = folder + "/credentials.json";
    secrets->Save(), preferences->Save();
    struct stat status {};
    ASSERT_EQ(::stat(file.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    EXPECT_THAT(ReadTextFile(file), HasSubstr("secret of 7"));
    EXPECT_THAT(ReadTextFile(folder + "/preferences.json"), AllOf(HasSubstr("qzguest"), Not(HasSubstr("secret"))));

    auth->Logout();
    EXPECT_EQ(auth->GetCurrentAuthProvider(), "");
    EXPECT_EQ(SignIn(), 8) << "after a logout, a guest must get a new account";
}

TEST_F(AccountsTest, NoGuestIsCreatedIfCredentialsCantBeSaved) {
    std::filesystem::create_directory(folder + "/credentials.json"); // prevents the game from saving credentials
    for (int32_t tries = 0; tries < 2; ++tries)
        EXPECT_THROW(client.Await(accounts->Authenticate()), Engine::UnwritableFileException);
    EXPECT_TRUE(server.asked.empty());
}

TEST_F(AccountsTest, AGuestWhoLinksASocialNetworkKeepsTheAccount) {
    SignIn();
    Await(manual->Login("facebook", 7));
    EXPECT_EQ(auth->GetCurrentAuthProvider(), "facebook");
    EXPECT_FALSE(manual->AccountChanged());
    EXPECT_EQ(SignIn(), 7);
    EXPECT_THAT(server.asked, ElementsAre("/login qzguest", "/create qzguest", "/bind facebook", "/login facebook"));
    EXPECT_THAT(triggered, ElementsAre("logged_in_successfully"));
    EXPECT_THROW(SignIn("apple"), InvalidOperationException);

    auth->DeleteCachedAuthData();
    EXPECT_EQ(ReadTextFile(folder + "/credentials.json"), "{}")
        << "the credentials of a deleted account must be deleted";
}

TEST_F(AccountsTest, SigningInWhileAGuestIsCreatedKeepsTheGuestsAccount) {
    const Task<AuthenticationData> guest = auth->AuthenticateAsync(""),
                                   networkLogin = auth->AuthenticateAsync("facebook");
    EXPECT_EQ(client.Await(guest).QzID, 7);
    EXPECT_EQ(client.Await(networkLogin).QzID, 7);
    EXPECT_EQ(SignIn(), 7);
    EXPECT_EQ(auth->GetCurrentAuthProvider(), "facebook");
}

TEST_F(AccountsTest, ARejectedLoginOffersTheLoginDialogAgain) {
    SignIn();
    Await(manual->Login("facebook", 7));
    preferences->SetInt("has_dismissed_early_login", 1);
    const auto fails = [&](const char* refusal) {
        server.refusal = refusal;
        EXPECT_THROW(SignIn(), QzAuthException);
        return Format("{0} {1}", auth->GetCurrentAuthProvider(), preferences->GetInt("has_dismissed_early_login"));
    };
    EXPECT_EQ(fails("Busy"), "facebook 1") << "a temporary error mustn't sign the player out";
    EXPECT_EQ(fails("Unauthorized"), " 0");
    EXPECT_FALSE(network->isLoggedIn);
    EXPECT_EQ(SignIn(), 7);

    server.refusal.clear();
    Await(manual->Login("facebook", 7));
    network->result = {.Cancelled = true};
    EXPECT_EQ(fails(""), " 0");
}

TEST_F(AccountsTest, ARejectedLoginKeepsTheAccountOfAPlayerWhoWasNeverAGuest) {
    ASSERT_EQ(SignIn("facebook"), 7);
    server.refusal = "Unauthorized";
    EXPECT_THROW(SignIn(), QzAuthException);
    EXPECT_EQ(SignIn(), 7);
    StartProcess();
    EXPECT_EQ(SignIn(), 7);

    server.refusal.clear();
    network->user = "ann's next account";
    EXPECT_EQ(SignIn("facebook"), 7);
    EXPECT_EQ(SignIn(), 7);
}

TEST_F(AccountsTest, APlayerWithAnInvalidTokenGetsANewAccount) {
    ASSERT_EQ(SignIn("facebook"), 7);
    server.refusal = "Unauthorized";
    server.secret = "another secret of ";
    EXPECT_THROW(SignIn(), QzAuthException);
    EXPECT_EQ(SignIn(), 8);
}

TEST_F(AccountsTest, FriendsAreAddedOnceThePlayersStateIsLoaded) {
    player->SetSim(nullptr);
    SignIn("facebook");
    for (int32_t frames = 0; frames < 5; ++frames) client.Frame();
    const auto& friends = client.sim->FriendsList()->Friends;
    EXPECT_TRUE(friends.empty());
    player->SetSim(client.sim);
    while (friends.empty()) client.Frame();
    EXPECT_EQ(friends[0].Name, "Ben");
}

TEST_F(AccountsTest, TheAccountConflictDialogWaitsForTheLobby) {
    const DeferredClient::Testing::LogWatch log;
    actions = New<UIActionRegistry>();
    StartProcess();
    const auto listenTo = [this](const char* action) {
        listening.On(actions, action, network.Get(), [=, this](TestNetwork&) { triggered.push_back(action); });
    };
    SignIn();
    server.players["facebook ann"] = "8";
    listenTo("login_as_guest"); // this dialog is ready, but the conflict dialog isn't yet
    EXPECT_THROW(SignIn("facebook"), QzAuthExistingBindingException);
    for (int32_t frames = 0; frames < 5; ++frames) client.Frame();
    EXPECT_THAT(triggered, ElementsAre("login_as_guest"));
    listenTo("qzauth_profile_conflict");
    for (int32_t frames = 0; frames < 5; ++frames) client.Frame();
    EXPECT_THAT(triggered, ElementsAre("login_as_guest", "qzauth_profile_conflict"));
}

// The player already has account 8 from another phone.
TEST_F(AccountsTest, APlayerWithTwoAccountsCanKeepTheCurrentOne) {
    const DeferredClient::Testing::LogWatch log;
    server.players["facebook ann"] = "8";
    SignIn();
    server.players["qzguest " + accounts->GetCachedAuthData("qzguest")->providerUUID] = "7";
    SignIn();
    Await(manual->Login("facebook", 7));
    EXPECT_THAT(triggered, ElementsAre("qzauth_profile_conflict"));
    EXPECT_EQ(auth->GetCurrentAuthProvider(), "qzguest");

    Await(manual->MergeAuthToCloud(7));
    EXPECT_FALSE(manual->AccountChanged());
    EXPECT_EQ(SignIn(), 7);
    EXPECT_EQ(triggered.size(), 2);
}

TEST_F(AccountsTest, APlayerWithTwoAccountsCanSwitchToTheOther) {
    server.players["facebook ann"] = "8";
    SignIn();
    server.players["qzguest " + accounts->GetCachedAuthData("qzguest")->providerUUID] = "7";
    SignIn();
    Await(manual->Login("facebook", 7));
    server.asked.clear();
    Await(manual->MergeAuthToCloud(8));
    EXPECT_THAT(server.asked, ElementsAre("/login facebook"));
    EXPECT_TRUE(manual->AccountChanged());
    EXPECT_EQ(SignIn(), 8);

    server.refusal = "Unauthorized";
    EXPECT_THROW(SignIn(), QzAuthException);
    EXPECT_EQ(SignIn(), 8) << "the player must keep the chosen account, not the former guest's account";
}

} // namespace
} // namespace Brackwen::Client
