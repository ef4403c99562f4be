// Tests that players can continue after an update. The player is stored, and then loaded by a new process in which the
// types have changed.
#include "game/MetaWorld.h"
#include "game/loyalty/Loyalty.h"
#include "serialization/FreshProcess.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/RegisterTypes.h"

namespace Brackwen::Sim::MetaTest {

using namespace Serialization;

// Returns the type versions that this build records.
static VersionData RecordVersions() {
    Content();
    TypeRegistry::RegisterSerializedTypes(nullptr);
    return CollectVersions();
}

// Renames an integer member in the type's record, as if the update had renamed the member. This gives a new version to
// the type, and to all types that contain it.
static void RenameANumber(VersionData& recorded, const Type& type) {
    for (auto& [typeName, records] : recorded) {
        if (typeName != type.FullName()) continue;
        for (MemberRecord& member : records[0].members)
            if (member.typeVersion->name == "System.Int32") {
                member.name += "BeforeTheUpdate";
                return;
            }
    }
    ADD_FAILURE() << type.FullName() << " must have an integer member";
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
