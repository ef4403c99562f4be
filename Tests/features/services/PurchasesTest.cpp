// Tests that each paid purchase is delivered exactly once, no matter when the game ends in between.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/TestStore.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "features/services/purchases/IAPManager.h"
#include "game/DCCSyncCmd.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPLists.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "runtime/time/SharedClock.h"
#include "screens/frame/FrameUpdates.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionExceptions.h"
#include "session/accounts/PhoneSdks.h"

#include <chrono>

namespace Brackwen::Client {
namespace {

using DeferredClient::ForgetTask;
using Engine::Testing::TestFolder;
using testing::ElementsAre;
using Testing::HeadlessClient;
using testing::IsEmpty;
using Testing::TestStore;

struct NoExceptionHandler final : Object, DeferredClient::IExceptionHandler {
    bool TryHandle(const std::exception_ptr&) override { return false; }
};

// A connection to the server that tests can disrupt.
struct ServerConnection final : Object, DeferredClient::ICommandQueue {
    explicit ServerConnection(HeadlessClient& client_) : client(client_) {}
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override {
        if (failure && command.As<IAP::VerifyReceiptCmd>()) std::rethrow_exception(failure);
        if (isDeaf && command.As<IAP::AcknowledgePurchaseCmd>()) throw SoftServerFirstFailureException();
        if (const auto verify = command.As<IAP::VerifyReceiptCmd>(); verify && isStoreOff) {
            checked.push_back(verify->IAP);
            if (const auto slow = check) co_await slow->GetTask();
            co_return false;
        }
        if (const auto before = underWay) co_await before->GetTask();
        co_return co_await client.game.Commands->CheckAndDispatchAsync(std::move(command), std::move(failed));
    }
    HeadlessClient& client;
    std::optional<TaskCompletionSource<>> underWay; // if set, all commands wait for this task
    std::exception_ptr failure;                     // if set, checking a receipt fails with this exception
    bool isDeaf = false;                            // whether the server refuses to acknowledge purchases
    bool isStoreOff = false;                        // whether receipts can't be checked
    std::optional<TaskCompletionSource<>> check;    // if set, failing checks take until this task ends
    std::vector<std::string> checked;               // products whose receipts couldn't be checked
};

struct Device {
    std::string folder;   // the folder with the device's own data
    std::string payments; // the folder in which the platform's store keeps its payments
};

// One run of the game. When it is destroyed, everything that hasn't reached the server is lost.
struct Session {
    ManualClock& clock;
    HeadlessClient client;
    const Ref<Container> services = New<Container>();
    const Ref<FrameUpdates> updates = New<FrameUpdates>();
    const Ref<ServerConnection> connection = New<ServerConnection>(client);
    const Ref<TestStore> store;
    const Ref<UIActionRegistry> actions = New<UIActionRegistry>();
    Ref<IAPManager> purchases;

    Session(ManualClock& clock_, const std::string& folder) : Session(clock_, folder, {folder, folder}) {}
    Session(ManualClock& clock_, const std::string& folder, const Device& device, bool isStoreSlow = false)
        : clock(clock_), client(clock_), store(New<TestStore>(device.payments, client.main)) {
        if (isStoreSlow) store->LateAnswer.emplace();
        services->AddInstance<IClock>(New<SharedClock>(clock));
        services->AddInstance(New<Config::QzConfig>(
            JsonObject{{"bundleIdentifier", "bingo"},
                       {"qzpurchase", JsonObject{{"force_provider", "default"},
                                                 {"providers", JsonObject{{"default", JsonObject()}}}}}}));
        services->AddInstance<IProtoResolver>(client.game.Content);
        services->AddInstance<ISimulationProvider<MetaSimulation>>(client.player);
        services->AddInstance(
            New<DeferredClient::CommandDispatcher>(client.game.Shared.Commands, connection, New<NoExceptionHandler>()));
        services->AddInstance(client.game.Batch);
        services->AddInstance(New<QzHexabondManager>());
        services->AddInstance<UIActionRegistry>(actions);
        services->AddInstance<IFrameUpdateRegistry>(updates);
        services->AddInstance(New<Engine::Preferences>(device.folder + "/device.json", clock, client.main));
        InstallPurchases(*services, {store, Testing::GameFiles(), device.folder});
        purchases = services->Resolve<IAPManager>();
        purchases->InitializeQzPurchase();
        client.SignInOffline(folder);
        client.eachFrame = [this] { updates->Update(0.016f); };
        Play(0.5);
    }
    ~Session() {
        const auto server = client.game.Sessions->Session().Cast<OfflineMetaServerSession>();
        while (server->IsServerWorking()) std::this_thread::yield(); // the server still uses this session's clock
        client.eachFrame = nullptr;
        client.game.Close();
    }

