#pragma once
// The running game. A Game owns the client and everything that survives a restart of the client.
//
//     SystemClock clock;
//     Game game(clock, {.data = InProject("Data"), .player = "/home/ann/.local/share/bingo"});
//     while (!game.HasQuit()) game.Frame();
//
// `install` adds services that the client requires but doesn't provide itself, such as the login. It is called for each
// new client, before the client starts.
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
    std::string data;      // folder with the files that come with the game
    std::string installed; // folder with the generated files, such as the compiled content and the texts
    std::string player;    // folder with the player's progress and settings
    Vec2 size{720, 1280};  // size of the screen
    std::function<void(Container&)> install = nullptr;
    Engine::MixerOutput sound = {}; // no sound by default
    bool isForTesters = false;      // whether offline players may cheat
};

class Game {
public:
    Game(IClock& clock, GameSettings settings);
    ~Game();

    void Frame();
    // Returns whether other threads are still preparing data for the next frame. A simulated clock must not advance
    // until they have finished. Otherwise, the result would depend on the speed of the machine.
    bool HasBackgroundWork() const;
    bool HasQuit() const noexcept { return _hasQuit; }

    // Don't keep references to these objects, because a restart replaces them.
    Screen& Device() const;
    Main& Client() const;
    Container& Services() const;

private:
    struct RunningClient; // everything that a restart replaces

    void StartClient(int32_t restartCount);
    void RestartClient();
    void EndClient();

    IClock& _clock;
    const GameSettings _settings;
    const Ref<Config::QzConfig> _config;
    Ref<EngineErrorLogger> _logger;
    Assets _files;
    Templates _screens;
    AnimationFiles _animations;
    bool _hasQuit = false, _isRestarting = false;
    std::unique_ptr<RunningClient> _runningClient;
};

} // namespace Brackwen::Client
