// Tests payments in random scenarios, in which other events can occur at any time: the platform's store changes the
// status of a payment, the connection breaks, the game restarts, or another player signs in. After each scenario, the
// players must have received one item for each payment, and no payment may be left over. To play a hundred times as
// many scenarios, use `--gtest_shuffle --gtest_repeat=100`. With the preset "fast", each scenario takes about a
// millisecond.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/RecordingSession.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/events/Publish.h"
#include "core/random/LCGRandom.h"
#include "engine/TestWorld.h"
#include "features/services/purchases/IAPManager.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SessionData.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "runtime/time/SharedClock.h"
#include "screens/frame/FrameUpdates.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SessionExceptions.h"
#include "session/accounts/PhoneSdks.h"
#include "simulation/commands/FailureHandlers.h"

#include <deque>
#include <map>
#include <set>

namespace Brackwen::Client {
namespace {

using DeferredClient::ForgetTask;
using DeferredSim::ISimCommandHandler;

struct Item {
    std::string_view path, list;
};
constexpr Item cItems[] = {{"shop_items.chips_small", "pack_small"},
                           {"shop_items.diamonds_small", "pack_medium"},
                           {"shop_items.starter_pack", "pack_medium"}, // sold once, in an offer
                           {"shop_items.test_item", "iap_5"}}; // its list has one product, the other lists have three

enum class PaymentState { Asked, Failed, Refunded, Pending, Paid, Completed };
struct Payment {
    QzPaymentTransaction transaction;
    int64_t player;
    std::string item;
    int32_t device;
    PaymentState state = PaymentState::Asked;
    bool isAwaited = true;    // whether the game that started the payment still waits for it
    int64_t confirmedFor = 0; // the player for whom the server confirmed the receipt, or 0
};

// A player's data on the server.
struct Records {
    std::vector<Value> purchases;           // the values of IAPPersistence's fields
    Dictionary<std::string, int32_t> items; // number of each item that the player has received, by path
};

enum class ServerConnection { Works, LosesAnswers, Broken };

struct NoExceptionHandler final : Object, DeferredClient::IExceptionHandler {
    bool TryHandle(const std::exception_ptr&) override { return false; }
};

struct TestQueue final : Object, DeferredClient::ICommandQueue {
    struct Entry {
        Ref<ISimCommand> command;
        TaskCompletionSource<bool> done;
    };
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler>) override {
        return entries.emplace_back(Entry{std::move(command), {}}).done.GetTask();
    }
    std::deque<Entry> entries;
};

// Simulates the platform's store, the server, and two devices. The game runs on one device at a time. All starts of the
// game share one simulation, and each start loads the player's data from the server.
struct World {
    struct Store final : Object, QzPurchase {
        explicit Store(World& world_) : world(world_) {}
        void Initialize(const std::vector<std::string>&, const Ref<IPaymentListener>& listener_) override {
            listener = listener_;
            const auto known = world.isStoreSlow ? std::vector<QzPaymentTransaction>() : world.Outstanding();
            world.game->main.Post([listener_, known] {
                for (const QzPaymentTransaction& payment : known) listener_->PaymentTransactionSucceeded(payment);
                listener_->ProductsRequestCompleted();
            });
        }
        std::optional<QzProduct> GetProduct(const std::string& id) const override { return QzProduct{id, "$1"}; }
        bool CanStartPaymentTransaction(const std::string&) const override { return true; }
        void StartPaymentTransaction(const std::string& product, const std::string& payload) override {
            const auto earlier = std::ranges::find_if(world.payments, [&](const Payment& payment) {
                return payment.transaction.productId == product && world.IsOutstanding(payment);
            });
            if (earlier != world.payments.end()) { // a product isn't sold again before its payment is completed
                world.Report(*earlier);
                return;
            }
            const JsonValue asked = JsonValue::Parse(payload);
            const int64_t payer = std::stoll(asked["qzid"].As<std::string>());
            world.payments.push_back({.transaction = {.productId = product,
                                                      .receipt = "R" + std::to_string(world.payments.size()),
                                                      .userId = world.namesPlayers ? payer : 0},
                                      .player = payer,
                                      .item = asked["store_item"].As<std::string>(),
                                      .device = world.device});
        }
        Task<std::vector<QzPaymentTransaction>> GetOutstandingPurchases() override {
            return world.isStoreSlow ? question.emplace().GetTask() : CompletedTask(world.Outstanding());
        }
        void CompletePaymentTransaction(const QzPaymentTransaction& completed) override {
            if (std::exchange(world.isStoreDeaf, false)) return;
            for (Payment& payment : world.payments)
                if (payment.transaction.receipt == completed.receipt) payment.state = PaymentState::Completed;
        }