    // Runs frames and advances the clock. No other function advances it.
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.05) {
            clock.Advance(TimeSpan::FromSeconds(0.05));
            client.Frame();
        }
    }
    void RunUntil(const std::function<bool()>& isReached) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (!isReached()) {
            if (std::chrono::steady_clock::now() > end)
                throw InvalidOperationException("The condition wasn't met within two minutes.");
            client.Frame();
        }
    }
    void ReportPayment(const QzPaymentTransaction& payment) {
        client.main.Post([=, this] { purchases->PaymentTransactionSucceeded(payment); });
    }
    Task<PaymentResult> Buy() {
        return purchases->Pay({.IAPList = "pack_small", .StoreItem = "shop_items.chips_small", .Source = "test"});
    }
    // Claim() and Deliver() do the same as the store's page.
    void Claim() {
        std::vector<IAPVerifiedTransaction> paid;
        for (const auto& [product, transaction] : Records().GetVerifiedTransactions())
            if (transaction.CurrentStep == PurchaseStep::Default) paid.push_back(transaction);
        for (const IAPVerifiedTransaction& transaction : paid) {
            const auto give = New<PurchaseShopItemCmd>(transaction.StoreItem);
            give->TransactionId = transaction.TransactionId;
            EXPECT_TRUE(client.Do(give));
            claimed.push_back(transaction.IAP);
        }
    }
    void Deliver() {
        client.Await(purchases->ContinueOutstandingPurchases());
        Claim();
        for (const std::string& product : std::exchange(claimed, {}))
            ForgetTask(purchases->Acknowledge({.ProductId = product}));
        Play(0.5);
        RunUntil([this] { return Records().GetVerifiedTransactions().Count() == 0 || store->IsSilent; });
        Upload();
    }
    void Upload() { client.Await(client.game.Batch->FlushPendingBatchAsync()); }
    const IAPPersistence& Records() const { return *client.sim->IAPPersistence(); }
    int32_t Chips() const { return client.sim->Resources()->Chips()->Current(); }
    size_t Outstanding() const { return store->GetOutstandingPurchases().Result().size(); }

    std::vector<std::string> claimed;
};

struct PurchasesTest : testing::Test {
    const DeferredClient::Testing::LogWatch log;
    const TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
};

// A moment at which the game is killed, and the function that plays up to this moment.
struct Kill {
    const char* when;
    void (*play)(Session&);
};
const Kill cKills[] = {
    {"the player has paid, and the game hasn't been told",
     [](Session& game) {
         game.store->IsSilent = true;
         const auto paid = game.Buy();
         game.RunUntil([&] { return !game.store->Payloads.empty(); });
         EXPECT_FALSE(paid.HasEnded());
     }},
    {"the server doesn't answer",
     [](Session& game) {
         game.connection->failure = std::make_exception_ptr(IOException("no answer"));
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed);
         game.Upload();
     }},
    {"the payment has failed and then succeeded, and the server doesn't answer",
     [](Session& game) {
         game.connection->failure = std::make_exception_ptr(IOException("no answer"));
         game.store->IsSilent = true;
         const auto paid = game.Buy();
         game.RunUntil([&] { return !game.store->Payloads.empty(); });
         const QzPaymentTransaction payment = game.store->GetOutstandingPurchases().Result().at(0);
         game.client.main.Post([=, &game] { game.purchases->PaymentTransactionFailed(payment); });
         game.ReportPayment(payment);
         game.Play(3);
         game.Upload();
     }},
    {"the server has seen the receipt",
     [](Session& game) { EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid); }},
    {"the player has got it",
     [](Session& game) {
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
         game.Claim();
         game.Upload();
     }},
    {"the store has missed that it is done",
     [](Session& game) {
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
         game.store->IsSilent = true;
         game.Deliver();
     }},
    {"the store has heard that it is done, and the server hasn't",
     [](Session& game) {
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
         game.Claim();
         game.Upload();
         game.client.main.Post([&] { ForgetTask(game.purchases->Acknowledge({.ProductId = game.claimed.at(0)})); });
         game.RunUntil([&] { return game.store->Completed == 1; });
     }},
    {"the player has got it, and the service refuses to acknowledge it",
     [](Session& game) {
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
         game.Claim();
         game.connection->isDeaf = true;
         EXPECT_FALSE(game.client.Await(game.purchases->Acknowledge({.ProductId = game.claimed.at(0)})));
         game.Upload();
     }},
    {"nothing is left to do",
     [](Session& game) {
         EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
         game.Deliver();
     }},
};

