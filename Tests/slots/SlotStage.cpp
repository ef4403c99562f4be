#include "slots/SlotStage.h"

#include "core/config/Json.h"
#include "engine/assets/Assets.h"
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Types.h"
#include "runtime/io/Files.h"
#include "slots/SlotTypes.h"

namespace ZodaDerira2::Testing {

Routine TestHost::PerformRequest(RequestData request, TextCallback success, TextCallback failure) {
    const auto self = RefTo(this);
    Requests.push_back(request);
    co_await TimeSpan::FromSeconds(Delay);
    for (const auto& [name, reply] : Replies)
        if (request.BasePath.ends_with(name)) co_return success(reply);
    failure("the test has no reply to " + request.BasePath);
}

static Routine RunInNextFrame(std::function<void()> action) {
    co_await NextFrame();
    action();
}

RoutineId TestHost::GetAssetFromBundle(const Type& type, std::string bundle, std::string path, AssetCallback success,
                                       TextCallback failure) {
    const std::string shipped = "Bundles/_zidor/" + bundle + "/" + path;
    const auto findIn = [&](const auto& files) -> Ref<Object> {
        const auto* found = files.Find(bundle + "/" + path);
        return found ? *found : nullptr;
    };
    Ref<Object> asset = &type == &TypeOf<Picture>() ? findIn(Pictures)
                        : &type == &TypeOf<Sound>() ? findIn(Sounds)
                        : &type == &TypeOf<Clip>()  ? findIn(Clips)
                                                    : findIn(Templates);
    if (!asset && &type == &TypeOf<SceneObject>() && _shipped.Has(shipped))
        asset = RefTo(const_cast<SceneObject*>(&_shipped.Get(shipped)));
    return _world.Routines.Start(RunInNextFrame([=] {
        if (asset)
            success(asset);
        else if (failure)
            failure("there is no such file");
    }));
}

RoutineId TestHost::GetStringFromFile(std::string bundle, std::string path, TextCallback success,
                                      TextCallback failure) {
    const std::string* given = Files.Find(bundle + "/" + path);
    const std::string shipped = InProject("Data/Bundles/_zidor/" + bundle + "/" + path);
    std::optional<std::string> text;
    if (given)
        text = *given;
    else if (std::filesystem::exists(shipped))
        text = ReadTextFile(shipped);
    return _world.Routines.Start(RunInNextFrame([=] {
        if (text)
            success(*text);
        else if (failure)
            failure("there is no such file");
    }));
}

bool TestHost::SpendCurrency(int64_t amount, bool) {
    if (Balance < amount) return false;
    Balance -= amount;
    return true;
}

static GameApi& AddApi(SceneObject& panel) {
    [[maybe_unused]] static const bool sIsRegistered =
        (RegisterUITypes(), Engine::RegisterAnimationTypes(), RegisterSlotTypes(), true);
    panel.Add<Canvas>()._ordersByDepth = true;
    return panel.Add<GameApi>();
}

namespace {

// Shows a SlotStage on a screen, and lets the test play on it.
class Viewer final : public VirtualPlayer {
public:
    explicit Viewer(SlotStage& stage)
        : _stage(stage), _files(InProject("Data")), _screen(New<Screen>(_files, Vec2{720, 1280})) {
        stage.world.Root().Add(_screen);
    }

private:
    SceneObject& Top() const override { return _stage.world.Root(); }
    Screen& CurrentScreen() const override { return *_screen; }
    void NextFrame() override {
        _stage.clock.Advance(TimeSpan::FromMilliseconds(10));
        _stage.world.Frame(&_screen->Input, &_screen->Output);
    }

    SlotStage& _stage;
    Assets _files;
    Ref<Screen> _screen;
};

} // namespace

VirtualPlayer& SlotStage::Player() {
    if (!_player) _player = std::make_unique<Viewer>(*this);
    return *_player;
}

void SlotStage::Play(double seconds) {
    if (_player)
        _player->Play(seconds);
    else
        TestWorld::Play(seconds);
}

Ref<SceneObject> SlotStage::ReadTemplate(const std::string& json) {
    const std::string name = "Test/" + std::to_string(++_readTemplates);
    Screens.Provide(name, [json] { return json; });
    return RefTo(const_cast<SceneObject*>(&Screens.Get(name)));
}

double SlotStage::Call(const std::string& line, double maxSeconds) {
    const auto sequence = New<Sequence>(Words{"wait " + line}, View().Strategies());
    const RoutineId running = Api.StartRoutine(sequence->Run(Game()));
    double seconds = 0;
    for (; world.Routines.IsRunning(running) && seconds < maxSeconds; seconds += 0.01) Play(0.01);
    return seconds;
}

SlotStage::SlotStage(const std::string& configuration, const std::function<void(SlotStage&)>& prepare)
    : Screens(InProject("Data/screens/")), Motions(InProject("Data/animations"), Screens.Fields),
      Host(New<TestHost>(world, Screens)), Api(AddApi(Add("Panel"))) {
    JsonValue document = JsonValue::Parse(configuration);
    if (document["GameData"].IsNull()) Json::SetValue(document, "GameData.ShouldCallState", false);
    Host->Files.Add("test/config/test.json", document.ToJson());
    const auto root = New<SceneObject>();
    root->Name = "GameRoot";
    root->Place.anchorMin = {0, 0}, root->Place.anchorMax = {1, 1}, root->Place.size = {};
    root->Add<GameViewController>();
    Host->Templates.Add("_common/zodaderira2/Prefabs/GameRoot", root);
    if (prepare) prepare(*this);
    Start();
}

RoutineId SlotStage::Start() {
    Api.Initialize();
    Game().Random = LCGRandom(1); // a fixed seed, so that every run renders the same pictures
    Game().Stored = New<Preferences>(Folder.path + "preferences.json", clock, world.MainThread);
    return world.Routines.Start(Api.StartGame("test", Host));
}

} // namespace ZodaDerira2::Testing
