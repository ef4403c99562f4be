#include "engine/TestWorld.h"
#include "engine/scene/MethodCall.h"
#include "engine/space/CameraView.h"
#include "engine/space/Solid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Screen.h"
#include "screens/assets/helpers/DataComponent.h"
#include "screens/assets/helpers/Motions.h"
#include "screens/assets/helpers/QzCamera.h"
#include "screens/assets/helpers/SafeArea.h"
#include "screens/assets/helpers/SceneHelpers.h"
#include "screens/assets/helpers/TextureMotions.h"
#include "screens/assets/helpers/Timelines.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct HelpersTest : testing::Test, Engine::Testing::TestWorld {};

TEST_F(HelpersTest, SafeAreasFollowTheDeviceAndTheScreen) {
    Assets files("Data");
    const auto screen = New<Screen>(files, Vec2{1000, 2000});
    world.Root().Add(screen);
    SceneObject& root = Add("Root");
    auto& controller = root.Add<SafeAreaController>();
    SceneObject& buttons = Add("Buttons", &root);
    auto& safe = buttons.Add<SafeAreaRectTransform>();
    screen->SafeArea = {{0, 100}, {1000, 1700}};
    Frame();
    EXPECT_EQ(buttons.Place.anchorMin, (Vec2{0, 0.05f}));
    EXPECT_FLOAT_EQ(buttons.Place.anchorMax.y, 0.9f);
    safe.sides = static_cast<int32_t>(SafeAreaSides::Horizontal);
    Frame();
    EXPECT_EQ(buttons.Place.anchorMax, (Vec2{1, 1}));

    const auto profile = [](const char* name, std::vector<std::string> devices, float left) {
        return SafeAreaProfile{.name = name, .mDeviceModelNames = std::move(devices), .landscapeLeftBorder = {left}};
    };
    controller.profiles = {profile("all others", {}, 192), profile("tall", {"^Tall"}, 480),
                           profile("new", {"l 2"}, 960)};
    screen->SetSize({2000, 1000});
    const auto left = [&](const char* device) {
        controller.DetectProfile(device);
        return controller.Area(SafeAreaSides::All).min.x;
    };
    EXPECT_FLOAT_EQ(left("Tall 1"), 0.25f);
    EXPECT_FLOAT_EQ(left("Tall 2"), 0.5f);
    EXPECT_FLOAT_EQ(left("Small"), 0.1f);
    controller.SetOverrideSafeArea(controller.profiles[1], ScreenOrientation::Portrait);
    EXPECT_FLOAT_EQ(controller.Area(SafeAreaSides::All).min.x, 0);
    controller.RemoveOverride();
    EXPECT_FLOAT_EQ(controller.Area(SafeAreaSides::All).min.x, 0.1f);
    screen->Orientation = ScreenOrientation::LandscapeRight; // the notch is now on the right
    EXPECT_FLOAT_EQ(controller.Area(SafeAreaSides::All).min.x, 0);

    auto& preview = Add("Preview").Add<SafeAreaTestFrame>();
    preview.canvasScaler = &Add("Canvas").Add<Engine::Canvas>();
    preview.safeArea = &controller;
    preview.portraitFrame = &Add("Upright");
    preview.UpdateFrame(controller.profiles[0], ScreenOrientation::LandscapeLeft);
    EXPECT_EQ(preview.canvasScaler->_size, (Vec2{1920, 1080}));
    EXPECT_FALSE(preview.portraitFrame->IsActive());
    EXPECT_FLOAT_EQ(controller.Area(SafeAreaSides::All).min.x, 0.1f);
}

TEST_F(HelpersTest, SetDataStoresOneValueOfEachType) {
    SceneObject& card = Add("Card");
    EXPECT_EQ(GetData(card, 1), 1);
    SetData(card, 3);
    SetData(card, std::string("three"));
    SetData(card, 4);
    EXPECT_EQ(GetData(card, 1), 4);
    EXPECT_TRUE(ClearData<int>(card));
    EXPECT_FALSE(ClearData<int>(card));
    EXPECT_EQ(GetData<std::string>(card), "three");
}

