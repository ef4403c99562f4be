// Videos that give a reward, on a device whose ad service answers as the test wants.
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
    void Start(const Identity& identity) override { heard.push_back("start " + identity.AppKey); }
    void SetListener(const WeakRef<IVideoAdsListener>& told) override { listener = told; }
    void SetHasUserConsent(bool hasConsent) override { heard.push_back(hasConsent ? "consent" : "none"); }
    void SetIsPaused(bool isPaused) override { heard.push_back(isPaused ? "pause" : "resume"); }
    bool HasPlacement(const std::string& placement) const override { return placement == "TimedBonus"; }
    bool IsCapped(const std::string&) const override { return isCapped; }
    bool IsVideoAvailable() const override { return true; }
    void Show(const std::string& placement) override { heard.push_back("show " + placement); }

    WeakRef<IVideoAdsListener> listener;
    bool isCapped = false;
    std::vector<std::string> heard;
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
    void PlayAgain() {
        Start().Play(3);
        game->Played.Services().Resolve<Preferences>()->SetInt(
            EnginePrefsDrivenConfig::cHasAcceptedTermsOfService_PrefKey, 1);
        Start().Play(4);
        Tell([](IVideoAdsListener& game) { game.OnAvailabilityChanged(true); });
    }
    void Tell(const std::function<void(IVideoAdsListener&)>& what) {
        what(*ads->listener.Lock());
        game->Play(0.5);
    }
    void Ask() {
        game->Tap(std::string(cBadge) + "/Disc");
        game->Play(1);
    }
    bool HasBadge() { return game->Find(cBadge).IsActive(); }
    int32_t Diamonds() { return Sim()->Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current(); }
};

TEST_F(AdsTest, APlayerWhoWatchesAVideoGetsAReward) {
    PlayAgain();
    HideNews();
    const auto audio = game->Played.Services().Resolve<QzAudioManager>();
    EXPECT_THAT(ads->heard, ElementsAre("start abc", "start abc", "consent"));
    const int32_t diamonds = Diamonds();
    for (int32_t video = 1; video <= 3; ++video) {
        ASSERT_TRUE(HasBadge());
        Ask();
        EXPECT_FALSE(HasBadge());
        EXPECT_TRUE(IsOpen(cVideo));
        if (video == 1) EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/ad-video.png"), game->Picture()));
        Tell([](IVideoAdsListener& game) { game.OnVideoOpened(); });
        std::vector finish{&IVideoAdsListener::OnVideoClosed, &IVideoAdsListener::OnVideoRewarded};
        if (video == 2) std::ranges::reverse(finish); // this one goes on after the reward
        Tell([&](IVideoAdsListener& game) { (game.*finish[0])(); });
        EXPECT_EQ(audio->GetMusicVolume() == 0, video == 2);
        Tell([&](IVideoAdsListener& game) { (game.*finish[1])(); });
        game->Play(2);
        ASSERT_TRUE(IsOpen(cReward));
        if (video == 1) EXPECT_TRUE(LooksLike(Engine::InProject("Tests/pictures/ad-reward.png"), CityPicture(*game)));
        game->Tap(std::string(cReward) + "/Collect");
        game->Play(4);
        EXPECT_EQ(Diamonds(), diamonds + 2 * video);
    }
    EXPECT_FALSE(HasBadge()) << "that is enough for a while";
}

TEST_F(AdsTest, AVideoThatFailsLeavesTheGameAsItWas) {
    constexpr const char* cMessage = "UI/GlobalPopupLayer/GenericMessageBox";
    PlayAgain();
    const auto audio = game->Played.Services().Resolve<QzAudioManager>();
    const float volume = audio->GetMusicVolume();
    const auto close = [&] {
        EXPECT_TRUE(IsOpen(cMessage));
        game->Run("back");
        game->Play(6); // the service is asked again
        EXPECT_FALSE(IsOpen(cVideo));
        EXPECT_EQ(audio->GetMusicVolume(), volume);
        EXPECT_TRUE(HasBadge());
    };
    ads->isCapped = true;
    Ask();
    close();
    ads->isCapped = false;
    Ask();
    game->Play(15); // the video doesn't start
    close();
    Ask();
    Tell([](IVideoAdsListener& game) { game.OnVideoOpened(); });
    EXPECT_EQ(audio->GetMusicVolume(), 0);
    Tell([](IVideoAdsListener& game) { game.OnVideoClosed(); }); // closed too early for a reward
    game->Play(16);
    close();
    game->Played.Client().RestartApp();
    game->Play(5);
    EXPECT_TRUE(HasBadge()) << "the service doesn't report again what it has";
}

TEST_F(AdsTest, AMessageDuringAVideoBringsNoSecondOne) {
    PlayAgain();
    HideNews();
    Ask();
    Tell([](IVideoAdsListener& game) { game.OnVideoOpened(); });
    game->Played.Services().Resolve<UIManager>()->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, "News", "The connection is slow.", true);
    game->Play(1);
    game->Run("back");
    game->Play(1);
    EXPECT_FALSE(IsOpen(cVideo));
    EXPECT_EQ(std::ranges::count(ads->heard, "show TimedBonus"), 1);
    for (const auto end : {&IVideoAdsListener::OnVideoRewarded, &IVideoAdsListener::OnVideoClosed})
        Tell([&](IVideoAdsListener& game) { (game.*end)(); });
    Ask();
    EXPECT_TRUE(IsOpen(cReward));
}

TEST_F(AdsTest, TheServiceLearnsWhatItNeeds) {
    Start().Play(3);
    game->Played.Services().Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cConsentGDPR_PrefKey, 1);
    ads->heard.clear();
    Start().Play(3);
    EXPECT_THAT(ads->heard, ElementsAre("start abc", "consent"));
    ads->heard.clear();
    Tell([this](IVideoAdsListener& game) {
        for (const auto change : {AppStateChange::Paused, AppStateChange::Unpaused, AppStateChange::LostFocus})
            PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{change});
        this->game->Played.Services().Resolve<IAdConsent>()->SetHasUserConsent(true);
        game.OnImpression({"network", "unit", "instance", 0.25});
    });
    EXPECT_THAT(ads->heard, ElementsAre("pause", "resume", "consent"));
    const std::string seen =
        R"( {"ad_platform":"test","ad_source":"network","ad_unit_name":"unit","ad_format":"instance",)"
        R"("currency":"USD","value":0.25})";
    EXPECT_THAT(analytics->events, ElementsAre("ad_impression" + seen, "custom_ad_impression" + seen));
}

} // namespace
} // namespace Brackwen::Client
