#include "game/player/PortraitItems.h"

#include "game/MetaWorld.h"
#include "game/player/PlayerCommands.h"

namespace Brackwen::Sim::MetaTest {

TEST(PortraitItems, AreUniqueAndOrderedByAcquisition) {
    const Ref<ProtoDataRoot> content = Compile(R"({"portrait_options": {
        "a": {"friendly_name": "a", "icon": "a", "type": "Frame"}, "b": {"friendly_name": "b", "icon": "b", "type": "Badge"},
        "c": {"friendly_name": "c", "icon": "c", "type": "Badge"}, "d": {"friendly_name": "d", "icon": "d", "type": "Badge"}}})");
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    world.player->SetSim(sim);
    PortraitItemInventory& items = *sim->PortraitItems();
    const auto idOf = [](const char* name) { return ProtoIDGen::FromPath("portrait_options." + std::string(name)); };
    for (const char* name : {"a", "b", "c", "d", "c"})
        items.Add(New<PortraitItem>(content->CreateProtoRef<ProtoPortraitOption>(idOf(name)), items.Count()), true);
    const auto namesOf = [](const std::vector<Ref<PortraitItem>>& items) {
        std::string names;
        for (const Ref<PortraitItem>& item : items) names += item->ProtoRef->FriendlyName;
        return names;
    };
    using enum ePortraitOptionType;
    EXPECT_EQ(namesOf(items.GetByCategory(Badge)), "bcd");
    EXPECT_EQ(namesOf(items.RecentAcquired(2, Badge)), "dc");
    EXPECT_EQ(namesOf(items.RecentAcquired(5, Badge)), "dcb");

    world.Handle(New<SeenPortraitOptionUnlockCmd>(idOf("c")));
    EXPECT_TRUE(items.HasSeen(idOf("c")));
    EXPECT_EQ(items.UnseenPortraitItems(Badge), 2);
    world.Handle(New<SeenAllPortraitOptionsUnlockCmd>(Badge));
    EXPECT_EQ(items.UnseenPortraitItems(Badge), 0);
    EXPECT_EQ(items.UnseenPortraitItems(Frame), 1);
}

} // namespace Brackwen::Sim::MetaTest
