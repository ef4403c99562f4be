#pragma once
// One stop on the map of an adventure: a casino with its rooms, and the player's progress there.
//
//     point->Stars                                        // rises with each sticker collection that is completed
//     for (const auto& room : point->GetActiveVisibleZidorRooms()) …
//     point->GetHighestAffordableBetLevel(cards, room)
//
// It opens when its adventure is open and its own condition is met. Until then, it listens for changes that may meet
// the condition.
#include "game/MetaSimObject.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/zidor/ZidorRoom.h"

namespace Brackwen::Sim::Meta {
class Resource;
struct StickerCollectionCompletedEvent;
} // namespace Brackwen::Sim::Meta
namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;
}

namespace Brackwen::Sim::Adventures {

enum class PointState : int32_t { Inactive, Locked, Unlocked, Complete };
void Describe(DescriptionOf<PointState>& type);

class AdventurePoint final : public MetaSimObject {
public:
    using Context = Ref<Proto::AdventureContext>;
    using RoomRef = ProtoRef<ProtoZidorRoom>;
    using Room = Ref<ProtoZidorRoom>;

    AdventurePoint() = default; // for loading
    AdventurePoint(const Ref<Adventures::Adventure>& adventure, const Ref<ProtoAdventurePoint>& proto);
    static void Describe(DescriptionOf<AdventurePoint>& type);

    Ref<ProtoAdventurePoint> Proto() const { return Current(_protoRef); } // null if a patch removed it
    bool IsOf(const Ref<ProtoAdventurePoint>& proto) const { return _protoRef == ProtoRef<ProtoAdventurePoint>(proto); }
    Ref<Adventures::Adventure> Adventure() const { return _adventure.Lock(); }
    PointState State() const noexcept { return _state; }
    bool IsOpen() const noexcept { return _state == PointState::Unlocked || _state == PointState::Complete; }
    bool IsVisible() const;  // whether it's shown on the map
    bool IsRequired() const; // whether the adventure is incomplete without it

    void Activate();
    void Deactivate();
    bool EvaluateUnlock(const Context& context); // whether the condition is met; if so, a locked point opens
    void EvaluateIfLocked();                     // call it after changes that may have met the condition
    void Unlock();
    // Completes the point, even if it's still locked. The player gets its reward.
    void Complete(bool setValues); // `setValues` also sets the counts as if the player had played
    void SetCompletedValues();     // the same, but without a reward or an event

    int32_t AttemptCount() const noexcept { return _attemptCount; }
    int32_t FailedAttemptCount() const noexcept { return _failedAttemptCount; }
    int32_t CompletionCount() const noexcept { return _completionCount; }
    void AddAttempt(int32_t increment) { _attemptCount += increment; }
    void AddAttemptCompletion(int32_t increment) { _completionCount += increment; }
    void AddAttemptFail(int32_t increment) { _failedAttemptCount += increment; }

    void SetStars(int32_t stars);
    Ref<ProtoStickerCollection> CurrentStickerCollection() const; // for the next star; may be null
    bool IsStickerCollectionComplete() const;
    void ResetStickerSoftLimits();

    // Brings the rooms in line with the content.
    void InitializeZidorRoomsList();
    void CloseRoomsExcept(const Array<RoomRef>& offered); // refunds the powerups that wait in the others
    bool CheckRoomActivatedAndShowing(const RoomRef& room);
    std::vector<RoomRef> GetActiveVisibleZidorRooms();
    std::vector<RoomRef> GetActiveEventRooms() const; // the rooms that live events bring here
    bool HasMultipleRooms() { return GetActiveVisibleZidorRooms().size() > 1; }
    std::vector<Room> GetUnlockedRooms();
    std::vector<Room> LatestUnseenRoomUnlocks(); // unlocked rooms that are still to be celebrated
    // What was seen before stays seen. Throws KeyNotFoundException if the room isn't here.
    void UpdateRoomSeenStates(const RoomRef& protoRoom, bool hasSeenRoomUnlockInterstitial,
                              bool hasSeenRoomSelectRoomUnlock, bool hasSeenStarUpRoomUnlock,
                              bool hasSeenCardSelectRoom);

    // Bet levels are indexes in GetUnlockedBetLevels(). An amount of -1 means that there is no such level.
    std::vector<Ref<ProtoZidorBetLevel>> GetUnlockedBetLevels(const Room& room) const;
    int32_t GetBetAmount(int32_t betLevel, const Room& room) const;
    int32_t GetMaxBetAmount(const Room& room) const;
    int32_t GetHighestAffordableBetLevel(int32_t numberOfCards, const Room& room); // 0 even if that is too expensive
    int32_t GetNumberOfCardsSafe(int32_t numberOfCards, const Room& room);         // 0 if that many can't be used
    // How many rounds the player could pay for at the highest bet in ProtoRooms.back(), with chips or another resource.
    int32_t NumberOfAvailableMaxBets(int32_t numberOfCards) const;
    int32_t NumberOfAvailableMaxBets(int32_t numberOfCards, const Resource& resource) const;

    // Powerups that the player rolled for the next round.
    void AddAvailablePowerupsBundle(Array<ProtoRef<ProtoPowerup>> newPowerupBundle, const RoomRef& zidorRoom,
                                    int32_t numCards, bool isPremium, std::vector<Meta::SerializedCost> costs = {});
    void ClearPowerupsBundles(const RoomRef& zidorRoom, int32_t numCards);

    int32_t Stars = 0;
    ProtoRef<ProtoZidorBetLevel> PreviousBetLevel; // the player's last choice here
    bool HasPlayerSeenActivate = false, HasPlayerSeenUnlock = false, HasPlayerSeenComplete = false;
    Dictionary<RoomRef, Ref<ZidorRoom>> ActiveZidorRooms;

    void OnSimLoaded() override;

protected:
    void Listen(SimSubscriber& events) override;

private:
    // For content.
    int32_t MaxBetsOf(int32_t numberOfCards, const Ref<Resource>& resource) const;
    int32_t MaxBetsOfProto(int32_t numberOfCards, const Ref<ProtoResource>& resource) const;

    bool IsListening() const;
    void OnStickerCollectionCompleted(const StickerCollectionCompletedEvent& completed);

    WeakRef<Adventures::Adventure> _adventure;
    ProtoRef<ProtoAdventurePoint> _protoRef;
    PointState _state = PointState::Inactive;
    int32_t _attemptCount = 0, _failedAttemptCount = 0, _completionCount = 0;
};

} // namespace Brackwen::Sim::Adventures
