#include "game/commands/SimCommandHandlerBackedByProto.h"

#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "game/BrackwenSimulation.h"
#include "game/MetaSimulation.h"
#include "game/commands/BrackwenSimCommandProcessingDetails.h"
#include "game/resources/Payments.h"
#include "game/shared/SharedValueViewResolver.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim {

QZ_RECORD(SimCommandCompleteEvent)
QZ_RECORD(ResetSourceSinkFieldEvent)

namespace {

// Collects the reasons why a command was refused, for the log.
struct DiagnosticHandler final : IFailedPreconditionHandler, IRequirementFailureHandler {
    IRequirementFailureHandler& RequirementFailureHandler() override { return *this; }
    void OnFailedCost(const SpendableAndAmount& cost) override {
        failedCost = Format("Failed Cost: '{0}' (need {1})", cost.Spendable, cost.Amount);
    }
    void OnLoggingFailure(LoggingLevel level, std::string_view message) override {
        logged = Format("Log: '{0}'", message);
        QzLogger::Log("DiagnosticHandler", level, "Sim command requirement failed: {0}", message);
    }
    void OnUserFacingFailure(const Text&, const Text& message) override {
        const std::string text = TextOf(message);
        userFacing =
            text.empty() && message ? Format("User Msg ID: {0}", message->ID()) : Format("User Msg: '{0}'", text);
    }
    void OnRequirementUIAction(std::string_view) override {}

    std::string ToString() const {
        std::string all;
        for (const std::string* part : {&failedCost, &logged, &userFacing}) {
            if (part->empty()) continue;
            if (!all.empty()) all += ", ";
            all += *part;
        }
        return all;
    }

    std::string failedCost, logged, userFacing;
};

} // namespace

SimCommandHandlerBackedByProto::SimCommandHandlerBackedByProto(const Type& commandType, SimGetter sim,
                                                               Ref<SharedValueViewResolver> sharedViews,
                                                               int32_t protoID)
    : _commandType(commandType), _sim(std::move(sim)), _sharedViews(std::move(sharedViews)), _protoID(protoID) {}

Ref<ProtoSimCommand> SimCommandHandlerBackedByProto::Rules() const {
    return Sim()->ProtoResolver()->GetByID<ProtoSimCommand>(_protoID);
}

const SimCommand& SimCommandHandlerBackedByProto::Typed(const ISimCommand& command) const {
    const Object& object = *ObjectOf(&command);
    if (&object.GetType() != &_commandType)
        throw InvalidCastException(
            Format("Expected a command of type '{0}', but got '{1}'", _commandType, object.GetType()));
    return static_cast<const SimCommand&>(object);
}

SharedViews SimCommandHandlerBackedByProto::FetchViews(const ISimCommand& command) const {
    SharedViews views;
    for (const Ref<FetchRequest>& request : MakeRequests(command)) {
        const ISharedKey& key = request->SharedKey();
        views.Add(&key, _sharedViews->ResolveView(key));
    }
    return views;
}

bool SimCommandHandlerBackedByProto::CanExecute(const SimCommand& command, const Ref<Object>& context,
                                                IFailedPreconditionHandler& failed,
                                                std::vector<SpendableAndAmount>& costs) const {
    const Ref<ProtoSimCommand> rules = Rules();
    if (!rules->CheckRequirements(context, failed) || !command.IsAllowed(*context, failed)) return false;
    costs = rules->GetCosts(context);
    return CanSpend(costs, failed);
}

bool SimCommandHandlerBackedByProto::CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) {
    std::vector<SpendableAndAmount> costs;
    return CanExecute(Typed(command), MakeContext(command), failed, costs);
}

std::vector<SpendableAndAmount> SimCommandHandlerBackedByProto::GetCosts(const ISimCommand& command) {
    return Rules()->GetCosts(MakeContext(command));
}

std::vector<SpendableAndAmount> SimCommandHandlerBackedByProto::GetFailedCosts(const ISimCommand& command) {
    std::vector<SpendableAndAmount> costs = GetCosts(command);
    std::erase_if(costs, [](const SpendableAndAmount& cost) { return cost.Spendable->CanSpend(cost.Amount); });
    return costs;
}

Ref<ICommandProcessingDetails> SimCommandHandlerBackedByProto::GetProcessingDetails(const ISimCommand& command) {
    if (FetchRequests requests = MakeRequests(command); !requests.empty())
        return New<BrackwenSimCommandProcessingDetails>(std::move(requests));
    const Ref<ProtoSimCommand> rules = Rules();
    return New<BrackwenSimCommandProcessingDetails>(rules->HasServerFirstCondition() &&
                                                    rules->IsServerFirst(Typed(command).MakeContext(Sim(), {})));
}

std::vector<Ref<ISimCommand>> SimCommandHandlerBackedByProto::GenerateSyncCommands(const ISimCommand& command) {
    return Typed(command).GenerateSyncCommands(Sim());
}

// The client sends its fetch requests along with the command. They must match the requests that the server would make.
bool SimCommandHandlerBackedByProto::ValidateAdditionalData(const ISimCommand& command,
                                                            std::string_view additionalDataJson) {
    const FetchRequests requests = MakeRequests(command);
    if (additionalDataJson.empty()) return requests.empty();
    const JsonValue data = JsonValue::Parse(additionalDataJson);
    const JsonObject* fetched = data["fetch"].TryAs<JsonObject>();
    return (fetched ? *fetched : JsonObject()) == FormatFetchRequestJson(requests);
}

void SimCommandHandlerBackedByProto::Handle(ISimCommand& command) {
    try {
        const auto sim = Sim().Cast<BrackwenSimulation>();
        sim->Process([&] { RunCommand(Typed(command), *sim); });
    } catch (...) {
        QzLogger::LogError("Error", "Handle simcommand failed: {0}", std::current_exception());
    }
}

void SimCommandHandlerBackedByProto::RunCommand(const SimCommand& command, BrackwenSimulation& sim) {
    const SharedViews fetched = FetchViews(command);
    const Ref<Object> context = command.MakeContext(RefTo(&sim), fetched);
    DiagnosticHandler failed;
    std::vector<SpendableAndAmount> costs;
    if (!CanExecute(command, context, failed, costs))
        throw InvalidOperationException(Format("Command requirements failed: {0}, Sim: {1}, Command: {2}",
                                               failed.ToString(), sim.ToString(), command.ToString()));
    sim.Publish(SimCommandStartEvent{Rules(), &command});
    command.BeforeCosts(*context);
    Pay(sim, costs);
    if (const auto aware = context.As<ICostAwareContext>()) aware->SetSpentCosts(costs);
    command.ApplyConsequences(*context);
    sim.Publish(SimCommandCompleteEvent());
    for (const auto& [key, view] : fetched) _sharedViews->TrySaveView(*key, view, PersistenceFlags::SessionData);
    command.AfterCommand(*context);
    sim.Publish(ResetSourceSinkFieldEvent());
}

} // namespace Brackwen::Sim
