#include "game/SharedSim.h"

#include "game/MetaSimArchiver.h"
#include "game/clubbingo/ClubZidorTypes.h"
#include "game/clubs/ClubTypes.h"
#include "game/leagues/LeagueViews.h"
#include "game/liveevents/EventScheduleView.h"
#include "game/loyalty/CorvathViews.h"
#include "game/mail/MailGameSystem.h"
#include "game/mail/MessageRepositories.h"
#include "game/messages/ServerMessages.h"
#include "game/offers/OfferTypes.h"
#include "game/pass/PassTypes.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/store/StoreTypes.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/time/ScaledTimeProviderArchiver.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace Brackwen::Sim {

static Ref<OrderedCompositeSyncedGameSystem> InOrder(std::initializer_list<Ref<ISynchronizedGameSystem>> systems) {
    auto all = New<OrderedCompositeSyncedGameSystem>();
    for (const Ref<ISynchronizedGameSystem>& system : systems) all->AddSystem(system);
    return all;
}

SharedSim::SharedSim(const Host& host)
    : Archivers(New<ArchiverRegistry>()), Store(New<LazyPersistencyStore>(Archivers)),
      Commands(New<CommandHandlerRegistry>()), Time(New<StableTimeManager>(host.Environment, Store, host.Clock)),
      Scheduler(New<SchedulerGameSystem>(Store, Commands)),
      Builder(New<MetaSimBuilder>(host.Content, New<WallClockSimTimePolicy>(Time),
                                  MetaSimulation::Host{Store, host.Telemetry})),
      MetaSim(New<MetaSimGameSystem>(Store, Builder, host.Clock)),
      Systems(InOrder({Scheduler, MetaSim, New<Mail::MailGameSystem>(MetaSim)})),
      GameSystems(New<SynchronizedGameConstruct>(Time, Systems)), SharedViews(New<SharedValueViewResolver>(Store)),
      _round(host.Round) {
    Archivers->Register<ScaledTimeProvider>(New<ScaledTimeProviderArchiver>(host.Clock));
    // The builder refers to the store, and the store to the archiver. To avoid a reference cycle, the archiver accesses
    // the builder through `this` instead of a Ref.
    Archivers->Register<MetaSimulation>(New<MetaSimArchiver>(host.Content, [this] { return Builder->Create(); }));
    Archivers->Register<LinkIdManager>(New<DefaultArchiver<LinkIdManager>>());
    Archivers->Register<ZidorSimDTO>(New<Vintrel::Sim::ZidorSim::ZidorSimDTOArchiver>(host.Content));
    Archivers->Register<Value>(New<DefaultArchiver<Value>>()); // used by SessionData
    // Documents that the server only fetches for a single command. They are removed from stored states that contain
    // them.
    for (const SharedKey* fetched : {&MetaSharedKeys::ClubZidor, &MetaSharedKeys::TargetedOffers})
        Store->RegisterTemporaryID(fetched->PersistenceID());
    Mail::RegisterMessageArchivers(*Archivers, host.Content);
    RegisterMessageViews(*SharedViews);
    RegisterCorvathViews(*SharedViews);
    RegisterClubViews(*SharedViews, host.Content);
    RegisterClubZidorViews(*SharedViews);
    RegisterEventViews(*SharedViews);
    RegisterLeagueViews(*SharedViews);
    RegisterOfferViews(*SharedViews);
    RegisterPassViews(*SharedViews);
    RegisterStoreViews(*SharedViews);
    GameSystems->RegisterArchivers(*Archivers);
    GameSystems->AddTimeAwareSystem(Scheduler);
    UseCommandsOf(*host.Content);
}

void SharedSim::UseCommandsOf(IProtoResolver& content) {
    const auto player = New<SimulationProvider<MetaSimulation>>([system = MetaSim] { return system->Sim(); });
    SimCommandHandlers::Populate(*Commands, content, {player, SharedViews, Store, _round});
}

// The store refers to the loaded objects, the objects to Time, and Time to the store. Ejecting the objects breaks this
// reference cycle.
SharedSim::~SharedSim() { Store->EjectPersistencyRecord(); }

} // namespace Brackwen::Sim
