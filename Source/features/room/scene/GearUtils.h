#pragma once
// Which rooms of a casino can be entered: those whose screens are on the device.
//
//     const std::vector<ProtoRef<ProtoZidorRoom>> rooms = downloads.GetListActiveRoomHasFinishedToDownloadAB(*casino);
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Client {

// Screens that come to the device later than the game itself.
class IScreenDownloads {
public:
    virtual ~IScreenDownloads() = default;
    // Also true if they came with the game.
    virtual bool FinishedToDownloadBundlesForTemplates(const std::vector<std::string>& templates) const = 0;
};

class GearUtils final : public Object {
public:
    using Room = ProtoRef<Sim::Proto::ProtoZidorRoom>;

    explicit GearUtils(Ref<IScreenDownloads> downloads = {}) : _downloads(std::move(downloads)) {} // none: all is there

    static std::vector<std::string> FindAssetsForElements(const ZidorRoomSceneElements& elements);
    bool CheckRoomHasFinishedLoadingAB(Sim::Adventures::AdventurePoint& casino, const Room& room);
    std::vector<Room> GetListActiveRoomHasFinishedToDownloadAB(Sim::Adventures::AdventurePoint& casino);
    bool HasMultipleRooms(Sim::Adventures::AdventurePoint& casino) {
        return GetListActiveRoomHasFinishedToDownloadAB(casino).size() > 1;
    }

private:
    const Ref<IScreenDownloads> _downloads;
    std::vector<Room> _downloaded; // found once, for good
};

} // namespace Brackwen::Client
