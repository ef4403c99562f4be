#include "engine/testing/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "loyalty/TestHost.h"
#include "loyalty/Types.h"
#include "loyalty/elements/PreferredRelativeRectSize.h"
#include "loyalty/store/DemoTessorin.h"
#include "loyalty/store/ViewManager.h"
#include "loyalty/views/WebLinks.h"
#include "runtime/types/Types.h"

namespace Orvenna::Testing {
namespace {

using Qz::Engine::Testing::LoopbackServer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

struct StoreTest : testing::Test {
    Stage stage;
    std::optional<LoyaltyService> service{std::in_place}; // outlives `store`, because the store still sends requests
    TestHost device;
    Ref<SceneObject> canvas = New<SceneObject>();
    Ref<Tessorin> store;
    std::string events;
    double balance = -1;

    StoreTest() {
        static const bool isRegistered = (Types::Register(StoreComponents()), true);
        static_cast<void>(isRegistered);
        canvas->Add<Canvas>();
        canvas->SetParent(&stage.Game.Root());
        stage.Shown = canvas;
        TessorinSettings settings;
        settings.serverPath = service->Url();
        settings.apiKey = LoyaltyService::cApiKey;
        settings.attemptAuth = true;
        settings.pictureFolder = device.folder.path + "ImageCache/";
        store = New<Tessorin>(settings, device.CreateStoreHost(stage.Clock, stage.Game.MainThread),
                              stage.Screens.Get("UI/Loyalty/Store"));
        store->OnLoyaltyUpdateEvent.Add(WeakAction<double>::Unsafe([this](double points) { balance = points; }));
        store->OnAnalyticsEvent.Add(WeakAction<const Tessorin::AnalyticsData&>::Unsafe(
            [this](const Tessorin::AnalyticsData& data) { events += data.At("n") + ":" + data.At("st2") + " "; }));
    }

    // Plays frames until `isThere` returns true. Fails after 30 seconds of real time, because the service doesn't use
    // the game's clock.
    template<class F> void Await(F isThere) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!isThere()) {
            ASSERT_LT(std::chrono::steady_clock::now(), end) << events;
            stage.Frame();
            std::this_thread::yield();
        }
    }
    Task<std::optional<AwardsViewState>> OpenStore(const std::string& context = {},
                                                   AwardsService::LoyaltyFunc loyalty = nullptr) {
        return store->ShowAwards("", context, canvas, std::move(loyalty));
    }
    void AwaitEvent(const std::string& event) {
        Await([&] { return events.find(event + " ") != events.npos; });
        events.clear();
        stage.Play(0.6); // lets the header slide in
    }
    void BuyMug() {
        const auto mug = New<Award>();
        mug->OfferID = 77;
        stage.Get<AwardsStoreViewManager>("LoyaltyStore").ConfirmPurchaseAwardClicked(mug, New<AwardsAccountInfo>());
    }
    SceneObject* Find(const std::string& path) const { return canvas->Find("LoyaltyStore/" + path); }
    void Tap(const std::string& path) {
        events.clear(); // AwaitEvent must wait for what the tap brings about
        stage.Tap("LoyaltyStore/" + path);
    }
    std::string TextOf(const std::string& path) const { return stage.Get<Label>("LoyaltyStore/" + path)._text; }
    bool IsSeen(const std::string& path) const { return Find(path)->IsActive(); }
};

constexpr const char* cFirstCell = "Page/Content/Lane/View/Cells/AwardCell";

} // namespace