TEST_F(PurchasesTest, PurchasesAreDeliveredOnceWheneverTheGameEnds) {
    for (const Kill& kill : cKills) {
        SCOPED_TRACE(kill.when);
        const TestFolder own;
        int32_t before = 0;
        {
            Session game(clock, own.path);
            before = game.Chips();
            kill.play(game);
        }
        for (int32_t starts = 0; starts < 2; ++starts) {
            Session game(clock, own.path);
            game.RunUntil([&] { return game.purchases->HasFoundOutstandingPurchase() == (game.Chips() == before); });
            game.Deliver();
            EXPECT_EQ(game.Chips(), before + 20000);
            EXPECT_EQ(game.Records().TotalTransactionCount(), 1);
            EXPECT_EQ(game.Records().GetVerifiedTransactions().Count(), 0);
            EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
            EXPECT_EQ(game.Outstanding(), 0u);
        }
    }
}

TEST_F(PurchasesTest, PurchasesAreDeliveredOnceToPlayersWithTwoDevices) {
    for (const bool haveOneAccount : {false, true}) { // whether both devices use one account at the store
        SCOPED_TRACE(haveOneAccount);
        const TestFolder server, phone, tablet;
        const Device first{phone.path, phone.path}, second{tablet.path, haveOneAccount ? phone.path : tablet.path};
        int32_t before = 0;
        {
            Session game(clock, server.path, first);
            before = game.Chips();
            cKills[0].play(game);
        }
        for (const Device& device : {second, first, second}) {
            Session game(clock, server.path, device);
            game.Deliver();
        }
        Session game(clock, server.path, first);
        EXPECT_EQ(game.Chips(), before + 20000);
        EXPECT_EQ(game.Records().TotalTransactionCount(), 1);
        EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
        EXPECT_EQ(game.Outstanding(), 0u);
    }
}

TEST_F(PurchasesTest, ReservationsOfAnotherDeviceDontBlockPurchases) {
    const TestFolder phone, tablet;
    {
        Session game(clock, folder.path, {phone.path, phone.path});
        cKills[0].play(game);
        const auto reserve = New<IAP::ReserveIAPCmd>(); // left behind by a device that was lost
        reserve->IAP = "pack_small_2", reserve->StoreItem = "shop_items.chips_small";
        EXPECT_TRUE(game.client.Do(reserve));
        game.Upload();
    }
    {
        Session game(clock, folder.path, {tablet.path, tablet.path});
        game.store->Answer = [](QzPaymentTransaction& payment) {
            payment.transactionId = "of the tablet";
            return true;
        };
        EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
        game.Deliver();
    }
    // The player continues on the phone. Its payment belongs to the reservation that the tablet has taken over.
    Session game(clock, folder.path, {phone.path, phone.path});
    game.Deliver();
    EXPECT_EQ(game.Records().TotalTransactionCount(), 2);
    EXPECT_EQ(game.Outstanding(), 0u);
}

