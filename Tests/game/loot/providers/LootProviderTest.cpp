// Tests loot that accrues over time, from the providers to the player's resources.
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/SharedSim.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/loot/providers/LootAccumulator.h"
#include "game/loot/providers/TimedLootProvider.h"
#include "game/settings/ProtoMiscellaneous.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"soft_limit": 1000, "hard_limit": 9000}, "gold": {"soft_limit": 100, "hard_limit": 200},
                  "voucher": {"soft_limit": 100, "hard_limit": 200}},
    "loot_providers": {
        "chips": {"resource": "resources.stamina", "amount": "2.5", "interval": "10m"},
        "fine": {"resource": "resources.stamina", "amount": "2.5", "interval": "10m", "allow_fractions": true},
        "gold": {"resource": "resources.gold", "amount": 3, "interval": "25m", "get_amount": "Value * 2"},
        "both": {"resource": "resources.gold", "amount": 1, "interval": "1h", "loot": {
            "roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "resource", "resource": "resources.voucher", "min_amount": 1, "max_amount": 9}]}}},
    "loot_handlers": {
        "chips": {"loot": [{"type": "Resource", "key": "resources.stamina"}]},
        "rest": {"loot": [{"type": "Resource", "all_loot": true}]}},
    "misc": {"meta_sim": {"loot_handlers": {"a": "loot_handlers.rest"}, "loot_providers": ["loot_providers.chips",
                                                                                           "loot_providers.both"]}}
})j";

using Target = LootModifier::Target;
using Op = LootModifier::Op;

struct LootProviderTest : testing::Test {
    const Ref<ProtoDataRoot> root = Compile(cContent);
    MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const DateTime start = sim->Now().ToDateTime();

    Ref<ProtoLootProvider> Find(const std::string& name) const {
        return root->GetByID<ProtoLootProvider>(ProtoIDGen::FromPath("loot_providers." + name));
    }
    Ref<LootProvider> Make(const std::string& name) const {
        Ref<LootProvider> provider;
        sim->Process([&] { provider = LootProvider::Create(Find(name), *sim->LootAccumulator(), start); });
        return provider;
    }
    DateTime At(double minutes) const { return start + TimeSpan::FromMinutes(minutes); }
    static std::string Text(const std::vector<GeneratedLoot>& loot) {
        std::string text;
        for (const GeneratedLoot& item : loot) text += Format("{0} {1}|", item.Proto->ProtoName(), item.Amount);
        return text;
    }
};

TEST_F(LootProviderTest, PaysForEachWholeInterval) {
    int32_t events = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const LootProviderCollectedEvent&) { ++events; });
    const auto chips = Make("chips"), gold = Make("gold");
    EXPECT_EQ(Text(chips->Collect(At(35))), "stamina 6|"); // each payment is rounded down separately
    EXPECT_EQ(chips->LastUpdate(), At(30));
    EXPECT_EQ(chips->NextUpdate(), At(40));
    EXPECT_EQ(Text(chips->Collect(At(39))), "");
    EXPECT_EQ(events, 2);
    EXPECT_EQ(Text(chips->Collect(At(30))), "");
    EXPECT_EQ(events, 2);
    EXPECT_EQ(Text(gold->Collect(At(25))), "gold 6|");
    chips->Disable();
    EXPECT_EQ(chips->NextUpdate(), DateTime::MaxValue);
    EXPECT_EQ(Text(chips->Collect(At(90))), "");
    chips->Reset(At(100));
    EXPECT_EQ(Text(chips->Collect(At(110))), "stamina 2|");
    // After a very long absence, the player's loot is clamped instead of overflowing.
    const auto fast = Make("fine");
    fast->AddModifier(start, New<LootModifier>(Target::Rate, Op::Multiply, FixedPointNumber::NegativeOne));
    EXPECT_EQ(Text(fast->Collect(start + TimeSpan::FromDays(2'000'000))), "stamina 2147483645|");
}

// The old rate and amount apply to the part of the interval before the change.
TEST_F(LootProviderTest, ModifiersApplyToTheRestOfTheCurrentInterval) {
    const struct {
        Target target;
        Op op;
        double value, changedAt;
        const char *before, *after; // loot collected at `changedAt` and at `next`
        double next;                // end of the changed interval
    } cases[] = {
        {Target::Rate, Op::Multiply, 1, 5, "", "stamina 2.5|", 15}, // doubles the interval
        {Target::Rate, Op::Multiply, -0.5, 2.5, "", "stamina 2.5|", 6.25},
        {Target::Amount, Op::Multiply, 1, 5, "", "stamina 3.75|", 10},
        {Target::Amount, Op::Add, 5, 15, "stamina 2.5|", "stamina 5|", 20},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.value);
        const auto fine = Make("fine");
        const auto modifier = New<LootModifier>(each.target, each.op, FixedPointNumber(each.value));
        fine->AddModifier(At(each.changedAt), modifier);
        EXPECT_EQ(Text(fine->Collect(At(each.changedAt))), each.before);
        EXPECT_EQ(fine->NextUpdate(), At(each.next));
        EXPECT_EQ(Text(fine->Collect(At(each.next) - TimeSpan{1})), "");
        EXPECT_EQ(Text(fine->Collect(At(each.next))), each.after);
        fine->RemoveModifier(fine->LastUpdate(), modifier);
        EXPECT_EQ(fine->NextUpdate(), At(each.next + 10));
    }
}

