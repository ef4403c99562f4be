#include "engine/playing/VirtualPlayer.h"

#include "engine/frame/World.h"
#include "engine/ui/Canvas.h"

#if __has_feature(address_sanitizer)
// Keeps all libraries loaded. If a library such as the graphics driver were unloaded, the leak checker would report its
// remaining memory, and couldn't name the library.
extern "C" int dlclose(void*) { return 0; }

// Suppresses leaks outside of the game's code. libjack (sound) and libfontconfig store pointers where the leak checker
// doesn't look, and libdbus leaks some memory without a desktop session.
extern "C" const char* __lsan_default_suppressions() { return "leak:libjack\nleak:libfontconfig\nleak:libdbus\n"; }
#endif

namespace Qz::Engine {

VirtualPlayer::~VirtualPlayer() {
    if (_window) _window->MakeCurrent();
}

void VirtualPlayer::Frame(double seconds) {
    Clock.Advance(TimeSpan::FromSeconds(seconds));
    NextFrame();
}

void VirtualPlayer::Play(double seconds) {
    for (double left = seconds; left > 1e-6; left -= 0.01) Frame(std::min(left, 0.01));
}

// Returns a message that says which part of the path exists, and which objects are there.
static std::string DescribeMissingObject(const SceneObject& top, const std::string& path) {
    const std::string topName = top.Name.empty() ? "The world" : top.Name;
    const SceneObject* last = nullptr;
    std::string known = path;
    while (!last) {
        const size_t slash = known.rfind('/');
        known.erase(slash == known.npos ? 0 : slash);
        last = known.empty() ? &top : top.Find(known);
    }
    std::string names;
    for (const auto& child : last->Children()) names += (names.empty() ? "" : ", ") + child->Name;
    return topName + " has no " + path + ". " + (known.empty() ? topName : known) + " has " +
           (names.empty() ? "nothing" : names) + ".";
}

SceneObject& VirtualPlayer::Find(const std::string& path) const {
    SceneObject* found = path.empty() ? &Top() : Top().Find(path);
    if (!found) throw KeyNotFoundException(DescribeMissingObject(Top(), path));
    return *found;
}

void VirtualPlayer::Press(const std::string& path, int32_t finger) {
    const SceneObject& object = Find(path);
    if (!object.IsActive()) throw InvalidOperationException(path + " can't be pressed: it isn't active.");
    Screen& screen = CurrentScreen();
    screen.Output.LayOut(screen.GetWorld().Root()); // a new object may not have an area yet
    _fingers[finger] = LocalToScreen(object, object.Area.Center());
    if (!Rect{{}, screen.Size}.Contains(_fingers[finger]))
        throw InvalidOperationException(path + " can't be pressed: it is outside the screen.");
    screen.Input.Press(finger, _fingers[finger]);
    Frame();
}

void VirtualPlayer::Release(int32_t finger) {
    CurrentScreen().Input.Release(finger, _fingers[finger]);
    Frame();
}

void VirtualPlayer::Tap(const std::string& path) {
    Press(path);
    Release();
}

void VirtualPlayer::Drag(Vec2 pixels, double seconds, int32_t finger) {
    const Vec2 start = _fingers[finger];
    for (double t = 0.01; t < seconds + 0.005; t += 0.01) {
        _fingers[finger] = start + pixels * static_cast<float>(std::min(1.0, t / seconds));
        CurrentScreen().Input.Move(finger, _fingers[finger]);
        Frame();
    }
}

Bitmap VirtualPlayer::Picture() {
    if (!_window) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0); // otherwise, SDL would turn Ctrl+C into an event that nothing handles
        const Vec2 size = CurrentScreen().Size;
        _window = std::make_unique<Window>("Virtual", static_cast<int>(size.x), static_cast<int>(size.y));
        _batch = std::make_unique<Batch>();
    }
    _window->Clear();
    const Ref<Screen> screen = RefTo(&CurrentScreen());
    screen->Output.batch = _batch.get();
    Frame();
    screen->Output.batch = nullptr;
    return _window->Pixels();
}

} // namespace Qz::Engine
