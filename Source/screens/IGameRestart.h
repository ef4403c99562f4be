#pragma once
// Restarts the client: shuts down all of its objects and creates them again.
//
//     services->Resolve<IGameRestart>()->RestartApp();          // takes effect at the end of the frame

namespace Brackwen::Client {

class IGameRestart {
public:
    virtual ~IGameRestart() = default;
    virtual void RestartApp() = 0;
    // Restarts because the game state is invalid. Discards the commands that haven't been sent to the server yet,
    // because they are based on that state.
    virtual void RestartAppDueToBadGameState() = 0;
    // Returns true while the game is paused or shows an error message, and after a long pause until the client has
    // restarted. Don't open anything new during that time, because a restart may close it.
    virtual bool MightRestart() const = 0;
};

} // namespace Brackwen::Client
