#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/CommandHandlerRegistry.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/commands/TimeStampedSimCommand.h"
#include "simulation/commands/TypedSimCommandHandler.h"

using namespace Qz;
using namespace Qz::DeferredSim;

namespace {

class RaiseCmd : public Object, public ISimCommand {
public:
    explicit RaiseCmd(int32_t by_ = 0) : by(by_) {}
    static void Describe(DescriptionOf<RaiseCmd>& type) {
        type.Implements<ISimCommand>().Mark(Serialization::SerializedType());
        type.Constructor<>();
        type.Field("by", &RaiseCmd::by).Mark(Serialization::SerializedField());
    }
    std::string ToString() const override { return Format("raise by {0}", by); }
    int32_t by;
};
class RaiseTwiceCmd : public RaiseCmd {};

template<class Base> class RaiseHandler : public Base {
public:
    Ref<Simulation> Sim() const override { return {}; }
    Ref<ICommandProcessingDetails> GetProcessingDetails(const RaiseCmd& command) override {
        return New<SimpleCommandProcessingDetails>(command.by > 9 ? CommandSynchronization::RunBefore
                                                                  : CommandSynchronization::RunAfter);
    }
    void Handle(RaiseCmd& command) override { level += command.by; }
    int32_t level = 0;
};
class PlainHandler : public RaiseHandler<TypedCommandHandler<RaiseCmd>> {};
class FullHandler : public RaiseHandler<TypedSimCommandHandler<RaiseCmd>> {
    bool CanExecuteCommand(const RaiseCmd& command, IFailedPreconditionHandler& failed) override {
        if (command.by > 0) return true;
        failed.RequirementFailureHandler().OnRequirementUIAction("shop");
        return false;
    }
};

} // namespace

TEST(CommandHandlers, AreFoundOnlyForTheExactCommandClass) {
    CommandHandlerRegistry registry;
    const auto handler = New<FullHandler>();
    registry.RegisterHandler(handler);
    try {
        registry.RegisterHandler(New<PlainHandler>());
        FAIL();
    } catch (const InvalidOperationException& failure) {
        EXPECT_EQ(failure.Message(), "ICommandHandler already exists in registry for command type '" +
                                         TypeOf<RaiseCmd>().FullName() + "'");
    }
    const Ref<RaiseCmd> command = New<RaiseCmd>(3), derived = New<RaiseTwiceCmd>();
    EXPECT_EQ(registry.TryGetHandler(*command), handler);
    EXPECT_FALSE(registry.TryGetHandler(*derived));

    registry.Clear();
    registry.RegisterHandler(New<PlainHandler>());
    EXPECT_TRUE(registry.TryGetHandler(*command));
    EXPECT_FALSE(registry.TryGetHandlerAs<ISimCommandHandler>(*command));
}

TEST(CommandHandlers, TypedHandlersAcceptOnlyTheirCommandClass) {
    const auto typed = New<FullHandler>();
    const Ref<ISimCommandHandler> handler = typed;
    const Ref<ISimCommand> command = New<RaiseCmd>(3), impossible = New<RaiseCmd>();
    handler->Handle(*command);
    EXPECT_EQ(typed->level, 3);
    EXPECT_EQ(handler->GetProcessingDetails(*command)->Synchronization(), CommandSynchronization::RunAfter);
    EXPECT_TRUE(handler->GetCosts(*command).empty() && handler->GenerateSyncCommands(*command).empty());
    EXPECT_TRUE(handler->ValidateAdditionalData(*command, "{}"));

    std::string action;
    const auto failed = New<DelegatedPreconditionHandler>();
    failed->RequirementUIAction = [&](std::string_view name) { action = name; };
    EXPECT_TRUE(handler->CanExecuteCommand(*command, *failed));
    EXPECT_FALSE(handler->CanExecuteCommand(*impossible, *failed));
    EXPECT_EQ(action, "shop");

    class OtherCmd : public Object, public ISimCommand {};
    EXPECT_THROW(handler->Handle(*New<OtherCmd>()), InvalidCastException);
}

TEST(SimCommandBatch, KeepsItsCommandsWhenSerialized) {
    const SimTime time = DateTime({2021, 3, 4}, DateTimeKind::Utc);
    const auto command = New<RaiseCmd>(3);
    const auto stamped = New<TimeStampedSimCommand>(time, command, -5, 7);
    const SimCommandBatch batch{DateTime({2021, 3, 5}, DateTimeKind::Utc), {stamped, stamped}, "session", 12};
    const auto received = Serialization::SerializationUtil::DeserializeFromBase64<SimCommandBatch>(
        Serialization::SerializationUtil::SerializeToBase64(batch), true);
    EXPECT_EQ(received.SequenceID, 12);
    EXPECT_EQ(received.SessionID, "session");
    EXPECT_EQ(received.ClientSendTimestamp, batch.ClientSendTimestamp);
    ASSERT_EQ(received.Commands.size(), 2);
    const TimeStampedSimCommand& first = *received.Commands[0];
    EXPECT_TRUE(first.Time() == time && first.StateHashBefore() == -5 && first.StateHashAfter() == 7);
    EXPECT_EQ(first.ToString(), "raise by 3 @ 03/04/2021 00:00:00 (637504128000000000)");

    // Two TimeStampedSimCommands are equal only if they refer to the same command object.
    EXPECT_TRUE(AreEqual(stamped, New<TimeStampedSimCommand>(time, command, 0, 0)));
    EXPECT_FALSE(AreEqual(stamped, received.Commands[0]));
}
