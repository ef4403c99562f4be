#pragma once
// Plays a screen of the game in a test, without a display. See VirtualPlayer.h.
//
//     Stage stage("Lobby");                           // a template below Data/screens
//     stage.Play(2.5);
//     stage.Tap("Card/Spaces/Space3");
//     EXPECT_EQ(stage.Get<Label>("Title")._text, "Bingo!");
//     EXPECT_TRUE(stage.LooksLike("lobby-daubed"));   // compares with Tests/pictures/lobby-daubed.png
#include "engine/animation/AnimationFiles.h"
#include "engine/frame/World.h"
#include "engine/playing/VirtualPlayer.h"
#include "engine/templates/Templates.h"
#include "engine/testing/Pictures.h"

namespace Qz::Engine {

struct StageSettings {
    Vec2 size{720, 1280};
    std::string screens = "Data/screens"; // relative to the project's folder
};

class Stage : public VirtualPlayer {
public:
    using Settings = StageSettings;
    explicit Stage(const std::string& screen = {}, const Settings& settings = {}); // without a name, the world is empty

    Assets Files;
    Templates Screens;
    AnimationFiles Animations;
    World Game;
    Ref<Screen> Device;
    Ref<SceneObject> Shown; // the screen, or the world's root if there is none; paths start here

    bool LooksLike(const std::string& name);

protected:
    SceneObject& Top() const override { return *Shown; }
    Screen& CurrentScreen() const override { return *Device; }
    void NextFrame() override { Game.Frame(&Device->Input, &Device->Output); }
};

} // namespace Qz::Engine
