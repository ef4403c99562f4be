#pragma once
// Finds the rooms of a casino that are available to the player: the casino's own rooms, and rooms that events add once
// their screens have been downloaded. GearUtils is a service in the container.
//
//     const auto rooms = services.Resolve<GearUtils>()->GetListActiveRoomHasFinishedToDownloadAB(*casino);
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/assets/DynamicAssetDownloads.h"

namespace Brackwen::Client {

class GearUtils final : public Object {
public:
    using Room = ProtoRef<Sim::Proto::ProtoZidorRoom>;

    // If `downloads` is null, everything counts as downloaded.
    explicit GearUtils(Ref<DynamicAssetDownloadManager> downloads = {}) : _downloads(std::move(downloads)) {}

    static std::vector<std::string> FindAssetsForElements(const ZidorRoomSceneElements& elements);
    bool CheckRoomHasFinishedLoadingAB(Sim::Adventures::AdventurePoint& casino, const Room& room);
    std::vector<Room> GetListActiveRoomHasFinishedToDownloadAB(Sim::Adventures::AdventurePoint& casino);
    bool HasMultipleRooms(Sim::Adventures::AdventurePoint& casino) {
        return GetListActiveRoomHasFinishedToDownloadAB(casino).size() > 1;
    }

private:
    const Ref<DynamicAssetDownloadManager> _downloads;
    std::vector<Room> _downloaded; // event rooms that have been downloaded; they stay available
};

} // namespace Brackwen::Client