        World& world;
        WeakRef<IPaymentListener> listener;
        // The game's unanswered request for outstanding payments.
        std::optional<TaskCompletionSource<std::vector<QzPaymentTransaction>>> question;
    };

    struct Page final : Object {
        ActionSubscriber listener;
    };

    // One run of the game, from its start to its end.
    struct Game {
        explicit Game(World& world_) : world(world_), store(New<Store>(world_)) {}
        void Start() {
            const MetaGame& shared = world.client.game;
            batch = New<CommandBatch>(world.clock, main, shared.Presentation, shared.Sessions,
                                      CommandBatchSettings{.AutoFlushInterval = TimeSpan::FromSeconds(1)});
            world.server->answer = [this] { return Upload(); };
            services->AddInstance<IClock>(New<SharedClock>(world.clock));
            services->AddInstance(New<Config::QzConfig>(
                JsonObject{{"qzpurchase", JsonObject{{"force_provider", "default"},
                                                     {"providers", JsonObject{{"default", JsonObject()}}}}}}));
            services->AddInstance<IProtoResolver>(shared.Content);
            services->AddInstance<ISimulationProvider<MetaSimulation>>(New<SimulationProvider<MetaSimulation>>(
                [this] { return isSignedIn ? world.client.sim : Ref<MetaSimulation>(); }));
            services->AddInstance(dispatcher);
            services->AddInstance(batch);
            services->AddInstance(New<QzHexabondManager>());
            const auto actions = New<UIActionRegistry>();
            page->listener.On(actions, "late_purchase", page.Get(), [this](Page&) {
                if (isStoreOpen) ForgetTask(Visit());
            });
            services->AddInstance(actions);
            services->AddInstance<IFrameUpdateRegistry>(updates);
            services->AddInstance(world.devices[world.device]);
            InstallPurchases(*services, {store, Testing::GameFiles(), world.folder.path});
            purchases = services->Resolve<IAPManager>();
            purchases->InitializeQzPurchase();
        }
        void Frame() {
            const SynchronizationContext::Scope scope(main);
            if (!purchases) return Start();
            main.Pump();
            updates->Update(0.016f);
            isSignedIn = true;
            if (commands->entries.empty()) return;
            const TestQueue::Entry next = commands->entries.front();
            ++commandCount;
            try {
                const std::optional<bool> isDone = Execute(next.command);
                if (!isDone) return;
                next.done.SetResult(*isDone);
            } catch (...) {
                next.done.SetFailure(std::current_exception());
            }
            commands->entries.pop_front();
        }
        // Returns whether the command was possible, or an empty optional if it has to wait.
        std::optional<bool> Execute(const Ref<ISimCommand>& command) {
            const auto verify = command.As<IAP::VerifyReceiptCmd>();
            if (verify && world.isStoreOff) return false;
            if (verify) { // this command runs on the server first
                (void)batch->FlushPendingBatchAsync();
                if (arrived < history.size() || world.connection == ServerConnection::Broken) return {};
                world.CheckReceipt(*verify);
            }
            const auto handler = world.client.game.Shared.Commands->TryGetHandlerAs<ISimCommandHandler>(*command);
            if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton())) return false;
            const Records before = world.ReadRecords();
            handler->Handle(*command);
            if (const auto given = command.As<PurchaseShopItemCmd>()) ++world.items[given->ShopItemID];
            if (!verify) {
                history.push_back(world.ReadRecords());
                batch->AddToBatch(New<TimeStampedSimCommand>(world.client.sim->Now(), command, 0, 0));
                return true;
            }
            world.players[world.player] = world.ReadRecords();
            if (world.connection == ServerConnection::Works) return true;
            world.WriteRecords(before);
            return {};
        }
        Task<> Upload() {
            const std::string batched = world.server->received.back(); // "3: 2": the third batch has two commands
            while (world.connection == ServerConnection::Broken) co_await Yield();
            arrived += static_cast<size_t>(std::stoi(batched.substr(batched.find(' '))));
            world.players[world.player] = history[arrived - 1];
            while (world.connection != ServerConnection::Works) co_await Yield();
        }
        // Buy(), Visit() and Deliver() do the same as the store's pages.
        Task<> Buy(Item item) {
            const PaymentRequest request{.IAPList = std::string(item.list), .StoreItem = std::string(item.path)};
            if (co_await purchases->Pay(request) == PaymentResult::Paid) co_await Deliver();
        }
        Task<> Visit() {
            isStoreOpen = true;
            co_await purchases->ContinueOutstandingPurchases();
            co_await Deliver();
        }
        Task<> Deliver() {
            std::vector<IAPVerifiedTransaction> paid;
            for (const auto& [product, transaction] : world.client.sim->IAPPersistence()->GetVerifiedTransactions())
                if (transaction.CurrentStep == PurchaseStep::Default) paid.push_back(transaction);
            for (const IAPVerifiedTransaction& transaction : paid)
                if (co_await dispatcher->CheckAndDispatchAsync(New<PurchaseShopItemCmd>(transaction.StoreItem)))
                    ForgetTask(purchases->Acknowledge({.ProductId = transaction.IAP}));
        }

