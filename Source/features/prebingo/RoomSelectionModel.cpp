#include "features/prebingo/RoomSelectionModel.h"

#include "features/room/RoomModels.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(RoomSelectionModel, NamedModelCollection, FriendlyName, FriendlyDescription, LockedDescription,
               RoomImage, LockedRoomImage, HasRoomJackpot, RoomJackpotAmount, Unlocked, NeedsDownload, IsDownloading,
               DownloadProgress, ComingSoon, ShowInfoButton, TaptipID, ShowTapFX, ShowUnlockAnim, FTUETargetId)

RoomSelectionModel::RoomSelectionModel(const Ref<ProtoZidorRoom>& room, const Ref<AdventurePoint>& casino,
                                       std::optional<int32_t> index, const Services& services)
    : Proto(room), FriendlyName(Translated(room->FriendlyName)),
      FriendlyDescription(Translated(room->FriendlyDescription)), RoomImage(room->RoomImage),
      LockedRoomImage(room->LockedRoomImage), ComingSoon(room->IsComingSoon),
      TaptipID("Room_" + std::to_string(room->ProtoID())),
      FTUETargetId(index ? "room_option_" + std::to_string(*index) : ""), _casino(casino), _index(index.value_or(0)),
      _actionRegistry(services.ActionRegistry) {
    LockedDescription->Set(WhyLocked());
    if (const auto amount = room->RoomJackpot ? JackpotAmountOf(*room->RoomJackpot, services.Player) : std::nullopt) {
        HasRoomJackpot->Set(true);
        RoomJackpotAmount->Set(Format(DeviceCulture(), "{0:N0}", *amount));
    }
    // A newly unlocked room looks locked until its unlock has been celebrated.
    const auto* state = casino->ActiveZidorRooms.Find(room);
    SetUnlocked(IsOpen() && (room->SuppressUnlockCelebration || (state && (*state)->HasSeenRoomSelectRoomUnlock)));
    if (!services.Downloads || !room->ZidorRoomElements) return;
    _download = services.Downloads->FindOrCreateDynamicDownloadRequest(
        GearUtils::FindAssetsForElements(*room->ZidorRoomElements));
    _download->Changed.Add({this, &RoomSelectionModel::ShowDownload});
    ShowDownload();
}

void RoomSelectionModel::ShowDownload() {
    NeedsDownload->Set(_download->NeedsDownload());
    IsDownloading->Set(_download->State() == DynamicAssetDownloadRequest::RequestState::Downloading);
    DownloadProgress->Set(_download->Progress());
    SetUnlocked(Unlocked->Value()); // the info button also depends on the download
}

void RoomSelectionModel::SetUnlocked(bool isUnlocked) {
    Unlocked->Set(isUnlocked);
    ShowInfoButton->Set(isUnlocked && !NeedsDownload->Value() && !IsDownloading->Value());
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

bool RoomSelectionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "Select") {
        _actionRegistry->TryTriggerAction("zidor_room_selected", _index);
        const bool isDownloaded = !NeedsDownload->Value() && !IsDownloading->Value();
        if (isDownloaded && Unlocked->Value() && !ComingSoon->Value()) ShowTapFX->Set(true);
    } else if (actionName == "show_info") {
        _actionRegistry->TriggerAction("show_paytable", Proto);
    }
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

} // namespace Brackwen::Client
