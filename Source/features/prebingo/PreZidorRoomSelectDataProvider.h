#pragma once
// The dialog in which the player picks one of a casino's rooms. They are shown side by side and can be scrolled.
//
//     panels->ActivatePanel("PreZidorRoomSelectDialog", UILayerId::LocalPopupLayer3,
//                           {{&TypeOf<PreZidorRoomSelectDataProvider>(), preZidorIntent}});
//
// After the choice, the city's camera zooms in on the room, and the room's dialog opens.
#include "features/prebingo/PrebingoEvents.h"
#include "features/prebingo/RoomSelectionModel.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// The details of the room that is in the middle.
class RoomDetails final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<RoomDetails>& type);

    Own<StringModel> FriendlyName, FriendlyDescription, LockedDescription;
    Own<SpriteModel> Image, LockedImage;
};

class PreZidorRoomSelectDataProvider final : public CasinoDataProvider {
public:
    static void Describe(DescriptionOf<PreZidorRoomSelectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PreZidorIntent
    void OnAdd() override;
    void OnRemove() override;

    void SendShowEvent(); // called by the dialog when it opens
    void ScrollToSelection(int32_t index);
    int32_t CurrentSelectedScrollIndex = 0; // the room to show first

    Own<ArrayModel> Rooms; // RoomSelectionModels
    Own<RoomDetails> CurrentRoomSelection;
    Own<StringModel> CurrentRoomSelectionDescription;
    Own<BoolModel> ShowEventBanner;

private:
    Ref<RoomSelectionModel> RoomAt(const Value& index) const; // null if there is none
    int32_t GetRoomIndex(int32_t protoID) const;              // 0 for a room that isn't shown
    void AddRooms();
    std::vector<Ref<ProtoZidorRoom>> UncelebratedRooms() const;
    int32_t ChooseFirstRoom(const Ref<ProtoZidorRoom>& wanted);
    void MarkAllRoomUnlocksAsSeen();
    Task<> PlayRoomUnlockAnimation(Ref<RoomSelectionModel> room);
    void OnStarUpEventComplete(const StickerBookClosedOnStarUpEvent&);

    void OnRoomSelectionScrolledTo(int32_t page);
    void ShowDetails(const Ref<RoomSelectionModel>& room); // null clears them
    void OnZidorRoomSelected(const Value& index);
    void OnShowRoomPaytable(const Ref<ProtoZidorRoom>& room);
    Task<> EnterRoom(Ref<ProtoZidorRoom> room);
    void AskToDownload(const Ref<RoomSelectionModel>& room);
    void ShowUnavailable(const std::string& panelId, const Ref<IIntent>& intent);

    Ref<DynamicAssetDownloadManager> _downloads; // may be null
    ActionSubscriber _actions;
};

// Why a room can't be entered.
struct PreZidorRoomUnavailableRoomIntent final : IntentRecord {
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    std::string LockedDescription;
};

class PreZidorRoomUnavailableDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PreZidorRoomUnavailableDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // the intent is null if the room is coming soon

    Own<StringModel> LockedDescription, CasinoName;
    Own<Client::CasinoStarsModel> CasinoStarsModel;
};

} // namespace Brackwen::Client
