#include "server/PlayerServices.h"

#include "game/EventDomains.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubs/ClubTypes.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/telemetry/TelemetryChain.h"
#include "serialization/SerializationUtil.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryReceivers.h"

#include <algorithm>

namespace Brackwen::Server {

// Returns a receiver that passes telemetry records on to ServerActionHandler (server/actions/TelemetryActions.cpp).
static Ref<TelemetryReceiver> CreatePublisher(const char* stream) {
    const auto receiver = New<DelegateTelemetryReceiver>();
    receiver->AddOnTelemetryEvent([stream](const Ref<TelemetryEvent>& record) {
        PublishGlobal(SimEventDomains::Meta(), PublishTelemetryEvent{stream, record});
    });
    return receiver;
}

// Returns whether the value is a number, a string, a list of strings, or a dictionary of these. The game doesn't report
// any other attributes of players.
static bool IsAttribute(const Value& value, bool mayBeDictionary = true) {
    if (mayBeDictionary && value.Is<Dictionary<std::string, Value>>())
        return std::ranges::all_of(value.As<Dictionary<std::string, Value>>(),
                                   [](const auto& named) { return IsAttribute(named.second, false); });
    return value.IsEmpty() || value.GetType().Kind() == TypeKind::Plain || value.Is<std::vector<std::string>>();
}

PlayerServices::PlayerServices(const IClock& clock, const Ref<GlobalContexts::Env>& environment,
                               const ContentVersions& versions)
    : Shared(
          {.Clock = clock,
           .Content = versions.Store,
           .Telemetry = MakeTelemetryChain(
               {.Store = [this] { return Shared.Store; },
                .Content = versions.Store,
                .IsServer = true,
                .Publisher = CreatePublisher("orvenna"),
                .Stats = CreatePublisher("qzstats"),
                .SegmentOf = [trackers = versions.Trackers](int32_t id) { return trackers->TryGetSegmentOwner(id); }}),
           .Environment = environment}),
      Diagnostics(New<DiagnosticGameSystem>(Shared.Store)),
      Messages(Serialization::TypeHandler::Cache::Global()->CreateCache()), _versions(versions.Store),
      _contentOfCommands(_versions->LoadedData()) {
    const auto telemetry = New<TelemetryGameSystem>(Shared.Store, Shared.MetaSim);
    for (const Ref<ISynchronizedGameSystem>& system :
         {Ref<ISynchronizedGameSystem>(Diagnostics), Ref<ISynchronizedGameSystem>(telemetry)}) {
        Shared.Systems->AddSystem(system);
        system->RegisterArchivers(*Shared.Archivers);
    }
    Shared.Systems->SetOrder(SystemOrdering::PreStartSession, {&TypeOf<TelemetryGameSystem>()});
    MetaSharedKeys::RegisterKeys(SharedKeys);
    RegisterClubOperations(*SharedOperations, clock);
    RegisterClubZidorOperation(*SharedOperations, clock);
    TryRegisterLoad(*Messages, _versions);
}

void PlayerServices::Use(const ContentVersion& version) {
    _versions->Use(version.StaticHash, version.DynamicHash);
    if (_contentOfCommands == _versions->LoadedData()) return;
    Shared.UseCommandsOf(*_versions);
    _contentOfCommands = _versions->LoadedData();
}

void PlayerServices::Open(std::string_view state) {
    Shared.Store->SetPersistencyData(state, false);
    Use(ReadContentVersion(*Shared.Store));
}

void PlayerServices::Reopen() { Open(Shared.Store->RetrievePersistencyData()); }

SimCommandBatch PlayerServices::ReadCommands(std::string_view base64) const {
    if (base64.empty()) throw ArgumentException("null or empty sim command data");
    Serialization::SerializationContext context(Messages);
    context.limitsReferences = true;
    context.maxRereadSize = 1 << 20; // a client may report the same long table for each step of an offer
    auto batch = Serialization::SerializationUtil::DeserializeFromBase64<SimCommandBatch>(base64, context);
    for (const Ref<TimeStampedSimCommand>& stamped : batch.Commands) {
        if (!stamped || !stamped->Command()) throw ArgumentException("A command of the batch is missing");
        // Converting any other value to text could take forever. For example, a list may contain the same list many
        // times.
        if (const auto attribute = stamped->Command().As<SendUserAttributeCmd>();
            attribute && !IsAttribute(attribute->Value))
            throw ArgumentException(
                "An attribute has to be a number, a string, a list of strings, or a dictionary of these");
    }
    return batch;
}

} // namespace Brackwen::Server
