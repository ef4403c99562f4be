#pragma once
// Data for the dialog in which the player picks one of a casino's rooms. The rooms are shown in a scrollable row.
//
//     panels->ActivatePanel("PreZidorRoomSelectDialog", UILayerId::LocalPopupLayer3,
//                           {{&TypeOf<PreZidorRoomSelectDataProvider>(), preZidorIntent}});
//
// After the player has picked a room, the city's camera zooms in on the room, and the room's dialog opens.
#include "features/prebingo/PrebingoEvents.h"
#include "features/prebingo/RoomSelectionModel.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// Details of the room that is currently centred.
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
    int32_t CurrentSelectedScrollIndex = 0; // index of the centred room

    Own<ArrayModel> Rooms; // RoomSelectionModels
    Own<RoomDetails> CurrentRoomSelection;
    Own<StringModel> CurrentRoomSelectionDescription;
    Own<BoolModel> ShowEventBanner;

private:
    Ref<RoomSelectionModel> RoomAt(const Value& index) const; // null if `index` isn't a valid index
    int32_t GetRoomIndex(int32_t protoID) const;              // 0 if the room isn't shown
    void AddRooms();
    std::vector<Ref<ProtoZidorRoom>> UncelebratedRooms() const;
    int32_t ChooseFirstRoom(const Ref<ProtoZidorRoom>& wanted);
    void MarkAllRoomUnlocksAsSeen();
    Task<> PlayRoomUnlockAnimation(Ref<RoomSelectionModel> room);
    void OnStarUpEventComplete(const StickerBookClosedOnStarUpEvent&);

    void OnRoomSelectionScrolledTo(int32_t page);
    void ShowDetails(const Ref<RoomSelectionModel>& room); // null clears the details
    void OnZidorRoomSelected(const Value& index);
    void OnShowRoomPaytable(const Ref<ProtoZidorRoom>& room);
    Task<> EnterRoom(Ref<ProtoZidorRoom> room);
    void DownloadRoom(const Ref<RoomSelectionModel>& room);
    void ShowUnavailable(const std::string& panelId, const Ref<IIntent>& intent);

    Ref<DynamicAssetDownloadManager> _downloads; // may be null
    ActionSubscriber _actions;
};

// The reason why a room can't be entered.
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