TEST_F(StoreTest, APlayerBuysAnAwardAndLeaves) {
    const auto closed = OpenStore();
    AwaitEvent("view:Home");
    Await([&] { return balance == 500; });
    EXPECT_THAT(service->TakeRequests(),
                ElementsAre("GET authenticate Basic ZGV2aWNlLUQxOg==", "POST users/device Basic ZGV2aWNlLUQxOg==",
                            "GET authenticate Basic ZGV2aWNlLUQxOnB3", "GET awards/loyalty Token T",
                            "GET awards/home Token T"));
    EXPECT_EQ(TextOf("Header/Balance/Points"), "500");
    EXPECT_TRUE(stage.LooksLike("loyalty-home"));

    Tap(cFirstCell);
    AwaitEvent("view:Details");
    EXPECT_TRUE(stage.LooksLike("loyalty-award"));
    Tap("Page/Content/Detail/Buy");
    AwaitEvent("view:Dialog");
    EXPECT_THAT(service->TakeRequests(), ElementsAre("GET awards/award/77 Token T", "GET awards/info Token T"));
    Tap("Confirmation/Card/Buy");
    EXPECT_THAT(service->TakeRequests(), IsEmpty());
    Tap("Confirmation/Card/Terms/Box");
    stage.Play(0.2);
    EXPECT_TRUE(stage.LooksLike("loyalty-confirmation"));
    Tap("Confirmation/Card/Buy");
    AwaitEvent("view:Celebrate");
    Await([&] { return balance == 0; });
    EXPECT_EQ(service->Points(), 0);
    EXPECT_THAT(service->TakeRequests(), ElementsAre("GET awards/wallet Token T", "POST awards/purchase/77 Token T",
                                                     "GET awards/loyalty Token T"));
    EXPECT_TRUE(stage.LooksLike("loyalty-celebration"));

    Tap("Header/Back");
    AwaitEvent("view:Home");
    EXPECT_FALSE(closed.HasEnded());
    stage.Get<AwardsStoreViewManager>("LoyaltyStore").BackButtonClicked(); // on the first page, closes the store
    Await([&] { return closed.HasEnded(); });
    EXPECT_EQ(closed.Result()->CloseReason, AwardsStoreCloseReason::Closed);
    EXPECT_EQ(closed.Result()->View, AwardsView::None);
    stage.Frame();
    EXPECT_THAT(canvas->Children(), IsEmpty());
}

TEST_F(StoreTest, TwoQuickBackTapsGoBackTwoPages) {
    const auto closed = OpenStore();
    AwaitEvent("view:Home");
    auto& manager = stage.Get<AwardsStoreViewManager>("LoyaltyStore");
    Tap("Footer/Home"); // the home page is already open
    manager.LoadView(AwardsView::Info);
    AwaitEvent("view:Info");
    manager.LoadView(AwardsView::Details, "77");
    AwaitEvent("view:Details");
    for (int steps = 0; steps < 2; ++steps) manager.BackButtonClicked();
    AwaitEvent("view:Home");
    EXPECT_FALSE(closed.HasEnded());
    manager.BackButtonClicked();
    Await([&] { return closed.HasEnded(); });
}

TEST_F(StoreTest, TappingHomeCancelsPagesThatStillLoad) {
    const auto closed = OpenStore();
    AwaitEvent("view:Home");
    Tap("Footer/Wallet");
    Tap("Footer/Home");
    AwaitEvent("view:Home");
    EXPECT_FALSE(IsSeen("Header/Back"));
    EXPECT_TRUE(Find(cFirstCell));

    Tap(cFirstCell);
    AwaitEvent("view:Details");
    Tap("Page/Content/Detail/Buy");
    stage.Get<AwardsStoreViewManager>("LoyaltyStore").NavigationClicked(AwardsView::Home); // before the service answers
    AwaitEvent("view:Home");
    EXPECT_FALSE(IsSeen("Confirmation"));

    service->Set("GET awards/award/78", 409, "{}");
    service->Hold("GET awards/award/77"); // the answer must not arrive before the second request
    for (const char* award : {"77", "78"})
        stage.Get<AwardsStoreViewManager>("LoyaltyStore").LoadView(AwardsView::Details, award);
    service->Release();
    AwaitEvent("view:Dialog");
    EXPECT_TRUE(Find(cFirstCell)) << "the home page must stay open, because the second award can't be shown";
    Tap("Message/Card/Okay");

    for (int taps = 0; taps < 2; ++taps)
        stage.Get<AwardsStoreViewManager>("LoyaltyStore").LoadView(AwardsView::Details, "78");
    AwaitEvent("view:Dialog");
    service->TakeRequests();
    Tap("Message/Card/Okay");
    stage.Play(0.5);
    EXPECT_THAT(service->TakeRequests(), IsEmpty()) << "the player mustn't read the same message again";

    for (int taps = 0; taps < 2; ++taps)
        stage.Get<AwardsStoreViewManager>("LoyaltyStore").LoadView(AwardsView::Details, "77");
    AwaitEvent("view:Details");
    EXPECT_THAT(service->TakeRequests(), ElementsAre("GET awards/award/77 Token T"))
        << "a second tap on the same award mustn't load it again";
}

