// Tests the VIP page for guests and members.
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "features/links/DeepLinks.h"
#include "features/loyalty/BelwickDataProvider.h"
#include "features/services/engagement/WyCorvathManager.h"
#include "game/EventDomains.h"
#include "game/loyalty/Loyalty.h"
#include "game/shared/MetaSharedKeys.h"
#include "session/accounts/PhoneSdks.h"
#include "session/accounts/QzAuth.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct TestAccount final : Object, IAuthService {
    Task<AuthenticationData> AuthenticateAsync(std::string) override { return CompletedTask(AuthenticationData()); }
    std::string GetCurrentAuthProvider() const override { return provider; }
    void Logout() override {}
    void DeleteCachedAuthData() override {}
    std::string provider = QzAuth::cGuest;
};

struct Network final : FacebookSDKManager {
    bool IsAvailable() const override { return isAvailable; }
    bool isAvailable = true;
};

struct VIPPageTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<TestAccount> account = New<TestAccount>();
    const Ref<Testing::RecordingSession> session = New<Testing::RecordingSession>();
    const Ref<Network> network = New<Network>();

    VIPPageTest() {
        container->AddInstance<FacebookSDKManager>(network);
        container->AddInstance(RefTo(ui));
        container->AddInstance<IAuthService>(account);
        const auto store = New<LazyPersistencyStore>(New<ArchiverRegistry>());
        const auto views = New<SharedValueViewResolver>(store);
        Sim::RegisterCorvathViews(*views);
        const auto sessions = New<MetaSessionProvider>(Sim::ClientEventDomains::Presentation(), false);
        PublishGlobal(Sim::ClientEventDomains::Presentation(), MetaSessionInstantiated{session});
        container->AddInstance(New<SharedValueFetcher>(sessions, views, store));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        EngagementFeature().Install(*container);
    }
    const BelwickDataProvider& Open() {
        container->Resolve<IDeepLinks>()->OpenLink("internal://intent/Belwick", {});
        for (int i = 0; i < 3; ++i) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            stage.Play(0.5);
        }
        return *Data()->GetDataProvider<BelwickDataProvider>();
    }
    void Close() {
        Actions()->TriggerAction("close_vip_page");
        stage.Play(1);
    }
    // Sets the tier and points that the service reports for the player.
    void SetStatus(int32_t tier, float points) {
        const auto answer = New<Sim::CorvathVIPCheckForEndOfStatusView>();
        answer->CurrentStatusView = New<Sim::CorvathVIPCurrentStatusView>();
        answer->CurrentStatusView->Tier = tier;
        answer->CurrentStatusView->EndTime = stage.Clock.UtcNow() + TimeSpan::FromHours(36);
        answer->CurrentStatusView->CurrentAmount = points;
        answer->CurrentStatusView->RetainAmount = 1000;
        answer->CurrentStatusView->TierUpAmount = 2000;
        container->Resolve<WyCorvathManager>()->CurrentStatusView = answer;
    }
};

TEST_F(VIPPageTest, GuestsAreAskedToSignIn) {
    SetStatus(2, 5);
    const BelwickDataProvider& page = Open();
    EXPECT_TRUE(page.ShowFacebookLogin->Value());
    EXPECT_FALSE(page.ShowBenefitsButton->Value());
    EXPECT_EQ(page.TierPerks->Count(), 0) << "no perks are listed without a network";
    EXPECT_TRUE(stage.LooksLike("vip-guest"));
    RecordActions({"login_to_facebook"});
    stage.Tap("LocalPopupLayer5/Belwick/Card/Guest/SignIn");
    EXPECT_THAT(Take(), ElementsAre("login_to_facebook"));
    Close();

    network->isAvailable = false;
    EXPECT_FALSE(Open().ShowFacebookLogin->Value()) << "no login is offered if it would fail";
}

TEST_F(VIPPageTest, MembersSeeTheirTierAndPoints) {
    account->provider = "facebook";
    sim->Process([&] { sim->Loyalty()->ConvertAnonymousAccount(); });
    session->documents = {{&MetaSharedKeys::CorvathVIPConfig, JsonValue::Parse(R"({"Config": {"TierEntries": [
        {"Tier": 1, "DurationDays": 30, "TierUpAmount": 500.7},
        {"Tier": 2, "DurationDays": 60, "TierUpAmount": 2000},
        {"Tier": 3, "DurationDays": 90, "TierUpAmount": 9000, "HasPersonalHost": true},
        {"Tier": 4, "DurationDays": 90}]}})")}}; // the game's content only has three tiers
    SetStatus(2, 1234.9f);
    const BelwickDataProvider& page = Open();
    EXPECT_EQ(page.DaysLeft->Value(), 1);
    EXPECT_EQ(page.TierName->Value(), "<color=#c0c0c0>Silver</color>");
    EXPECT_EQ(page.CurrentStatusTierPoints->Value(), "<color=#c0c0c0>1234/</color><color=#c0c0c0>1000</color>");
    EXPECT_EQ(page.NextStatusTierPoints->Value(), "<color=#c0c0c0>1234/</color><color=#ffd700>2000</color>");
    std::vector<std::string> perks;
    for (const auto& tier : *page.TierPerks) perks.push_back(tier.Cast<VIPTierPerksModel>()->TierUpAmount->Value());
    EXPECT_THAT(perks, ElementsAre("<color=#c0c0c0>500</color>", "<color=#ffd700>2000</color>"));
    EXPECT_TRUE(stage.LooksLike("vip-member"));
    Close();

    for (const int32_t tier : {3, 7}) { // the game's content has no tier 7
        SetStatus(tier, 9999);
        const BelwickDataProvider& top = Open();
        EXPECT_EQ(top.CurrentTierIcon->ResourceIDModel->Value(), "vip_gold");
        EXPECT_FALSE(top.ShowNextTierIconModel->Value());
        Close();
    }
}

} // namespace
} // namespace Brackwen::Client
