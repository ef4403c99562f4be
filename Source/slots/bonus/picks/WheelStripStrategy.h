#pragma once
// A strip of cards that moves past a window like a wheel of fortune. Scripts fill and spin the strip, and determine
// where it stops.
//
//     for _, prize in ipairs({"Coin", "Gem", "Coin", "Crown"}) do Wheel.StripData:Add(prize) end
//     Wheel.OnCardDisplayedCallback = function(owner, before, card) … end  -- card.StripIndex, card.CurrentlyDisplaying
//     Wheel:Setup(self, Window, 160, 200, 5, 2, "Cards", true)             -- 5 cards, left to right; the third wins
//     for i = 0, 4 do Wheel:DisplayCardWithId(i, i, true) end
//     Wheel:StartIdleSpin(-80)                                             -- units per second
//     YieldIEnum(Wheel:StartSpin(-600, 1, -1200, EaseType.QuadraticEaseIn))
//     YieldIEnum(Wheel:StopAtIndex(3, 2.5, 0, EaseType.BackEaseOut, 2, 0)) -- after two rounds; direction 1: reversed
//     local won = Wheel.Cards[Wheel.CardAtWinLocationIndex]                -- won.StripIndex is 3
//
// The children of the object with the tag "Cards" are the looks of the prizes, and are named after them. There can be
// more prizes than cards: a card that leaves the strip at one end reappears at the other end with the next prize.
#include "slots/effects/EaseType.h"
#include "slots/scripts/LuaList.h"
#include "slots/scripts/LuaValue.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

struct WheelStripCard final : Object {
    static void Describe(DescriptionOf<WheelStripCard>& type);
    Handle<SceneObject> CurrentlyDisplaying; // null if the prize has no look
    int32_t StripIndex = 0;
    Handle<SceneObject> Slot; // the object that moves
    bool IsHorizontal = false;
    float GetPositionXorY() const { return IsHorizontal ? LocalPosition().x : LocalPosition().y; } // along the strip

private:
    Vec3 LocalPosition() const;
    void SetLocalPosition(const Vec3& position);
};

class WheelStripStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WheelStripStrategy>& type);

private:
    using Pending = Ref<PendingRoutine>;

    void Setup(const Ref<LuaValue>& owner, const Ref<SceneObject>& container, float cardWidth, float cardHeight,
               int32_t cardsToDisplay, int32_t winPosition, const std::string& cardTemplateTag, bool horizontal);
    void DisplayCardWithId(int32_t cardIndex, int32_t stripIndex, bool forceDisplay);
    void StartIdleSpin(float velocity);
    void StopIdleSpin();
    Pending StartSpin(float rampUpDistance, float duration, float velocityAfterStart, EaseType easeType);
    Pending StopAtIndex(int32_t index, float duration, int32_t direction, EaseType easeType, int32_t stripLoops,
                        float overShootDistance);
    Pending Translate(float distance, float startElapsedTime, float duration, EaseType easeType,
                      bool unclampFinalUpdate);
    void UpdateCards(float delta); // moves the strip by `delta`
    float CurrentCardDisplacement() const { return PositionOf(_first); }

    Routine RampUp(Ref<WheelStripStrategy> self, float distance, float duration, float velocity, EaseType ease);
    Routine Stop(Ref<WheelStripStrategy> self, int32_t index, float duration, bool isForward, EaseType ease,
                 int32_t loops, float overshoot);
    Routine MoveOverTime(Ref<WheelStripStrategy> self, float distance, float elapsed, float duration, EaseType ease,
                         bool isUnclamped);
    Routine KeepTurning();

    void MoveCards(float delta); // `delta` is at most a card's size
    float PositionOf(int32_t card) const;
    void SetPosition(int32_t card, float position);
    int32_t CardAfter(int32_t card, int32_t count) const; // wraps around after the last card
    int32_t WrapStripIndex(int32_t index) const;          // wraps around after the last prize
    int32_t WinningIndex() const;
    std::vector<Ref<WheelStripCard>> Cards() const { return _cards; }
    int32_t CardAtWinLocationIndex() const { return _cards.empty() ? 0 : CardAfter(_first, _winPosition); }
    Ref<SceneObject> TakeLook(const std::string& id);

    Ref<LuaList> StripData = New<LuaList>(); // the names of the prizes
    Ref<LuaValue> OnCardDisplayedCallback;

    Ref<LuaValue> _owner;
    std::vector<Ref<WheelStripCard>> _cards;
    int32_t _first = 0, _winPosition = 0; // the card with the lowest position, and the winning card's distance from it
    float _size = 0;                      // the length of a card along the strip
    Handle<SceneObject> _looks;
    Dictionary<std::string, std::vector<Ref<SceneObject>>> _unusedLooks;

    enum class Motion : uint8_t { Still, Idling, EndingIdle, Spinning } _motion = Motion::Still;
    float _velocity = 0;
    bool _isStopping = false;
};

} // namespace ZodaDerira2::Strategies
