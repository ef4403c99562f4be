#include "engine/testing/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Mask.h"

using namespace Qz;
using namespace Qz::Engine;

namespace {

struct Box {
    const char* name;
    Vec2 position = {}, size = {400, 200};
    float depth = 0;
    uint32_t color = 0; // 0: the box is invisible
};

SceneObject& Put(SceneObject& parent, const Box& box) {
    const Ref<SceneObject> made = New<SceneObject>();
    made->Name = box.name;
    made->Place.position = box.position, made->Place.size = box.size, made->Place.depth = box.depth;
    if (box.color) {
        char hex[8];
        std::snprintf(hex, sizeof hex, "#%06x", box.color);
        made->Add<Image>()._color = Color::FromHex(hex);
    }
    made->SetParent(&parent);
    return *made;
}

} // namespace

// The objects form a slot machine: two symbols in a window, a curtain in front of one of them, and a button on top.
TEST(DrawOrders, NearerObjectsAreDrawnAboveAndTakeTheTap) {
    constexpr uint32_t cWon = 0xff0000, cLost = 0x00ff00, cCurtain = 0x000080, cButton = 0xffffff, cBadge = 0xffff00;
    Stage stage("", {.size = {400, 200}});
    Canvas& canvas = Put(stage.Game.Root(), {"Canvas"}).Add<Canvas>();
    canvas._size = {400, 200};
    SceneObject& machine = Put(canvas.Owner(), {"Machine", {}, {400, 200}, 5000}); // its own depth doesn't matter
    machine.Add<Canvas>()._ordersByDepth = true;
    SceneObject& reels = Put(machine, {"Reels", {}, {400, 100}, 40});
    reels.Add<Mask>();
    Put(reels, {"Won", {-100, 0}, {100, 160}, 3, cWon});
    SceneObject& lost = Put(reels, {"Lost", {100, 0}, {100, 160}, 8, cLost});
    Put(lost, {"Badge", {}, {20, 20}, 900, cBadge}).Get<Image>()->_order = 1;
    Put(Put(machine, {"Panels"}), {"Curtain", {}, {400, 200}, 45, cCurtain});
    Put(machine, {"Button", {}, {40, 40}, -150, cButton});
    stage.Frame();

    const Bitmap seen = stage.Picture();
    const struct {
        int x, y; // from the lower left corner
        const char* name;
        uint32_t color;
    } cases[] = {{100, 100, "Won", cWon},
                 {100, 175, "Curtain", cCurtain}, // outside the symbols' window
                 {270, 100, "Curtain", cCurtain},
                 {300, 100, "Badge", cBadge},
                 {200, 100, "Button", cButton}};
    for (const auto& [x, y, name, color] : cases) {
        const SceneObject* hit = stage.Device->Input.FindAt({static_cast<float>(x), static_cast<float>(y)});
        EXPECT_EQ(hit ? hit->Name : "", name);
        const uint32_t pixel = seen.At(x, 199 - y); // red is the lowest byte
        EXPECT_EQ((pixel & 0xff) << 16 | (pixel & 0xff00) | (pixel >> 16 & 0xff), color) << name;
    }
}