TEST_F(HelpersTest, RockAndRotateEffectsTurnTheirObjects) {
    SceneObject& bell = Add("Bell");
    const auto rock = New<FX_Rock>();
    rock->RotationEnd = {0, 0, 10};
    rock->Loop = true;
    bell.Add(rock);
    EXPECT_FLOAT_EQ(bell.Place.turn.z, -10);
    Play(1);
    EXPECT_NEAR(bell.Place.turn.z, 10, 0.5);
    Play(1);
    EXPECT_NEAR(bell.Place.turn.z, -10, 0.5);
    rock->SetEnabled(false);
    EXPECT_EQ(bell.Place.turn.z, 0);
    bell.Add<FX_Rotate>().RotateSpeed = 90;
    Play(0.5);
    EXPECT_NEAR(bell.Place.turn.z, 45, 1);

    SceneObject& coin = Add("Coin");
    coin.Place.turn = {0, 0, 90}; // the coin's y axis points to the left
    coin.Add<FX_Rotate_3D>().RotateSpeed = {0, 1, 0};
    Play(120);
    const Matrix turned = Matrix::Turned(coin.Place.turn);
    EXPECT_NEAR(turned.y.x, -1, 1e-3f);
    EXPECT_NEAR(turned.x.z, -std::sin(2.0944f), 0.01f); // 2.0944 radians are 120 degrees
}

TEST_F(HelpersTest, ArrangeLayoutGroupPutsChildrenAtListedPositions) {
    SceneObject& group = Add("Group");
    auto& layout = group.Add<ArrangeLayoutGroup>();
    layout._arrangement = {{10, 20}, {-30, 5}};
    EXPECT_EQ(layout.Width().preferred, 40);
    EXPECT_EQ(layout.Height(0).preferred, 20);
    for (const char* name : {"a", "b", "c"}) Add(name, &group);
    layout.Arrange({});
    EXPECT_EQ(group.Children()[2]->Place.position, Vec2());
    layout._arrangeExtras = ArrangeLayoutGroup::ArrangeExtrasMode::RepeatArrangment;
    layout.Arrange({});
    EXPECT_EQ(group.Children()[2]->Place.position, (Vec2{10, 20}));
}

TEST_F(HelpersTest, RelativeSortingOrderIsAddedToTheCanvasAbove) {
    SceneObject& screen = Add("Screen");
    auto& canvas = screen.Add<Canvas>();
    canvas._overridesSorting = true;
    canvas._sortingOrder = 10;
    SceneObject& plain = Add("Plain", &screen);
    plain.Add<Canvas>(); // has no sorting order of its own
    SceneObject& star = Add("Star", &plain);
    auto& own = star.Add<Canvas>();
    const auto order = New<RelativeSortingOrder>();
    order->LayerOrderOffset = 2;
    star.Add(order);
    EXPECT_TRUE(own._overridesSorting);
    EXPECT_EQ(own._sortingOrder, 12);
    SceneObject& sparks = Add("Sparks", &star);
    sparks.Add<Engine::Particles>();
    sparks.Add<RelativeSortingOrder>();
    ASSERT_TRUE(sparks.Get<Canvas>());
    EXPECT_EQ(sparks.Get<Canvas>()->_sortingOrder, 11);
}

TEST_F(HelpersTest, SetupContainerShowsARowForEachItem) {
    const auto pattern = New<SceneObject>();
    pattern->Name = "Row";
    pattern->Add<Label>();
    SceneObject& list = Add("List");
    const auto fill = [&](const std::vector<std::string>& names) {
        SetupContainer<Label>(*pattern, list, names, [](Label& row, const std::string& name) { row._text = name; });
        std::vector<bool> shown;
        for (const auto& child : list.Children()) shown.push_back(child->IsActive());
        return shown;
    };
    EXPECT_THAT(fill({"Ann", "Bob"}), ElementsAre(true, true));
    EXPECT_THAT(fill({"Cat"}), ElementsAre(true, false));
    EXPECT_EQ(list.Children()[0]->Get<Label>()->_text, "Cat");
    EXPECT_EQ(FindNamedDescendant(world.Root(), "Row"), list.Children()[0].Get());
    SetLayer(list, 5, true);
    SetLayer(list, 32, true);
    EXPECT_EQ(list.Children()[1]->Layer, 5);
}

