#pragma once
// Collects what a player's simulation requests from the backend during a server call. The requests become records in
// the server's answer.
//
//     ServerActionHandler actions(*shared.Store, sharedOperations, environment);      // starts listening
//     shared.GameSystems->StartSession(options);
//     answer.actions = actions.Gather();
//     answer.dependent_action = actions.DependentAction();
//
// Each kind of request is defined by a row in a table: see ServerActionRows.h.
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

    // Listens to the current dispatcher of player events. `store` and `operations` must outlive the handler.
    ServerActionHandler(IPersistencyStore& store, const SharedOperationHandlerRegistry& operations,
                        EnvConfig environment);

    MetaSimulation& MetaSim() const; // the simulation of the call's player
    IPersistencyStore& Store() const noexcept { return _store; }
    const SharedOperationHandlerRegistry& Operations() const noexcept { return _operations; }
    const EnvConfig& Environment() const noexcept { return _environment; }

    // Adds a record to an action. An action can have any number of records. The backend processes them after the call.
    void Add(std::string_view action, JsonValue record);
    // Adds a part to an action whose parts are all sent in a single record.
    void AddToRecord(std::string_view action, JsonValue part);
    // Telemetry records are sent as one list, with the publisher's records at the end.
    void AddStats(JsonValue record) { _stats.Add(std::move(record)); }
    void AddPublisherStats(JsonValue record) { _publisherStats.Add(std::move(record)); }
    // A sample is the data that other players find when they search for the player or the club. Gather() writes each
    // sample once, in the order of this enumeration.
    enum class Sample { Profile, Club };
    using SampleWriter = std::function<JsonObject(const MetaSimulation& sim)>;
    void PublishSample(Sample sample, SampleWriter write) { _samples[sample] = std::move(write); }
    void RemoveRecords(std::string_view action) { _actions.Remove(action); }
    // Sets the dependent action. The player's new state is only valid if this action succeeds. The answer can only
    // contain one dependent action. An earlier one becomes a normal action, unless the new one replaces it, as a second
    // "set_name" does.
    void SetDependentAction(std::string_view name, JsonValue data);

    JsonObject Gather(); // returns lists of records by action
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