TEST_F(StoreTest, TheStoreShowsAnErrorAndClosesWithoutTheService) {
    service.reset();
    const auto closed = OpenStore();
    AwaitEvent("view:Dialog");
    EXPECT_THAT(TextOf("Message/Card/Body/Text"), StartsWith("We can't connect with our servers"));
    EXPECT_TRUE(stage.LooksLike("loyalty-no-network"));
    Tap("Message/Card/Okay");
    Await([&] { return closed.HasEnded(); });
    EXPECT_EQ(closed.Result()->CloseReason, AwardsStoreCloseReason::NetworkError);
    EXPECT_EQ(closed.Result()->View, AwardsView::Home);
}

TEST_F(StoreTest, TheStoreStaysOpenIfAnAwardIsSoldOut) {
    service->Set("GET awards/award/77", 409, R"({"Message": "SPErrorTypeID = 9400"})");
    const auto closed = OpenStore("Details:77");
    AwaitEvent("view:Dialog");
    EXPECT_EQ(TextOf("Message/Card/Title"), "Sold Out");
    Tap("Header/Back"); // has no effect, because the dialog covers the button
    EXPECT_TRUE(IsSeen("Message"));
    Tap("Message/Card/Okay");
    EXPECT_FALSE(IsSeen("Message"));
    EXPECT_FALSE(closed.HasEnded());
    Tap("Footer/Home");
    AwaitEvent("view:Home");
}

TEST_F(StoreTest, APlayerWithoutAnAccountMayLookButNotBuy) {
    service->Set("GET awards/loyalty", 404, "{}");
    const auto closed = OpenStore("Details:77", [] { return std::optional(1500.0); });
    AwaitEvent("view:Details");
    Await([&] { return balance == 1500; });
    Tap("Page/Content/Detail/Buy");
    Await([&] { return closed.HasEnded(); });
    EXPECT_EQ(closed.Result()->CloseReason, AwardsStoreCloseReason::AuthenticationRequired);
    EXPECT_EQ(closed.Result()->View, AwardsView::Details);
    EXPECT_EQ(closed.Result()->ID, "77");
}

struct LostAnswerTest : StoreTest, testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(Store, LostAnswerTest,
                         testing::Values("", LoopbackServer::Answer(502, "<p>Bad gateway"),
                                         LoopbackServer::Answer(200, R"({"OfferID": 7)")));

TEST_P(LostAnswerTest, ThePurchaseIsMadeOnce) {
    auto closed = OpenStore();
    AwaitEvent("view:Home");
    // Loses the responses to the purchase and to the wallet request that follows it.
    service->LoseAnswers("POST awards/purchase/77", 2, GetParam());
    BuyMug();
    AwaitEvent("view:Dialog");
    EXPECT_THAT(TextOf("Message/Card/Body/Text"), HasSubstr("try again"));
    Tap("Message/Card/Okay");
    Await([&] { return closed.HasEnded(); });
    stage.Frame();

    closed = OpenStore();
    AwaitEvent("view:Home");
    auto& manager = stage.Get<AwardsStoreViewManager>("LoyaltyStore");
    manager.NavigationClicked(AwardsView::History); // doesn't show the mug
    AwaitEvent("view:History");
    service->Hold("GET awards/wallet"); // the player leaves the wallet before it shows the mug
    for (const AwardsView view : {AwardsView::Wallet, AwardsView::Home}) manager.NavigationClicked(view);
    service->Release();
    AwaitEvent("view:Home");
    service->TakeRequests();
    BuyMug();
    std::vector<std::string> heard;
    Await([&] { // the store requests the points last
        std::ranges::move(service->TakeRequests(), std::back_inserter(heard));
        return std::ranges::count(heard, "GET awards/loyalty Token T") > 0;
    });
    EXPECT_THAT(events, HasSubstr("view:Celebrate"));
    EXPECT_THAT(heard, testing::Not(testing::Contains(StartsWith("POST"))));
}