TEST_F(HelpersTest, PlayGroupMutesTheOtherGroups) {
    const auto timeline = New<Timeline>();
    timeline->Tracks = {
        {.name = "a", .isGroup = true}, {.name = "b", .isGroup = true}, {.name = "light", .isMuted = true}};
    auto& player = Add("Gifts").Add<TimelinePlayer>();
    player.SetAsset(timeline);
    PlayGroup(player, "b");
    std::vector<bool> muted;
    for (const TimelineTrack& track : timeline->Tracks) muted.push_back(track.isMuted);
    EXPECT_THAT(muted, ElementsAre(true, false, false));
}

TEST_F(HelpersTest, TexturesScrollAndFlipBooksPlay) {
    SceneObject& board = Add("Board");
    auto& solid = board.Add<Solid>();
    const Vec4& texture = solid._material._MainTex_ST;
    auto& flow = board.Add<FX_UV_Scroll>();
    flow.scrollSpeed = {0.5f, 0};
    Play(3);
    EXPECT_NEAR(texture.z, 0.5f, 0.02f);
    flow.SetEnabled(false);

    SceneObject& still = Add("Still");
    const Vec4& picture = still.Add<Solid>()._material._MainTex_ST;
    const auto waiting = New<AnimateFlipBook>();
    waiting->_playOnEnable = false;
    still.Add(waiting);
    EXPECT_EQ((Vec2{picture.x, picture.y}), (Vec2{0.5f, 0.5f}));
    waiting->_framesPerSecond = 0;
    EXPECT_TRUE(Engine::CallMethod(*waiting, "Play")); // templates call the function by its name
    Play(0.1);
    EXPECT_EQ((Vec2{picture.z, picture.w}), (Vec2{0, 0.5f}));

    const auto sheet = New<AnimateFlipBook>();
    sheet->_playOnce = sheet->_disableUponCompletion = true;
    board.Add(sheet);
    std::vector<Vec2> corners; // each frame's offset from the sheet's lower left corner
    while (solid.IsEnabled() && corners.size() < 10) {
        Play(0.05);
        corners.push_back({texture.z, texture.w});
        Play(0.05);
    }
    corners.resize(4);
    EXPECT_THAT(corners, ElementsAre(Vec2{0, 0.5f}, Vec2{0.5f, 0.5f}, Vec2{0, 0}, Vec2{0.5f, 0}));
    EXPECT_FALSE(solid.IsEnabled());

    const auto empty = New<AnimateFlipBook>();
    empty->_rows = 0;
    still.Add(empty);
    Play(0.1); // must not hang, although the sheet has no rows
}

TEST_F(HelpersTest, CamerasRenderAtTheConfiguredSize) {
    Assets files("Data");
    world.Root().Add(New<Screen>(files, Vec2{1920, 1080}));
    SceneObject& eye = Add("Eye");
    eye.Add<Camera>();
    auto& camera = eye.Add<QzCamera>();
    Frame();
    const Handle<SceneObject> shown = eye.Find("BlitCamera");
    EXPECT_EQ(shown->Get<CameraView>()->pixels, (Vec2{1920, 1080}));
    camera.Mode = QzCamera::RenderMode::Forward;
    camera.FrameBufferRenderRatio = 0.5f;
    camera.MaxRenderTargetWidth = 800;
    EXPECT_EQ(camera.RenderSize(), (Vec2{800, 540}));
    camera.FrameBufferRenderRatio = 0;
    EXPECT_EQ(camera.RenderSize(), (Vec2{1, 1}));
    camera.SetEnabled(false);
    Frame();
    EXPECT_FALSE(shown);
}

} // namespace
} // namespace Brackwen::Client
