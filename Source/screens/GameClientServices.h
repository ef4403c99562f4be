#pragma once
// Saves the preferences and quits the game.
//
//     services->Resolve<GameClientServices>()->Quit();       // takes effect at the end of the frame
#include "engine/device/Preferences.h"

namespace Brackwen::Client {

class GameClientServices final : public Qz::Object {
public:
    GameClientServices(Qz::Ref<Qz::Engine::Preferences> preferences, std::function<void()> endGame)
        : _preferences(std::move(preferences)), _endGame(std::move(endGame)) {}

    void Quit() const {
        _preferences->Save();
        _endGame();
    }

private:
    const Qz::Ref<Qz::Engine::Preferences> _preferences;
    const std::function<void()> _endGame;
};

} // namespace Brackwen::Client
