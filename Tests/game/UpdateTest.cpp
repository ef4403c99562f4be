// A player who was stored before an update plays on in a program that has never seen that data.
#include "game/MetaWorld.h"
#include "game/loyalty/Loyalty.h"
#include "serialization/FreshProcess.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/RegisterTypes.h"

namespace Brackwen::Sim::MetaTest {

using namespace Serialization;

// Returns the versions of all types, as this build records them.
static VersionData RecordVersions() {
    Content();
    TypeRegistry::RegisterSerializedTypes(nullptr);
    return CollectVersions();
}

// Renames an integer member in the record of the type, as if the member had had that name before the update. So the
// type gets a new version, and so do all types that contain it.
static void RenameANumber(VersionData& recorded, const Type& type) {
    for (auto& [typeName, records] : recorded) {
        if (typeName != type.FullName()) continue;
        for (MemberRecord& member : records[0].members)
            if (member.typeVersion->name == "System.Int32") {
                member.name += "BeforeTheUpdate";
                return;
            }
    }
    ADD_FAILURE() << type.FullName() << " has no number";
}

TEST(AfterAnUpdate, APlayerPlaysOn) {
    RecordVersions();
    MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    world.player->SetSim(sim);
    world.Handle(New<BuyTicketsCmd>(3));
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    const std::string state = world.store->RetrievePersistencyData();
    const std::string chips = TextOf(sim->Resources()->Chips()->Current());
    EXPECT_EQ(AskFreshProcess("AfterAnUpdate.DISABLED_PlaysOn", state), "version 2, had " + chips + ", plays on");
    TypeRegistry::Clear();
}

TEST(AfterAnUpdate, DISABLED_PlaysOn) {
    AnswerParent([](const std::string& state) {
        VersionData recorded = RecordVersions();
        for (const Type* type : {&TypeOf<MetaSimulation>(), &TypeOf<Player>(), &TypeOf<WyCorvathPersistence>()})
            RenameANumber(recorded, *type);
        const JsonObject metadata = ToDocument(recorded, VersionDataFormat::Verbose);
        TypeRegistry::RegisterSerializedTypes(&metadata);

        MetaWorld world;
        world.store->SetPersistencyData(state, false);
        const auto sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
        const auto chips = sim->Resources()->Chips()->Current();
        world.player->SetSim(sim);
        world.Handle(New<BuyTicketsCmd>(3));
        return "version " + std::to_string(TypeRegistry::CurrentVersion(TypeOf<MetaSimulation>()).version) + ", had " +
               TextOf(chips) + (sim->Resources()->Chips()->Current() < chips ? ", plays on" : ", stands still");
    });
}

} // namespace Brackwen::Sim::MetaTest