        World& world;
        SynchronizationContext main;
        const Ref<Store> store;
        const Ref<TestQueue> commands = New<TestQueue>();
        const Ref<DeferredClient::CommandDispatcher> dispatcher = New<DeferredClient::CommandDispatcher>(
            world.client.game.Shared.Commands, commands, New<NoExceptionHandler>());
        const Ref<FrameUpdates> updates = New<FrameUpdates>();
        const Ref<Container> services = New<Container>();
        std::vector<Records> history; // the player's data after each command
        size_t arrived = 0;           // number of commands that the server has received
        bool isSignedIn = false, isStoreOpen = false;
        int32_t commandCount = 0;
        const Ref<Page> page = New<Page>();
        Ref<CommandBatch> batch;
        Ref<IAPManager> purchases;
        std::vector<Task<>> bought;
    };

    World() {
        client.SignInOffline(folder.path);
        PublishGlobal(client.game.Presentation, MetaSessionInstantiated{server});
        client.sim->TacticalOfferManager()->SetSubscriptionsEnabled(false);
        newPlayer = ReadRecords();
    }
    void Reset() {
        game.reset();
        payments.clear();
        players.Clear();
        logins.clear();
        buyers.clear();
        attempts = 0;
        for (Ref<Engine::Preferences>& each : devices)
            // The path isn't writable, so nothing is saved. Saving would slow down the test.
            each = New<Engine::Preferences>("/dev/null/no file", clock, client.main);
        connection = ServerConnection::Works;
        isRefusing = isRefusingOnce = isStoreOff = isStoreSlow = isStoreDeaf = hasAccounts = false;
        namesPlayers = true;
        SetOffer(true);
        Patch(true);
        Start(7, 0);
        isForgetful = false;
        Wait(1);
    }
    bool Start(int64_t who, int32_t where) {
        game.reset();
        player = who;
        isForgetful = isForgetful || where != device;
        device = where;
        logins.insert({who, where});
        for (Payment& payment : payments) payment.isAwaited = false;
        WriteRecords(players.Contains(who) ? players[who] : newPlayer);
        client.sim->Player()->SetQzID(who);
        game.emplace(*this);
        return true;
    }
    bool Wait(double seconds) {
        for (int32_t frame = 0; frame < 32; ++frame) {
            if (frame % 8 == 0) clock.Advance(TimeSpan::FromSeconds(seconds / 4));
            game->Frame();
        }
        return true;
    }
    // Waits until the game sends no more commands. Returns false if it never stops.
    bool WaitUntilIdle() {
        for (int32_t wait = 0; wait < 20; ++wait) {
            game->commandCount = 0;
            Wait(6);
            if (game->commandCount == 0) return true;
        }
        return false;
    }
    std::string FindFaults(); // settles all payments, and returns a description of any faults

    Records ReadRecords() const {
        Records records{.purchases = {}, .items = items};
        for (const Field& field : TypeOf<IAPPersistence>().Fields())
            records.purchases.push_back(field.Read(*client.sim->IAPPersistence()));
        return records;
    }
    void WriteRecords(const Records& records) {
        items = records.items;
        for (size_t at = 0; const Field& field : TypeOf<IAPPersistence>().Fields())
            field.Write(Place(*client.sim->IAPPersistence()), records.purchases[at++]);
    }
    void CheckReceipt(const IAP::VerifyReceiptCmd& verify) {
        const auto payment = std::ranges::find_if(payments, [&](const Payment& each) {
            return each.transaction.transactionId == verify.ProviderTransactionId && each.state == PaymentState::Paid &&
                   (each.confirmedFor == 0 || each.confirmedFor == player);
        });
        JsonValue answer; // null if the receipt isn't confirmed
        if (!std::exchange(isRefusingOnce, false) && !isRefusing && payment != payments.end()) {
            payment->confirmedFor = player;
            answer =
                JsonObject{{"product_id", verify.IAP},
                           {"additional_data", JsonObject{{"default_transaction_id", verify.ProviderTransactionId}}}};
        }
        SessionData::ReplaceDocument(*client.game.Shared.Store,
                                     MetaSharedKeys::PurchaseReceiptVerification.PersistenceID(), answer);
    }
    bool SetOffer(bool isOn) {
        const auto offers = client.sim->TacticalOfferManager();
        client.sim->Process([&] {
            offers->DeactivateOffer("starter");
            const Field* activated = TypeOf<TacticalOfferManager>().FindField("_activatedOneTimeOffers");
            activated->Write(Place(*offers), Value(HashSet<int32_t>()));
            const int32_t starter = Sim::Proto::ProtoIDGen::FromPath("tactical_offers.starter");
            if (isOn) offers->ActivateOffer(client.game.Content->GetByID<ProtoTacticalOffer>(starter));
        });
        return std::exchange(isOfferOn, isOn) != isOn;
    }

    // Adds the diamonds to the shop, or removes them. Returns whether this changed anything.
    bool Patch(bool hasDiamonds) {
        ProtoDataRoot& content = *client.game.Content.Cast<ProtoDataStore>()->LoadedData();
        if (hasDiamonds)
            content.AddProto(diamonds);
        else
            content.RemoveProto(diamonds->ProtoID());
        return std::exchange(isPatched, hasDiamonds) != hasDiamonds;
    }

    bool IsKnownToStore(const Payment& payment) const { return !hasAccounts || payment.device == device; }
    bool IsOutstanding(const Payment& payment) const {
        return (payment.state == PaymentState::Paid || payment.state == PaymentState::Pending) &&
               IsKnownToStore(payment);
    }
    std::vector<QzPaymentTransaction> Outstanding() const {
        std::vector<QzPaymentTransaction> outstanding;
        for (const Payment& payment : payments)
            if (IsOutstanding(payment)) outstanding.push_back(payment.transaction);
        return outstanding;
    }
    bool Report(Payment& payment) {
        if (!IsKnownToStore(payment)) return true;
        payment.isAwaited = false;
        game->main.Post([listener = game->store->listener.Lock(), payment] {
            if (!listener) return;
            if (payment.state == PaymentState::Failed)
                listener->PaymentTransactionFailed(payment.transaction);
            else
                listener->PaymentTransactionSucceeded(payment.transaction);
        });
        return true;
    }
    bool AnswerQuestion(bool isKnown = true) {
        isStoreSlow = false;
        const auto question = std::exchange(game->store->question, std::nullopt);
        if (question && isKnown) question->SetResult(Outstanding());
        if (question && !isKnown) question->SetFailure(std::make_exception_ptr(IOException("The store is closed.")));
        return question.has_value();
    }

    const Engine::Testing::TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    Testing::HeadlessClient client{clock};
    const Ref<Testing::RecordingSession> server = New<Testing::RecordingSession>();
    Records newPlayer;

    std::vector<Payment> payments;
    Dictionary<int64_t, Records> players;
    Ref<Engine::Preferences> devices[2];                   // saved data of each device
    std::set<std::pair<int64_t, int32_t>> logins;          // players, and the devices on which they have played
    Dictionary<std::string, int32_t> items;                // number of each item that the current player has
    std::set<std::pair<int64_t, std::string_view>> buyers; // players, and the lists from which they have tried to buy
    int32_t attempts = 0;
    int64_t player = 0;
    int32_t device = 0;
    ServerConnection connection = ServerConnection::Works;
    bool isRefusing = false, isRefusingOnce = false, isStoreOff = false, isStoreSlow = false, isStoreDeaf = false;
    bool isOfferOn = false, isPatched = true;
    bool namesPlayers = true; // whether the store reports which player made a payment
    bool hasAccounts = false; // whether each device has its own account at the store
    bool isForgetful = false; // whether a device may lack records of purchases that were started
    const Ref<ProtoShopItem> diamonds =
        client.game.Content->GetByID<ProtoShopItem>(Proto::ProtoIDGen::FromPath("shop_items.diamonds_small"));
    std::optional<Game> game;
};

