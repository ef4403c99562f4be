#include "screens/ui/scene/SceneComponents.h"
#include "client/fixtures/UIFixture.h"
#include "engine/audio/AudioEvents.h"
#include "engine/space/Solid.h"
#include "engine/ui/LineRendererPath.h"
#include "game/characters/ProtoCharacter.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/scene/UIObject3D.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct SceneComponentsTest : UIFixture {
    SceneObject& screen = Layer(UILayerId::HUDLayer);
    static Ref<SceneObject> MakeObject(const char* name, Vec2 size) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name, made->Place.size = size;
        return made;
    }
    Ref<Timeline> ReadTimeline(const char* timeline) {
        return Timeline::Read(JsonValue::Parse(timeline), stage.Screens.Fields);
    }
};

} // namespace

TEST_F(SceneComponentsTest, LinesCanBeEditedAndRevealedGradually) {
    const Ref<SceneObject> path = MakeObject("Way", {});
    auto& line = path->Add<LineRendererPath>();
    line.points = {{0, 0}, {2, 0}};
    line.AddPoint(0), line.AddPoint();
    EXPECT_THAT(line.points, ElementsAre(Vec3{0, 0}, Vec3{1, 0}, Vec3{2, 0}, Vec3{2.5f, 0}));
    line.RemovePoint(9), line.ShiftPoints(1);
    EXPECT_THAT(line.points, ElementsAre(Vec3{2, 0}, Vec3{0, 0}, Vec3{1, 0}));
    line.ShiftPoints(-4);
    EXPECT_THAT(line.points, ElementsAre(Vec3{0, 0}, Vec3{1, 0}, Vec3{2, 0}));
    EXPECT_EQ(line.TotalLength(), 2);

    const auto reveal = New<LineFillReveal>();
    reveal->lineRenderer = &line;
    path->SetParent(&screen);
    screen.Add(reveal);
    EXPECT_FALSE(path->IsActive());
    const Task<> revealed = reveal->RevealPath(1);
    stage.Play(0.5);
    EXPECT_NEAR(line.FillAmount, 0.5f, 0.02f);
    EXPECT_FALSE(revealed.HasEnded());
    stage.Play(0.52);
    EXPECT_TRUE(revealed.HasEnded());
    EXPECT_EQ(line.FillAmount, 1);
}

TEST_F(SceneComponentsTest, TimelinesReportPlaybackAndFollowTheGameTime) {
    struct ActionLog final : Object {
        void OnAction(const std::string& name, const Value& player) {
            names.push_back(name + (player.As<Ref<TimelinePlayer>>() ? "" : "?"));
        }
        Log names;
    };
    const auto actions = New<ActionLog>();
    for (const char* action : {"director_played", "director_stopped"})
        ui->UIActionRegistry->AddActionListener(action, WeakDelegate(actions, &ActionLog::OnAction));
    const Ref<SceneObject> object = MakeObject("Wave", {});
    object->SetActive(false);
    object->SetParent(&screen);
    auto& player = object->Add<TimelinePlayer>();
    player.SetAsset(ReadTimeline(R"({"length": 2, "tracks": []})"));
    player.PlaysWhenEnabled = true;
    object->Add<PlayableDirectorSync>(), object->Add<PlayableDirectorReporter>();
    stage.Play(3 - stage.Game.GameTime.Elapsed().TotalSeconds());
    object->SetActive(true);
    EXPECT_NEAR(player.Time(), 1, 0.011f);
    stage.Play(1.1);
    EXPECT_THAT(actions->names, ElementsAre("director_played", "director_stopped"));
}