TEST_F(StoreTest, APlayerWhoDoesNotWaitForTheAnswerPaysOnce) {
    auto closed = OpenStore();
    AwaitEvent("view:Home");
    service->Hold("POST awards/purchase/77");
    for (int taps = 0; taps < 2; ++taps) BuyMug();
    Await([&] { return store->Host.preferences->Has("unanswered_purchase_0_77"); });
    stage.Get<AwardsStoreViewManager>("LoyaltyStore").CloseButtonClicked();
    Await([&] { return closed.HasEnded(); });
    service->Release();
    stage.Frame();

    closed = OpenStore();
    AwaitEvent("view:Home");
    BuyMug();
    AwaitEvent("view:Celebrate");
    EXPECT_THAT(service->TakeRequests(), testing::Contains(StartsWith("POST awards/purchase")).Times(1));
}

TEST_F(StoreTest, AnAnswerAfterClosingIsIgnored) {
    auto closed = OpenStore();
    AwaitEvent("view:Home");
    service->Hold("GET awards/info");
    auto& manager = stage.Get<AwardsStoreViewManager>("LoyaltyStore");
    manager.LoadView(AwardsView::Info);
    Await([&] { return std::ranges::count(service->TakeRequests(), "GET awards/info Token T") > 0; });
    manager.CloseButtonClicked();
    Await([&] { return closed.HasEnded(); });
    stage.Frame();
    service->Release();
    closed = OpenStore();
    AwaitEvent("view:Home");
}

TEST_F(StoreTest, AnAwardWithDeliveryRequiresAnAddress) {
    service->Set("GET awards/award/77", 200,
                 R"({"OfferID": 77, "Title": "Bingo Mug", "Price": 500, "RequiredInfo": {"Address": true}})");
    const auto closed = OpenStore("Details:77");
    AwaitEvent("view:Details");
    const auto buy = [&] {
        Tap("Page/Content/Detail/Buy");
        AwaitEvent("view:Dialog");
        Tap("Confirmation/Card/Terms/Box");
        Tap("Confirmation/Card/Buy");
        AwaitEvent("view:Dialog");
    };
    buy();
    EXPECT_TRUE(IsSeen("AdditionalInfo/Card/Fields/Address"));
    EXPECT_FALSE(IsSeen("AdditionalInfo/Card/Fields/Email"));
    EXPECT_TRUE(stage.LooksLike("loyalty-address"));
    Tap("AdditionalInfo/Card/Cancel");
    stage.Play(0.1);
    EXPECT_FALSE(IsSeen("Confirmation"));
    EXPECT_EQ(service->Points(), 500);

    buy();
    const std::string address = "AdditionalInfo/Card/Fields/Address/";
    for (const auto& [line, text] : {std::pair("Address", "Brivibas 1"), std::pair("City", "Riga")}) {
        Tap("AdditionalInfo/Card/Save");
        EXPECT_EQ(stage.Device->Input.Selected(), Find(address + line)) << "the first empty field must be selected";
        stage.Get<InputField>("LoyaltyStore/" + address + line).Set(text);
        stage.Play(0.5); // otherwise, the next tap would be ignored as a double tap
    }
    Tap("AdditionalInfo/Card/Save");
    AwaitEvent("view:Celebrate");
    Await([&] { return balance == 0; });
    EXPECT_EQ(service->Points(), 0);
    EXPECT_THAT(service->SentContent("POST awards/purchase/77"), HasSubstr(R"("City":"Riga")"));
}

