#include "engine/testing/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"

using namespace Qz;
using namespace Qz::Engine;

namespace {

constexpr std::pair<const char*, const char*> cColors[] = {{"#ff6b6b", "#b9234a"},
                                                           {"#ffbe3d", "#d9700d"},
                                                           {"#4fdc7c", "#14803f"},
                                                           {"#4db8ff", "#1c5fc4"},
                                                           {"#c27bff", "#6d2bc4"}};

// A screen with a bingo card, called balls and a button. The constructor adds the numbers, as the game would do.
struct Room : Stage {
    explicit Room(Vec2 size = {720, 1280}) : Stage("Room", {.size = size, .screens = "Tests/engine/screens"}) {
        const int numbers[] = {6,  19, 35, 48, 70, 1,  26, 41, 54, 62, 3,  21, 0,
                               59, 75, 14, 30, 33, 51, 66, 8,  17, 44, 46, 68};
        for (const int number : numbers) {
            const Ref<SceneObject> space = Screens.Get("Space").Instantiate(&Find("Card/Spaces"));
            space->Name = std::to_string(number);
            space->Find("Number")->Get<Label>()->_text = number ? space->Name : "FREE";
            space->Get<Button>()->Clicked.Add({space, [](SceneObject& s) { s.Find("Daub")->SetActive(true); }});
        }
        for (const int number : {54, 3, 70, 26, 44, 12, 61, 33, 8}) {
            const Ref<SceneObject> ball = Screens.Get("Ball").Instantiate(&Find("Balls/Row"));
            const auto column = static_cast<size_t>(number - 1) / 15;
            ball->Find("Body")->Get<Image>()->_color = Color::FromHex(cColors[column].first);
            ball->Find("Body")->Get<Image>()->_bottom = Color::FromHex(cColors[column].second);
            ball->Find("Letter")->Get<Label>()->_text = std::string(1, "BINGO"[column]);
            ball->Find("Number")->Get<Label>()->_text = std::to_string(number);
        }
        Frame();
    }
};

} // namespace

TEST(Screens, BingoRoomMatchesItsPictureAfterTaps) {
    Room room;
    for (const char* space : {"0", "54", "3", "70", "26"}) room.Tap("Card/Spaces/" + std::string(space));
    room.Press("Balls/Row/Ball");
    room.Drag({-260, 0});
    room.Release();
    room.Play(1.5);
    room.Press("Buy");
    room.Play(0.3);
    EXPECT_TRUE(room.LooksLike("room"));

    // The comparison would notice a single wrong digit.
    const Bitmap seen = room.Picture();
    room.Get<Label>("Card/Spaces/75/Number")._text = "76";
    EXPECT_GT(Compare(seen, room.Picture()).most, 16);
}

// The card is in the 3D world, in front of another screen. Masks, text and taps must follow the camera's perspective.
TEST(Screens, CardInPerspectiveMatchesItsPicture) {
    Room room({640, 640});
    const Ref<SceneObject> behind = room.Screens.Get("Room").Instantiate(&room.Game.Root());
    for (const auto& child : behind->Children()) child->SetActive(child->Name == "Sky");
    for (const auto& child : room.Shown->Children()) child->SetActive(child->Name == "Card" || child->Name == "Balls");
    Canvas& canvas = room.Get<Canvas>("");
    canvas._isInWorld = true;
    canvas._sortingOrder = 1;
    Placement& place = room.Shown->Place;
    place.size = {720, 1280};
    place.scale = {0.9f, 0.9f};
    place.turn = {38, 0, -10};

    const Ref<SceneObject> viewer = New<SceneObject>();
    viewer->Place.position = {0, 30};
    viewer->Place.depth = -1320;
    viewer->Add(New<Camera>());
    viewer->Get<Camera>()->_fieldOfView = 42;
    viewer->SetParent(&room.Game.Root());
    for (const char* space : {"41", "26", "8", "75"}) room.Tap("Card/Spaces/" + std::string(space));
    EXPECT_TRUE(room.Find("Card/Spaces/41/Daub").IsActive());
    room.Play(0.2);
    EXPECT_TRUE(room.LooksLike("table"));
}
