#pragma once
// Cheats that testers can use during a round. The simulation rejects them for all other players.
//
//     cheats->SetUp(*provider);                 // for each round; adds "CardIndexOptions" and "PowerUpOptions"
#include "features/room/Daubing.h"

namespace Brackwen::Client {

class RoomCheats final : public RoundPart {
public:
    RoomCheats(const Ref<RoundContext>& round, Ref<Daubing> daubs);
    void Listen() override;
    void SetUp(DataProviderBase& screen);

private:
    std::optional<Ref<ISimCommand>> CreateCheatCommand(const CardModel& card, const CardSpaceModel& space);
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
    Ref<ChoiceModel> _cards, _powerups; // choices for the tester; null if there are no options
    Ref<ProtoCheatPowerups> _cheatPowerups;
};

} // namespace Brackwen::Client
