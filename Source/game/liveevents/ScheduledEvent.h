#pragma once
// A single run of a live event for the player. The EventScheduler starts and ends the run. While the event is active,
// the player has access to its rooms and quests, and benefits from its effects. Completed quests can still be claimed
// after the event.
//
//     for (const auto& [id, event] : sim->EventScheduler()->Events())
//         if (event->IsActive()) Show(*event->Proto(), event->TimeRemaining());
//     "exp": "Event.IsActive && Event.Values.Bools['double']"
//
// If the event's levels are collections, the run stores the player's current level and, for bonus rounds, the number of
// chips that the player has bet at each level.
#include "game/MetaSimObject.h"
#include "game/liveevents/AdminValues.h"

namespace Brackwen::Sim::Proto {
class EventProgressLevel;
class ProtoScheduledEvent;
class ProtoScheduledEventEffect;
class ProtoStickerCollection;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct StickerCollectionCompletedEvent;
struct StickerCollectionPiggyBetSave;

class ScheduledEvent final : public MetaSimObject {
public:
    using Collection = Ref<Proto::ProtoStickerCollection>;

    // The key of stored bets: how many times the levels have started over, and the path of the collection.
    struct PiggyKey {
        int32_t RecompletionIndex = 0;
        std::string Collection;
        bool operator==(const PiggyKey&) const = default;
        int32_t GetHashCode() const { return RecompletionIndex * 31 + HashOf(Collection); }
        static void Describe(DescriptionOf<PiggyKey>& type);
    };
    struct Run {
        std::string EventId;
        SimTime Start, End;
    };

    explicit ScheduledEvent(const Ref<ProtoScheduledEvent>& proto = {}, Run run = {},
                            Ref<AdminValues> values = New<AdminValues>());
    static void Describe(DescriptionOf<ScheduledEvent>& type);

    Ref<ProtoScheduledEvent> Proto() const; // null if a patch removed it
    const ProtoRef<ProtoScheduledEvent>& ProtoReference() const noexcept { return _protoRef; }
    const std::string& EventId() const noexcept { return _eventId; }
    const Ref<AdminValues>& Values() const noexcept { return _values; }

    SimTime StartTime() const noexcept { return _startTime; }
    SimTime EndTime() const noexcept { return _endTime; }
    void SetEndTime(SimTime endTime) { _endTime = endTime; }
    bool IsPastStart() const; // false outside a simulation, like the next two functions
    bool IsPastEnd() const;
    bool IsInActivationWindow() const { return IsPastStart() && !IsPastEnd(); }
    std::optional<TimeSpan> TimeUntilActive() const; // empty once the start time has passed
    std::optional<TimeSpan> TimeRemaining() const;   // empty while the event isn't active

    bool IsActive() const noexcept { return _isActive; }
    bool WasEverActive() const noexcept { return _wasActivated; }
    bool WasSkipped() const noexcept { return _wasSkipped; }

    void StartSession();
    void Activate();
    void Deactivate(); // the event's rooms stay open until UpdateRooms() is called
    void UpdateRooms() const;
    void Skip();        // for an event that ends without ever having been active
    void Unschedule();  // for an event that is cancelled before it has ever been active
    void StartQuests(); // must be called again after the slot for event quests has been reset

    // Levels. CurrentStickerCollection() is null after the last level.
    bool IsBonusRoundEvent() const;
    Collection CurrentStickerCollection() const;
    Dictionary<std::string, std::string> CurrentProgressImageFields() const;
    int32_t CurrentStickerCollectionIndex() const noexcept { return _currentCollection; }
    int32_t CurrentRecompletionIndex() const noexcept { return _currentRecompletionIndex; }
    int32_t CurrentRewardsTrackNodeIndex() const noexcept { return _currentCollection - 1; }
    const Dictionary<PiggyKey, FixedPointNumber>& BonusRoundPiggyLoot() const noexcept { return _bonusRoundPiggyLoot; }

    // Popups and pages that the player has seen.
    int32_t PopupShownCount() const noexcept { return _popupShownCount; }
    DateTime LastPopupTime() const noexcept { return _lastPopupTime; }
    void MarkSeenEventPopup(DateTime time);
    bool ShouldShowBoostInfoPage() const;
    void MarkSeenBoostInfoPage(DateTime time) { _lastBoostInfoPageTime = time; }

protected:
    void Listen(SimSubscriber& events) override;

private:
    Ref<EventProgressLevel> CurrentLevel() const; // null after the last level
    void RunEffects(const std::vector<Ref<ProtoScheduledEventEffect>>& effects);
    void OnStickerCollectionCompleted(const StickerCollectionCompletedEvent& completed);
    void OnPiggyBetSaved(const StickerCollectionPiggyBetSave& bet);

    ProtoRef<ProtoScheduledEvent> _protoRef;
    Ref<AdminValues> _values;
    SimTime _startTime, _endTime;
    std::string _eventId;
    bool _wasActivated = false, _isActive = false, _wasSkipped = false;
    int32_t _popupShownCount = 0;
    DateTime _lastPopupTime, _lastBoostInfoPageTime;
    int32_t _currentCollection = 0, _currentRecompletionIndex = 0;
    Dictionary<PiggyKey, FixedPointNumber> _bonusRoundPiggyLoot;
};

// The ScheduledEvent is the sender of both events.
struct ScheduledEventStartedEvent {
    Ref<ScheduledEvent> Event;
    static void Describe(DescriptionOf<ScheduledEventStartedEvent>& type);
};
struct ScheduledEventEndedEvent {
    Ref<ScheduledEvent> Event;
    static void Describe(DescriptionOf<ScheduledEventEndedEvent>& type);
};

} // namespace Brackwen::Sim::Meta
