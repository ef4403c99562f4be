#pragma once
// Restarts the client: everything in it is shut down and created again.
//
//     services->Resolve<IGameRestart>()->RestartApp();          // from the end of this frame on everything is new

namespace Brackwen::Client {

class IGameRestart {
public:
    virtual ~IGameRestart() = default;
    virtual void RestartApp() = 0;
    // For a game state that can't be used any longer: the commands that still wait to be sent to the server are based
    // on it, so they are dropped first.
    virtual void RestartAppDueToBadGameState() = 0;
    // True during a pause, after a long one until the client has restarted, and while the player reads about a failure.
    // Open nothing new then: it may soon be gone.
    virtual bool MightRestart() const = 0;
};

} // namespace Brackwen::Client
