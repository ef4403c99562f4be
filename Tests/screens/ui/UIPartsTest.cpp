// Tests small, independent parts of the user interface.
#include "client/fixtures/UIFixture.h"
#include "core/events/Publish.h"
#include "engine/audio/AudioEvents.h"
#include "engine/scene/MethodCall.h"
#include "engine/templates/TemplateCheck.h"
#include "game/EventDomains.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/TweenTransform.h"
#include "screens/ui/panels/PanelSoundPlayer.h"
#include "screens/ui/pools/ObjectPool.h"
#include "screens/ui/root/EventSystemManager.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct UIPartsTest : UIFixture {
    SceneObject& home = Layer(UILayerId::LocalPopupLayer);

    template<class T> Ref<T> Add(SceneObject& object, const std::function<void(T&)>& set = {}) {
        const Ref<T> made = New<T>();
        if (set) set(*made);
        object.Add(made);
        return made;
    }
    static Ref<SceneObject> MakeObject(const char* name) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        return made;
    }
};

} // namespace

TEST_F(UIPartsTest, AllScreenTemplatesAreValid) { EXPECT_THAT(CheckTemplates(stage.Screens), testing::IsEmpty()); }

TEST_F(UIPartsTest, PoolsReuseDespawnedObjects) {
    ObjectPool pool(home);
    const Ref<SceneObject> coin = MakeObject("Coin");
    pool.Preload(coin, 2);
    EXPECT_EQ(home.Children().size(), 1u) << "all unused objects must be children of one inactive object";
    SceneObject& second = pool.Spawn(coin, {5, 6, 7});
    EXPECT_EQ(second.Name, "Coin (2)");
    EXPECT_TRUE(second.IsActive());
    EXPECT_EQ(second.Place.depth, 7);
    pool.Despawn(second), pool.Despawn(second);
    EXPECT_FALSE(second.IsActive());
    EXPECT_EQ(&pool.Spawn(coin, {}), &second);
    stage.Game.DestroyNow(*home.Find("Spare/Coin (1)")); // as if its scene had been closed
    EXPECT_EQ(pool.Spawn(coin, {}).Name, "Coin (3)");

    const Ref<SceneObject> stranger = MakeObject("Stranger");
    stranger->SetParent(&home);
    pool.Despawn(*stranger);
    stage.Frame();
    EXPECT_TRUE(stranger->IsDestroyed());
}

TEST_F(UIPartsTest, ComponentPoolsGrowByTheirInitialSize) {
    const Ref<SceneObject> model = MakeObject("Layer");
    const auto layer = Add<UILayer>(*model);
    const Ref<SceneObject> spare = MakeObject("Spare");
    spare->SetActive(false);
    spare->SetParent(&home);
    ComponentObjectPool<UILayer> pool(*layer, *spare, 2);
    UILayer* first = pool.Fetch();
    pool.Fetch(), pool.Fetch();
    EXPECT_EQ(spare->Children().size(), 4u);
    first->Owner().SetActive(false);
    EXPECT_TRUE(pool.Release(*first));
    EXPECT_FALSE(pool.Release(*first));
    pool.Fetch();
    EXPECT_EQ(pool.Fetch(), first);
    EXPECT_TRUE(first->Owner().IsActiveSelf());
    pool.ReleaseAll();
    EXPECT_EQ(pool.ActiveCount(), 0u);
}

TEST_F(UIPartsTest, CachesRemoveTheirOldestEntry) {
    struct Entry final : Component {
        const std::string& GetStringId() const { return Owner().Name; }
    };
    Log expired;
    const auto fill = [&](NamedUIElementCache<Entry>& cache, std::initializer_list<const char*> names) {
        for (const char* name : names) {
            const Ref<SceneObject> object = MakeObject(name);
            object->SetParent(&home);
            cache.AddEntry(*Add<Entry>(*object));
        }
    };
    NamedUIElementCache<Entry> two(2), unlimited(0);
    two.EntryExpired = unlimited.EntryExpired = [&](Entry& entry) { expired.push_back(entry.GetStringId()); };
    fill(unlimited, {"a", "b", "c"});
    fill(two, {"a", "b", "c", "b"});
    EXPECT_THAT(expired, ElementsAre("a"));
    two.RemoveEntry("b");
    fill(two, {"d"});
    EXPECT_THAT(expired, ElementsAre("a"));
    EXPECT_TRUE(two.HasEntry("c"));
}