TEST_F(LootProviderTest, LateCollectionAppliesModifiersAtTheirTimes) {
    const auto fine = Make("fine");
    const auto faster = New<LootModifier>(Target::Rate, Op::Multiply, -FixedPointNumber::OneHalf);
    const auto never = New<LootModifier>(Target::Amount, Op::Add, FixedPointNumber(100));
    fine->AddModifier(At(2.5), faster);
    fine->AddModifier(At(2.5), never);
    fine->RemoveModifier(At(2.5), never);
    fine->RemoveModifier(At(60), faster);
    EXPECT_EQ(fine->NextUpdate(), At(10));
    EXPECT_EQ(Text(fine->Collect(At(10))), "stamina 2.5|");
    EXPECT_EQ(fine->NextUpdate(), At(11.25));
    EXPECT_EQ(fine->GetCurrentLootRate().at(0).Interval, TimeSpan::FromMinutes(5));
    EXPECT_EQ(fine->PreviewLootRate(At(70), {}, {}).at(0).Interval, TimeSpan::FromMinutes(10));
    EXPECT_EQ(fine->PreviewLootRate(At(20), {faster, never}, {}).at(0).Interval, TimeSpan::FromMinutes(5));
    // Modifiers can't make an interval shorter than a second.
    for (int i = 0; i < 3; ++i) fine->AddModifier(fine->LastUpdate(), faster);
    EXPECT_EQ(fine->GetCurrentLootRate().at(0).Interval, TimeSpan::FromSeconds(1));
}

