#pragma once
// Finds unlocks that haven't been announced to the player yet: rooms, casinos, slots and the clubs.
//
//     if (news->IsCasinoUnlockDialogAvailable()) Celebrate(news->QueuedCasinoUnlocks);
//
// The functions also mark the unlocks as seen, so that each unlock is celebrated only once.
#include "features/MetaServices.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

class UnlockNews final : public Object {
public:
    explicit UnlockNews(MetaServices services) : _services(std::move(services)) {}

    bool IsRoomUnlockDialogAvailable(); // finds one room at a time and stores it in LatestRoomUnlock
    bool IsCasinoUnlockDialogAvailable();
    bool IsSlotsUnlockDialogAvailable();
    bool ShouldShowClubUnlock();

    Ref<ProtoZidorRoom> LatestRoomUnlock;
    Ref<AdventurePoint> LatestRoomUnlockCasino;
    // Unlocks stay in these lists until they have been celebrated.
    std::vector<Ref<AdventurePoint>> QueuedCasinoUnlocks;
    std::vector<Ref<ProtoMinigame>> QueuedSlotUnlocks;

private:
    const MetaServices _services;
};

} // namespace Brackwen::Client