TEST_F(SceneComponentsTest, SolidObjectsCanBeScaledAndRotated) {
    const Ref<SceneObject> ball = MakeObject("Ball", {});
    ball->Add<Solid>()._mesh = "Ball";
    ball->Place.scale = {2, 1};
    const Ref<SceneObject> pattern = MakeObject("Trophy", {});
    ball->SetParent(pattern.Get());
    const auto add = [&](const char* name) -> auto& {
        const Ref<SceneObject> element = MakeObject(name, {400, 400});
        element->SetParent(&screen);
        return element->Add<UIObject3DRenderer_Template>();
    };
    auto &shown = add("One"), &other = add("Two");
    stage.Frame();
    shown.SetView({.TargetRotation = {-90, 450, 0}});
    EXPECT_EQ(shown.View().TargetRotation, (Vec3{270, 90, 0}));
    shown.SetView({.AutoScale = true});
    shown.SetObjectTemplate(pattern);
    const Handle<SceneObject> first = shown.Target();
    EXPECT_EQ(first->Name, "Target - Trophy");
    EXPECT_EQ(first->Children()[0]->Layer, 12);
    // The ball is two units wide. AutoScale must fit it into the camera's view.
    EXPECT_NEAR(first->Parent()->Place.scale.x * 2, std::tan(17.5f * 0.0174533f) * 5.5f, 1e-3f);
    auto& dragRotate = shown.Owner().Add<UIObject3D_DragRotate>();
    PointerEvent drag{.delta = {10, 0}};
    dragRotate.OnDrag(drag);
    EXPECT_NEAR(shown.View().TargetRotation.y, 355, 0.01f);
    shown.SetObjectTemplate(pattern);
    EXPECT_EQ(shown.Target(), first.Get());

    other.SetObjectTemplate(pattern);
    const auto positionOf = [](const UIObject3DRenderer& each) { return each.Target()->WorldPosition().x; };
    EXPECT_EQ(positionOf(shown), 0);
    EXPECT_EQ(positionOf(other), 50);
    shown.SetEnabled(false);
    stage.Frame();
    EXPECT_FALSE(first);
    shown.SetEnabled(true);
    EXPECT_EQ(positionOf(shown), 100);

    const Ref<UIObject3D_AutoRotate> autoRotate = New<UIObject3D_AutoRotate>();
    autoRotate->RotateX = false, autoRotate->InvertY = true, autoRotate->RotateZSpeed = 90;
    other.Owner().Add(autoRotate);
    stage.Play(1);
    const Vec3 turned = other.View().TargetRotation;
    EXPECT_EQ(turned.x, 0);
    EXPECT_NEAR(turned.y, 315, 2);
    EXPECT_NEAR(turned.z, 90, 4);
}

// Shows two models: one is half dissolved, and the other has the tint of its UI element.
TEST_F(SceneComponentsTest, SolidObjectsDissolveAndAreTinted) {
    DissolveController* controller = nullptr;
    std::optional<Task<>> gone;
    for (const float x : {-180.0f, 180.0f}) {
        const Ref<SceneObject> element = MakeObject("Ada", {360, 600});
        element->Place.position.x = x;
        element->SetParent(&screen);
        auto& shown = element->Add<UIObject3DRenderer_Template>();
        shown.SetView({.TargetOffset = {0, -0.8f}, .AutoScale = true});
        shown.SetObjectTemplate(loader->Load(TypeOf<SceneObject>(), "Characters/Ada").As<SceneObject>());
        if (x > 0) {
            shown.ImageComponent()->_tintColor = {1, 0.2f, 0.1f, 0.4f};
            continue;
        }
        const auto fire = loader->Load(TypeOf<SceneObject>(), "FX/FX_Placeholder").As<SceneObject>();
        controller = fire->Instantiate(shown.Target())->Get<DissolveController>();
        gone = controller->Dissolve(*shown.Target(), 1.6f);
    }
    stage.Play(0.75);
    EXPECT_TRUE(stage.LooksLike("character-dissolves"));
    stage.Play(1);
    EXPECT_TRUE(gone->HasSucceeded());
    const auto& dress = controller->Owner().Parent()->Find("Dress")->Get<Solid>()->_material;
    EXPECT_EQ(dress._Dissolve, 1);
    controller->ResetDissolve();
    EXPECT_EQ(dress._Dissolve + dress._TintAmount, 0);
}

TEST_F(SceneComponentsTest, CharactersPlayTimelinesAndDissolve) {
    const auto ada = New<Sim::Proto::ProtoCharacter>();
    ada->ModelTemplate = "Characters/Ada", ada->TimelineLibraryName = "Characters/AdaLibrary";
    const auto shown = New<CharacterUX>(ada, loader, nullptr);
    const Task<> active = shown->ActivateAsync(&screen);
    for (const auto& load : std::exchange(loader->Waiting, {})) load();
    ASSERT_TRUE(active.HasSucceeded() && shown->Model());
    EXPECT_TRUE(shown->HasTimeline("UI_Idle"));
    const Task<> played = shown->PlayTimeline("UI_Idle", TimelineWrap::None);
    EXPECT_FALSE(played.HasEnded());
    const Task<> held = shown->PlayTimeline("UI_Idle", TimelineWrap::Hold);
    EXPECT_TRUE(played.HasSucceeded()) << "PlayTimeline() must end the previous timeline";
    EXPECT_TRUE(shown->PlayTimeline("UI_Idle", TimelineWrap::Loop).HasEnded());
    stage.Play(4.1);
    EXPECT_TRUE(held.HasSucceeded());

    const Handle<Solid> dress = shown->GetJoint("Dress")->Get<Solid>();
    shown->DamageFlash(); // tints the model
    const Task<> fallen = shown->DeathDissolve(1);
    shown->ResetDissolve();
    EXPECT_EQ(dress->_material._TintAmount, 0);

    const Task<> gone = shown->DeathDissolve(1), last = shown->PlayTimeline("UI_Idle", TimelineWrap::None);
    stage.Play(0.5);
    EXPECT_NEAR(dress->_material._Dissolve, 0.5f, 0.02f);
    shown->Shutdown(); // also completes the tasks `gone` and `last`
    stage.Frame();
    EXPECT_TRUE(gone.HasSucceeded() && last.HasSucceeded());
    EXPECT_FALSE(dress);
}

