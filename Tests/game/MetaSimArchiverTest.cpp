#include "game/MetaSimArchiver.h"

#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {

using namespace Serialization;

template<class Entry> static void MoveBefore(std::vector<Entry>& entries, int32_t from, int32_t to) {
    const auto begin = entries.begin();
    if (from < to)
        std::rotate(begin + from, begin + from + 1, begin + to);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
}

// Serializes the simulation with two members at the wrong positions, as some older builds did.
static std::vector<uint8_t> WriteDamaged(const Ref<MetaSimulation>& sim) {
    TypeVersionInfo& usual = *TypeRegistry::Get(TypeOf<MetaSimulation>()).current;
    TypeVersionInfo& damaged = TypeRegistry::AddVersion(*usual.record, usual.version);
    damaged.header = usual.header;
    damaged.members = usual.members;
    damaged.steps = usual.steps;
    for (const auto& [name, before] : {std::pair("TotalLPIntervalsGranted", "_version"),
                                       std::pair("LastLPIntervalGranted", "_lastStickerRequestTime")}) {
        const int32_t from = damaged.FindMember(name), to = damaged.FindMember(before);
        MoveBefore(damaged.members, from, to);
        MoveBefore(damaged.steps, from, to);
    }
    TypeRegistry::MakeCurrent(damaged);
    SerializationContext context;
    Writer writer(context);
    writer.Serialize(sim);
    TypeRegistry::MakeCurrent(usual);
    return writer.ToArray();
}

TEST(MetaSimArchiver, ReadsStatesWithMembersInOtherPlaces) {
    TypeRegistry::Clear();
    TypeRegistry::Get(TypeOf<MetaSimulation>()).current->version = 7;
    TypeRegistry::UpdateHeaders();
    MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    sim->TotalLPIntervalsGranted = 5;
    sim->LastLPIntervalGranted = DateTime(700);
    sim->LastStickerRequestTime = DateTime(800);
    const std::vector<uint8_t> stored = WriteDamaged(sim);
    EXPECT_EQ(TypeRegistry::CurrentVersion(TypeOf<MetaSimulation>()).typeID, static_cast<int32_t>(0xE0AF8524));

    const MetaSimArchiver archiver(world.content, [&] { return world.builder->Create(); });
    const auto context = archiver.CreateContext(*world.store);
    Value recovered;
    Reader reader(*context, stored);
    ASSERT_TRUE(archiver.TryRecover(reader, recovered));
    const auto again = recovered.As<Ref<MetaSimulation>>();
    EXPECT_EQ(again->Version(), sim->Version());
    EXPECT_EQ(again->TotalLPIntervalsGranted, 5);
    EXPECT_EQ(again->LastLPIntervalGranted, DateTime(700));
    EXPECT_EQ(again->LastStickerRequestTime, DateTime(800));
    EXPECT_EQ(again->GetStateHash(), sim->GetStateHash());

    Writer other(*context);
    other.Serialize(sim->Player());
    Reader another(*context, other.ToArray());
    EXPECT_FALSE(archiver.TryRecover(another, recovered));
    TypeRegistry::Clear();
}

} // namespace Brackwen::Sim::MetaTest
