#include "features/prebingo/RoomSelectionModel.h"

#include "features/room/RoomModels.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Client {

MODELS(RoomSelectionModel, NamedModelCollection, FriendlyName, FriendlyDescription, LockedDescription, RoomImage,
       LockedRoomImage, HasRoomJackpot, RoomJackpotAmount, Unlocked, NeedsDownload, IsDownloading, DownloadProgress,
       ComingSoon, ShowInfoButton, TaptipID, ShowTapFX, ShowUnlockAnim, FTUETargetId)

RoomSelectionModel::RoomSelectionModel(const Ref<ProtoZidorRoom>& room, const Ref<AdventurePoint>& casino,
                                       int32_t index, const Services& services)
    : Proto(room), FriendlyName(room->FriendlyName), FriendlyDescription(room->FriendlyDescription),
      RoomImage(room->RoomImage), LockedRoomImage(room->LockedRoomImage), ComingSoon(room->IsComingSoon),
      TaptipID("Room_" + std::to_string(room->ProtoID())), FTUETargetId("room_option_" + std::to_string(index)),
      _casino(casino), _index(index), _services(services) {
    LockedDescription->Set(WhyLocked());
    if (const auto amount = room->RoomJackpot ? JackpotAmountOf(*room->RoomJackpot, services.Player) : std::nullopt) {
        HasRoomJackpot->Set(true);
        RoomJackpotAmount->Set(Format(DeviceCulture(), "{0:N0}", *amount));
    }
    // A room that opens with a celebration looks closed until then.
    const auto* state = casino->ActiveZidorRooms.Find(room);
    Unlocked->Set(IsOpen() && (room->SuppressUnlockCelebration || (state && (*state)->HasSeenRoomSelectRoomUnlock)));
    if (const auto& downloads = services.Downloads) {
        NeedsDownload->Set(downloads->NeedsDownload(*room));
        IsDownloading->Set(downloads->IsDownloading(*room));
        downloads->Listen(
            *room,
            [self = WeakTo(this)](float progress) {
                if (const auto model = self.Lock()) model->DownloadProgress->Set(progress);
            },
            [self = WeakTo(this)](bool isThere) {
                const auto model = self.Lock();
                if (!model) return;
                model->IsDownloading->Set(false);
                model->NeedsDownload->Set(!isThere);
                if (isThere) model->ShowInfoButton->Set(model->Unlocked->Value());
            });
    }
    ShowInfoButton->Set(Unlocked->Value() && !NeedsDownload->Value());
}

bool RoomSelectionModel::IsOpen() const {
    return !Proto->UnlockRequirement ||
           Proto->UnlockRequirement->CheckRequirements(New<UnlockableRoomContext>(_casino));
}

std::string RoomSelectionModel::WhyLocked() const {
    return !Proto->UnlockRequirement
               ? std::string()
               : FirstVisibleMessage(Proto->UnlockRequirement->GenerateReport(New<UnlockableRoomContext>(_casino)));
}

void RoomSelectionModel::StartDownload() {
    _services.Downloads->Start(*Proto);
    IsDownloading->Set(true);
    NeedsDownload->Set(false);
}

bool RoomSelectionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "Select") {
        _services.ActionRegistry->TryTriggerAction("zidor_room_selected", _index);
        if (!NeedsDownload->Value() && Unlocked->Value() && !ComingSoon->Value()) ShowTapFX->Set(true);
    } else if (actionName == "show_info") {
        _services.ActionRegistry->TriggerAction("show_paytable", Proto);
    }
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

} // namespace Brackwen::Client
