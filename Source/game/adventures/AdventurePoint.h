#pragma once
// AdventurePoint is a casino on the map of an adventure, with its rooms and the player's progress there.
//
//     point->Stars                                        // increases with each completed sticker collection
//     for (const auto& room : point->GetActiveVisibleZidorRooms()) …
//     point->GetHighestAffordableBetLevel(cards, room)
//
// An adventure point is unlocked once its adventure is unlocked and its own requirements are met. Until then, it
// listens for events that may affect the requirements.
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

    AdventurePoint() = default; // for deserialization
    AdventurePoint(const Ref<Adventures::Adventure>& adventure, const Ref<ProtoAdventurePoint>& proto);
    static void Describe(DescriptionOf<AdventurePoint>& type);

    Ref<ProtoAdventurePoint> Proto() const { return Current(_protoRef); } // null if a patch removed it
    bool IsOf(const Ref<ProtoAdventurePoint>& proto) const { return _protoRef == ProtoRef<ProtoAdventurePoint>(proto); }
    Ref<Adventures::Adventure> Adventure() const { return _adventure.Lock(); }
    PointState State() const noexcept { return _state; }
    bool IsOpen() const noexcept { return _state == PointState::Unlocked || _state == PointState::Complete; }
    bool IsVisible() const;  // whether it's shown on the map
    bool IsRequired() const; // whether the adventure can't be completed without it

    void Activate();
    void Deactivate();
    bool EvaluateUnlock(const Context& context); // returns whether the requirements are met; if so, unlocks the point
    void EvaluateIfLocked();                     // call this after changes that may affect the requirements
    void Unlock();
    // Completes the adventure point, even if it's still locked, and grants its reward.
    void Complete(bool setValues); // `setValues` also sets the attempt and completion counts to MaxCompletions
    void SetCompletedValues();     // like Complete(true), but without a reward or an event

    int32_t AttemptCount() const noexcept { return _attemptCount; }
    int32_t FailedAttemptCount() const noexcept { return _failedAttemptCount; }
    int32_t CompletionCount() const noexcept { return _completionCount; }
    void AddAttempt(int32_t increment) { _attemptCount += increment; }
    void AddAttemptCompletion(int32_t increment) { _completionCount += increment; }
    void AddAttemptFail(int32_t increment) { _failedAttemptCount += increment; }

    void SetStars(int32_t stars);
    Ref<ProtoStickerCollection> CurrentStickerCollection() const; // the collection for the next star; may be null
    bool IsStickerCollectionComplete() const;
    void ResetStickerSoftLimits();

    // Updates the rooms to match the content and the active live events.
    void InitializeZidorRoomsList();
    void CloseRoomsExcept(const Array<RoomRef>& offered); // refunds the powerups that wait in the others
    bool CheckRoomActivatedAndShowing(const RoomRef& room);
    std::vector<RoomRef> GetActiveVisibleZidorRooms();
    std::vector<RoomRef> GetActiveEventRooms() const; // the rooms that live events add to this casino
    bool HasMultipleRooms() { return GetActiveVisibleZidorRooms().size() > 1; }
    std::vector<Room> GetUnlockedRooms();
    std::vector<Room> LatestUnseenRoomUnlocks(); // unlocked rooms whose celebration hasn't been shown yet
    // Sets flags, but never clears them. Throws KeyNotFoundException if the casino doesn't have the room.
    void UpdateRoomSeenStates(const RoomRef& protoRoom, bool hasSeenRoomUnlockInterstitial,
                              bool hasSeenRoomSelectRoomUnlock, bool hasSeenStarUpRoomUnlock,
                              bool hasSeenCardSelectRoom);

    // Bet levels are indexes into GetUnlockedBetLevels(). The amounts are -1 if there is no such level.
    std::vector<Ref<ProtoZidorBetLevel>> GetUnlockedBetLevels(const Room& room) const;
    int32_t GetBetAmount(int32_t betLevel, const Room& room) const;
    int32_t GetMaxBetAmount(const Room& room) const;
    int32_t GetHighestAffordableBetLevel(int32_t numberOfCards, const Room& room); // 0 even if level 0 is too expensive
    int32_t GetNumberOfCardsSafe(int32_t numberOfCards, const Room& room);         // 0 if this number isn't available
    // Returns how many rounds the player can afford at the highest bet in ProtoRooms.back(), with chips or another
    // resource.
    int32_t NumberOfAvailableMaxBets(int32_t numberOfCards) const;
    int32_t NumberOfAvailableMaxBets(int32_t numberOfCards, const Resource& resource) const;

    // Powerups that the player rolled for the next round.
    void AddAvailablePowerupsBundle(Array<ProtoRef<ProtoPowerup>> newPowerupBundle, const RoomRef& zidorRoom,
                                    int32_t numCards, bool isPremium, std::vector<Meta::SerializedCost> costs = {});
    void ClearPowerupsBundles(const RoomRef& zidorRoom, int32_t numCards);

    int32_t Stars = 0;
    ProtoRef<ProtoZidorBetLevel> PreviousBetLevel; // the bet level that the player last chose here
    bool HasPlayerSeenActivate = false, HasPlayerSeenUnlock = false, HasPlayerSeenComplete = false;
    Dictionary<RoomRef, Ref<ZidorRoom>> ActiveZidorRooms;

    void OnSimLoaded() override;

protected:
    void Listen(SimSubscriber& events) override;

private:
    // Overloads for expressions in the content.
    int32_t MaxBetsOf(int32_t numberOfCards, const Ref<Resource>& resource) const;
    int32_t MaxBetsOfProto(int32_t numberOfCards, const Ref<ProtoResource>& resource) const;

    bool ReactsToEvents() const;
    void OnStickerCollectionCompleted(const StickerCollectionCompletedEvent& completed);

    WeakRef<Adventures::Adventure> _adventure;
    ProtoRef<ProtoAdventurePoint> _protoRef;
    PointState _state = PointState::Inactive;
    int32_t _attemptCount = 0, _failedAttemptCount = 0, _completionCount = 0;
};

} // namespace Brackwen::Sim::Adventures
