#pragma once
// The powerup button: daubs charge it, a tap activates the next one, and then it has to cool down. Powerups that it
// places fly to spaces of the cards.
//
//     powerups->SetUp(*sim);                    // for each round
//     powerups->Update();                       // once a frame
//     powerups->Refresh(false);                 // a daub has brought energy, which flies there first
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
    bool _suggestsPowerup = false; // true at first if the player has never played
};

} // namespace Brackwen::Client