TEST_F(PurchasesTest, PayingForAProductOnTwoDevicesDeliversItTwice) {
    const TestFolder phone, tablet;
    const auto payAs = [](Session& game, const char* transaction) {
        game.store->Answer = [=](QzPaymentTransaction& payment) { return payment.transactionId = transaction, true; };
    };
    int32_t before = 0;
    {
        Session game(clock, folder.path, {phone.path, phone.path});
        before = game.Chips();
        payAs(game, "of the phone");
        cKills[0].play(game);
        EXPECT_TRUE(game.client.Do(New<IAP::FlushReserveIAPCmd>())); // so that the tablet can buy the same product
        game.Upload();
    }
    {
        Session game(clock, folder.path, {tablet.path, tablet.path});
        payAs(game, "of the tablet");
        EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
    }
    Session game(clock, folder.path, {phone.path, phone.path});
    for (int32_t visits = 0; visits < 2; ++visits) game.Deliver();
    EXPECT_EQ(game.Chips(), before + 2 * 20000);
    EXPECT_EQ(game.Records().TotalTransactionCount(), 2);
    EXPECT_EQ(game.Outstanding(), 0u);
}

// The store only approves the pending payment long after the other one has been delivered.
TEST_F(PurchasesTest, APendingPaymentSurvivesAnotherForTheSameProduct) {
    const TestFolder phone, tablet;
    QzPaymentTransaction waiting;
    int32_t before = 0;
    {
        Session game(clock, folder.path, {phone.path, phone.path});
        before = game.Chips();
        game.store->Answer = [&](QzPaymentTransaction& payment) {
            payment.pending = true;
            waiting = payment;
            return true;
        };
        EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Pending);
        EXPECT_TRUE(game.client.Do(New<IAP::FlushReserveIAPCmd>())); // so that the tablet can buy the same product
        game.Upload();
    }
    {
        Session game(clock, folder.path, {tablet.path, tablet.path});
        game.store->Answer = [](QzPaymentTransaction& payment) {
            payment.transactionId = "of the tablet";
            return true;
        };
        EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
        game.Claim();
        game.Upload();
    }
    Session game(clock, folder.path, {phone.path, phone.path}, true);
    game.client.main.Post([&] { game.store->LateAnswer->SetResult({waiting}); });
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 0; });
    waiting.pending = false;
    game.ReportPayment(waiting);
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 1; });
    game.Deliver();
    EXPECT_EQ(game.Chips(), before + 2 * 20000);
}

// Before the payer returns, another player buys the same product: somebody else on the same phone, or the guest account
// with which the payer starts on a new phone.
TEST_F(PurchasesTest, APaymentWaitsForThePlayerWhoPaid) {
    for (const bool isSamePhone : {true, false}) {
        SCOPED_TRACE(isSamePhone);
        const TestFolder store, payers, other, phone, next;
        const Device last{isSamePhone ? phone.path : next.path, store.path};
        int32_t before = 0;
        const auto exchangePayer = [&](Session& game, int64_t player) { // returns the previous payer
            PaymentMemory begun(New<Engine::Preferences>(phone.path + "/device.json", clock, game.client.main));
            KeptPayment payment = *begun.Find("pack_small_1");
            std::swap(payment.QzID, player);
            begun.Keep("pack_small_1", payment);
            return player;
        };
        int64_t payer = 0;
        {
            Session game(clock, payers.path, {phone.path, store.path});
            before = game.Chips();
            cKills[0].play(game);
            payer = exchangePayer(game, 8);
        }
        {
            Session game(clock, other.path, last, isSamePhone); // the same phone remembers the payment itself
            game.Deliver();
            EXPECT_EQ(game.Records().TotalTransactionCount(), 0);
            EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
            game.Deliver();
            EXPECT_EQ(game.Records().TotalTransactionCount(), 1);
            game.store->LateAnswer.reset();
            EXPECT_EQ(game.Outstanding(), 1u);
            exchangePayer(game, payer);
        }
        Session game(clock, payers.path, last);
        game.Deliver();
        EXPECT_EQ(game.Chips(), before + 20000);
        EXPECT_EQ(game.Outstanding(), 0u);
    }
}

