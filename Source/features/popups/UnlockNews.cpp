#include "features/popups/UnlockNews.h"

#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/PlayerCommands.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/minigames/SlotsCommands.h"

namespace Brackwen::Client {

// Skips casinos with only one room, because that room is unlocked together with the casino.
bool UnlockNews::IsRoomUnlockDialogAvailable() {
    for (const auto& adventure : _services.Player->AdventureManager()->GetAdventures())
        for (const Ref<AdventurePoint>& casino : adventure->GetPoints()) {
            const auto rooms = casino->LatestUnseenRoomUnlocks();
            if (rooms.empty() || !casino->IsOpen() || !casino->HasMultipleRooms()) continue;
            LatestRoomUnlock = rooms.front();
            LatestRoomUnlockCasino = casino;
            const auto seen = New<SeenRoomUnlockCmd>();
            seen->ZidorRoom = LatestRoomUnlock;
            seen->AdventurePointRef = casino;
            seen->HasSeenRoomUnlockInterstitial = true;
            _services.Commands->Dispatch(seen);
            return true;
        }
    return false;
}

bool UnlockNews::IsCasinoUnlockDialogAvailable() {
    for (const auto& adventure : _services.Player->AdventureManager()->GetAdventures())
        for (const Ref<AdventurePoint>& casino : adventure->GetPoints()) {
            if (casino->State() != PointState::Unlocked || casino->HasPlayerSeenUnlock) continue;
            if (!std::ranges::count(QueuedCasinoUnlocks, casino)) QueuedCasinoUnlocks.push_back(casino);
            _services.Commands->Dispatch(New<SeenAdventurePointUnlockCmd>(casino));
        }
    return !QueuedCasinoUnlocks.empty();
}

bool UnlockNews::IsSlotsUnlockDialogAvailable() {
    const auto misc = _services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const auto context = New<MetaSimContext>(_services.Player);
    for (const ProtoRef<ProtoMinigame>& slot : misc->Minigames) {
        const auto& unlocked = slot->FeatureUnlockRequirement;
        if (_services.Player->SeenSlotUnlocks.Contains(slot.ProtoID()) ||
            (unlocked && !unlocked->CheckRequirements(context)))
            continue;
        if (!std::ranges::count(QueuedSlotUnlocks, slot.Proto())) QueuedSlotUnlocks.push_back(slot.Proto());
        _services.Commands->Dispatch(New<SeenSlotUnlockCmd>(slot));
    }
    return !QueuedSlotUnlocks.empty();
}

bool UnlockNews::ShouldShowClubUnlock() {
    if (!_services.Player->ShouldShowClubUnlock()) return false;
    _services.Commands->Dispatch(New<NavBarUnlockCmd>(NavBarIds::Clubs));
    return true;
}

} // namespace Brackwen::Client