// An event in a scenario. `happen` returns false if the event isn't possible at the moment, or would change nothing.
struct Event {
    std::string_view name;
    bool (*happen)(World&);
};
template<size_t item> bool Buys(World& world) {
    if (!world.game->purchases || world.game->purchases->IsPaying()) return false;
    if (std::ranges::count(world.payments, 0, &Payment::confirmedFor) >= IAPPersistence::MAX_GIVEN_UP) return false;
    const SynchronizationContext::Scope scope(world.game->main);
    world.game->bought.push_back(world.game->Buy(cItems[item]));
    world.buyers.insert({world.player, cItems[item].list});
    ++world.attempts;
    return true;
}
bool Visits(World& world) {
    if (!world.game->isSignedIn) return false;
    const SynchronizationContext::Scope scope(world.game->main);
    ForgetTask(world.game->Visit());
    return true;
}
template<PaymentState from, PaymentState to, bool isReported = true> bool ChangesPayment(World& world) {
    const auto payment = std::find_if(world.payments.rbegin(), world.payments.rend(),
                                      [](const Payment& each) { return each.state == from; });
    if (payment == world.payments.rend()) return false;
    payment->state = to;
    payment->transaction.pending = to == PaymentState::Pending;
    payment->transaction.transactionId = to == PaymentState::Pending ? "" : "T" + payment->transaction.receipt;
    return !isReported || world.Report(*payment);
}
bool Refunds(World& world) { // the store doesn't report refunds to the game
    const auto payment = std::ranges::find_if(
        world.payments, [](const Payment& each) { return each.state == PaymentState::Paid && each.confirmedFor == 0; });
    if (payment == world.payments.end()) return false;
    payment->state = PaymentState::Refunded;
    return true;
}
template<ServerConnection to> bool ChangesConnection(World& world) { return std::exchange(world.connection, to) != to; }

