#pragma once
// A round on the screen: the game's own scene, cards and dialogs, and fingers that tap them.
//
//     Enter();
//     Watch(10.5);                                            // seconds, in the frames of a phone
//     TapSpace(1, 54);
//     EXPECT_TRUE(stage.LooksLike("room-play"));
#include "client/features/RoundFixture.h"
#include "client/features/room/RoomScreenTypes.h"
#include "client/features/room/scene/ZidorRoomPresentation.h"
#include "client/features/room/scene/ZidorRoomScene.h"

namespace Brackwen::Client {

struct RoomStage : RoundFixture {
    RoomStage();

    void Enter(int32_t cards = 2, const std::string& roomName = "hall");
    void Watch(double seconds);
    void TapSpace(int32_t card, int32_t number);
    void LoadAll(); // what loads in the background
    // The messages that fly now, by the names of their templates.
    std::vector<std::string> Flying() const;

    bool loadsSlowly = false; // nothing arrives until LoadAll is called
    ZidorRoomScene* scene = nullptr;
};

} // namespace Brackwen::Client
