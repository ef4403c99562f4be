#pragma once
// Data for the dialog that announces a newly unlocked room. A button in the dialog takes the player to the room.
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class RoomUnlockData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<RoomUnlockData>& type);
    void Init(const RoomUnlockIntent& unlocked);

    Ref<ProtoZidorRoom> RoomProto;
    Ref<Sim::Adventures::AdventurePoint> AdventurePoint;
    Own<StringModel> CasinoName, UnlockedRoomName, UnlockedRoomDescription;
    Own<SpriteModel> UnlockedRoomImage;
};

class RoomUnlockDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<RoomUnlockDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a RoomUnlockIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<RoomUnlockData> _roomUnlockData;

private:
    void OnRoomUnlockGoto();

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