const Event cEvents[] = {
    {"buys chips", Buys<0>},
    {"buys diamonds", Buys<1>},
    {"buys the offer", Buys<2>},
    {"buys the test item", Buys<3>},
    {"pays", ChangesPayment<PaymentState::Asked, PaymentState::Paid>},
    {"pays unreported", ChangesPayment<PaymentState::Asked, PaymentState::Paid, false>},
    {"the offer ends", [](World& world) { return world.SetOffer(false); }},
    {"visits the store", Visits},
    {"the payment is pending", ChangesPayment<PaymentState::Asked, PaymentState::Pending>},
    {"the pending payment succeeds", ChangesPayment<PaymentState::Pending, PaymentState::Paid>},
    {"the pending payment fails", ChangesPayment<PaymentState::Pending, PaymentState::Failed>},
    {"the payment fails", ChangesPayment<PaymentState::Asked, PaymentState::Failed>},
    {"the failed payment succeeds", ChangesPayment<PaymentState::Failed, PaymentState::Paid>},
    {"the failed payment succeeds unreported", ChangesPayment<PaymentState::Failed, PaymentState::Paid, false>},
    {"a payment is refunded", Refunds},
    {"the store reports a payment again",
     [](World& world) {
         const auto payment = std::find_if(world.payments.rbegin(), world.payments.rend(),
                                           [](const Payment& each) { return each.state >= PaymentState::Paid; });
         return payment != world.payments.rend() && world.Report(*payment);
     }},
    {"the store is slow", [](World& world) { return !std::exchange(world.isStoreSlow, true); }},
    {"the store lists its payments", [](World& world) { return world.AnswerQuestion(); }},
    {"the store fails to list its payments", [](World& world) { return world.AnswerQuestion(false); }},
    {"the store misses a completion", [](World& world) { return !std::exchange(world.isStoreDeaf, true); }},
    {"the connection breaks", ChangesConnection<ServerConnection::Broken>},
    {"answers are lost", ChangesConnection<ServerConnection::LosesAnswers>},
    {"the connection works", ChangesConnection<ServerConnection::Works>},
    {"the server refuses once", [](World& world) { return !std::exchange(world.isRefusingOnce, true); }},
    {"nobody can check receipts", [](World& world) { return !std::exchange(world.isStoreOff, true); }},
    {"receipts can be checked again", [](World& world) { return std::exchange(world.isStoreOff, false); }},
    {"the server refuses", [](World& world) { return !std::exchange(world.isRefusing, true); }},
    {"a patch takes the diamonds away", [](World& world) { return world.Patch(false); }},
    {"a patch brings the diamonds back", [](World& world) { return world.Patch(true); }},
    {"a moment passes",
     [](World& world) {
         for (int32_t frame = 0; frame < 3; ++frame) world.game->Frame();
         return true;
     }},
    {"a minute passes", [](World& world) { return world.Wait(61); }},
    {"the game starts again", [](World& world) { return world.Start(world.player, world.device); }},
    {"continues on another device", [](World& world) { return world.Start(world.player, 1 - world.device); }},
    {"another player signs in", [](World& world) { return world.Start(15 - world.player, world.device); }},
    {"the store names no players", [](World& world) { return std::exchange(world.namesPlayers, false); }},
    {"the game is installed anew",
     [](World& world) {
         world.isForgetful = true;
         world.devices[world.device] = New<Engine::Preferences>("/dev/null/no file", world.clock, world.client.main);
         return world.Start(world.player, world.device);
     }},
    {"each device has an account",
     [](World& world) { return world.payments.empty() && !std::exchange(world.hasAccounts, true); }},
};

