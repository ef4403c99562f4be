#pragma once
// While a call works on a player, the simulation requests things that the backend has to do. The handler collects these
// requests as records for the server's answer.
//
//     ServerActionHandler actions(*shared.Store, sharedOperations, environment);      // listens from now on
//     shared.GameSystems->StartSession(options);
//     answer.actions = actions.Gather();
//     answer.dependent_action = actions.DependentAction();
//
// Each kind of request is a row of a table: ServerActionRows.h.
#include "core/events/Subscriber.h"
#include "game/EnvConfig.h"
#include "game/shared/SharedOperations.h"
#include "server/ResultEnvelope.h"
#include "simulation/persistency/IPersistencyStore.h"

#include <map>

namespace Brackwen::Server {

class ServerActionHandler {
public:
    static constexpr std::string_view LogChannel = "DLLExports:ServerActionHandlers";

    // Listens to the dispatcher of player events that is active now. The store and the operations must outlive the
    // handler.
    ServerActionHandler(IPersistencyStore& store, const SharedOperationHandlerRegistry& operations,
                        EnvConfig environment);

    MetaSimulation& MetaSim() const; // the simulation of the call's player
    IPersistencyStore& Store() const noexcept { return _store; }
    const SharedOperationHandlerRegistry& Operations() const noexcept { return _operations; }
    const EnvConfig& Environment() const noexcept { return _environment; }

    // Adds a record to an action, which may have any number of them. The backend carries them out after the call.
    void Add(std::string_view action, JsonValue record);
    // Adds a part to an action whose parts the backend takes together, as one record.
    void AddToRecord(std::string_view action, JsonValue part);
    // Records of the telemetry go in one list, with the publisher's last.
    void AddStats(JsonValue record) { _stats.Add(std::move(record)); }
    void AddPublisherStats(JsonValue record) { _publisherStats.Add(std::move(record)); }
    // What others find when they look for the player, or for the club. Each is written once, at the end, in this order.
    enum class Sample { Profile, Club };
    using SampleWriter = std::function<JsonObject(const MetaSimulation& sim)>;
    void PublishSample(Sample sample, SampleWriter write) { _samples[sample] = std::move(write); }
    void Forget(std::string_view action) { _actions.Remove(action); }
    // Sets the action that must succeed for the player's new state to count. The answer has room for only one. An
    // earlier one mustn't get lost, so it becomes an action like the others, unless the new one replaces it, as a
    // second name does.
    void SetDependentAction(std::string_view name, JsonValue data);

    JsonObject Gather(); // lists of records by action
    const JsonValue& DependentAction() const noexcept { return _dependentAction; }

private:
    IPersistencyStore& _store;
    const SharedOperationHandlerRegistry& _operations;
    const EnvConfig _environment;
    JsonObject _actions;
    JsonArray _stats, _publisherStats;
    std::map<Sample, SampleWriter> _samples;
    JsonValue _dependentAction;
    Core::Subscriber _subscriber;
};

} // namespace Brackwen::Server
