// Tests the phone's notifications, review prompts, links that open the game, and milestone reports to other services.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "engine/ui/Label.h"
#include "features/links/ChipLinks.h"
#include "features/links/DeepLinks.h"
#include "features/links/OutsideLinks.h"
#include "features/services/engagement/BrackwenNotificationManager.h"
#include "features/services/engagement/RateUsManager.h"
#include "features/services/sdk/MilestoneReporter.h"
#include "features/services/sdk/QzHelpshiftManager.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPCommands.h"
#include "screens/EnginePrefsDrivenConfig.h"

namespace Brackwen::Client {
namespace {

using DeferredClient::Testing::LogWatch;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct TestPhone final : Object, IPhoneNotifications {
    void CreateNotificationChannel(const std::string&, const std::string&) override {}
    void Schedule(const std::vector<LocalNotification>& notifications) override { scheduled = notifications; }
    void CancelAll() override { scheduled.clear(); }
    std::optional<Launch> TakeLaunch() override { return {}; }
    void ShowOSNotificationPopup() override { ++promptCount; }
    std::vector<LocalNotification> scheduled;
    int32_t promptCount = 0;
};

struct EngagementTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<TestPhone> phone = New<TestPhone>();

    EngagementTest() {
        container->AddInstance(RefTo(ui));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        EngagementFeature().Install(*container);
        sim->Process([this] { sim->DisableFtue(); });
    }
    BrackwenStackPanelManager& Panels() { return *ui->StackPanelManager; }
    void Play(double seconds = 1) {
        for (const auto& load : std::exchange(loader->Waiting, {})) load();
        stage.Play(seconds);
    }
    void Wait(TimeSpan time) {
        stage.Clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
};

TEST(LocalNotificationsTest, NotificationsAreRepeatedAndSpacedOut) {
    const auto wanted = [](const char* name, const char* repeat, int32_t count, double hours, int32_t priority = 0) {
        RepeatedNotificationData data;
        data.Name = name;
        data.RepeatTime = repeat;
        data.RepeatCount = count;
        data.Delay = TimeSpan::FromHours(hours);
        data.Priority = priority;
        return data;
    };
    std::string plan;
    for (const LocalNotification& each : PlanNotifications(
             {wanted("login", "last_login", 2, 30), wanted("daily", "daily", 1, 1), wanted("chips", "single", 5, 1, 1)},
             TimeSpan::FromMinutes(30), TimeSpan::FromHours(12)))
        plan += Format("{0}@{1} ", each.Name, each.Delay.TotalHours());
    EXPECT_EQ(plan, "chips@1 daily@1.5 daily_repeat_1@25 login@30 login_repeat_2@36 ");
    EXPECT_LT(PlanNotifications({wanted("for ever", "daily", 99'999, 1)}, {}, {}).size(), 1000u);
}

TEST(SupportTest, FullNameHasSingleSpaces) {
    EXPECT_EQ(FullNameOf(" Ann  Marie", "Lee of Lancaster"), "Ann Marie Lee of Lancaster");
}

TEST_F(EngagementTest, NotificationsAreScheduledWhileTheGameIsPaused) {
    InstallNotifications(*container, [this](Container&) -> Ref<IPhoneNotifications> { return phone; });
    const auto notifications = container->Resolve<BrackwenNotificationManager>();
    const auto pauseGame = [] {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{AppStateChange::Paused});
    };
    pauseGame();
    EXPECT_THAT(phone->scheduled, IsEmpty()); // the player hasn't enabled notifications
    notifications->SetEnabled(true);
    const auto chest = container->Resolve<IProtoResolver>()->GetByID<Sim::Proto::ProtoNotification>(
        Sim::Proto::ProtoIDGen::FromPath("notifications.chest_ready"));
    chest->LootContainerSlot = false; // invalid content must only affect this notification
    pauseGame();
    chest->LootContainerSlot = true;
    EXPECT_THAT(phone->scheduled, testing::Contains(testing::Field(&LocalNotification::Name, "time_bonus")));
    for (const LocalNotification& each : phone->scheduled) EXPECT_GE(each.Delay, TimeSpan::FromMinutes(2));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{AppStateChange::Unpaused});
    EXPECT_THAT(phone->scheduled, IsEmpty());
}

TEST_F(EngagementTest, ThePermissionPromptAppearsAndRewardsOnce) {
    InstallNotifications(*container, [this](Container&) -> Ref<IPhoneNotifications> { return phone; });
    const auto notifications = container->Resolve<BrackwenNotificationManager>();
    notifications->ScheduleNotificationPermissionPrompt("chips_ready");
    ASSERT_TRUE(notifications->HasPendingPermissionPrompt());
    RecordActions({"popup_done"});
    notifications->ShowWaitingPermissionPrompt();
    Play();
    EXPECT_TRUE(Panels().IsPanelActive("NotificationPermissionDialog"));
    EXPECT_THAT(Take(), IsEmpty()); // the next popup must wait for the answer
    const int32_t diamonds = sim->Resources()->At(Sim::Proto::HardCodedProtoIDs::Resources::Diamonds)->Current();
    Actions()->TriggerAction("notification_permission_ok");
    Play();
    EXPECT_TRUE(notifications->IsEnabled());
    EXPECT_EQ(phone->promptCount, 1);
    EXPECT_GT(sim->Resources()->At(Sim::Proto::HardCodedProtoIDs::Resources::Diamonds)->Current(), diamonds);
    notifications->ScheduleNotificationPermissionPrompt("chips_ready");
    EXPECT_FALSE(notifications->HasPendingPermissionPrompt());
    container->Resolve<Engine::Preferences>()->SetText(BrackwenNotificationManager::cSeenCountsKey, "[1]");
    const LogWatch log;
    EXPECT_EQ(notifications->GetPromptSeenCount("chips_ready"), 0);
    EXPECT_THAT(log.Messages(), ElementsAre(HasSubstr(BrackwenNotificationManager::cSeenCountsKey)));
}

TEST_F(EngagementTest, TheReviewPromptFollowsASuccessAndThenPauses) {
    const auto reviews = container->Resolve<IRateUsManager>();
    reviews->ShowRateUsPopupImmediately();
    Play();
    EXPECT_FALSE(Panels().IsPanelActive("FeedbackDialog"));
    reviews->SetAppReviewReadyState("Got Bingotacular");
    reviews->ShowRateUsPopupImmediately();
    Play();
    EXPECT_FALSE(Panels().IsPanelActive("FeedbackDialog")) << "new players mustn't be asked for a review";
    sim->Process([this] { DEBUG_GainPlayerLevelCmd(3).Apply(*sim); });
    Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "", "The player reads this", true);
    reviews->ShowRateUsPopupImmediately();
    Play();
    EXPECT_FALSE(Panels().IsPanelActive("FeedbackDialog"));
    Actions()->TriggerAction("close_message_box_without_action");
    Play();
    container->AddInstance(New<EnginePrefsDrivenConfig>(
        *Config::QzConfig::CreateFromJson(R"({"opt_server": "force_local"})"), *container->Resolve<Preferences>()));
    reviews->ShowRateUsPopupImmediately();
    Play();
    EXPECT_FALSE(Panels().IsPanelActive("FeedbackDialog")) << "nobody reads the answers of offline players";
    container->Remove<EnginePrefsDrivenConfig>();
    reviews->ShowRateUsPopupImmediately();
    Play();
    EXPECT_TRUE(Panels().IsPanelActive("FeedbackDialog"));
    Actions()->TriggerAction("rate_us_maybe_later");
    reviews->SetAppReviewReadyState("Got Zidor");
    EXPECT_EQ(sim->Player()->AppReview.State, AppReviewState::ClosedAppReview);

    Wait(TimeSpan::FromDays(8));
    reviews->AddZidorCardInDay(30);
    EXPECT_EQ(sim->Player()->PlayedCardNumberInDay, 30);
    Wait(TimeSpan::FromHours(25)); // a new day, so the count starts again
    reviews->AddZidorCardInDay(30);
    EXPECT_EQ(sim->Player()->AppReview.State, AppReviewState::NotEligibleToShow);
    reviews->AddZidorCardInDay(10);
    EXPECT_THAT(sim->Player()->AppReview.Reasons, ElementsAre("Played 40 card in a day"));
}

TEST_F(EngagementTest, DeepLinksOpenPagesOfTheGame) {
    const auto links = container->Resolve<DeepLinks>();
    RecordActions({"show_mailbox", "enter_quest_state", "enter_club_state_to_league", "cancel_all_popup_queues"});
    const LogWatch log;
    const struct {
        const char *link, *panel, *heard;
    } cases[] = {
        {"internal://intent/mail", "", "show_mailbox"},
        {"mail", "", "show_mailbox"}, // the short form of the same link
        {"internal://intent/settings?gameplay_state=True", "SettingsDialog", ""},
        {"internal://intent/feedback", "FeedbackDialog", ""},
        {"INTERNAL://intent/task?tab=Weekly", "", "enter_quest_state"},
        {"internal://intent/go_to_league", "", "enter_club_state_to_league"},
        {"internal://intent/nowhere", "", ""},
        {"internal://intent/mail/deeper", "", ""},
        {"tolvanebingo://mail/x", "", ""}, // external links can't open the mailbox
    };
    SdkFeature().Install(*container);
    container->AddInstance(New<Config::QzConfig>());
    for (const auto& each : cases) {
        SCOPED_TRACE(each.link);
        Take();
        links->OpenLink(each.link, {});
        Play();
        if (*each.panel) {
            ASSERT_TRUE(Panels().IsPanelActive(each.panel));
            links->OpenLink(each.link, {}); // mustn't open a second panel
            Panels().TopLevelPanel()->CloseQuickly();
            Play();
            EXPECT_FALSE(Panels().IsPanelActive(each.panel));
        }
        if (*each.heard) EXPECT_THAT(Take(), ElementsAre(each.heard));
        Panels().DeactivateAllPanels();
        Play();
    }
    links->OpenLink("no address", {});
    EXPECT_THAT(log.Messages(), testing::Contains(HasSubstr("Failed to construct URI from: no address")));
}

TEST_F(EngagementTest, ACouponLinkIsFollowedOnce) {
    const auto outside = New<OutsideLinks>(*container);
    outside->Initialize();
    const auto readAndCloseMessages = [this] {
        Play();
        std::string text;
        for (const auto* label : On<Label>(UILayerId::GlobalPopupLayer)) text += label->_text + "|";
        Panels().DeactivateAllPanels();
        Play();
        return text;
    };
    const auto link = New<LaunchLink>("tolvanebingo://coupon/welcome");
    container->AddInstance(link);
    Take();
    outside->Update(0);
    EXPECT_THAT(Take(), IsEmpty()) << "the link must wait until the player has logged in";
    Actions()->TriggerAction("post_login");
    outside->Update(0);
    EXPECT_THAT(Take(), ElementsAre("TriggerOfferCmd"));
    EXPECT_THAT(readAndCloseMessages(), testing::Not(HasSubstr("Coupon")));
    Actions()->TriggerAction("post_login"); // a second login mustn't follow the link again
    outside->Update(0);
    EXPECT_THAT(Take(), IsEmpty());
    link->Url = "TOLVANEBINGO://COUPON/Other"; // a second link, opened while the game is running
    outside->Update(0);
    EXPECT_THAT(readAndCloseMessages(), HasSubstr("Coupon code 'other' is no longer available"));
    link->Url = "tolvanebingo://coupon/" + std::string(9999, 'x') + "<size=9999>x"; // must be shortened to fit
    outside->Update(0);
    EXPECT_THAT(readAndCloseMessages(), testing::AllOf(HasSubstr("'xxx"), testing::SizeIs(testing::Lt(200))));
    outside->Shutdown(false);
}

struct TestAnalytics final : FirebaseSDKManager {
    Task<bool> Start(Identity identity) override { return CompletedTask(identity.ProjectId != "closed"); }
    void SetUserId(const std::string& id) override { heard.push_back("user " + id); }
    void LogEvent(const std::string& name) override { heard.push_back(name); }
    void LogPurchase(double price, const std::string& currency) override {
        heard.push_back(Format("{0} {1}", price, currency));
    }
    std::vector<std::string> heard;
};
struct TestAttribution final : AdjustSDKManager {
    void Start(const Settings& settings) override {
        heard.push_back(Format("{0} {1}", settings.AppToken, static_cast<int32_t>(settings.LogLevel)));
    }
    void SetIsPaused(bool isPaused) override { heard.push_back(isPaused ? "paused" : "resumed"); }
    void TrackEvent(const std::string& token) override { heard.push_back(token); }
    std::vector<std::string> heard;
};

struct TestAccountLinks final : QzHexabondManager {
    void TrackMilestoneComplete(const std::string& milestone, const std::string& action, int32_t, int32_t) override {
        heard.push_back(milestone + " " + action);
    }
    void TrackEvent(const std::string& name) override { heard.push_back(name); }
    void TrackPurchase(const std::string& productId, const std::string& bundleId, const std::string& currency,
                       double price) override {
        heard.push_back(Format("{0} {1} {2} {3}", productId, bundleId, price, currency));
    }
    std::vector<std::string> heard;
};

TEST_F(EngagementTest, MilestonesAreReportedToOutsideServices) {
    const auto analytics = New<TestAnalytics>();
    const auto attribution = New<TestAttribution>();
    container->AddInstance<FirebaseSDKManager>(analytics);
    container->AddInstance<AdjustSDKManager>(attribution);
    const auto accountLinks = New<TestAccountLinks>();
    container->AddInstance<QzHexabondManager>(accountLinks);
    const auto config =
        New<Config::QzConfig>(JsonObject{{"adjust", JsonObject{{"enabled", true},
                                                               {"app_token", "t"},
                                                               {"adjust_environment", "Production"},
                                                               {"log_level", "Warn"},
                                                               {"tokens", JsonObject{{"store_visits", "abc"}}}}}});
    container->AddInstance(config);
    const auto reporter = New<MilestoneReporter>(*container);
    reporter->Initialize();
    const auto report = [this](const char* stat, bool isTriggered) { // publishes the same event as StatTracker
        Publish(sim->Stats(), Sim::Meta::StatReportedEvent{{stat, 1}, isTriggered});
    };
    report("ltv_store_visits", true);
    report("ltv_sessions", false);
    const auto session = New<Testing::RecordingSession>();
    for (const char* token : {"", "online"}) {
        session->authData.AccessToken = token;
        PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionCreated{session});
    }
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  IAP::AcknowledgePurchaseEvent{
                      .BundleId = "bingo", .ProductId = "chips", .Price = FixedPointNumber(4.99), .Figures = {}});
    PublishGlobal(Sim::ClientEventDomains::Presentation(), IAP::AdjustPurchaseEvent{FixedPointNumber(4.99)});
    for (const char* casino : {"adventure_points.campaign_1_1", "adventure_points.campaign_1_3"})
        PublishGlobal(Sim::ClientEventDomains::Presentation(),
                      AdventurePointUnlockedEvent{
                          sim->AdventureManager()->GetAdventurePoints(GameContent<ProtoAdventurePoint>(casino)).at(0)});
    EXPECT_THAT(analytics->heard,
                ElementsAre("startup", "user 42", "store_visits_ltv", "qze_session", "4.99 USD", "ostrel_unlocked"));
    EXPECT_THAT(accountLinks->heard, ElementsAre("StoreVisit", "chips bingo 4.99 USD", "Ostrel CasinoUnlocked"));
    EXPECT_THAT(attribution->heard, ElementsAre("t 4", "abc"));
    reporter->Shutdown(false);

