// Tests rewarded videos with a fake ad service.
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/GameFixture.h"
#include "core/events/Publish.h"
#include "engine/testing/Pictures.h"
#include "features/ads/AdMonetizationManager.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/resources/ResourceInventory.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/audio/QzAudioManager.h"
#include "session/AppStateChangedEvent.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct TestAds final : Object, IVideoAds {
    std::string PlatformName() const override { return "test"; }
    void Start(const Identity& identity) override { calls.push_back("start " + identity.AppKey); }
    void SetListener(const WeakRef<IVideoAdsListener>& newListener) override { listener = newListener; }
    void SetHasUserConsent(bool hasConsent) override { calls.push_back(hasConsent ? "consent" : "none"); }
    void SetIsPaused(bool isPaused) override { calls.push_back(isPaused ? "pause" : "resume"); }
    bool HasPlacement(const std::string& placement) const override { return placement == "TimedBonus"; }
    bool IsCapped(const std::string&) const override { return isCapped; }
    bool IsVideoAvailable() const override { return true; }
    void Show(const std::string& placement) override { calls.push_back("show " + placement); }

    WeakRef<IVideoAdsListener> listener;
    bool isCapped = false;
    std::vector<std::string> calls;
};

struct TestAnalytics final : FirebaseSDKManager {
    void LogCustomEvent(const std::string& name, const JsonObject& parameters) override {
        events.push_back(name + " " + JsonValue(parameters).ToJson());
    }
    std::vector<std::string> events;
};

struct AdsTest : GameFixture {
    static constexpr const char* cBadge = "UI/NavHUDLayer/NavigationHUD/Roundels/Column/Video";
    static constexpr const char* cVideo = "UI/GlobalPopupLayer/AdMonDialog";
    static constexpr const char* cReward = "UI/GlobalPopupLayer/AdRewardDialog";

    const Ref<TestAds> ads = New<TestAds>();
    const Ref<TestAnalytics> analytics = New<TestAnalytics>();

    AdsTest() {
        install = [this](Container& services) {
            services.Resolve<Config::QzConfig>()->SetValue("admonetization.app_key", "abc");
            services.AddInstance<IVideoAds>(ads);
            services.Remove<FirebaseSDKManager>();
            services.AddInstance<FirebaseSDKManager>(analytics);
        };
    }
    // Starts the game twice, because new players aren't offered videos.
    void StartTwice() {
        Start().Play(3);
        game->Played.Services().Resolve<Preferences>()->SetInt(
            EnginePrefsDrivenConfig::cHasAcceptedTermsOfService_PrefKey, 1);
        Start().Play(4);
        NotifyGame([](IVideoAdsListener& game) { game.OnAvailabilityChanged(true); });
    }
    void NotifyGame(const std::function<void(IVideoAdsListener&)>& call) {
        call(*ads->listener.Lock());
        game->Play(0.5);
    }
    void TapBadge() {
        game->Tap(std::string(cBadge) + "/Disc");
        game->Play(1);
    }
    bool HasBadge() { return game->Find(cBadge).IsActive(); }
    int32_t Diamonds() { return Sim()->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current(); }
};

TEST_F(AdsTest, APlayerWhoWatchesAVideoGetsAReward) {
    StartTwice();
    HideToasts();
    const auto audio = game->Played.Services().Resolve<QzAudioManager>();
    EXPECT_THAT(ads->calls, ElementsAre("start abc", "start abc", "consent"));
    const int32_t diamonds = Diamonds();
    for (int32_t video = 1; video <= 3; ++video) {
        ASSERT_TRUE(HasBadge());
        TapBadge();
        EXPECT_FALSE(HasBadge());
        EXPECT_TRUE(IsOpen(cVideo));
        if (video == 1) EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/ad-video.png"), game->Picture()));
        NotifyGame([](IVideoAdsListener& game) { game.OnVideoOpened(); });
        std::vector finish{&IVideoAdsListener::OnVideoClosed, &IVideoAdsListener::OnVideoRewarded};
        if (video == 2) std::ranges::reverse(finish); // this one goes on after the reward
        NotifyGame([&](IVideoAdsListener& game) { (game.*finish[0])(); });
        EXPECT_EQ(audio->GetMusicVolume() == 0, video == 2);
        NotifyGame([&](IVideoAdsListener& game) { (game.*finish[1])(); });
        game->Play(2);
        ASSERT_TRUE(IsOpen(cReward));
        if (video == 1) EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/ad-reward.png"), CityPicture(*game)));
        game->Tap(std::string(cReward) + "/Collect");
        game->Play(4);
        EXPECT_EQ(Diamonds(), diamonds + 2 * video);
    }
    EXPECT_FALSE(HasBadge()) << "no fourth video is offered right after the third";
}