TEST_F(SceneComponentsTest, CharactersWaitForTheirSoundsButNotForLong) {
    const auto ada = New<Sim::Proto::ProtoCharacter>();
    ada->ModelTemplate = "Characters/Ada", ada->SoundBankNames = {"ada"};
    for (const bool loadsInTime : {true, false}) {
        const auto audio = New<QzAudioManager>(New<Engine::AudioEvents>(stage.Game.MainThread));
        const TaskCompletionSource<> fetched;
        audio->DownloadIfMissing = [fetched](const std::string&) { return fetched.GetTask(); };
        const auto shown = New<CharacterUX>(ada, loader, audio);
        const Task<> active = shown->ActivateAsync(&screen);
        for (const auto& load : std::exchange(loader->Waiting, {})) load();
        stage.Play(0.05);
        EXPECT_FALSE(active.HasEnded());
        if (loadsInTime) fetched.SetResult();
        stage.Play(loadsInTime ? 0.02 : 0.1);
        EXPECT_TRUE(active.HasSucceeded() && shown->Model()) << loadsInTime;
        shown->Shutdown();
    }
}

TEST_F(SceneComponentsTest, CharactersAppearOnceTheirAssetsHaveLoaded) {
    const auto load = [&](const char* path) { return loader->Load(TypeOf<SceneObject>(), path).As<SceneObject>(); };
    load("UI/Showcase")->Instantiate(&screen);
    screen.Find("Showcase/Trophy")->Get<UIObject3DRenderer_Template>()->SetObjectTemplate(load("World/Trophy"));
    auto& shown = *screen.Find("Showcase/Ada")->Get<UIObject3DRenderer_CharacterUX>();
    const auto ada = New<Sim::Proto::ProtoCharacter>();
    ada->ModelTemplate = "Characters/Ada", ada->TimelineLibraryName = "Characters/AdaLibrary";
    const auto hat = New<ProtoAttachment>();
    hat->Template = "Props/Hat", hat->ParentJoint = "head", hat->PositionOffset = {0, 0.5f, 0};
    ada->Attachments = {hat};
    shown.SetProtoCharacter(ada);
    const auto waiting = std::exchange(loader->Waiting, {});
    waiting[0]();
    EXPECT_FALSE(shown.IsCharacterUXReady());
    for (size_t i = 1; i < waiting.size(); ++i) waiting[i]();
    ASSERT_TRUE(shown.IsCharacterUXReady());
    stage.Play(0.9); // the character is waving now
    EXPECT_TRUE(stage.LooksLike("showcase"));

    const Handle<SceneObject> model = shown.Target();
    shown.SetProtoCharacter(nullptr);
    stage.Frame();
    EXPECT_FALSE(model);
    // If a character is cleared before its model has loaded, the model must never appear.
    shown.SetProtoCharacter(ada);
    shown.SetProtoCharacter(nullptr);
    for (const auto& late : std::exchange(loader->Waiting, {})) late();
    EXPECT_FALSE(shown.Target());
}

TEST_F(SceneComponentsTest, EnvironmentControlRestoresTheEnvironmentWhenDisabled) {
    stage.Device->Atmosphere._WorldFade = 0.25f;
    const Ref<SceneObject> object = MakeObject("Night", {});
    object->SetActive(false);
    object->SetParent(&screen);
    auto& night = object->Add<EnvironmentControl>();
    night.setWorldFade = true, night.worldFadeAmount = 0.5f;
    object->SetActive(true);
    EXPECT_EQ(stage.Device->Atmosphere._WorldFade, 0.5f);
    object->SetActive(false);
    EXPECT_EQ(stage.Device->Atmosphere._WorldFade, 0.25f);
}

} // namespace Brackwen::Client