TEST_F(StoreTest, TheWalletShowsAndCancelsPurchasedAwards) {
    service->Set("GET awards/wallet", 200,
                 R"({"Message": "Nothing used yet.", "Available": [{"Meta": {"Title": "Ready"},
        "AwardsOwned": [{"OfferID": 77, "TransactionID": 5, "Title": "Bingo Mug"}]}]})");
    store->Host.preferences->SetInt("unanswered_purchase_0_77", 0);
    service->Set("GET awards/wallet/5", 200, R"({"TransactionID": 5, "Title": "Bingo Mug", "UserCanCancel": true,
        "ConfirmationCode": "BINGO-5", "Links": [{"Title": "How to use it", "Label": "Open", "URL": "www.example.com"}],
        "Popouts": [{"Title": "Terms", "Body": "See www.example.com/terms"}]})");
    const auto closed = OpenStore("History");
    AwaitEvent("view:History");
    EXPECT_EQ(TextOf("Page/Content/Empty/Text"), "Nothing used yet.");
    Tap("Page/Content/WalletHeader/Available");
    AwaitEvent("view:Wallet");
    EXPECT_TRUE(stage.LooksLike("loyalty-wallet"));
    EXPECT_FALSE(store->Host.preferences->Has("unanswered_purchase_0_77"))
        << "the player must be able to buy a second mug";
    Tap("Page/Content/Lane/View/Cells/OwnedCell");
    AwaitEvent("view:WalletDetails");
    EXPECT_TRUE(stage.LooksLike("loyalty-owned"));
    Tap("Page/Content/Popout");
    EXPECT_THAT(TextOf("Popout/Card/Body/Text"), HasSubstr("<link=\"www.example.com/terms\">"));
    EXPECT_TRUE(Find("Popout/Card/Body/Text")->Get<InlineLinkDetection>())
        << "the player must be able to open the link";
    Tap("Popout/Card/Okay");

    auto& manager = stage.Get<AwardsStoreViewManager>("LoyaltyStore");
    service->Set("DELETE awards/wallet/5", 200, R"({"ErrorMessage": "It's on its way."})");
    manager.StartRoutine(manager.ConfirmCancelAwardClicked(5));
    AwaitEvent("view:Dialog");
    EXPECT_EQ(TextOf("Message/Card/Body/Text"), "It's on its way.");
    Tap("Message/Card/Okay");
    service->Set("DELETE awards/wallet/5", 200, "{}");
    service->TakeRequests();
    for (int taps = 0; taps < 2; ++taps) manager.StartRoutine(manager.ConfirmCancelAwardClicked(5));
    AwaitEvent("view:Wallet");
    EXPECT_THAT(service->TakeRequests(), testing::Contains("DELETE awards/wallet/5 Token T").Times(1));

    service->Set("GET awards/wallet/5", 200, R"({"TransactionID": 5, "Links": [{"Title": "Valid until May"}]})");
    Tap("Page/Content/Lane/View/Cells/OwnedCell");
    AwaitEvent("view:WalletDetails");
    EXPECT_FALSE(Find("Page/Content/Link")->Get<Image>()->IsActive())
        << "a link without a URL mustn't look like a button";
    service->Set("DELETE awards/wallet/6", 200, "{}");
    manager.StartRoutine(manager.ConfirmCancelAwardClicked(6));
    manager.NavigationClicked(AwardsView::Home); // before the service answers
    AwaitEvent("view:Home");
}

