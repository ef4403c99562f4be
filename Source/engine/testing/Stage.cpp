#include "engine/testing/Stage.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Types.h"

#include <filesystem>

#if __has_feature(address_sanitizer)
// The graphics driver leaks a little when it is unloaded; by then nobody knows whose code it was.
extern "C" const char* __lsan_default_suppressions() { return "leak:<unknown module>\n"; }
#endif

namespace Qz::Engine {

// Programs run in the project's folder, or in one that they were built in.
static std::string InProject(const std::string& path) {
    std::filesystem::path folder = std::filesystem::current_path();
    while (!std::filesystem::exists(folder / "Data/fonts") && folder.has_relative_path()) folder = folder.parent_path();
    return folder / path;
}

Stage::Stage(const std::string& screen, const Settings& settings)
    : Files(InProject("Data")), Screens(InProject(settings.screens) + "/"), Game(Clock),
      Device(New<Screen>(Files, settings.size)) {
    static const bool isRegistered = (RegisterUITypes(), true);
    static_cast<void>(isRegistered);
    Game.Root().Add(Device);
    Shown = screen.empty() ? RefTo(&Game.Root()) : Screens.Get(screen).Instantiate(&Game.Root());
    Frame();
}

Stage::~Stage() {
    if (_window) _window->Use();
}

void Stage::Frame(double seconds) {
    Clock.Advance(TimeSpan::FromSeconds(seconds));
    Game.Frame(&Device->Input, &Device->Output);
}

void Stage::Play(double seconds) {
    for (double left = seconds; left > 1e-6; left -= 0.01) Frame(std::min(left, 0.01));
}

SceneObject& Stage::Find(const std::string& path) const {
    SceneObject* found = path.empty() ? Shown.Get() : Shown->Find(path);
    if (!found) throw KeyNotFoundException(Shown->Name + " has no " + path + ".");
    return *found;
}

void Stage::Press(const std::string& path, int32_t finger) {
    const SceneObject& object = Find(path);
    if (!object.IsActive()) throw InvalidOperationException(path + " can't be pressed: it isn't active.");
    Device->Output.LayOut(Game.Root()); // it may be new
    _fingers[finger] = LocalToScreen(object, object.Area.Center());
    if (!Rect{{}, Device->Size}.Contains(_fingers[finger]))
        throw InvalidOperationException(path + " can't be pressed: it lies outside the screen.");
    Device->Input.Press(finger, _fingers[finger]);
    Frame();
}

void Stage::Release(int32_t finger) {
    Device->Input.Release(finger, _fingers[finger]);
    Frame();
}

void Stage::Tap(const std::string& path) {
    Press(path);
    Release();
}

void Stage::Drag(Vec2 pixels, double seconds, int32_t finger) {
    const Vec2 start = _fingers[finger];
    for (double t = 0.01; t < seconds + 0.005; t += 0.01) {
        _fingers[finger] = start + pixels * static_cast<float>(std::min(1.0, t / seconds));
        Device->Input.Move(finger, _fingers[finger]);
        Frame();
    }
}

Bitmap Stage::Picture() {
    if (!_window) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        _window = std::make_unique<Window>("Stage", static_cast<int>(Device->Size.x), static_cast<int>(Device->Size.y));
        _batch = std::make_unique<Batch>();
    }
    _window->Clear();
    Device->Output.batch = _batch.get();
    Frame();
    Device->Output.batch = nullptr;
    return _window->Pixels();
}

bool Stage::LooksLike(const std::string& name) {
    return Engine::LooksLike(InProject("Tests/pictures/" + name + ".png"), Picture());
}

} // namespace Qz::Engine