// A player pays on her phone, but continues on a tablet. The tablet remembers that another player has declined a
// payment for the same product.
TEST_F(PurchasesTest, ADeclinedPaymentOfAnotherPlayerDoesntBlockADelivery) {
    for (const bool hasDeclined : {true, false}) { // false: the game ended before the payment was declined
        SCOPED_TRACE(hasDeclined);
        const TestFolder store, hers, other, phone, tablet, otherStore;
        {
            Session game(clock, other.path, {tablet.path, otherStore.path});
            game.store->Answer = [](QzPaymentTransaction& payment) { return payment.canceled = true, false; };
            const auto declined = game.Buy();
            game.RunUntil([&] { return !game.store->Payloads.empty(); });
            if (hasDeclined) game.Play(3);
            EXPECT_EQ(declined.HasEnded(), hasDeclined);
            PaymentMemory begun(New<Engine::Preferences>(tablet.path + "/device.json", clock, game.client.main));
            KeptPayment payment = *begun.Find("pack_small_1");
            payment.QzID = 8; // as if another player had started the payment
            begun.Keep("pack_small_1", payment);
        }
        if (!hasDeclined) Session(clock, hers.path, {tablet.path, otherStore.path});
        int32_t before = 0;
        {
            Session game(clock, hers.path, {phone.path, store.path});
            before = game.Chips();
            cKills[0].play(game);
        }
        Session game(clock, hers.path, {tablet.path, store.path});
        game.Deliver();
        EXPECT_EQ(game.Chips(), before + 20000);
    }
}

// The store reports that a failed payment has succeeded after all. The player has reserved the same product on another
// device. She only gets the product if the payment is hers.
TEST_F(PurchasesTest, ALateSuccessBelongsToThePlayerWhoPaid) {
    for (const bool isHers : {false, true}) {
        SCOPED_TRACE(isHers);
        const TestFolder own, phone, tablet;
        int64_t player = 0;
        {
            Session game(clock, own.path, {phone.path, phone.path});
            const auto reserve = New<IAP::ReserveIAPCmd>();
            reserve->IAP = "pack_small_1", reserve->StoreItem = "shop_items.chips_small";
            EXPECT_TRUE(game.client.Do(reserve));
            game.Upload();
            player = game.client.sim->Player()->QzID();
            PaymentMemory begun(New<Engine::Preferences>(tablet.path + "/device.json", clock, game.client.main));
            begun.Keep("pack_small_1", {.QzID = player + 1});
        }
        Session game(clock, own.path, {tablet.path, tablet.path}, true);
        const int32_t before = game.Chips();
        game.client.main.Post([&] {
            game.store->LateAnswer->SetResult(
                {{.productId = "pack_small_1", .transactionId = "T0", .userId = isHers ? player : player + 1}});
        });
        game.Play(0.5);
        game.Deliver();
        EXPECT_EQ(game.Chips(), before + (isHers ? 20000 : 0));
    }
}

// The failed payment must be remembered because it may still succeed.
TEST_F(PurchasesTest, AFailedPaymentIsRememberedWhenAnotherPlayerBuysTheProduct) {
    const TestFolder his, hers, tablet;
    const auto tabletsMemory = [&](Session& game) {
        return PaymentMemory(New<Engine::Preferences>(tablet.path + "/device.json", clock, game.client.main));
    };
    {
        Session game(clock, his.path, {tablet.path, tablet.path});
        game.store->Answer = [](QzPaymentTransaction&) { return false; };
        const auto failed = game.Buy();
        game.RunUntil([&] { return !game.store->Payloads.empty(); });
        game.Play(3);
        EXPECT_TRUE(failed.HasEnded());
        PaymentMemory begun = tabletsMemory(game);
        KeptPayment payment = *begun.Find("pack_small_1");
        payment.QzID = 8; // as if another player had started the payment
        begun.Keep("pack_small_1", payment);
    }
    Session game(clock, hers.path, {tablet.path, tablet.path});
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
    game.Deliver();
    EXPECT_TRUE(tabletsMemory(game).Find("pack_small_1"));
}

