#pragma once
// A room in the dialog in which the player picks one of a casino's rooms.
#include "features/prebingo/CasinoDataProvider.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class RoomSelectionModel final : public NamedModelCollection {
public:
    struct Services {
        Ref<MetaSimulation> Player;
        Ref<UIActionRegistry> ActionRegistry;
        Ref<DynamicAssetDownloadManager> Downloads = {}; // null if the model only displays the room
    };

    // `index` is the room's position in the room selection, and empty in other lists.
    RoomSelectionModel(const Ref<ProtoZidorRoom>& room, const Ref<AdventurePoint>& casino, std::optional<int32_t> index,
                       const Services& services);
    static void Describe(DescriptionOf<RoomSelectionModel>& type);

    bool IsOpen() const; // true even before the player has seen the unlock animation
    std::string WhyLocked() const;
    void SetUnlocked(bool isUnlocked); // only changes what the player sees
    void StartDownload() { _download->StartDownloading(); }
    // "Select" chooses the room. "show_info" opens its paytable.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Ref<ProtoZidorRoom> Proto;

    Own<StringModel> FriendlyName, FriendlyDescription, LockedDescription;
    Own<SpriteModel> RoomImage, LockedRoomImage;
    Own<BoolModel> HasRoomJackpot;
    Own<StringModel> RoomJackpotAmount;
    Own<BoolModel> Unlocked, NeedsDownload, IsDownloading;
    Own<FloatModel> DownloadProgress;
    Own<BoolModel> ComingSoon, ShowInfoButton;
    Own<StringModel> TaptipID;
    Own<BoolModel> ShowTapFX, ShowUnlockAnim;
    Own<StringModel> FTUETargetId;

private:
    void ShowDownload();

    const Ref<AdventurePoint> _casino;
    const int32_t _index;
    const Ref<UIActionRegistry> _actionRegistry;
    Ref<DynamicAssetDownloadRequest> _download; // null if the room has nothing to download
};

} // namespace Brackwen::Client
