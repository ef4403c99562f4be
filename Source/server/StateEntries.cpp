// Reads and changes players' stored states between their sessions.
#include "content/patches/InvalidDCCVersionException.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPPersistence.h"
#include "game/telemetry/PlayerFields.h"
#include "game/zidor/meta/ZidorGameSession.h"
#include "runtime/io/Files.h"
#include "runtime/text/Parse.h"
#include "server/ServerHost.h"

namespace Brackwen::Server {

std::string ServerHost::UtcNowTicks() {
    return Answer("", [&]() -> ResultEnvelope { return {.data = std::to_string(_clock.UtcNow().Ticks())}; });
}

void ServerHost::OpenStored(Text state) {
    Store().SetPersistencyData(state, false);
    if (!Store().Contains(MetaSimulation::PID())) return; // without a simulation, nothing in the state needs content
    ContentVersion version = ReadContentVersion(Store());
    const ProtoDataStore_Multi& known = *_versions->Store;
    if (!known.Has(version.StaticHash, version.DynamicHash) && !version.StaticHash.empty() &&
        version.StaticHash != _versions->StaticHash()) {
        version.StaticHash = _versions->StaticHash();
        if (!known.Has(version.StaticHash, version.DynamicHash)) version.DynamicHash.clear();
    }
    Player().Use(version);
}

void ServerHost::ReadSimAndTime() {
    {
        const auto step = _tracing.Measure("MetaSim.Deserialize");
        Sim();
    }
    const auto step = _tracing.Measure("ScaledTimeProvider.Deserialize");
    Player().Shared.Time->CoordinatedNow();
}

std::string ServerHost::Modify(Text endpoint, Text state, const std::function<void(MetaSimulation&)>& change) {
    return AnswerForPlayer(endpoint, [&]() -> ResultEnvelope {
        {
            const auto step = _tracing.Measure("MetaSimulation.Deserialize");
            OpenStored(state);
            Sim();
        }
        {
            const auto step = _tracing.Measure("MetaSimulation.Modify");
            change(Sim());
        }
        const auto step = _tracing.Measure("MetaSimulation.Serialize");
        return {.data = Store().RetrievePersistencyData()};
    });
}

std::string ServerHost::NoOp(Text state, Text) {
    return Modify("NoOp", state, [](MetaSimulation&) {});
}

std::string ServerHost::ReadState(Text state) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        Player().Use({_versions->StaticHash(), ""});
        Store().SetPersistencyDataAndCleanupRefs(state, false);
        Sim();
        return {};
    });
}

std::string ServerHost::SetQZID(Text state, Text qzid) {
    return Modify("SetQZID", state,
                  [&](MetaSimulation&) { GiveStateTo(Parse<int64_t>(qzid), [](MetaSimulation&) {}); });
}

std::string ServerHost::RunSimCommandsNoOp(Text state, Text commands, Text) {
    return Modify("RunSimCommandsNoOp", state, [&](MetaSimulation&) {
        const auto step = _tracing.Measure("Sim.DeserializeCommands");
        Player().ReadCommands(commands);
    });
}

std::string ServerHost::SerializationStressTest(Text state) {
    return AnswerForPlayer("SerializationStressTest", [&]() -> ResultEnvelope {
        {
            const auto step = _tracing.Measure("PersistencyStore.Load");
            OpenStored(state);
        }
        ReadSimAndTime();
        const SharedSim& shared = Player().Shared;
        shared.GameSystems->UpdateStableTimeTo(std::max(shared.Time->StableNow(), shared.Time->CoordinatedNow()));
        const auto step = _tracing.Measure("PersistencyStore.Serialize");
        return {.data = Store().RetrievePersistencyData()};
    });
}

std::string ServerHost::SerializationStressTestFromFile(Text path) {
    std::optional<std::string> state;
    const std::string failure = Answer("", [&]() -> ResultEnvelope {
        state = ReadTextFile(std::string(path));
        return {};
    });
    return state ? SerializationStressTest(*state) : failure;
}

std::string ServerHost::CleanGameState(Text state, Text qzid) {
    return Answer("CleanGameState", [&]() -> ResultEnvelope {
        RequireStarted();
        _tracing.QzID = qzid;
        const auto step = _tracing.Measure("total");
        return {.data = Store().CleanGameState(state)};
    });
}

ServerHost::Handover ServerHost::HandoverFrom(const MetaSimulation& former) {
    return [purchases = former.IAPPersistence(), rounds = former.Rounds()](MetaSimulation& sim) {
        sim.IAPPersistence()->TakeOverPurchasesOf(*purchases);
        sim.SetRounds(rounds);
    };
}

void ServerHost::GiveStateTo(int64_t qzid, const Handover& handOver) {
    MetaSimulation& sim = Sim();
    if (sim.Player()->QzID() != qzid) sim.Guild()->Initialize(); // clears the other player's club and its cup
    sim.Player()->SetQzID(qzid);
    sim.Guild()->ResetToUnknownClub();
    sim.SkipTickets(_clock.UtcNow());
    handOver(sim);
}

std::string ServerHost::DuplicateSimulation(Text source, Text current) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        OpenStored(current);
        const int64_t qzid = Sim().SharedExternalIDs().QzID;
        const Handover handOver = HandoverFrom(Sim());
        OpenStored(source);
        GiveStateTo(qzid, handOver);
        return {.data = Store().RetrievePersistencyData()};
    });
}

// Returns the failure and the state, so that the failure can be investigated.
static ResultEnvelope Unreadable(std::string_view state, const char* message) {
    return {.data = JsonObject{{"error", ResultEnvelope::Failed(std::current_exception()).error},
                               {"player_state", state},
                               {"message", message}}};
}

std::string ServerHost::GetConflictData(Text state) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        try {
            OpenStored(state);
            if (!Store().Contains(MetaSimulation::PID())) return {.data = JsonObject()};
            const MetaSimulation& sim = Sim();
            const auto amountOf = [&](int32_t resource) { return sim.Resources()->At(resource)->Current(); };
            namespace Resources = HardCodedProtoIDs::Resources;
            return {.data = JsonObject{{"qzid", sim.SharedExternalIDs().QzID},
                                       {"lastPlayed", TextOf(sim.LatestSessionDate)},
                                       {"chips", amountOf(Resources::Chips)},
                                       {"diamonds", amountOf(Resources::Diamonds)},
                                       {"lp", amountOf(Resources::LP)},
                                       {"xp", sim.Player()->XP()},
                                       {"level", sim.Player()->Level()}}};
        } catch (const DCC::Shared::InvalidDCCVersionException&) {
            throw;
        } catch (...) {
            return Unreadable(state, "Failed to deserialize conflicting Player data");
        }
    });
}

std::string ServerHost::GetSimStandardFields(Text state) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        try {
            Store().SetPersistencyData(state, false);
            if (!Store().Contains(MetaSimulation::PID())) return {.data = JsonObject()};
            // Uses the content without a patch. These fields don't depend on it, and the server may no longer have the
            // player's patch.
            Player().Use({_versions->StaticHash(), ""});
            JsonObject fields;
            PlayerFields::Summary(Sim(), _clock.UtcNow(), fields);
            return {.data = fields};
        } catch (...) {
            return Unreadable(state, "Failed to get Player standard data");
        }
    });
}

} // namespace Brackwen::Server
