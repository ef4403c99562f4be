#include "session/delivery/assets/LiveopsAssets.h"

#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/ZidorAwards.h"

namespace Brackwen::Client {

namespace {

// Collects the bundles that contain the given assets. Assets that aren't in the manifest are skipped, because they
// either ship with the game or don't exist.
class LiveopsBundles {
public:
    explicit LiveopsBundles(const AssetManifest& manifest) : _manifest(manifest) {}

    void Add(std::initializer_list<std::string> assets) {
        for (const std::string& asset : assets) {
            const Ref<BundleEntry> bundle = _manifest.GetBundleContainingAsset(asset);
            if (bundle && !std::ranges::count(Found, bundle->hash, &BundleEntry::hash)) Found.push_back(bundle);
        }
    }
    void AddPopups(const Array<ProtoRef<ProtoPopup>>& popups) {
        for (const ProtoRef<ProtoPopup>& each : popups)
            if (const auto popup = each.Proto()) Add({"UI/" + popup->Panel});
    }
    void AddOffer(const Ref<ProtoTacticalOffer>& offer) {
        if (!offer) return;
        AddPopups(offer->Popups);
        Add({"UI/" + offer->PopupPrefab, offer->RoundelPrefab, offer->CarouselPrefab});
    }
    void AddEvent(const ProtoScheduledEvent& event) {
        AddPopups(event.Popups);
        if (const Ref<ProtoEventHUDData> hud = event.HUDData.Proto())
            Add({hud->CarouselViewTemplate, "UI/" + hud->PopupViewTemplate, hud->RoundelViewTemplate,
                 "UI/" + hud->MainPageViewTemplate, "UI/" + hud->RewardsOverviewViewTemplate,
                 hud->SpecialBetBarModifierViewTemplate});
        for (const ProtoRef<ProtoTacticalOffer>& offer : event.GetActiveOfferIncluded()) AddOffer(offer.Proto());
        for (const Ref<EventRoom>& entry : event.Rooms)
            if (const Ref<ProtoZidorRoom> room = entry->Room.Proto()) AddRoom(*room);
    }

    std::vector<Ref<BundleEntry>> Found;

private:
    void AddRoom(const ProtoZidorRoom& room) {
        Add({"UI/" + room.PowerupRollPanelTemplate, "UI/" + room.PreZidorDialogTemplate,
             "UI/" + room.AwardsDialogTemplate, room.RoomImage});
        if (room.ZidorRoomElements) AddScene(*room.ZidorRoomElements);
        for (const ProtoRef<ProtoPayTablePage>& page : room.PaytablePages)
            if (page) Add({page->PageTemplate});
        if (const Ref<ProtoPowerup> powerup = room.ThemePowerup.Proto())
            Add({powerup->Icon, powerup->OnBoardIcon, powerup->CardBackground, powerup->DemoImage});
    }
    void AddScene(const ZidorRoomSceneElements& scene) {
        Add({scene.BackgroundTemplate, scene.WaitingTemplate, scene.BallTrayTemplate, scene.ZidorBallTemplate,
             scene.RoundOverTemplate, scene.AwardsLeaderboardOverlayTemplate, scene.AwardsEventCollectiblesTemplate,
             scene.AlternateThemePowerupImage, scene.ZidorCardTemplate});
        if (!scene.ZidorColumns) return;
        for (const auto& column : scene.ZidorColumns->Columns) Add({column->Icon});
    }

    const AssetManifest& _manifest;
};

} // namespace

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const MetaSimulation& sim, const AssetManifest& manifest) {
    LiveopsBundles bundles(manifest);
    for (const auto& [id, offer] : sim.TacticalOfferManager()->TrackedOffers()) bundles.AddOffer(offer->Proto());
    if (const auto scheduler = sim.EventScheduler())
        for (const ProtoRef<ProtoScheduledEvent>& event : scheduler->GetActiveEventProtos())
            bundles.AddEvent(*event.Get());
    return std::move(bundles.Found);
}

} // namespace Brackwen::Client
