#pragma once
// Plays a screen of the game without a display, on a clock of its own, as fast as the machine can.
//
//     Stage stage("Lobby");                           // a template below Data/screens
//     stage.Play(2.5);                                // seconds, in frames of 10 ms, not drawn
//     stage.Tap("Card/Spaces/Space3");                // where it is on the screen: what lies above it takes the tap
//     EXPECT_EQ(stage.Get<Label>("Title")._text, "Bingo!");
//     EXPECT_TRUE(stage.LooksLike("lobby-daubed"));   // as Tests/pictures/lobby-daubed.png: see Pictures.h
#include "engine/frame/World.h"
#include "engine/render/Window.h"
#include "engine/templates/Templates.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Screen.h"

namespace Qz::Engine {

struct StageSettings {
    Vec2 size{720, 1280};
    std::string screens = "Data/screens"; // from the project's folder
};

class Stage {
public:
    using Settings = StageSettings;
    explicit Stage(const std::string& screen = {}, const Settings& settings = {}); // none: an empty world
    ~Stage();

    ManualClock Clock;
    Assets Files;
    Templates Screens;
    World Game;
    Ref<Screen> Device;
    Ref<SceneObject> Shown; // the screen that was named, or the world's root

    void Play(double seconds);
    void Frame(double seconds = 0.01);

    // By path from the shown screen, "" for itself. What isn't there fails.
    SceneObject& Find(const std::string& path) const;
    template<class T> T& Get(const std::string& path) const {
        if (T* found = Find(path).Get<T>()) return *found;
        throw KeyNotFoundException(path + " has no " + std::string(TypeOf<T>().Name()) + ".");
    }

    void Tap(const std::string& path); // and plays until the tap is told
    void Press(const std::string& path, int32_t finger = 0);
    void Drag(Vec2 pixels, double seconds = 0.2, int32_t finger = 0); // the finger that presses
    void Release(int32_t finger = 0);

    Bitmap Picture(); // of one more frame
    bool LooksLike(const std::string& name);

private:
    Vec2 _fingers[10];
    std::unique_ptr<Window> _window; // opened for the first picture
    std::unique_ptr<Batch> _batch;
};

} // namespace Qz::Engine
