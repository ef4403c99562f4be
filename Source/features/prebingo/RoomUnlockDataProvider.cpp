#include "features/prebingo/RoomUnlockDataProvider.h"

#include "core/injection/Container.h"
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(RoomUnlockData, NamedModelCollection, CasinoName, UnlockedRoomName, UnlockedRoomDescription,
               UnlockedRoomImage)

void RoomUnlockDataProvider::Describe(DescriptionOf<RoomUnlockDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("_roomUnlockData", &RoomUnlockDataProvider::_roomUnlockData);
    type.Injects(&RoomUnlockDataProvider::_actionRegistry);
}

void RoomUnlockData::Init(const RoomUnlockIntent& unlocked) {
    RoomProto = unlocked.UnlockedZidorRoom;
    AdventurePoint = unlocked.AdventurePoint;
    CasinoName->Set(Translated(AdventurePoint->Proto()->FriendlyName));
    UnlockedRoomName->Set(Translated(RoomProto->FriendlyName));
    UnlockedRoomDescription->Set(Translated(RoomProto->FriendlyDescription));
    UnlockedRoomImage->Set(RoomProto->RoomImage);
}

void RoomUnlockDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto unlocked = intent.As<RoomUnlockIntent>()) _roomUnlockData->Init(*unlocked);
}

void RoomUnlockDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    _actions.On(_actionRegistry, "room_unlock_goto", this, &RoomUnlockDataProvider::OnRoomUnlockGoto);
}

void RoomUnlockDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void RoomUnlockDataProvider::OnRoomUnlockGoto() {
    _actionRegistry->TryTriggerAction("cancel_all_popup_queues");
    _actionRegistry->TryTriggerAction("room_unlock_dialog_done",
                                      CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial,
                                                      .Casino = _roomUnlockData->AdventurePoint,
                                                      .ZidorRoom = _roomUnlockData->RoomProto});
}

} // namespace Brackwen::Client
