// Unit tests for the components of the city's scenes, such as the map's camera, cars and clouds.
#include "client/fixtures/RoundFixture.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/space/Solid.h"
#include "engine/ui/Image.h"
#include "features/city/CarSpawner.h"
#include "features/city/Helicopter.h"
#include "features/city/SeasonalOverlay.h"
#include "features/city/WorldProps.h"
#include "features/city/WorldViewCameraNavigation.h"
#include "screens/characters/CharacterTint.h"
#include "screens/ui/scene/TimelineActions.h"

namespace Brackwen::Client {
namespace {

struct CityPropsTest : UIFixture {
    SceneObject& world = stage.Game.Root();

    static SceneObject& Add(const char* name, SceneObject& parent, Vec3 at = {}) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->Place.size = {};
        made->Place.position = {at.x, at.y}, made->Place.depth = at.z;
        made->SetParent(&parent);
        return *made;
    }
};

} // namespace

TEST_F(CityPropsTest, DraggingMovesTheMapWithinItsRegion) {
    SceneObject& eye = Add("Eye", world, {0, 10, 0});
    eye.Place.turn.x = 90; // looks straight down
    auto& camera = eye.Add<Camera>();
    camera._isOrthographic = true, camera._height = 10; // the view is 5.625 units wide
    const Ref<WorldViewCameraNavigation> added = New<WorldViewCameraNavigation>();
    added->SoftClampRect = {{-10, 0, -20}, {10, 0, 20}}, added->SpringClampRect = {{-12, 0, -22}, {12, 0, 22}};
    added->SpringRate = 0.3f;
    added->FOVMin = 8, added->FOVMax = 20, added->DoubleTapFOVMin = 8, added->DoubleTapFOVMax = 16;
    eye.Add(added);
    WorldViewCameraNavigation& map = *added;
    stage.Frame();

    const auto drag = [&](Vec2 from, Vec2 to) {
        const Finger finger{0, from};
        map.OnFingerDown(finger, {{finger}});
        map.OnFingersDrag({{finger}}, {{{0, to}}});
    };
    drag({360, 640}, {360, 768});
    EXPECT_NEAR(map.LookAtPos().z, -1, 1e-3f) << "the map moves by a tenth of the screen";
    map.OnFingerUp({0, {360, 768}}, {});
    stage.Play(0.5);
    EXPECT_LT(map.LookAtPos().z, -1.2f) << "the map keeps gliding after the finger is lifted";

    map.MoveCameraTo({9, 0, 0});
    EXPECT_NEAR(map.LookAtPos().x, 10 - 5.625f / 2, 1e-3f) << "the camera stays within the region";
    drag({360, 640}, {232, 640});
    EXPECT_GT(map.LookAtPos().x, 10 - 5.625f / 2 + 0.5f);
    map.OnFingerUp({0, {232, 640}}, {});
    stage.Play(0.35);
    EXPECT_NEAR(map.LookAtPos().x, 10 - 5.625f / 2, 1e-3f) << "the map springs back into the region";

    map.SpringToPosition({0, 0, 0}, 10, false, 0);
    EXPECT_TRUE(map.OnFingersDoubleTap({0, {360, 640}}));
    EXPECT_FALSE(map.OnFingersDoubleTap({0, {360, 640}})) << "a double tap is ignored while the camera is moving";
    stage.Play(0.55);
    EXPECT_NEAR(map.CameraSize(), 16, 1e-3f);
}

TEST_F(CityPropsTest, CarsAreReusedAtTheEndOfTheLane) {
    const Ref<SceneObject> taxi = New<SceneObject>(), bus = New<SceneObject>();
    taxi->Name = "Taxi", bus->Name = "Bus";
    SceneObject& lane = Add("Lane", world);
    const Ref<CarSpawner> cars = New<CarSpawner>();
    cars->_vehicleTemplates = {{taxi}, {bus}};
    cars->_preSpawnCount = 4, cars->_spawnDelayMin = cars->_spawnDelayMax = 0.5f;
    lane.Add(cars);
    stage.Frame();
    ASSERT_EQ(lane.Children().size(), 4u);
    for (size_t i = 1; i < 4; ++i) EXPECT_NE(lane.Children()[i]->Name, lane.Children()[i - 1]->Name);
    stage.Play(30);
    EXPECT_LE(lane.Children().size(), 8u) << "cars at the end of the lane are reused";
    for (const auto& car : lane.Children()) EXPECT_TRUE(!car->IsActive() || car->Place.position.x < 10);
}