TEST_F(PurchasesTest, AnOfflinePurchaseIsCutOffAfterAMinute) {
    Session game(clock, folder.path);
    game.connection->isStoreOff = true;
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed); // this receipt will be checked later
    game.connection->check.emplace();
    const Ref<IMetaServerSession> server = game.client.game.Sessions->Session();
    const auto tunnel = New<Testing::RecordingSession>();
    const TaskCompletionSource<> end;
    tunnel->answer = [=] { return end.GetTask(); };
    PublishGlobal(game.client.game.Presentation, MetaSessionInstantiated{tunnel});
    const auto bought = game.Buy();
    game.Play(59);
    EXPECT_FALSE(bought.HasEnded());
    game.Play(2);
    EXPECT_EQ(bought.Result(), PaymentResult::CutOff);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 1);

    end.SetResult();
    game.connection->check->SetResult();
    game.store->IsSilent = true;
    const auto again = game.Buy();
    game.RunUntil([&] { return game.store->Payloads.size() == 2; });
    PublishGlobal(game.client.game.Presentation, MetaSessionInstantiated{server});
}

TEST_F(PurchasesTest, APurchaseAtTheStartIsntTakenForAnOutstandingOne) {
    Session game(clock, folder.path, {folder.path, folder.path}, true);
    QzPaymentTransaction payment;
    game.store->Answer = [&](const QzPaymentTransaction& made) { return payment = made, true; };
    game.store->IsSilent = true;
    const auto paid = game.Buy();
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    game.client.main.Post([&] { game.store->LateAnswer->SetResult({}); }); // no payment existed when the game asked
    game.Play(0.5);
    game.ReportPayment(payment);
    EXPECT_EQ(game.client.Await(paid), PaymentResult::Paid);
}

// The phone may be offline when the game starts.
TEST_F(PurchasesTest, OutstandingPaymentsAreRequestedAgainAfterAFailure) {
    {
        Session game(clock, folder.path);
        game.store->IsSilent = true;
        game.store->Answer = [](const QzPaymentTransaction&) { return false; };
        const auto bought = game.Buy();
        game.RunUntil([&] { return !game.store->Payloads.empty(); });
    }
    Session game(clock, folder.path, {folder.path, folder.path}, true);
    game.client.main.Post([&] {
        const auto question = std::exchange(game.store->LateAnswer, std::nullopt);
        question->SetFailure(std::make_exception_ptr(IOException("The line is broken.")));
    });
    game.Play(61);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
}

// The operating system may end the game while the player confirms the payment in a banking app.
TEST_F(PurchasesTest, APaymentThatSucceedsAfterARestartIsDelivered) {
    QzPaymentTransaction payment;
    int32_t before = 0;
    {
        Session game(clock, folder.path);
        before = game.Chips();
        game.store->Answer = [&](const QzPaymentTransaction& begun) { return payment = begun, false; };
        game.store->IsSilent = true;
        const auto paid = game.Buy();
        game.RunUntil([&] { return !game.store->Payloads.empty(); });
    }
    Session game(clock, folder.path);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
    game.ReportPayment(payment);
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 1; });
    game.Deliver();
    EXPECT_EQ(game.Chips(), before + 20000);
}

TEST_F(PurchasesTest, ARepeatedPaymentReportDeliversNothing) {
    Session game(clock, folder.path);
    const auto paid = game.Buy();
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    const QzPaymentTransaction payment = game.store->GetOutstandingPurchases().Result().at(0);
    game.ReportPayment(payment);
    EXPECT_EQ(game.client.Await(paid), PaymentResult::Paid);
    game.Deliver();
    game.ReportPayment(payment);
    game.Play(0.5);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
    EXPECT_EQ(game.Records().TotalTransactionCount(), 1);
    EXPECT_EQ(game.store->Completed, 2);
}

TEST_F(PurchasesTest, ARefusedReceiptEndsThePurchase) {
    Session game(clock, folder.path);
    game.connection->failure = std::make_exception_ptr(SoftServerFirstFailureException("a false receipt"));
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
}