    analytics->heard.clear();
    config->SetValue("firebase.overrideDefault", true); // the app id and the API key are missing
    config->SetValue("firebase.overrideProjectId", "bingo");
    config->SetValue("adjust.log_level", "Loud");
    const LogWatch log;
    const auto next = New<MilestoneReporter>(*container);
    next->Initialize();
    report("ltv_store_visits", true);
    EXPECT_THAT(analytics->heard, IsEmpty());
    attribution->heard.clear();
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{AppStateChange::Paused});
    EXPECT_THAT(attribution->heard, IsEmpty()) << "the service hasn't started";
    EXPECT_THAT(log.Messages(), ElementsAre(HasSubstr("\"Loud\""), HasSubstr("credentials")));
}

TEST_F(EngagementTest, AGiftFromALinkIsShownOnce) {
    const auto gifts = container->Resolve<IChipLinks>();
    EXPECT_FALSE(gifts->IsWaiting());
    for (const auto status : {ChipLinkStatus::Expired, ChipLinkStatus::GrantReward})
        container->Resolve<TeakSDKManager>()->OnReward(status);
    ASSERT_TRUE(gifts->IsWaiting());
    gifts->Show();
    Play();
    EXPECT_TRUE(Panels().IsPanelActive("GenericMessageBox"));
    EXPECT_FALSE(gifts->IsWaiting());
}

} // namespace
} // namespace Brackwen::Client
