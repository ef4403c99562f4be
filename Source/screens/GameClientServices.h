#pragma once
// Ends the game when the player wants to leave, on any screen.
//
//     services->Resolve<GameClientServices>()->Quit();       // at the end of the frame
#include "engine/device/Preferences.h"

namespace Brackwen::Client {

class GameClientServices final : public Qz::Object {
public:
    GameClientServices(Qz::Ref<Qz::Engine::Preferences> preferences, std::function<void()> end)
        : _preferences(std::move(preferences)), _end(std::move(end)) {}

    void Quit() const {
        _preferences->Save();
        _end();
    }

private:
    const Qz::Ref<Qz::Engine::Preferences> _preferences;
    const std::function<void()> _end;
};

} // namespace Brackwen::Client
