#pragma once
// A card with pictures hidden under its spaces. Fully uncovered pictures fly to their counters on the card. When the
// player has found all pictures that are required for a bingo, the card is locked and plays the room's bingo effect
// once.
//
//     {"type": "SingleZidorCard", "_zidorSpaceParent": "Body/Spaces", …,         // same as for ZidorCard
//      "_singleImageParent": "Body/Pictures", "singleRoomImageItemTemplate": "Rooms/Kitchen/Item",
//      "_progressBarGrid": "Body/Needed", "_singleLayoutParent": "Body/Bingo"}
//     {"type": "ArrayTemplateBinder", "DataKey": ".ProgressItems", "_template": "Rooms/Kitchen/Needed",
//      "OnPopulateComplete": [{"target": ":SingleZidorCard", "method": "OnPopulateProgressBarComplete"}]}
#include "core/events/Subscriber.h"
#include "features/room/card/ZidorCard.h"
#include "features/room/single/SingleRoomPieces.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class SingleZidorCard final : public ZidorCard {
public:
    static void Describe(DescriptionOf<SingleZidorCard>& type);

    Handle<SceneObject> _singleLayoutParent, _singleImageParent, _progressBarGrid;
    Ref<SceneObject> singleRoomImageItemTemplate;
    Handle<Canvas> _frameCanvas;

    void SetupCamera(Camera* camera) override;
    void OnPopulateProgressBarComplete(); // called when the counters have been created

protected:
    void SetUp() override;

private:
    Routine PlacePictures();
    void PlacePicture(SceneObject& item, const SingleImageModel& image) const;

    bool IsForThisCard(const ActionParams& params) const { return params.at(0).As<int32_t>() == CardIndex; }
    void OnFlyToCounter(const SingleRoomCardProgressFlyAnimParam& picture);
    void OnFlyToBox(const SingleRoomCardProgressFlyAnimParam& picture);
    void OnCountStarted(const SingleRoomCardProgressUpdateAmountParam& counter);
    void OnCountFinished(const SingleRoomCardProgressUpdateAmountParam& counter);
    void OnRevealed(const ActionParams& params);
    void OnPlayReveal(const ActionParams& params);
    void OnUpdateMiniCard(const ActionParams& params);
    void OnCharmStartsToFly(const std::string& actionName, const Value& cardIndex);
    void OnZidor(const Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent& call);

    Ref<LootVomitData> CreateFlight(const SingleRoomCardProgressFlyAnimParam& picture, const std::string& target,
                                    LootVomitType type) const;
    Ref<ProtoSingleZidorRoomData> RoomData() const; // null between rounds
    Routine LockAfter(TimeSpan delay);
    Routine CheckToLockCard();
    void LockCard();

    // Counters whose pictures haven't arrived yet.
    std::vector<SingleRoomCardProgressUpdateAmountParam> _pendingCounters;
    // Pictures whose reveal animation hasn't been played yet, by the index of the space that was uncovered last.
    std::unordered_map<int32_t, Ref<SingleImageModel>> _revealed;
    bool _hasPlayedZidor = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