TEST_F(UIPartsTest, InputIsDisabledWhileAnySuppressorRemains) {
    const auto locks = Add<EventSystemManager>(home);
    const Ref<Object> a = MakeObject("a"), b = MakeObject("b");
    const auto isInputEnabled = [&] { return stage.Device->Input.IsEnabled(); };
    locks->AddEventSystemSuppressor(a), locks->AddEventSystemSuppressor(a), locks->AddEventSystemSuppressor(b);
    locks->RemoveEventSystemSuppressor(a);
    EXPECT_FALSE(isInputEnabled());
    locks->AddEventSuppressorOnNextFrame(a);
    locks->RemoveEventSuppressorOnNextFrame(b);
    stage.Frame();
    EXPECT_FALSE(isInputEnabled());
    locks->AddEventSuppressorOnNextFrame(b);
    locks->RemoveEventSuppressorOnNextFrame(b);
    locks->RemoveEventSuppressorOnNextFrame(a);
    EXPECT_FALSE(isInputEnabled());
    stage.Frame();
    EXPECT_TRUE(isInputEnabled());
}

TEST_F(UIPartsTest, PreviousMusicReturnsWhenAPanelIsHidden) {
    const auto audio = New<QzAudioManager>(New<AudioEvents>(stage.Game.MainThread));
    container->AddInstance(audio);
    audio->SetMusic("lobby");
    const auto player = Add<PanelSoundPlayer>(home, [](PanelSoundPlayer& p) {
        p.ChangeMusic = p.ChangeAmbience = true;
        p.Music = "slots";
    });
    EXPECT_EQ(audio->CurrentMusic() + " " + audio->CurrentAmbience(), "slots NoAmbience");
    player->SetEnabled(false);
    EXPECT_EQ(audio->CurrentMusic(), "lobby");
    // Templates call these methods by name.
    for (const char* call : {"PlayMyAudio", "ClearPreviousAudio", "RestorePrevious"})
        EXPECT_TRUE(Engine::CallMethod(*player, call));
    EXPECT_EQ(audio->CurrentMusic(), "music_silent");
    player->RestorePreviousOnHide = false;
    player->SetEnabled(true), player->SetEnabled(false);
    EXPECT_EQ(audio->CurrentMusic(), "slots");
}

TEST_F(UIPartsTest, TweenTransformMovesObjectsRelativeToTheirPosition) {
    home.Place.position = {10, 0};
    const auto bounce = Add<TweenTransform>(home, [](TweenTransform& t) {
        t._transitions = {{.Offset = {0, 20}, .Duration = 0.3f}, {.Duration = 0.3f}};
    });
    for (int i = 0; i < 3; ++i) {
        stage.Play(0.3);
        EXPECT_NEAR(home.Place.position.y, 20, 0.1);
        stage.Play(0.3);
        EXPECT_NEAR(home.Place.position.y, 0, 0.1);
    }
    stage.Play(0.2);
    bounce->SetEnabled(false);
    EXPECT_EQ(home.Place.position.x, 10);
    EXPECT_EQ(home.Place.position.y, 0);
    home.Place.position = {50, 0};
    bounce->SetEnabled(true);
    stage.Play(0.3);
    EXPECT_EQ(home.Place.position.x, 50) << "the movement must start from the object's new position";
}

TEST_F(UIPartsTest, FadeOutDoesNotRestartOnADarkScreen) {
    const auto& cover = stage.Get<CanvasGroup>("ScreenFade");
    ui->FadeOut(0);
    EXPECT_EQ(cover.Alpha, 1);
    ui->FadeOut(0.5f);
    EXPECT_EQ(cover.Alpha, 1);
    ui->FadeIn(0.5f);
    stage.Play(0.25);
    EXPECT_NEAR(cover.Alpha, 0.5f, 0.05f);
    stage.Play(0.26);
    EXPECT_FALSE(cover.Owner().IsActive());
}

TEST_F(UIPartsTest, ShortWaitsShowNoLoadingScreen) {
    const SceneObject& cover = stage.Find("LightLoadingScreen");
    ui->ShowLightLoadingScreen();
    stage.Play(1.9);
    ui->HideLightLoadingScreen();
    stage.Play(1);
    EXPECT_FALSE(cover.IsActive());
    ui->ShowLightLoadingScreen();
    stage.Play(2.5);
    EXPECT_TRUE(stage.LooksLike("loading"));
    ui->HideLightLoadingScreen();
    stage.Play(0.05);
    ui->ShowLightLoadingScreen(); // starts another short wait
    stage.Play(0.2);
    EXPECT_FALSE(cover.IsActive());
}

TEST_F(UIPartsTest, BackButtonIsIgnoredWhileARoundLoads) {
    const LogWatch log;
    ui->UIActionRegistry->TriggerAction("show_ball_loading", LoadingMessages::Waiting_For_Players);
    PressBack();
    EXPECT_EQ(log.Messages().size(), 1u);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), FailToStartZidor{});
    PressBack();
    EXPECT_TRUE(ui->StackPanelManager->HasAnyActivePanel());
}

} // namespace Brackwen::Client
