#pragma once
// While a call works on a player, his simulation asks for things that the backend has to do. The handler hears of them
// and writes them down as records, for the server's answer.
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

    // On the dispatcher of the player's events that is active now. The first two outlive the handler.
    ServerActionHandler(IPersistencyStore& store, const SharedOperationHandlerRegistry& operations,
                        EnvConfig environment);

    MetaSimulation& MetaSim() const; // of the call's player
    IPersistencyStore& Store() const noexcept { return _store; }
    const SharedOperationHandlerRegistry& Operations() const noexcept { return _operations; }
    const EnvConfig& Environment() const noexcept { return _environment; }

    // Any number of records of one action: the backend does them after the call.
    void Add(std::string_view action, JsonValue record);
    // The same for those that the backend takes together, as one record.
    void AddToRecord(std::string_view action, JsonValue part);
    // Records of the telemetry go in one list, with the publisher's last.
    void AddStats(JsonValue record) { _stats.Add(std::move(record)); }
    void AddPublisherStats(JsonValue record) { _publisherStats.Add(std::move(record)); }
    // What others find of the player, or of his club: written at the end, in this order, and once for each.
    enum class Sample { Profile, Club };
    using SampleWriter = std::function<JsonObject(const MetaSimulation& sim)>;
    void PublishSample(Sample sample, SampleWriter write) { _samples[sample] = std::move(write); }
    void Forget(std::string_view action) { _actions.Remove(action); }
    // What has to succeed for the player's new state to count. The answer has room for one. An earlier one becomes an
    // action like the others, since it mustn't get lost, unless the new one takes its place: a second name, for
    // example.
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
