#pragma once
// The rooms of a casino that are offered to the player: its own, and those that events add as soon as their screens are
// on the device. It is a service of the container.
//
//     const auto rooms = services.Resolve<GearUtils>()->GetListActiveRoomHasFinishedToDownloadAB(*casino);
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/assets/DynamicAssetDownloads.h"

namespace Brackwen::Client {

class GearUtils final : public Object {
public:
    using Room = ProtoRef<Sim::Proto::ProtoZidorRoom>;

    // Without `downloads`, everything counts as being on the device.
    explicit GearUtils(Ref<DynamicAssetDownloadManager> downloads = {}) : _downloads(std::move(downloads)) {}

    static std::vector<std::string> FindAssetsForElements(const ZidorRoomSceneElements& elements);
    bool CheckRoomHasFinishedLoadingAB(Sim::Adventures::AdventurePoint& casino, const Room& room);
    std::vector<Room> GetListActiveRoomHasFinishedToDownloadAB(Sim::Adventures::AdventurePoint& casino);
    bool HasMultipleRooms(Sim::Adventures::AdventurePoint& casino) {
        return GetListActiveRoomHasFinishedToDownloadAB(casino).size() > 1;
    }

private:
    const Ref<DynamicAssetDownloadManager> _downloads;
    std::vector<Room> _downloaded; // rooms of events that were once found on the device; they stay available
};

} // namespace Brackwen::Client