TEST_F(AdsTest, AfterAFailedVideoTheMusicAndTheBadgeReturn) {
    constexpr const char* cMessage = "UI/GlobalPopupLayer/GenericMessageBox";
    StartTwice();
    const auto audio = game->Played.Services().Resolve<QzAudioManager>();
    const float volume = audio->GetMusicVolume();
    const auto close = [&] {
        EXPECT_TRUE(IsOpen(cMessage));
        game->Run("back");
        game->Play(6); // long enough for the game to check again whether a video is available
        EXPECT_FALSE(IsOpen(cVideo));
        EXPECT_EQ(audio->GetMusicVolume(), volume);
        EXPECT_TRUE(HasBadge());
    };
    ads->isCapped = true;
    TapBadge();
    close();
    ads->isCapped = false;
    TapBadge();
    game->Play(15); // the video never starts
    close();
    TapBadge();
    NotifyGame([](IVideoAdsListener& game) { game.OnVideoOpened(); });
    EXPECT_EQ(audio->GetMusicVolume(), 0);
    NotifyGame([](IVideoAdsListener& game) { game.OnVideoClosed(); }); // closed before the reward was earned
    game->Play(16);
    close();
    game->Played.Client().RestartApp();
    game->Play(5);
    EXPECT_TRUE(HasBadge()) << "videos are still available after a restart";
}

TEST_F(AdsTest, ClosingAMessageDuringAVideoStartsNoSecondVideo) {
    StartTwice();
    HideToasts();
    TapBadge();
    NotifyGame([](IVideoAdsListener& game) { game.OnVideoOpened(); });
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, "News", "The connection is slow.", true);
    game->Play(1);
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(IsOpen(cVideo));
    EXPECT_EQ(std::ranges::count(ads->calls, "show TimedBonus"), 1);
    for (const auto end : {&IVideoAdsListener::OnVideoRewarded, &IVideoAdsListener::OnVideoClosed})
        NotifyGame([&](IVideoAdsListener& game) { (game.*end)(); });
    TapBadge();
    EXPECT_TRUE(IsOpen(cReward));
}

TEST_F(AdsTest, ConsentPausesAndImpressionsAreReported) {
    Start().Play(3);
    game->Played.Services().Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cConsentGDPR_PrefKey, 1);
    ads->calls.clear();
    Start().Play(3);
    EXPECT_THAT(ads->calls, ElementsAre("start abc", "consent"));
    ads->calls.clear();
    NotifyGame([this](IVideoAdsListener& game) {
        for (const auto change : {AppStateChange::Paused, AppStateChange::Unpaused, AppStateChange::LostFocus})
            PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{change});
        this->game->Played.Services().Resolve<IAdConsent>()->SetHasUserConsent(true);
        game.OnImpression({"network", "unit", "instance", 0.25});
    });
    EXPECT_THAT(ads->calls, ElementsAre("pause", "resume", "consent"));
    const std::string impression =
        R"( {"ad_platform":"test","ad_source":"network","ad_unit_name":"unit","ad_format":"instance",)"
        R"("currency":"USD","value":0.25})";
    EXPECT_THAT(analytics->events, ElementsAre("ad_impression" + impression, "custom_ad_impression" + impression));
}

} // namespace
} // namespace Brackwen::Client
