#include "screens/assets/GearUtils.h"

#include "game/adventures/ProtoAdventurePoint.h"

namespace Brackwen::Client {

std::vector<std::string> GearUtils::FindAssetsForElements(const ZidorRoomSceneElements& elements) {
    std::vector<std::string> assets;
    for (const std::string& asset :
         {elements.AlternateThemePowerupImage, elements.AwardsEventCollectiblesTemplate,
          elements.AwardsLeaderboardOverlayTemplate, elements.BackgroundTemplate, elements.BallTrayTemplate,
          elements.ZidorBallTemplate, elements.ZidorCardTemplate, elements.EventRoundelTemplate,
          elements.IntroSequenceTemplate, elements.RoundOverTemplate, elements.WaitingTemplate})
        if (!asset.empty()) assets.push_back(asset);
    return assets;
}

bool GearUtils::CheckRoomHasFinishedLoadingAB(Sim::Adventures::AdventurePoint& casino, const Room& room) {
    const auto& own = casino.Proto()->ProtoRooms;
    if (std::ranges::find(own, room) != own.end() || std::ranges::find(_downloaded, room) != _downloaded.end())
        return true;
    const auto elements = room.Proto()->ZidorRoomElements;
    return !_downloads || !elements ||
           _downloads->FinishedToDownloadBundlesForTemplates(FindAssetsForElements(*elements));
}

std::vector<GearUtils::Room>
GearUtils::GetListActiveRoomHasFinishedToDownloadAB(Sim::Adventures::AdventurePoint& casino) {
    const auto& own = casino.Proto()->ProtoRooms;
    std::vector<Room> rooms = casino.GetActiveVisibleZidorRooms();
    std::erase_if(rooms, [&](const Room& room) { return !CheckRoomHasFinishedLoadingAB(casino, room); });
    for (const Room& room : rooms)
        if (std::ranges::find(own, room) == own.end() && std::ranges::find(_downloaded, room) == _downloaded.end())
            _downloaded.push_back(room);
    return rooms;
}

} // namespace Brackwen::Client
