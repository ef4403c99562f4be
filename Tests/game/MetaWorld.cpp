#include "game/MetaWorld.h"

#include "content/compiler/ContentTypes.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "core/config/Json.h"
#include "expressions/ExpressionTypes.h"
#include "game/EventDomains.h"
#include "game/MetaTypes.h"
#include "game/clubs/ClubTypes.h"
#include "game/downloads/DCCTypes.h"
#include "game/leagues/LeagueViews.h"
#include "game/mail/MessageRepositories.h"
#include "game/messages/ServerMessages.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "runtime/types/Types.h"
#include "serialization/SerializationUtil.h"
#include "simulation/DeferredSimTypes.h"
#include "simulation/commands/TimeStampedSimCommand.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/time/ScaledTimeProviderArchiver.h"
#include "simulation/time/WallClockSimTimePolicy.h"

namespace Brackwen::Sim::MetaTest {

QZ_COMMAND(BuyTicketsCmd, "meta_sim_commands.buy_tickets", Count)
void BuyTicketsCmd::Apply(MetaSimulation& sim) const {
    if (Count == 13) throw InvalidOperationException("unlucky");
    sim.Resources()->At(IDs::Resources::Vouchers)->Credit(Count);
    sim.Resources()->Chips()->Credit(sim.Random()->Range(0, Count));
}
FetchRequests BuyTicketsCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    if (Count < 50 || Count > 60) return {};
    return {New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor)};
}

static constexpr std::string_view cContent = R"j({
    "resources": {
        "stamina": {"initial_stack_count": 500, "soft_limit": 400, "hard_limit": "1000 + Sim.TotalDaysPlayed"},
        "gold": {"initial_stack_count": 20, "soft_limit": "100 + Sim.Player.TotalStarLevel", "hard_limit": 200},
        "voucher": {"soft_limit": "Sim.Resources.Chips.Current", "hard_limit": 1000000}
    },
    "cheat_resources": {"rich": {"resource": "resources.gold", "quantity": 5}},
    "meta_sim_commands": {
        "buy_tickets": {
            "requirement": {"exp": "Command.Count > 0", "log": "no tickets", "user_error": "^How many?^"},
            "costs": [{"spendable": "Sim.Resources.Chips", "amount": "Command.Count * 2"},
                      {"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 1, "include_if": "Command.Count > 9"},
                      {"spendable": "Sim.Resources.Chips", "amount": 1}],
            "server_first": "Command.Count > 20"
        }
    }
})j";

static void RegisterAll() {
    [[maybe_unused]] static const bool sRegistered = [] {
        Express::RegisterExpressionTypes();
        RegisterDeferredSimTypes();
        Proto::RegisterContentTypes();
        DCC::Shared::RegisterDCCTypes();
        RegisterMetaTypes();
        SimCommandHandlers::Register({&TypeOf<BuyTicketsCmd>()});
        return true;
    }();
}

Ref<ProtoDataRoot> Compile(std::string_view json) {
    RegisterAll();
    const ProtoTypeRegistry types(Types::In("BrackwenSim"));
    ProtoRawData raw;
    AddSource("content", JsonValue::Parse(json).As<JsonObject>(), types, raw);
    return ProtoDataCompiler({}, types).Compile(raw);
}

Ref<ProtoDataRoot> CompileWithAllCommands(std::string_view json) {
    RegisterAll();
    JsonValue content = JsonValue::Parse(json);
    for (const auto& [path, handler] : SimCommandHandlers::All()) {
        const KeyPath key = KeyPath::FromDotted(path);
        if (Json::GetValue<JsonValue>(content, key).IsNull()) Json::SetValue(content, key, JsonObject());
    }
    return Compile(content.ToJson());
}

const Ref<ProtoDataRoot>& Content() {
    static const Ref<ProtoDataRoot> sContent = CompileWithAllCommands(cContent);
    return sContent;
}

MetaWorld::MetaWorld(Ref<IProtoResolver> content) : content(std::move(content)) {
    auto archivers = New<ArchiverRegistry>();
    archivers->Register<MetaSimulation>(New<MetaSimArchiver>(this->content, [this] {
        const auto quarantine = SimEventDomains::Meta()->StartQuarantinedSection();
        return builder->Create();
    }));
    archivers->Register<ScaledTimeProvider>(New<ScaledTimeProviderArchiver>(clock));
    archivers->Register<Value>(New<DefaultArchiver<Value>>());
    archivers->Register<LinkIdManager>(New<DefaultArchiver<LinkIdManager>>());
    Mail::RegisterMessageArchivers(*archivers, this->content);
    archivers->Register<ZidorSimDTO>(New<Vintrel::Sim::ZidorSim::ZidorSimDTOArchiver>(this->content));
    store = New<LazyPersistencyStore>(archivers);
    builder = New<MetaSimBuilder>(this->content, NewTimePolicy(), MetaSimulation::Host{store, nullptr});
    views = New<SharedValueViewResolver>(store);
    RegisterMessageViews(*views);
    RegisterClubViews(*views, this->content);
    RegisterLeagueViews(*views);
    SimCommandHandlers::Populate(*commands, *this->content, {player, views, store});
}

Ref<ISimTimePolicy> MetaWorld::NewTimePolicy() const {
    return New<WallClockSimTimePolicy>(New<SystemTimeProvider>(clock));
}

Ref<MetaSimulation> MetaWorld::NewPlayer(int64_t seed) const {
    const auto quarantine = SimEventDomains::Meta()->StartQuarantinedSection();
    return builder->CreateNew({.Seed = seed, .QzID = seed});
}

std::string Replay(std::string& state, const std::string& sentBatch, const Ref<IProtoResolver>& content) {
    const MetaWorld server(content);
    server.store->SetPersistencyData(state, true);
    const auto sim = server.store->Load<MetaSimulation>(MetaSimulation::PID());
    server.player->SetSim(sim);
    const auto cache = Serialization::TypeHandler::Cache::Global()->CreateCache();
    TryRegisterLoad(*cache, content);
    const auto batch = Serialization::SerializationUtil::DeserializeFromBase64<SimCommandBatch>(sentBatch, cache, true);
    for (const auto& stamped : batch.Commands) {
        sim->UpdateTo(stamped->Time());
        if (sim->GetStateHash() != stamped->StateHashBefore()) return "before " + TextOf(stamped);
        stamped->Command()->ResolveSimInstances(*sim);
        server.Handle(stamped->Command());
        if (sim->GetStateHash() != stamped->StateHashAfter()) return "after " + TextOf(stamped);
    }
    state = server.store->RetrievePersistencyData();
    return {};
}

} // namespace Brackwen::Sim::MetaTest
