#include "client/ui/scene/SceneComponents.h"
#include "client/ui/UIFixture.h"
#include "client/ui/scene/LineRendererPath.h"
#include "client/ui/scene/UIObject3D.h"
#include "engine/ui/Image.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct SceneComponentsTest : UIFixture {
    SceneObject& screen = Layer(UILayerId::HUDLayer);
    static Ref<SceneObject> Sized(const char* name, Vec2 size) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name, made->Place.size = size;
        return made;
    }
    Ref<Timeline> Read(const char* timeline) {
        return Timeline::Read(JsonValue::Parse(timeline), stage.Screens.Fields);
    }
};

} // namespace

TEST_F(SceneComponentsTest, ALineGrowsAlongItsPoints) {
    const Ref<SceneObject> way = Sized("Way", {});
    auto& line = way->Add<LineRendererPath>();
    line.points = {{0, 0}, {2, 0}};
    line.AddPoint(0), line.AddPoint();
    EXPECT_THAT(line.points, ElementsAre(Vec2{0, 0}, Vec2{1, 0}, Vec2{2, 0}, Vec2{2.5f, 0}));
    line.RemovePoint(9), line.ShiftPoints(1);
    EXPECT_THAT(line.points, ElementsAre(Vec2{2, 0}, Vec2{0, 0}, Vec2{1, 0}));
    line.ShiftPoints(-4);
    EXPECT_THAT(line.points, ElementsAre(Vec2{0, 0}, Vec2{1, 0}, Vec2{2, 0}));
    EXPECT_EQ(line.TotalLength(), 2);

    const auto reveal = New<LineFillReveal>();
    reveal->lineRenderer = &line;
    way->SetParent(&screen);
    screen.Add(reveal);
    EXPECT_FALSE(way->IsActive());
    const Task<> revealed = reveal->RevealPath(1);
    stage.Play(0.5);
    EXPECT_NEAR(line.FillAmount, 0.5f, 0.02f);
    EXPECT_FALSE(revealed.HasEnded());
    stage.Play(0.52);
    EXPECT_TRUE(revealed.HasEnded());
    EXPECT_EQ(line.FillAmount, 1);
}

TEST_F(SceneComponentsTest, TimelinesReportAndStayInStep) {
    struct Hearer final : Object {
        void Hear(const std::string& name, const Value& player) {
            heard.push_back(name + (player.As<Ref<TimelinePlayer>>() ? "" : "?"));
        }
        Log heard;
    };
    const auto hearer = New<Hearer>();
    for (const char* action : {"director_played", "director_stopped"})
        ui->UIActionRegistry->AddActionListener(action, WeakDelegate(hearer, &Hearer::Hear));
    const Ref<SceneObject> object = Sized("Wave", {});
    object->SetActive(false);
    object->SetParent(&screen);
    auto& player = object->Add<TimelinePlayer>();
    player.SetAsset(Read(R"({"length": 2, "tracks": []})"));
    player.PlaysWhenEnabled = true;
    object->Add<PlayableDirectorSync>(), object->Add<PlayableDirectorReporter>();
    stage.Play(3 - stage.Game.GameTime.Elapsed().TotalSeconds());
    object->SetActive(true);
    EXPECT_NEAR(player.Time(), 1, 0.011f);
    stage.Play(1.1);
    EXPECT_THAT(hearer->heard, ElementsAre("director_played", "director_stopped"));
}

TEST_F(SceneComponentsTest, AnObjectOfTheWorldTurnsOnTheScreen) {
    const Ref<SceneObject> trophy = Sized("Trophy", {2, 1});
    trophy->Add<Image>();
    const Ref<SceneObject> element = Sized("Element", {400, 400});
    auto& shown = element->Add<UIObject3DRenderer_Template>();
    auto& turns = element->Add<UIObject3D_DragRotate>();
    element->SetParent(&screen);
    stage.Frame();
    shown.SetView({.TargetRotation = {-90, 450, 0}, .AutoScale = true});
    EXPECT_EQ(shown.GetView().TargetRotation, (Vec3{270, 90, 0}));
    shown.SetTargetRotation({});
    shown.SetObjectTemplate(trophy);
    const Handle<SceneObject> first = shown.Target();
    EXPECT_EQ(first->Name, "Target - Trophy");
    // It takes 5.5 of the 7 units that are seen at its place.
    EXPECT_NEAR(first->Parent()->Place.scale.x * 2, 400 * 5.5f / 7, 0.1f);
    PointerEvent drag{.delta = {10, 0}};
    turns.OnDrag(drag);
    EXPECT_NEAR(shown.GetView().TargetRotation.y, 355, 0.01f);
    shown.SetObjectTemplate(trophy);
    EXPECT_EQ(shown.Target(), first.Get());
    shown.SetObjectTemplate(nullptr);
    stage.Frame();
    EXPECT_FALSE(first);
}

} // namespace Brackwen::Client
