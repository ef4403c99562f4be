#pragma once
// The cheats that testers can use in a round. The simulation refuses them to all others.
//
//     cheats->SetUp(*provider);                 // for each round: "CardIndexOptions" and "PowerUpOptions" to choose from
#include "features/room/Daubing.h"

namespace Brackwen::Client {

class RoomCheats final : public RoundPart {
public:
    RoomCheats(const Ref<RoundContext>& round, Ref<Daubing> daubs);
    void Listen() override;
    void SetUp(DataProviderBase& screen);

private:
    std::optional<Ref<ISimCommand>> CommandFor(const CardModel& card, const CardSpaceModel& space);
    void OnToggleDaubCheat();
    void OnTogglePowerupCheat();
    void OnDebugCatchUpCheat();
    void OnDebugEndGameCheat();
    void OnDebugTestZidorGameError();
    void OnToggleCheatZidor();
    void OnToggleCheatAllZidor();
    Task<> DaubEverything();
    Task<> EndRound();
    void CheatZidorSingleCard(int32_t cardIndex);

    const Ref<Daubing> _daubs;
    bool _daubCheatActive = false, _powerupCheatActive = false;
    Ref<ChoiceModel> _cards, _powerups; // the content says which powerups, if any
    Ref<ProtoCheatPowerups> _cheatPowerups;
};

} // namespace Brackwen::Client