TEST_F(CityPropsTest, CloudsDissipateUnlessShownAgain) {
    SceneObject& sky = Add("Sky", world);
    auto& clouds = sky.Add<CloudDissipator>();
    clouds.Dissipate(false);
    stage.Play(1);
    EXPECT_TRUE(sky.IsActive());
    clouds.Show();
    stage.Play(3);
    EXPECT_TRUE(sky.IsActive()) << "Show() cancels the dissipation";
    clouds.Dissipate(false);
    stage.Play(2.1);
    EXPECT_FALSE(sky.IsActive());
}

TEST_F(CityPropsTest, JumpToRepeatsAPartOfTheTimeline) {
    SceneObject& stageObject = Add("Dance", world);
    auto& player = stageObject.Add<TimelinePlayer>();
    stageObject.Add<TimelineActions>();
    auto& fade = stageObject.Add<ScreenFade>();
    player.SetAsset(Timeline::Read(JsonValue::Parse(R"({"length": 1, "tracks": [
        {"name": "Loop", "calls": [[0.6, "JumpTo", [0.2, 2]]],
         "fields": [{"target": ":ScreenFade", "field": "Fade", "keys": [[0, "#ff000080"], [1, "#ff000000"]]}]}]})"),
                                   stage.Screens.Fields));
    player.Play();
    stage.Play(0.8); // until the timeline has jumped back once
    player.Stop();
    for (int play = 0; play < 2; ++play) { // each play starts with a new count of repetitions
        player.Play();
        stage.Play(1.7);
        EXPECT_TRUE(player.IsPlaying()) << play;
        EXPECT_TRUE(world.Find("ScreenFadeCanvas"));
        stage.Play(0.2);
        EXPECT_FALSE(player.IsPlaying()) << play;
    }
    fade.Fade = {0, 0, 0, 0};
    stage.Frame();
    EXPECT_FALSE(world.Find("ScreenFadeCanvas"));
}

TEST_F(CityPropsTest, TintsOfACharacterAddUp) {
    SceneObject& model = Add("Ada", world);
    const auto& body = model.Add<Solid>();
    CharacterTint tint;
    tint.SetModel(&model);
    tint.Add({1, 0, 0}, 0.5f);
    const CharacterTint::Mod& white = tint.Add({1, 1, 1}, 0.25f);
    EXPECT_EQ(tint.MixColors(), std::pair(Color(0.75f, 0.25f, 0.25f, 0.75f), 0.5f));
    tint.Remove(white);
    tint.Flash({0, 1, 0}, 1, 0.4f);
    EXPECT_EQ(body._material._TintAmount, 1);
    tint.Flash({0, 0, 1}, 0.8f, 0.4f);
    stage.Play(0.45);
    EXPECT_EQ(body._material._TintAmount, 0.5f);
    EXPECT_EQ(body._material._TintColor, Color(0.5f, 0, 0, 0.5f));
}

TEST_F(FeatureFixture, AHelicopterIsOnScreenWhileAnyPartOfItIs) {
    const Ref<SceneObject> eye = New<SceneObject>(), picture = New<SceneObject>(), ball = New<SceneObject>();
    auto& camera = eye->Add<Camera>();
    camera._isOrthographic = true, camera._height = 12.8f; // shows a hundredth of the screen's pixels
    ball->Add<Solid>()._mesh = "Ball";
    ball->Place.depth = 5;
    picture->Place.size = {100, 100};
    picture->Add<Image>();
    eye->SetParent(&stage.Game.Root()), ball->SetParent(&stage.Game.Root());
    picture->SetParent(&Layer(UILayerId::HUDLayer));
    for (const auto& [body, unit] : {std::pair(ball, 0.01f), {picture, 1.f}}) {
        const auto& helicopter = body->Add<Helicopter>();
        for (const auto& [x, isSeen] : {std::pair(0, true), {390, true}, {430, false}, {-390, true}}) {
            body->Place.position.x = static_cast<float>(x) * unit;
            stage.Frame();
            EXPECT_EQ(helicopter.IsOnScreen(), isSeen) << x;
        }
    }
}

TEST_F(FeatureFixture, SeasonalOverlaysShowOnTheirDays) {
    std::string days;
    for (const int32_t day : {9, 10, 31, 32, 33}) {
        const DateTime noon = DateTime({2030, 12, 1, 12}, DateTimeKind::Utc) + TimeSpan::FromDays(day - 1);
        stage.Clock.Advance(noon - stage.Clock.UtcNow());
        const Ref<SceneObject> city = New<SceneObject>(), snow = New<SceneObject>();
        const auto overlay = New<SeasonalOverlay>();
        overlay->Shown = snow.Get(), overlay->From = "12-10", overlay->Until = "01-01";
        city->SetParent(&stage.Game.Root());
        snow->SetParent(city.Get());
        city->Add(overlay);
        days += snow->IsActiveSelf() ? "snow " : "dry ";
    }
    EXPECT_EQ(days, "dry snow snow snow dry ");
}

} // namespace Brackwen::Client