std::string World::FindFaults() {
    connection = ServerConnection::Works;
    AnswerQuestion();
    if (!WaitUntilIdle()) return "The game never stops sending commands.";
    isRefusing = isRefusingOnce = isStoreOff = isStoreDeaf = false;
    Patch(true);
    for (Payment& payment : payments) {
        if (payment.state == PaymentState::Asked || payment.state == PaymentState::Pending)
            payment.state = PaymentState::Failed;
        payment.transaction.pending = false;
        if (payment.isAwaited) Report(payment);
    }
    Wait(6);
    if (!std::ranges::all_of(game->bought, &Task<>::HasEnded)) return "The player waits for ever.";
    for (int32_t round = 0; round < 2; ++round)
        for (const auto& [who, where] : std::set(logins)) {
            Start(who, where);
            Wait(1);
            Visits(*this);
            WaitUntilIdle();
        }
    // When all products of a list are in use, a payment may deliver another item from the same list. If the store
    // doesn't report who paid, the payment may also remain in the store, or count for another player who has tried to
    // buy from the list.
    const bool isCrowded = attempts > 3;
    const bool isNamed =
        std::ranges::none_of(payments, [](const Payment& each) { return each.transaction.userId == 0; });
    const auto purpose = [&](int64_t who, std::string_view path) { // returns player 0 if it is unclear who paid
        const Item& item = *std::ranges::find(cItems, path, &Item::path);
        const bool isUnsure =
            !isNamed && (isCrowded || isForgetful || item.list == cItems[3].list) && buyers.contains({who, item.list});
        return std::pair(isUnsure ? 0 : who, isUnsure || isCrowded ? item.list : item.path);
    };
    std::map<std::pair<int64_t, std::string_view>, int32_t> due;
    int32_t left = 0;
    std::string wrong;
    for (const Payment& payment : payments) {
        if (payment.state < PaymentState::Paid) continue;
        ++due[purpose(payment.player, payment.item)];
        left += payment.state == PaymentState::Paid;
    }
    for (const auto& [who, records] : players) {
        for (const auto& [item, got] : records.items) due[purpose(who, item)] -= got;
        WriteRecords(records);
        if (client.sim->IAPPersistence()->GetAllIAPReservations().Count() > 0) wrong += "Something is reserved. ";
        if (client.sim->IAPPersistence()->GetVerifiedTransactions().Count() > 0) wrong += "Something is verified. ";
    }
    int32_t missing = 0;
    for (const auto& [what, count] : due) {
        missing += count;
        if (count < 0 || (count > 0 && what.first != 0))
            wrong += Format("Player {0} has paid for {1} more of {2} than came. ", what.first, count, what.second);
    }
    if (missing != left) wrong += Format("The store has {0} payments, and {1} items are missing. ", left, missing);
    if (left > 0) return wrong; // a product can't be sold again before its payment is completed
    payments.clear();
    Start(player, device);
    Wait(1);
    Buys<3>(*this);
    Wait(1);
    return payments.empty() ? wrong + "The product can't be bought again. " : wrong;
}

