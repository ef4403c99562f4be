#pragma once
// Restarts the client: everything in it is shut down and created again.
//
//     services->Resolve<IGameRestart>()->RestartApp();          // from the end of this frame on everything is new

namespace Brackwen::Client {

class IGameRestart {
public:
    virtual ~IGameRestart() = default;
    virtual void RestartApp() = 0;
    // Restarts because the game state can't be used any longer. First drops the commands that haven't been sent to the
    // server, because they are based on that state.
    virtual void RestartAppDueToBadGameState() = 0;
    // True while the game is paused, after a long pause until the client has restarted, and while an error message is
    // shown. Open nothing new then: it may soon be gone.
    virtual bool MightRestart() const = 0;
};

} // namespace Brackwen::Client
