#pragma once
// A card that hides pictures under its spaces. A picture that is uncovered as a whole flies to its counter on the card;
// when the player has all the pictures needed for a bingo, the card is locked and shows the room's effect for a bingo,
// once.
//
//     {"type": "SingleZidorCard", "_zidorSpaceParent": "Body/Spaces", …,         // as a ZidorCard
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
    void Place(SceneObject& item, const SingleImageModel& image) const;

    bool IsMeant(const ActionParams& told) const { return told.at(0).As<int32_t>() == CardIndex; }
    void OnFlyToCounter(const SingleRoomCardProgressFlyAnimParam& picture);
    void OnFlyToBox(const SingleRoomCardProgressFlyAnimParam& picture);
    void OnCountStarted(const SingleRoomCardProgressUpdateAmountParam& counter);
    void OnCounted(const SingleRoomCardProgressUpdateAmountParam& counter);
    void OnRevealed(const ActionParams& told);
    void OnPlayReveal(const ActionParams& told);
    void OnUpdateMiniCard(const ActionParams& told);
    void OnCharmStartsToFly(const std::string& actionName, const Value& cardIndex);
    void OnZidor(const Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent& call);

    Ref<LootVomitData> FlightOf(const SingleRoomCardProgressFlyAnimParam& picture, const std::string& target,
                                LootVomitType type) const;
    Ref<ProtoSingleZidorRoomData> RoomData() const; // null between rounds
    Routine LockAfter(TimeSpan delay);
    Routine CheckToLockCard();
    void Lock();

    // Counters whose pictures haven't arrived yet.
    std::vector<SingleRoomCardProgressUpdateAmountParam> _counting;
    // Pictures whose reveal hasn't been played yet, by the index of the space that uncovered the last part of the
    // picture.
    std::unordered_map<int32_t, Ref<SingleImageModel>> _revealed;
    bool _hasPlayedZidor = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