// A purchase whose receipt can't be checked yet counts as pending, so that players don't pay for the golden pass again.
TEST_F(PurchasesTest, APurchaseWithAnUncheckedReceiptIsPending) {
    Session game(clock, folder.path);
    game.connection->isStoreOff = true;
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed);
    EXPECT_EQ(game.purchases->AwaitedCount("shop_items.chips_small"), 1);
    EXPECT_EQ(game.purchases->PendingCount("pack_small"), 1);

    game.connection->check.emplace();
    const auto other = game.purchases->Pay({.IAPList = "pack_medium", .StoreItem = "shop_items.diamonds_small"});
    game.RunUntil([&] { return game.store->Payloads.size() == 2; }); // the second purchase doesn't wait for the first
    game.connection->check->SetResult();
    game.client.Await(other);
}

TEST_F(PurchasesTest, TheReceiptThatThePlayerWaitsForIsCheckedNext) {
    Session game(clock, folder.path);
    game.connection->isStoreOff = true;
    const auto pay = [&](const char* list, const char* item) {
        return game.purchases->Pay({.IAPList = list, .StoreItem = item});
    };
    for (const char* size : {"small", "large"})
        game.client.Await(pay(Format("pack_{0}", size).c_str(), Format("shop_items.chips_{0}", size).c_str()));
    game.Play(0.5);
    game.connection->checked.clear();
    game.connection->check.emplace();
    ForgetTask(game.purchases->ContinueOutstandingPurchases()); // the store's page does this when it opens
    const auto paid = pay("pack_medium", "shop_items.diamonds_small");
    game.RunUntil([&] { return game.purchases->PendingCount("pack_medium") == 1; });
    game.connection->check->SetResult();
    game.client.Await(paid);
    EXPECT_EQ(game.connection->checked.at(1), "pack_medium_1");
}

TEST_F(PurchasesTest, ASuccessfulPaymentReplacesAnEarlierFailure) {
    Session game(clock, folder.path);
    QzPaymentTransaction paid;
    game.store->Answer = [&](QzPaymentTransaction& payment) {
        payment.canceled = true;
        paid = {payment.productId, payment.transactionId, payment.receipt};
        return false;
    };
    const auto first = game.Buy();
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed); // the game allows one purchase at a time
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    game.Play(1);
    EXPECT_FALSE(first.HasEnded());
    game.ReportPayment(paid);
    EXPECT_EQ(game.client.Await(first), PaymentResult::Paid);
    game.Deliver();

    const auto second = game.Buy();
    game.RunUntil([&] { return game.store->Payloads.size() == 2; });
    game.Play(3);
    EXPECT_EQ(game.client.Await(second), PaymentResult::Canceled);
    EXPECT_EQ(game.Records().GetAllIAPReservations().Count(), 0);
    game.ReportPayment(paid); // the game no longer expects this payment
    game.RunUntil([&] { return game.purchases->HasFoundOutstandingPurchase(); });
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 1; });
    game.Deliver();
    EXPECT_EQ(game.Records().TotalTransactionCount(), 2);
}

TEST_F(PurchasesTest, ARepeatedFailureReportDoesntEndTheNextPurchase) {
    folder.Write(IAPManager::IAP_LIST_JSON_FILE,
                 R"({"iap_lists": {"pack_small": {"provider_ids": {"default": ["pack_small_1"]}}}})");
    Session game(clock, folder.path);
    QzPaymentTransaction failed;
    game.store->Answer = [&](const QzPaymentTransaction& payment) { return failed = payment, false; };
    const auto first = game.Buy();
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    game.Play(1.5);
    game.client.main.Post([&] { game.purchases->PaymentTransactionFailed(failed); });
    game.Play(1);
    EXPECT_TRUE(first.HasEnded());
    game.store->IsSilent = true;
    const auto second = game.Buy();
    game.RunUntil([&] { return game.store->Payloads.size() == 2; });
    game.Play(3);
    EXPECT_FALSE(second.HasEnded());
}

TEST_F(PurchasesTest, APaymentIsDeliveredThoughItsPurchaseIsBeingGivenUp) {
    Session game(clock, folder.path);
    const int32_t chips = game.Chips();
    QzPaymentTransaction paid;
    game.store->Answer = [&](const QzPaymentTransaction& payment) { return paid = payment, false; };
    const auto bought = game.Buy();
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    game.connection->underWay.emplace();
    game.Play(3);
    game.ReportPayment(paid);
    game.Play(0.5);
    std::exchange(game.connection->underWay, std::nullopt)->SetResult();
    EXPECT_EQ(game.client.Await(bought), PaymentResult::Failed);
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 1; });
    game.Deliver();
    EXPECT_EQ(game.Chips(), chips + 20000);
}