TEST_F(LootProviderTest, AggregateProviderCombinesItsProviders) {
    const auto all = sim->LootAccumulator()->AddChild(New<AggregateLootProvider>());
    EXPECT_EQ(all->NextUpdate(), DateTime::MaxValue);
    const auto twice = New<LootModifier>(Target::Amount, Op::Multiply, FixedPointNumber::One);
    all->AddModifier(start, twice);
    const auto fine = Make("fine"), gold = Make("gold");
    all->Add(start, fine);
    all->Add(start, gold);
    all->Add(start, gold);
    EXPECT_EQ(all->NextUpdate(), At(10));
    EXPECT_EQ(Text(all->Collect(At(25))), "stamina 10|gold 12|");
    EXPECT_EQ(all->LastUpdate(), At(25));
    EXPECT_EQ(all->Loot().size(), 2u);
    EXPECT_TRUE(all->Remove(At(25), fine));
    EXPECT_FALSE(all->Remove(At(25), fine));
    EXPECT_EQ(Text(fine->Collect(At(30))), "stamina 3.75|"); // `all` doubled the loot for half the interval

    const LootRate five{{}, FixedPointNumber(5), TimeSpan::FromMinutes(2)},
        three{{}, FixedPointNumber(3), TimeSpan::FromMinutes(3)};
    EXPECT_EQ(five.Combine(three).Amount, 21);
    EXPECT_EQ(five.Combine(three).Interval, TimeSpan::FromMinutes(6));
    const LootRate odd{{}, FixedPointNumber(1), TimeSpan{1'200'000'001}};
    EXPECT_EQ(five.Combine(odd).Interval, five.Interval);
}

// A player's simulation, run as on the client and the server. The server also calls Reload() before each batch of
// commands.
struct Host {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const Ref<ProtoDataRoot> root = Compile(cContent);
    const SharedSim shared{{clock, root}};

    Host() { shared.GameSystems->CreateNewGameState({.Seed = 5, .QzID = 5}); }
    Ref<MetaSimulation> Sim() const { return shared.MetaSim->Sim(); }
    int32_t Amount(int32_t id) const { return Sim()->Resources()->At(id)->Current(); }
    void Reload() const {
        const std::string state = shared.Store->RetrievePersistencyData();
        shared.Store->EjectPersistencyRecord();
        shared.Store->SetPersistencyData(state, true);
    }
    void Start() const {
        Reload();
        ASSERT_EQ(shared.GameSystems->Version(), VersioningResult::Completed);
        shared.GameSystems->StartSession({.QzID = 5});
    }
    void Wait(double minutes) {
        clock.Advance(TimeSpan::FromMinutes(minutes));
        shared.GameSystems->UpdateStableTimeTo(clock.UtcNow());
    }
};

struct LootAccumulatorTest : testing::Test, Host {};

TEST_F(LootAccumulatorTest, GrantsLootOnlyFromProvidersListedInContent) {
    Start();
    const auto chips = Sim()->Resources()->Chips()->Proto();
    EXPECT_EQ(Sim()->TimeTillNextResource(chips), TimeSpan::FromMinutes(10));
    EXPECT_EQ(Sim()->TimeTillResourceRefill(chips), TimeSpan::FromMinutes(5000));
    Wait(25);
    EXPECT_EQ(Amount(IDs::Resources::Chips), 4);
    Reload();
    Wait(5);
    EXPECT_EQ(Amount(IDs::Resources::Chips), 6);

    // A content patch also changes the current interval.
    const auto provider = root->GetByID<ProtoLootProvider>(ProtoIDGen::Of("loot_providers.chips"));
    for (const double minutes : {4, 10}) {
        provider->Interval = TimeSpan::FromMinutes(minutes);
        Sim()->Process([&] { PublishGlobal(Sim()->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
        EXPECT_EQ(Sim()->TimeTillNextResource(chips), provider->Interval);
    }

    // After five hours away, the player receives all accrued loot when the session starts.
    clock.Advance(TimeSpan::FromMinutes(300));
    Start();
    EXPECT_EQ(Amount(IDs::Resources::Chips), 66);
    EXPECT_EQ(Amount(IDs::Resources::Diamonds), 5);
    EXPECT_GE(Amount(IDs::Resources::Vouchers), 5);

    const auto misc = root->GetByID<ProtoMiscellaneous>(IDs::Misc);
    const auto listed = std::exchange(misc->MetaSim->LootProviders, {});
    Start();
    Wait(600);
    EXPECT_FALSE(Sim()->LootAccumulator()->Running());
    EXPECT_EQ(Amount(IDs::Resources::Chips), 66);
    EXPECT_EQ(Sim()->TimeTillResourceRefill(Sim()->Resources()->Chips()->Proto()), TimeSpan());
    misc->MetaSim->LootProviders = listed;
    Start();
    Wait(10);
    EXPECT_EQ(Amount(IDs::Resources::Chips), 68);
}

// The client keeps the player in memory, while the server reloads the player for each step.
TEST_F(LootAccumulatorTest, ClientAndServerReachTheSameState) {
    Host server;
    Start();
    server.Start();
    const auto faster = [](const Ref<MetaSimulation>& sim) {
        const auto provider = sim->LootAccumulator()->LootProvider();
        const auto modifier = New<LootModifier>(Target::Rate, Op::Multiply, FixedPointNumber(-0.3));
        sim->Process([&] { provider->AddModifier(sim->Now().ToDateTime(), modifier); });
    };
    for (const double minutes : {7.0, 65.0, 0.3, 240.0, 12.0}) {
        server.Reload();
        for (Host* host : {static_cast<Host*>(this), &server}) {
            host->Wait(minutes);
            faster(host->Sim());
        }
        EXPECT_EQ(Sim()->GetStateHash(), server.Sim()->GetStateHash());
        EXPECT_EQ(shared.Store->RetrievePersistencyData(), server.shared.Store->RetrievePersistencyData());
    }
    EXPECT_GT(Amount(IDs::Resources::Vouchers), 5);
}

struct LoggingHandler final : MetaSimObject, ILootHandler {
    LoggingHandler(bool isForType, std::string& log) : isForType(isForType), log(log) {}
    bool CanHandleType(LootType type) const override { return isForType && type == LootType::Resource; }
    bool CanHandleLoot(const LootKey& key) const override {
        return !isForType && key.Proto.ProtoID() == IDs::Resources::Chips;
    }
    bool HandleLoot(const GeneratedLoot& loot) override {
        log += Format("{0}{1} {2}|", isForType ? "type:" : "key:", loot.Proto->ProtoName(), loot.Amount);
        return true;
    }
    bool isForType;
    std::string& log;
};

TEST_F(LootAccumulatorTest, HandlersForAKeyPrecedeHandlersForAType) {
    Start();
    std::string log;
    const auto accumulator = Sim()->LootAccumulator();
    const auto named = New<LoggingHandler>(false, log), typed = New<LoggingHandler>(true, log);
    EXPECT_TRUE(accumulator->AddHandler(named));
    EXPECT_TRUE(accumulator->AddHandler(typed));
    EXPECT_FALSE(accumulator->AddHandler(typed));
    EXPECT_FALSE(accumulator->AddHandler(nullptr));
    Wait(20);
    EXPECT_EQ(log, "key:stamina 4|");
    accumulator->RemoveHandler(named);
    Wait(10);
    EXPECT_EQ(log, "key:stamina 4|type:stamina 2|");
    accumulator->RemoveHandler(typed);
    Wait(10);
    EXPECT_EQ(Amount(IDs::Resources::Chips), 2);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