struct Step {
    size_t event;
    bool isHasty = false; // whether the next step follows immediately, instead of after some seconds
};
using Scenario = std::vector<Step>;

struct PaymentOrdersTest : testing::Test {
    // Plays the scenario, and removes the steps that weren't possible. Returns a description of any faults.
    std::string Play(Scenario& scenario) {
        world.Reset();
        std::erase_if(scenario, [&](const Step& step) {
            if (!cEvents[step.event].happen(world)) return true;
            world.game->Frame();
            if (!step.isHasty) world.Wait(4);
            return false;
        });
        return world.FindFaults();
    }
    // If the scenario fails, removes all steps that the failure doesn't depend on, and reports the others.
    void Check(Scenario scenario) {
        const std::string wrong = Play(scenario);
        if (wrong.empty()) return;
        for (size_t at = 0; at < scenario.size();) {
            Scenario shorter = scenario;
            shorter.erase(shorter.begin() + static_cast<std::ptrdiff_t>(at));
            if (Play(shorter).substr(0, 8) == wrong.substr(0, 8))
                scenario = shorter, at = 0;
            else
                ++at;
        }
        std::string events;
        for (const Step& step : scenario)
            events += std::string(cEvents[step.event].name) + (step.isHasty ? ", " : "; ");
        if (reported.insert(events).second) ADD_FAILURE() << '"' << events << "\": " << Play(scenario);
    }

