#pragma once
// Makes the client anew, with all that stands and waits in it.
//
//     services->Resolve<IGameRestart>()->RestartApp();          // from the end of this frame on everything is new

namespace Brackwen::Client {

class IGameRestart {
public:
    virtual ~IGameRestart() = default;
    virtual void RestartApp() = 0;
    // Where what the player sees can't go on: what still waits to be sent to the server comes from a state that is
    // lost, and is dropped first.
    virtual void RestartAppDueToBadGameState() = 0;
};

} // namespace Brackwen::Client
