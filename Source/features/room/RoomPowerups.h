#pragma once
// The powerup button: daubs charge it, a tap activates the next powerup, and then the button has to cool down. Powerups
// that are placed on cards fly to their spaces.
//
//     powerups->SetUp(*sim);                    // for each round
//     powerups->Update();                       // once a frame
//     powerups->Refresh(false);                 // after a daub: its energy flies to the button first
#include "features/room/RoundContext.h"
#include "game/zidor/round/PowerupManager.h"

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
    void UpdateEnergyMeter();

    void OnActivatePowerup();
    void OnShowPowerupTaptip();
    void OnPowerupActivated(const Vintrel::Sim::ZidorSim::PowerupActivatedEvent& activated);
    void OnNextPowerup(const Vintrel::Sim::ZidorSim::NextPowerupEvent&) { Refresh(true); }
    void OnPowerupAddedToSpace(const Vintrel::Sim::ZidorSim::PowerupAddedToSpaceEvent& added);
    void OnPowerupRemovedFromSpace(const Vintrel::Sim::ZidorSim::PowerupRemovedFromSpaceEvent& removed);
    void OnSpawnBoardPowerup(const SpawnPowerupParam& placed);

    struct EnergyFill { // a movement of the meter
        TimeSpan start;
        float from, to;
    };
    std::optional<EnergyFill> _energyFill;
    bool _suggestsPowerup = false; // in the first game, until a powerup is used
};

} // namespace Brackwen::Client
