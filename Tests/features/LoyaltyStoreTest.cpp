// Tests the way from the lobby to the loyalty store and back.
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/GameFixture.h"
#include "core/config/QzConfig.h"
#include "engine/render/PixelFiles.h"
#include "engine/testing/Pictures.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "loyalty/LoyaltyService.h"
#include "loyalty/network/DeviceSystem.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {
namespace {

constexpr const char* cPanel = "UI/LocalPopupLayer6/LPStore";
constexpr const char* cStore = "UI/LocalPopupLayer6/LPStore/Store/LoyaltyStore/";

struct LocationService final : Orvenna::ILocationService {
    bool IsEnabledByUser() const override { return true; }
    void Start() override { ++starts; }
    void Stop() override {}
    Status GetStatus() const override { return Status::Running; }
    Orvenna::LocationFix LastFix() const override { return {.latitude = 10.5f, .longitude = -20.25f}; }
    int32_t starts = 0;
};

struct LoyaltyStoreTest : GameFixture {
    template<class F> void PlayUntil(F isDone) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (!isDone()) {
            if (std::chrono::steady_clock::now() > end) {
                Engine::WritePng("seen/stuck.png", game->Picture());
                FAIL() << "nothing has happened for two minutes: see seen/stuck.png";
            }
            game->Frame();
        }
        game->Play(0.5);
    }
    void OpenAd() {
        game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction(
            "view_lp_store", ActionParams{DataKey{"show_ad"}}); // the lobby only has a button for the store when online
        game->Play(1);
    }
    void EnterStore() {
        Start();
        HideToasts();
        game->Play(5);
        Do(New<DEBUG_DisableFTUECmd>()); // the tutorial would cover the buttons
        // The player collects all points of the day.
        for (int i = 0; i < 12; ++i) {
            game->Clock.Advance(TimeSpan::FromMinutes(11));
            game->Play(0.1);
        }
        OpenAd();
        EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/loyalty-points.png"), CityPicture(*game)));
        game->Tap("UI/LocalPopupLayer6/LoyaltyAd/Card/Visit");
    }
};

} // namespace

TEST_F(LoyaltyStoreTest, APlayerWithoutAnAccountLooksAroundAndSignsInToBuy) {
    Orvenna::Testing::LoyaltyService service;
    const auto location = New<LocationService>();
    install = [&](Container& services) {
        services.AddInstance<Orvenna::ILocationService>(location);
        const auto config = services.Resolve<Config::QzConfig>();
        config->SetValue("appUrl", service.GameUrl());
        config->SetValue("bundleVersion", "0.1");
        config->SetValue("loyalty_store.api_key", Orvenna::Testing::LoyaltyService::cApiKey);
    };
    EnterStore();
    const std::string cell = std::string(cStore) + "Page/Content/Lane";
    PlayUntil([&] { return IsOpen(cell); });
    EXPECT_THAT(service.TakeRequests(),
                testing::Contains("GET awards/home?lat=10.5&lon=-20.25&platform=Linux&version=0.1 Token game"));
    EXPECT_TRUE(Sim()->HasSeenLPStore);

    game->Tap(cell + "/View/Cells/AwardCell");
    PlayUntil([&] { return IsOpen(std::string(cStore) + "Page/Content/Detail"); });
    game->Tap(std::string(cStore) + "Page/Content/Detail/Buy");
    PlayUntil([&] { return !IsOpen(cPanel); });
    EXPECT_TRUE(IsOpen("UI/GlobalPopupLayer/InitSocialMessageBox"));
    game->Played.Services().Resolve<UIActionRegistry>()->TriggerAction("close_init_social");
    PlayUntil([&] { return IsOpen(cell); });
    EXPECT_EQ(location->starts, 1) << "the store remembers the player's location";

    game->Played.Services().Resolve<Engine::Preferences>()->SetText("LastAuthProvider", "facebook");
    PlayUntil([&] { return !Sim()->Loyalty()->IsAnonymousAccount(); });
    EXPECT_EQ(Sim()->Resources()->LP()->Current(), 65) << "the first points are granted immediately";
}

TEST_F(LoyaltyStoreTest, EachDayBringsNewPoints) {
    EnterStore();
    startsAt = startsAt + TimeSpan::FromDays(1);
    Start().Play(5);
    OpenAd();
    EXPECT_FALSE(game->Find("UI/LocalPopupLayer6/LoyaltyAd/Card/Tomorrow").IsActive());
}

TEST_F(LoyaltyStoreTest, WithoutANetworkTheStoreShowsAMessage) {
    EnterStore();
    const std::string message = std::string(cStore) + "Message";
    PlayUntil([&] { return IsOpen(message) && game->Find(message).IsActive(); });
    game->Tap(message + "/Card/Okay");
    PlayUntil([&] { return !IsOpen(cPanel); });
    EXPECT_TRUE(IsInLobby());
}

} // namespace Brackwen::Client
