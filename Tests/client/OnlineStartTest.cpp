// Tests the first start of the program, with all of its services running on this machine.
#include "client/boot/MainState.h"
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameService.h"
#include "client/fixtures/HeldLine.h"
#include "client/login/LoginInstaller.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "engine/ui/Slider.h"
#include "game/EventDomains.h"
#include "game/player/Player.h"
#include "runtime/io/Files.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {
namespace {

using DeferredClient::SimulationHostedEvent;
using Engine::Testing::TestFolder;

// Follows the game's clock. Stands still until the game has been created.
struct GamesClock final : IClock {
    DateTime UtcNow() const override { return DateTime({2026, 1, 5}, DateTimeKind::Utc) + Elapsed(); }
    TimeSpan Elapsed() const override { return game.load() ? game.load()->Clock.Elapsed() : TimeSpan(); }
    Timer CallAt(TimeSpan, std::function<void()>) override { return {}; }
    std::atomic<const ScriptedGame*> game = nullptr;
};

struct AvailableFacebook final : FacebookSDKManager {
    bool IsAvailable() const override { return true; }
};

TEST(OnlineStartTest, NewPlayerReachesTheLobby) {
    const DeferredClient::Testing::LogWatch log;
    const TestFolder folder;
    GamesClock clock;
    Testing::GameService service(clock);
    Testing::AssetServer assets;
    assets.ServeStart();
    service.Answers = {{"/accounts/login", {{"error", "UnboundProviderUUID"}}},
                       {"/accounts/create", {{"qzid", "7"}, {"token", "secret"}}},
                       {"/game/chat_channel", {{"chan", "all"}, {"url", service.Url() + "/chat"}}},
                       {"/game/dcc/manifest", {{"error", "none"}}}};
    service.HangUps = 1; // the game's first request gets no answer
    Ref<Testing::HeldLine> connection;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&](const SimulationHostedEvent&) {
        service.HangUps = 1; // the first request for the chat's address fails
        connection->Hold();  // delays the answers that the first popups wait for
    });
    const JsonValue config = JsonValue::Parse(ReadTextFile(Engine::InProject("Data/config.json")));
    const JsonValue preferences =
        JsonObject{{"session_connection_mode", 0}, {"session_connection_mode_version", config["bundleVersion"]}};
    Engine::WriteFileWhole(folder.path + "preferences.json", preferences.ToJson());
    ScriptedGame game({.data = Engine::InProject("Data"),
                       .installed = "installed",
                       .player = folder.path,
                       .install = [&](Container& services) {
                           const auto config = services.Resolve<Config::QzConfig>();
                           config->SetValue("appUrl", service.Url());
                           config->SetValue("client_config_url", assets.Url() + "config");
                           config->SetValue("qzauth.url", service.Url() + "/accounts");
                           services.Remove<FacebookSDKManager>();
                           services.AddInstance<FacebookSDKManager>(New<AvailableFacebook>());
                           InstallLogin(services);
                           connection = Testing::HeldLine::Install(services);
                       }});
    clock.game = &game;
    const auto playUntil = [&](const std::function<bool()>& isDone) {
        for (int32_t frame = 0; frame < 20'000 && !isDone(); ++frame) game.Frame();
        ASSERT_TRUE(isDone()) << testing::PrintToString(log.Messages());
    };
    const std::string age = "UI/GlobalPopupLayer/AgeVerificationDialog/Card/";
    playUntil([&] { return game.Find("").Find("UI/GlobalPopupLayer/AgeVerificationDialog"); });
    game.Play(1);
    game.Tap(age + "Ask/NotYet"); // disabled until the player has chosen an age
    game.Get<Engine::Slider>(age + "Ask/Age").Set(17);
    game.Play(0.5);
    game.Tap(age + "Ask/Okay");
    game.Play(0.5); // a quick second tap at the same position would be ignored
    game.Tap(age + "TooYoung/Back");
    game.Get<Engine::Slider>(age + "Ask/Age").Set(42);
    game.Play(0.5);
    game.Tap(age + "Ask/Okay");
    EXPECT_EQ(game.Played.Services().Resolve<Engine::Preferences>()->GetInt("confirmed_age"), 42);

    const char* dialog = "UI/LoadingScreenLayer/EarlyLoginDialog";
    playUntil([&] { return game.Find("").Find(dialog); });
    game.Play(1);
    game.Tap(dialog + std::string("/Card/Network/Facebook"));
    game.Play(0.5);
    game.Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One"); // closes the error message
    game.Play(0.5);
    game.Tap(dialog + std::string("/Card/Guest"));

    playUntil([&] { return game.Played.Client().State().ActiveNavState()->GetType().Name() == "MetaGameState"; });
    Container& services = game.Played.Services();
    EXPECT_EQ(services.Resolve<ISimulationProvider<MetaSimulation>>()->Sim()->Player()->QzID(), 7);
    EXPECT_TRUE(services.Resolve<IAuthService>()->IsGuest());
    playUntil([&] { return !services.Resolve<UIManager>()->LoadingScreenIsActive(); });
    game.Play(5);
    connection->Release();
    playUntil([&] { return services.Resolve<ChatManager>()->Channel().ChannelDesc().ChannelId == "all"; });
    game.Play(3);
    EXPECT_TRUE(game.Find("UI/FTUELayer/Tutorial/Arrow").IsActive()) << "the arrow to the first casino must be visible";
    EXPECT_FALSE(game.Find("UI/NavHUDLayer/NavigationHUD/Side/Rewards").IsActiveSelf()) << "there is no loyalty store";
    clock.game = nullptr;
}

} // namespace
} // namespace Brackwen::Client
