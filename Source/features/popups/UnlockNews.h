#pragma once
// Finds out what was unlocked since the player was last told: rooms, casinos, slots and the clubs.
//
//     if (news->IsCasinoUnlockDialogAvailable()) Celebrate(news->QueuedCasinoUnlocks);
//
// Asking for an unlock marks it as seen in the player's game, so that each is celebrated once.
#include "features/MetaServices.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

class UnlockNews final : public Object {
public:
    explicit UnlockNews(MetaServices services) : _services(std::move(services)) {}

    bool IsRoomUnlockDialogAvailable(); // finds one room at a time, the LatestRoomUnlock
    bool IsCasinoUnlockDialogAvailable();
    bool IsSlotsUnlockDialogAvailable();
    bool ShouldShowClubUnlock();

    Ref<ProtoZidorRoom> LatestRoomUnlock;
    Ref<AdventurePoint> LatestRoomUnlockCasino;
    // Kept until their celebrations are over.
    std::vector<Ref<AdventurePoint>> QueuedCasinoUnlocks;
    std::vector<Ref<ProtoMinigame>> QueuedSlotUnlocks;

private:
    const MetaServices _services;
};

} // namespace Brackwen::Client
