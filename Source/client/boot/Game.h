#pragma once
// The running game: what exists once in a process, and the client, which may restart inside it.
//
//     SystemClock clock;
//     Game game(clock, {.data = InProject("Data"), .player = "/home/ann/.local/share/bingo"});
//     while (!game.HasQuit()) game.Frame();
//
// With `install`, a program adds services that the client requires but doesn't bring along, such as the steps of the
// login. It is called for each new client, before anything is created from its container.
#include "client/boot/Main.h"
#include "core/config/QzConfig.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Screen.h"

#include <memory>

namespace Qz::Engine {
enum class MixerOutput;
}

namespace Brackwen::Client {

class EngineErrorLogger;

struct GameSettings {
    std::string data;      // the files that come with the game
    std::string installed; // the generated files: the compiled content, its texts
    std::string player;    // the folder with the player's progress and settings
    Vec2 size{720, 1280};  // the screen's size
    std::function<void(Container&)> install = nullptr;
    Engine::MixerOutput sound = {}; // by default, there is no sound
    bool isForTesters = false;      // whether players may cheat when they play offline
};

class Game {
public:
    Game(IClock& clock, GameSettings settings);
    ~Game();

    void Frame();
    // Whether other threads are still working on what the next frame shows. A simulated clock must stand still until
    // they have finished, or each machine would show something else.
    bool IsWorkingElsewhere() const;
    bool HasQuit() const noexcept { return _hasQuit; }

    // A restart replaces these.
    Screen& Device() const;
    Main& Client() const;
    Container& Services() const;

private:
    struct Life; // everything that a restart creates anew

    void Begin(int32_t restartCount);
    void Restart();
    void End(); // ends the client's life

    IClock& _clock;
    const GameSettings _settings;
    const Ref<Config::QzConfig> _config;
    Ref<EngineErrorLogger> _logger;
    Assets _files;
    Templates _screens;
    AnimationFiles _animations;
    bool _hasQuit = false, _isRestarting = false;
    std::unique_ptr<Life> _life;
};

} // namespace Brackwen::Client