TEST_F(PurchasesTest, ALatePaymentCompletesTheNextPurchase) {
    Session game(clock, folder.path);
    const int32_t chips = game.Chips();
    QzPaymentTransaction paid;
    game.store->Answer = [&](const QzPaymentTransaction& payment) { return paid = payment, false; };
    const auto first = game.Buy();
    game.RunUntil([&] { return !game.store->Payloads.empty(); });
    game.Play(3);
    EXPECT_EQ(game.client.Await(first), PaymentResult::Failed);
    game.Upload();

    const Ref<IMetaServerSession> server = game.client.game.Sessions->Session();
    const auto tunnel = New<Testing::RecordingSession>();
    const TaskCompletionSource<> end;
    tunnel->answer = [=] { return end.GetTask(); };
    PublishGlobal(game.client.game.Presentation, MetaSessionInstantiated{tunnel});
    const auto second = game.Buy();
    game.Play(0.5);
    game.ReportPayment(paid);
    game.Play(0.5);
    PublishGlobal(game.client.game.Presentation, MetaSessionInstantiated{server});
    end.SetFailure(std::make_exception_ptr(IOException("The line is broken.")));
    game.Play(5);
    EXPECT_EQ(game.client.Await(second), PaymentResult::Paid);
    EXPECT_EQ(game.store->Payloads.size(), 1);
    game.Deliver();
    EXPECT_EQ(game.Chips(), chips + 20000);
}

TEST_F(PurchasesTest, APendingPaymentDoesntBlockOthers) {
    Session game(clock, folder.path);
    QzPaymentTransaction pending;
    game.store->Answer = [&](QzPaymentTransaction& payment) {
        payment.pending = true;
        pending = payment;
        return true;
    };
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Pending);
    EXPECT_EQ(game.purchases->PendingCount("pack_small"), 1);
    for (int32_t other = 0; other < 2; ++other) // the other two products of the list
        EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Pending);
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Failed);
    pending.pending = false;
    game.ReportPayment(pending);
    game.RunUntil([&] { return game.Records().GetVerifiedTransactions().Count() == 1; });
    EXPECT_EQ(game.purchases->PendingCount("pack_small"), 2);
}

// A patch may add a product after the game has requested the store's list of products.
TEST_F(PurchasesTest, ProductsThatTheStoreLacksAreSkipped) {
    folder.Write(IAPManager::IAP_LIST_JSON_FILE,
                 R"({"iap_lists": {"pack_small": {"provider_ids": {"default": ["pack_small_2"]}}}})");
    Session game(clock, folder.path);
    EXPECT_EQ(game.client.Await(game.Buy()), PaymentResult::Paid);
}

TEST_F(PurchasesTest, ProductsOfALivePatchAreRequestedAtTheNextStart) {
    {
        Session game(clock, folder.path);
        Sim::Proto::AllIAPLists(*game.client.game.Content).at(0)->IAPsByProvider["default"].push_back("pack_new");
        const auto patched = New<DCC::Shared::DCCSyncCmd>();
        patched->VersionHash = game.client.sim->DynamicDataHash;
        EXPECT_TRUE(game.client.Do(patched));
    }
    const Session next(clock, folder.path);
    EXPECT_EQ(next.purchases->PriceOf("pack_new"), "$1.99");
}

TEST_F(PurchasesTest, ADamagedProductListIsReplacedByTheInstalledOne) {
    folder.Write(IAPManager::IAP_LIST_JSON_FILE, R"({"iap_lists": {"pack)");
    Session game(clock, folder.path);
    EXPECT_TRUE(game.purchases->ProductsRequestComplete());
    EXPECT_EQ(game.purchases->PriceOf("pack_small_1"), "$1.99");
}

} // namespace
} // namespace Brackwen::Client
