#include "client/fixtures/RoomStage.h"
#include "core/events/Publish.h"
#include "features/room/single/SingleZidorCard.h"
#include "game/EventDomains.h"
#include "game/zidor/cards/SingleCardData.h"

namespace Brackwen::Client {
namespace {

struct SingleRoomTest : RoomStage {
    SingleRoomTest() { Environment()->Config.IsDebugEnv = true; }
    ~SingleRoomTest() { Environment()->Config.IsDebugEnv = false; }

    template<class T> std::vector<T*> OnCard(size_t card) const {
        return scene->Cards()[card]->Owner().GetAllBelow<T>();
    }
};

TEST_F(SingleRoomTest, PicturesFlyToTheirCounterAndLockTheCardOnce) {
    Enter(2, "kitchen");
    Watch(4);
    EXPECT_TRUE(stage.LooksLike("room-kitchen-waiting"));
    while (!scene->Cards()[0]->Owner().IsActive()) Watch(0.02);
    Watch(2.5);

    const auto pictures = OnCard<SingleRoomImageItem>(0);
    ASSERT_EQ(pictures.size(), 3u);
    const Vec2 cup = pictures[0]->Owner().Area.size, space = OnCard<ZidorSpace>(0)[0]->Owner().Area.size;
    EXPECT_NEAR(cup.x, space.x * 2, 1) << "the cup is two columns wide";
    EXPECT_NEAR(cup.y, space.y * 2, 1);

    const auto counter = OnCard<SingleRoomRequiredItem>(0).at(0)->DataContext();
    RecordActions(
        {"play_singleroom_card_progress_fly_animation", "single_room_zidor_vfx_start", "single_room_zidor_vfx_end"});
    Actions()->TriggerAction("DEBUG_cheat_zidor"); // daubs the spaces that cover the cups
    Watch(0.8);
    EXPECT_EQ(counter->AmountUI->Value(), "0") << "the cups are still flying to the counter";
    EXPECT_TRUE(OnCard<SingleRoomZidorVfxController>(0).empty());
    Watch(2);
    EXPECT_EQ(counter->AmountUI->Value(), "2");
    EXPECT_EQ(OnCard<SingleRoomZidorVfxController>(0).size(), 1u);
    Watch(4);
    EXPECT_TRUE(stage.LooksLike("room-kitchen"));
    EXPECT_EQ(OnCard<SingleRoomZidorVfxController>(0).size(), 1u);
    EXPECT_TRUE(OnCard<SingleRoomZidorVfxController>(1).empty()) << "the other card stays in play";
    const auto triggered = Take();
    EXPECT_EQ(std::ranges::count(triggered, "play_singleroom_card_progress_fly_animation"), 2);
    EXPECT_EQ(std::ranges::count(triggered, "single_room_zidor_vfx_start"), 1);
    EXPECT_EQ(triggered.back(), "single_room_zidor_vfx_end");

    // A clover calls a bingo on the other card. That card stays in play, and shows no effect that would delay the end
    // of the round.
    sim->Process([&] { sim->CallInstantZidor(1); });
    Watch(1);
    EXPECT_THAT(FlyingMessages(), testing::Contains("ZidorFlyoff"));
    EXPECT_EQ(room->SingleRoomZidor(), 0);

    // After a lost connection, the room's confirmation of the bingo may arrive after the effect has ended.
    Actions()->TriggerAction("single_room_zidor_vfx_end");
    Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent late;
    late.CardIndex = 0;
    PublishGlobal(Sim::SimEventDomains::ZidorSim(), late);
    Watch(1);
    EXPECT_EQ(room->SingleRoomZidor(), 0);
}

// The spoon isn't required for a bingo, so it has no counter.
TEST_F(SingleRoomTest, AnItemThatOnlyBringsLootFliesToTheTreasureBox) {
    dto.IsBonusRoundActive = true;
    Enter(1, "kitchen");
    Watch(10.5);
    RecordActions({"single_item_fly_to_brief_case_animation", "play_singleroom_card_progress_fly_animation"});
    Take();
    const Ref<ZidorCardData> card = sim->GetZidorCard(0);
    sim->Process([&] {
        for (const Ref<SpaceData>& space : card->Spaces())
            if (card->RoomSingleCardData()->ItemAt(space->Column(), space->Row()) == 3)
                sim->DaubSpace(0, space->Index(), true, {}, {});
    });
    Watch(2);
    EXPECT_THAT(Take(), testing::ElementsAre("single_item_fly_to_brief_case_animation"));
}

} // namespace
} // namespace Brackwen::Client
