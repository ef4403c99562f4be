#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "game/MetaWorld.h"
#include "game/commands/BrackwenSimCommandProcessingDetails.h"
#include "game/time/SyncServerFirstCmd.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {

using testing::ElementsAre;
using testing::HasSubstr;

struct SimCommandHandlerTest : testing::Test {
    MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ISimCommandHandler> handler = world.HandlerOf(*New<BuyTicketsCmd>());
    std::vector<std::string> events;
    Subscriber subscriber;

    SimCommandHandlerTest() {
        world.player->SetSim(sim);
        const auto& dispatcher = sim->EventDispatcher();
        subscriber.SubscribeGlobal(dispatcher, [this](const PayCostEvent& paid) {
            events.push_back("paid " + std::to_string(paid.Costs.size()));
        });
        subscriber.SubscribeGlobal(dispatcher,
                                   [this](const SimCommandCompleteEvent&) { events.push_back("complete"); });
        subscriber.SubscribeGlobal(dispatcher, [this](const ResetSourceSinkFieldEvent&) { events.push_back("reset"); });
        subscriber.SubscribeGlobal(dispatcher,
                                   [this](const Simulation::ProcessingCompleteEvent&) { events.push_back("end"); });
    }
    int32_t AmountOf(int32_t resource) const { return sim->Resources()->At(resource)->Current(); }
    std::string HandleAndGetLog(const Ref<ISimCommand>& command) const {
        const auto logger = New<Utils::BufferedChannelLogger>();
        const auto before = std::exchange(QzLogger::DefaultLogger, logger);
        world.Handle(command);
        QzLogger::DefaultLogger = before;
        return logger->GetFullLogText(10000);
    }
};

TEST_F(SimCommandHandlerTest, PaysTheSumOfEachCostAndPublishesEachStep) {
    const std::vector<SpendableAndAmount> costs = handler->GetCosts(*New<BuyTicketsCmd>(10));
    ASSERT_EQ(costs.size(), 2u);
    EXPECT_EQ(costs[0].Amount, 21); // chips, the sum of two costs
    EXPECT_EQ(costs[1].Amount, 1);

    world.Handle(New<BuyTicketsCmd>(10));
    EXPECT_EQ(AmountOf(IDs::Resources::Vouchers), 10);
    EXPECT_EQ(AmountOf(IDs::Resources::Diamonds), 19);
    EXPECT_GE(AmountOf(IDs::Resources::Chips), 479);
    EXPECT_THAT(events, ElementsAre("paid 2", "complete", "reset", "end"));
}

TEST_F(SimCommandHandlerTest, RefusesForbiddenAndUnaffordableCommands) {
    auto failed = New<DelegatedPreconditionHandler>();
    std::string message;
    int32_t missing = 0;
    failed->UserFacingFailure = [&](std::string_view, std::string_view text) { message = text; };
    failed->FailedCost = [&](const SpendableAndAmount& cost) { missing = cost.Amount; };
    EXPECT_FALSE(handler->CanExecuteCommand(*New<BuyTicketsCmd>(0), *failed));
    EXPECT_EQ(message, "How many?");
    EXPECT_FALSE(handler->CanExecuteCommand(*New<BuyTicketsCmd>(300), *failed));
    EXPECT_EQ(missing, 601);
    EXPECT_EQ(handler->GetFailedCosts(*New<BuyTicketsCmd>(300)).size(), 1u);
    EXPECT_TRUE(handler->CanExecuteCommand(*New<BuyTicketsCmd>(3), *failed));

    const int32_t before = sim->GetStateHash();
    EXPECT_THAT(HandleAndGetLog(New<BuyTicketsCmd>(0)),
                HasSubstr("Command requirements failed: Log: 'no tickets', User Msg: 'How many?'"));
    EXPECT_THAT(HandleAndGetLog(New<BuyTicketsCmd>(300)),
                HasSubstr("Command requirements failed: Failed Cost: '[resources.stamina]x500' (need 601)"));
    EXPECT_EQ(sim->GetStateHash(), before);
    EXPECT_THAT(events, ElementsAre("end", "end"));
}

TEST_F(SimCommandHandlerTest, KeepsChangesMadeBeforeAFailure) {
    EXPECT_THAT(HandleAndGetLog(New<BuyTicketsCmd>(13)), HasSubstr("Handle simcommand failed: "));
    EXPECT_EQ(AmountOf(IDs::Resources::Chips), 473);
    EXPECT_THAT(events, ElementsAre("paid 2", "end"));
    EXPECT_FALSE(sim->IsProcessing());
}

TEST_F(SimCommandHandlerTest, RunsOnTheServerFirstIfContentOrDocumentsRequireIt) {
    const auto isServerFirst = [&](int32_t count) {
        return handler->GetProcessingDetails(*New<BuyTicketsCmd>(count))->Synchronization() ==
               CommandSynchronization::RunBefore;
    };
    EXPECT_FALSE(isServerFirst(20));
    EXPECT_TRUE(isServerFirst(21));
    EXPECT_TRUE(isServerFirst(50));

    const Ref<BuyTicketsCmd> withDocuments = New<BuyTicketsCmd>(50), without = New<BuyTicketsCmd>(5);
    EXPECT_TRUE(handler->ValidateAdditionalData(*without, ""));
    EXPECT_FALSE(handler->ValidateAdditionalData(*withDocuments, ""));
    EXPECT_FALSE(handler->ValidateAdditionalData(*withDocuments, R"({"fetch": {"group": {"type": "guild"}}})"));
    const std::string key = std::to_string(MetaSharedKeys::ClubZidor.UniqueID());
    EXPECT_TRUE(
        handler->ValidateAdditionalData(*withDocuments, R"({"fetch": {"shared_values": {")" + key + R"(": "{}"}}})"));

    const auto sync = handler->GenerateSyncCommands(*without);
    ASSERT_EQ(sync.size(), 1u);
    world.Handle(sync[0]);
    EXPECT_EQ(sim->Random()->PeekCurrent(), sync[0].Cast<SyncServerFirstCmd>()->NewSeed);
}

TEST(SimCommandContent, NeedsAHandlerForEachEntryAndAnEntryForEachHandler) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"({"meta_sim_commands": {"dcc_sync": {}, "fly": {"costs": []}}})"));
    const std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_THAT(printed, HasSubstr("There is no backing sim command handler for sim command meta_sim_commands.fly"));
    EXPECT_THAT(printed,
                HasSubstr("There must be a ProtoSimCommand definition 'meta_sim_commands.buy_tickets' for proto "
                          "backed sim command handler 'BuyTicketsCmd'"));
}

} // namespace Brackwen::Sim::MetaTest
