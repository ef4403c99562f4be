#pragma once
// Handles the powerup button and the powerups on the cards. Daubs charge the button, and a tap activates the next
// powerup. After that, the button has to cool down. Powerups that are placed on a card fly to their spaces.
//
//     powerups->SetUp(*sim);                    // at the start of each round
//     powerups->Update();                       // every frame
//     powerups->Refresh(false);                 // after a daub; `false` waits until the energy has reached the button
#include "features/room/RoundContext.h"
#include "game/zidor/round/PowerupManager.h"

#include <deque>

namespace Brackwen::Client {

class RoomPowerups final : public RoundPart {
public:
    using RoundPart::RoundPart;
    void Listen() override;
    void SetUp(const ZidorSim& sim);
    void Update();
    void Refresh(bool instant);

private:
    using PowerupManager = Vintrel::Sim::ZidorSim::PowerupManager;
    using PowerupState = RoundModels::PowerupState;

    void SetState(PowerupState state);
    void ShowComingPowerups(const PowerupManager& powerups);
    PowerupState NextPowerupState(const PowerupManager& powerups) const;
    void UpdateCooldown();
    void StopEnergyMeter();
    void UpdateEnergyMeter();

    void OnActivatePowerup();
    void OnShowPowerupTaptip();
    void OnPowerupActivated(const Vintrel::Sim::ZidorSim::PowerupActivatedEvent& activated);
    void OnNextPowerup(const Vintrel::Sim::ZidorSim::NextPowerupEvent&) { Refresh(true); }
    void OnPowerupAddedToSpace(const Vintrel::Sim::ZidorSim::PowerupAddedToSpaceEvent& added);
    void OnPowerupRemovedFromSpace(const Vintrel::Sim::ZidorSim::PowerupRemovedFromSpaceEvent& removed);
    void OnSpawnBoardPowerup(const SpawnPowerupParam& placed);

    struct EnergyFill { // an animation of the energy meter
        TimeSpan start;
        float from, to;
    };
    std::optional<EnergyFill> _energyFill;
    std::deque<std::pair<TimeSpan, float>> _flyingEnergy; // for each daub: time of arrival, and the meter's new value
    bool _suggestsPowerup = false;                        // true in the player's first round until a powerup is used
};

} // namespace Brackwen::Client