    const DeferredClient::Testing::LogWatch log{LoggingLevel::None};
    World world;
    std::set<std::string> reported;
};

// Scenarios that failed in the past, in the format in which Check() reports them.
constexpr std::string_view cFormerFailures[] = {
    "buys the offer; the payment fails; the game starts again; the failed payment succeeds; ",
    "buys the offer; the game starts again; the game starts again; pays; ",
    ("buys chips; the payment fails; the connection breaks; buys chips; a minute passes; the connection works; "
     "the failed payment succeeds; "),
    ("buys chips; the payment fails; the failed payment succeeds unreported; the store is slow; "
     "the game starts again; the connection breaks; buys chips; the store lists its payments; the connection works; "),
    "the server refuses once; buys chips; pays; ",
    "the server refuses; buys chips; pays; visits the store; ",
    "buys diamonds; pays; continues on another device; buys the offer; continues on another device; pays; ",
    "the store misses a completion; buys chips; pays; buys chips; ",
    ("buys the test item; the payment fails; buys the test item; the payment fails; buys the test item; "
     "the payment fails; the game is installed anew; the failed payment succeeds; the failed payment succeeds; "
     "the failed payment succeeds; "),
    "the store names no players; buys chips; the game starts again; pays; ",
    ("the store names no players; buys chips; the payment fails; another player signs in; buys chips; "
     "the failed payment succeeds; "),
    ("the store names no players; buys chips, another player signs in; buys chips; the payment fails; "
     "the failed payment succeeds unreported; "),
};

TEST_F(PaymentOrdersTest, FormerFailuresStayFixed) {
    for (std::string_view events : cFormerFailures) {
        SCOPED_TRACE(events);
        Scenario scenario;
        for (size_t end = 0; !events.empty(); events.remove_prefix(end + 2)) {
            end = events.find_first_of(",;");
            const auto event = std::ranges::find(cEvents, events.substr(0, end), &Event::name);
            scenario.push_back({static_cast<size_t>(event - std::begin(cEvents)), events[end] == ','});
        }
        const size_t length = scenario.size();
        EXPECT_EQ(Play(scenario), "");
        EXPECT_EQ(scenario.size(), length) << "each event must be possible";
    }
}

// Each scenario repeats only a few kinds of events, so that they often affect each other. These always include a
// purchase and a payment.
TEST_F(PaymentOrdersTest, RandomEventsLoseNoPayment) {
    constexpr size_t cPays = std::size(cItems), cEnd = std::size(cEvents);
    LCGRandom random(LCGRandom::CreateSeed(testing::UnitTest::GetInstance()->random_seed()));
    const auto between = [&](size_t first, size_t end) {
        return static_cast<size_t>(random.Range(static_cast<int32_t>(first), static_cast<int32_t>(end) - 1));
    };
    for (int32_t count = 0; count < 300; ++count) {
        std::vector<size_t> kinds(between(3, 10));
        for (size_t& kind : kinds) kind = between(0, cEnd);
        kinds[0] = between(0, cPays);
        kinds[1] = between(cPays, cPays + 2);
        Scenario scenario(30);
        for (Step& step : scenario) step = {kinds[between(0, kinds.size())], between(0, 2) == 0};
        Check(scenario);
    }
}

} // namespace
} // namespace Brackwen::Client