TEST_F(StoreTest, TheAccountCanBeChanged) {
    const auto closed = OpenStore("Info");
    AwaitEvent("view:Info");
    EXPECT_EQ(TextOf("Page/Content/Account/View/FirstName"), "Ann");
    Tap("Page/Content/Account/View/EditAccount");
    stage.Play(0.5); // otherwise, the next tap would be ignored as a double tap
    const auto input = [&](const char* name) -> InputField& {
        return stage.Get<InputField>(std::string("LoyaltyStore/Page/Content/Account/Edit/") + name);
    };
    EXPECT_EQ(input("FirstName").Text(), "Ann");
    for (int letters = 3; letters > 0; --letters) input("FirstName").OnKey(Key::Backspace);
    input("FirstName").OnDeselect();
    EXPECT_EQ(input("FirstName").Text(), "Ann") << "an empty name must be replaced by the previous name";
    input("FirstName").Set("Bo");
    input("Phone").Set("555 9234 567 89");
    EXPECT_EQ(input("Phone").Text(), "(555) 923-4567");
    input("Phone").OnKey(Key::Home);
    for (int32_t steps = 0; steps < 7; ++steps) input("Phone").OnKey(Key::Right);
    input("Phone").OnKey(Key::Backspace); // corrects the fourth digit
    input("Phone").OnText("12");
    EXPECT_EQ(input("Phone").Text(), "(555) 123-4567");
    EXPECT_TRUE(stage.LooksLike("loyalty-account"));

    for (const auto& [address, message] :
         {std::pair("bo", "Please check your email address."), std::pair("bo@example.com", "")}) {
        input("Email").Set(address);
        input("Email").OnDeselect();
        EXPECT_EQ(TextOf("Page/Content/Account/Edit/Error"), message) << "the red text alone isn't enough";
    }

    service->Set("POST awards/info", 409, R"({"DisplayMessage": "Not now."})");
    Tap("Page/Content/Account/Edit/Save");
    AwaitEvent("view:Dialog");
    Tap("Message/Card/Okay");
    EXPECT_EQ(input("FirstName").Text(), "Bo");
    service->Set("POST awards/info", 200, R"({"FirstName": "Bo B."})");
    Tap("Page/Content/Account/Edit/Save");
    Await([&] { return TextOf("Page/Content/Account/View/FirstName") == "Bo B."; });
    EXPECT_TRUE(IsSeen("Page/Content/Account/View"));
    EXPECT_THAT(service->SentContent("POST awards/info"), HasSubstr(R"("FirstName":"Bo")"));
}

TEST_F(StoreTest, ALaneScrollsSidewaysAndThePageUpAndDown) {
    std::string awards = R"({"Title": "1"})";
    for (int i = 2; i <= 6; ++i) awards += Format(R"(, {{"Title": "{0}"}})", i);
    service->Set(
        "GET awards/home", 200,
        Format(R"({{"Lanes": [{{"Meta": {{"Type": "AWARDS"}}, "Awards": [{0}]}}, {{"Meta": {{}}}}, null]}})", awards));
    const auto closed = OpenStore();
    AwaitEvent("view:Home");
    SceneObject& page = *Find("Page/Content");
    SceneObject& cells = *Find("Page/Content/Lane/View/Cells");
    EXPECT_TRUE(cells.Children().back()->IsActive());
    const auto drag = [&](Vec2 distance) {
        stage.Press(std::string("LoyaltyStore/") + cFirstCell);
        stage.Drag(distance);
        const Vec2 moved{cells.Place.position.x, page.Place.position.y};
        stage.Release();
        return moved;
    };
    const Vec2 down = drag({10, -150});
    EXPECT_EQ(down.x, 0);
    EXPECT_LT(down.y, -20);
    stage.Play(2);
    const Vec2 left = drag({-180, 10});
    EXPECT_LT(left.x, -150);
    EXPECT_NEAR(left.y, 0, 1);

    stage.Play(2);
    stage.Get<ScrollView>("LoyaltyStore/Page/Content/Lane/View").SetNormalized({1, 0});
    stage.Play(0.1);
    const float end = cells.Place.position.x;
    Tap("Page/Content/Lane/View/Cells/EndCap");
    stage.Play(3);
    EXPECT_GT(cells.Place.position.x, end / 4);
}

TEST_F(StoreTest, LongTextsCanBeReadToTheEnd) {
    std::string text;
    for (int32_t i = 1; i <= 100; ++i) text += Format("This is term {0}. ", i);
    service->Set("GET awards/award/77", 200,
                 Format(R"({{"Description": "{0}", "Popouts": [{{"Title": "Terms", "Body": "{0}"}}]}})", text));
    const auto closed = OpenStore("Details:77");
    AwaitEvent("view:Details");
    SceneObject& description = *Find("Page/Content/Detail/Description");
    EXPECT_GE(description.Area.size.y, description.Get<Label>()->PreferredHeight(description.Area.size.x));
    stage.Get<ScrollView>("LoyaltyStore/Page").SetNormalized({0, 0});
    for (int32_t times = 0; times < 2; ++times) {
        Tap("Page/Content/Popout");
        stage.Play(0.5); // otherwise, the next tap would be ignored as a double tap
        auto& body = stage.Get<ScrollView>("LoyaltyStore/Popout/Card/Body");
        EXPECT_EQ(body.Normalized().y, 1) << "the text must begin at its top";
        body.SetNormalized({0, 0});
        Tap("Popout/Card/Okay");
        stage.Play(0.5);
    }
    const std::string lane = Format(R"({{"Type": "awards", "Title": "{0}", "ImageURL": "a.com/b.png"}})", text);
    service->Set("GET awards/home", 200, R"({"Lanes": [{"Awards": [{"OfferID": 77}], "Meta": )" + lane + "}]}");
    Tap("Footer/Home");
    AwaitEvent("view:Home");
    const SceneObject &title = *Find("Page/Content/Lane/Title"), &picture = *title.Find("Picture");
    EXPECT_TRUE(picture.IsActive());
    EXPECT_LT(title.Find("Text")->Area.size.x, title.Area.size.x - picture.Area.size.x) << "the picture needs space";
}

TEST_F(StoreTest, AnElementFollowsTheSizeOfAnotherWithinBounds) {
    const Ref<SceneObject> page = New<SceneObject>(), frame = New<SceneObject>();
    auto& element = frame->Add<LayoutElement>();
    auto& follower = frame->Add<PreferredRelativeRectSize>();
    follower.relativeRect = page.Get(), follower.minSize = {50, 50}, follower.maxSize = {300, 300};
    frame->Place.anchorMin = {0, 0}, frame->Place.anchorMax = {1, 0};
    page->SetParent(canvas.Get()), frame->SetParent(canvas.Get());
    for (const auto& [size, wanted] : {std::pair<Vec2, Vec2>{{200, 20}, {200, 50}}, {{400, 120}, {300, 120}}}) {
        page->Place.size = size;
        stage.Frame(), stage.Frame();
        EXPECT_EQ(element._preferred, wanted);
        EXPECT_EQ(frame->Area.size, wanted);
    }
}

TEST_F(StoreTest, TheDemoUsesTheTokenThatTestersEnter) {
    const auto open = [&] {
        stage.Shown = stage.Screens.Get("UI/Loyalty/Demo").Instantiate(&stage.Game.Root());
        stage.Shown->Get<DemoTessorin>()->Use(store->Settings, store->Host);
        return &stage.Get<InputField>("Token");
    };
    open()->Set("theirs");
    stage.Tap("Open");
    Await([&] { return stage.Shown->Find("LoyaltyStore/Page/Content/Lane"); });
    EXPECT_THAT(service->TakeRequests(), testing::Each(testing::EndsWith("Token theirs")));
    stage.Device->Input.Press(Key::Back);
    Await([&] { return !stage.Shown->Find("LoyaltyStore"); });
    stage.Game.Destroy(*stage.Shown);
    EXPECT_EQ(open()->Text(), "theirs");
}

TEST(WebLinks, AddressesOutsideOfLinksBecomeLinks) {
    const struct {
        const char *message, *shown;
    } cases[] = {
        {"no address", "no address"},
        {"www.a.com and www.a.com/b", "<link=\"www.a.com\"><u>www.a.com</u></link> and "
                                      "<link=\"www.a.com/b\"><u>www.a.com/b</u></link>"},
        {"<link=\"https://a.com/b\">https://a.com/b</link>", "<link=\"https://a.com/b\">https://a.com/b</link>"},
        {"<link=\"terms\"> www.a.com </link>", "<link=\"terms\"> www.a.com </link>"},
    };
    for (const auto& [message, shown] : cases) EXPECT_EQ(FormatLinks(message), shown);
    const std::string endless = "www.a.com/" + std::string(200'000, 'b');
    EXPECT_EQ(FormatLinks(endless), endless);
}

} // namespace Orvenna::Testing
