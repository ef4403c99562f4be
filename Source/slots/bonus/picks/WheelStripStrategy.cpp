#include "slots/bonus/picks/WheelStripStrategy.h"

#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

void WheelStripCard::Describe(DescriptionOf<WheelStripCard>& type) {
    using Self = WheelStripCard;
    QZ_EACH(QZ_RECORD_FIELD, CurrentlyDisplaying, StripIndex)
    type.Field("_obj", &Self::Slot);
    type.Property("LocalPosition", &Self::LocalPosition, &Self::SetLocalPosition);
    type.Method("GetPositionXorY", &Self::GetPositionXorY);
}

Vec3 WheelStripCard::LocalPosition() const { return Slot ? ZodaDerira2::LocalPosition(*Slot) : Vec3(); }
void WheelStripCard::SetLocalPosition(const Vec3& position) {
    if (Slot) ZodaDerira2::SetLocalPosition(*Slot, position);
}

void WheelStripStrategy::Describe(DescriptionOf<WheelStripStrategy>& type) {
    using Self = WheelStripStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StripData, OnCardDisplayedCallback)
    type.Property("Cards", &Self::Cards);
    type.Property("CardAtWinLocationIndex", &Self::CardAtWinLocationIndex);
    type.Method("Setup", &Self::Setup,
                {"owner", "container", "cardWidth", "cardHeight", "cardsToDisplay", "winPosition", "cardTemplateTag",
                 "horizontal"});
    type.Method("DisplayCardWithId", &Self::DisplayCardWithId, {"cardIndex", "stripIndex", "forceDisplay"});
    type.Method("StartIdleSpin", &Self::StartIdleSpin, {"velocity"});
    type.Method("StopIdleSpin", &Self::StopIdleSpin);
    type.Method("StartSpin", &Self::StartSpin, {"rampUpDistance", "duration", "velocityAfterStart", "easeType"});
    type.Method("StopAtIndex", &Self::StopAtIndex,
                {"index", "duration", "direction", "easeType", "stripLoops", "overShootDistance"});
    type.Method("Translate", &Self::Translate,
                {"distance", "startElapsedTime", "duration", "easeType", "unclampFinalUpdate"});
    type.Method("UpdateCards", &Self::UpdateCards, {"delta"});
    type.Method("CurrentCardDisplacement", &Self::CurrentCardDisplacement);
}

void WheelStripStrategy::Setup(const Ref<LuaValue>& owner, const Ref<SceneObject>& container, float cardWidth,
                               float cardHeight, int32_t cardsToDisplay, int32_t winPosition,
                               const std::string& cardTemplateTag, bool horizontal) {
    static constexpr int32_t cMaxCards = 100;
    _owner = owner;
    _size = horizontal ? cardWidth : cardHeight;
    if (!container || !(_size > 0) || cardsToDisplay < 1 || cardsToDisplay > cMaxCards)
        throw ArgumentException("A strip needs a container, and 1 to 100 cards whose size is positive.");
    _winPosition = winPosition;
    _looks = Game().Tags.Get(cardTemplateTag);
    _unusedLooks.Clear();
    _first = 0;
    for (const auto& card : std::exchange(_cards, {}))
        if (card->Slot) GetWorld().Destroy(*card->Slot);
    for (int32_t i = 0; i < cardsToDisplay; ++i) {
        const auto slot = New<SceneObject>();
        slot->Name = "card" + std::to_string(i);
        slot->SetParent(container.Get());
        DestroyWith(*this, *slot);
        _cards.push_back(New<WheelStripCard>());
        _cards.back()->Slot = slot.Get();
        _cards.back()->IsHorizontal = horizontal;
        _cards.back()->StripIndex = i;
        SetPosition(i, static_cast<float>(i) * _size);
    }
}

float WheelStripStrategy::PositionOf(int32_t card) const {
    return _cards.at(static_cast<size_t>(card))->GetPositionXorY();
}

void WheelStripStrategy::SetPosition(int32_t card, float position) {
    const WheelStripCard& moved = *_cards[static_cast<size_t>(card)];
    if (moved.Slot) moved.Slot->Place.position = moved.IsHorizontal ? Vec2{position, 0} : Vec2{0, position};
}

int32_t WheelStripStrategy::CardAfter(int32_t card, int32_t count) const {
    const auto all = static_cast<int32_t>(_cards.size());
    return ((card + count) % all + all) % all;
}

int32_t WheelStripStrategy::WrapStripIndex(int32_t index) const {
    const auto all = static_cast<int32_t>(StripData->Items().size());
    return all == 0 ? 0 : (index % all + all) % all;
}

int32_t WheelStripStrategy::WinningIndex() const {
    return WrapStripIndex(_winPosition + _cards[static_cast<size_t>(_first)]->StripIndex);
}

// Reuses a look that no card is showing, or builds a new one.
Ref<SceneObject> WheelStripStrategy::TakeLook(const std::string& id) {
    auto& unused = _unusedLooks[id];
    if (!unused.empty()) {
        const Ref<SceneObject> look = std::move(unused.back());
        unused.pop_back();
        return look;
    }
    const SceneObject* look = _looks ? _looks->Find(id) : nullptr;
    return look ? look->Instantiate(nullptr) : nullptr;
}

void WheelStripStrategy::DisplayCardWithId(int32_t cardIndex, int32_t stripIndex, bool forceDisplay) {
    const Ref<WheelStripCard> card = _cards.at(static_cast<size_t>(cardIndex));
    const auto at = static_cast<size_t>(stripIndex);
    const std::string id = at < StripData->Items().size() ? StripData->Items()[at].ToString() : std::string();
    card->StripIndex = stripIndex;
    Ref<SceneObject> before;
    if (forceDisplay || !card->CurrentlyDisplaying || card->CurrentlyDisplaying->Name != id) {
        if (card->CurrentlyDisplaying) {
            before = RefTo(card->CurrentlyDisplaying.Get());
            before->SetActive(false); // remains a child of the card, so that scripts can still access it
            _unusedLooks[before->Name].push_back(before);
        }
        const Ref<SceneObject> look = id.empty() ? nullptr : TakeLook(id);
        card->CurrentlyDisplaying = look.Get();
        if (look) {
            look->Place.position = {};
            look->SetParent(card->Slot.Get(), 0); // inserted before the hidden looks
            look->SetActive(true);
            InitializeArt(*look);
        }
    }
    if (OnCardDisplayedCallback) OnCardDisplayedCallback->Call({Value(_owner), Value(before), Value(card)});
}

void WheelStripStrategy::UpdateCards(float delta) {
    if (_cards.empty()) return;
    const float step = std::copysign(_size, delta);
    const float whole = std::floor(std::abs(delta) / _size);
    static constexpr float cMax = 10'000; // maximum number of cards per frame
    if (!(whole <= cMax)) throw ArgumentOutOfRangeException("delta", "The strip can't move so far at once.");
    for (float moved = 0; moved < whole; ++moved) MoveCards(step);
    MoveCards(delta - step * whole);
}

void WheelStripStrategy::MoveCards(float delta) {
    // A card moves from one end of the strip to the other when it is half a card beyond the end, minus `cEarly` units.
    static constexpr float cEarly = 0.5f;
    for (int32_t i = 0; i < std::ssize(_cards); ++i) SetPosition(i, PositionOf(i) + delta);
    const int32_t first = _first, last = CardAfter(first, -1);
    const auto indexOf = [&](int32_t card) { return _cards[static_cast<size_t>(card)]->StripIndex; };
    if (delta > 0 && PositionOf(last) >= _size * (static_cast<float>(_cards.size()) - 0.5f) - cEarly) {
        SetPosition(last, PositionOf(first) - _size);
        _first = last;
        DisplayCardWithId(last, WrapStripIndex(indexOf(first) - 1), false);
    } else if (delta < 0 && PositionOf(first) <= cEarly - _size * 0.5f) {
        SetPosition(first, PositionOf(last) + _size);
        _first = CardAfter(first, 1);
        DisplayCardWithId(first, WrapStripIndex(indexOf(last) + 1), false);
    }
}

void WheelStripStrategy::StartIdleSpin(float velocity) {
    if (_motion == Motion::Spinning || _isStopping) return;
    _velocity = velocity;
    if (std::exchange(_motion, Motion::Idling) == Motion::Still) StartRoutine(KeepTurning());
}

void WheelStripStrategy::StopIdleSpin() {
    if (_motion == Motion::Idling) _motion = Motion::EndingIdle;
}

Routine WheelStripStrategy::KeepTurning() {
    while ((_motion == Motion::Idling || _motion == Motion::Spinning) && !_isStopping) {
        UpdateCards(_velocity * GetWorld().FrameSeconds());
        co_await NextFrame();
    }
    _motion = Motion::Still;
}

// Script routines may outlive the stage, so they hold a reference to the strip until they end.
Ref<PendingRoutine> WheelStripStrategy::StartSpin(float rampUpDistance, float duration, float velocityAfterStart,
                                                  EaseType easeType) {
    return New<PendingRoutine>(RampUp(RefTo(this), rampUpDistance, duration, velocityAfterStart, easeType));
}

Routine WheelStripStrategy::RampUp(Ref<WheelStripStrategy> self, float distance, float duration, float velocity,
                                   EaseType ease) {
    if (_motion == Motion::Spinning || _isStopping) co_return;
    StopIdleSpin();
    while (_motion == Motion::Idling || _motion == Motion::EndingIdle) co_await NextFrame();
    if (_motion == Motion::Spinning || _isStopping) co_return; // another spin or stop has started in the meantime
    _motion = Motion::Spinning;
    struct RampingUp { // resets the motion even if the calling routine is stopped
        Motion& motion;
        bool isComplete = false;
        ~RampingUp() {
            if (!isComplete) motion = Motion::Still;
        }
    } rampingUp{_motion};
    co_await MoveOverTime(self, distance, 0, duration, ease, true);
    _velocity = velocity;
    rampingUp.isComplete = true;
    StartRoutine(KeepTurning());
}

Ref<PendingRoutine> WheelStripStrategy::Translate(float distance, float startElapsedTime, float duration,
                                                  EaseType easeType, bool unclampFinalUpdate) {
    return New<PendingRoutine>(
        MoveOverTime(RefTo(this), distance, startElapsedTime, duration, easeType, unclampFinalUpdate));
}

// If `isUnclamped` is true, the last frame isn't cut off at `duration`, so the strip may move further than `distance`.
Routine WheelStripStrategy::MoveOverTime(Ref<WheelStripStrategy> self, float distance, float elapsed, float duration,
                                         EaseType ease, bool isUnclamped) {
    float moved = 0;
    const auto moveTo = [&](float target) { UpdateCards(target - std::exchange(moved, target)); };
    for (; elapsed < duration; elapsed += GetWorld().FrameSeconds()) {
        moveTo(distance * Evaluate(ease, elapsed, duration));
        co_await NextFrame();
    }
    moveTo(isUnclamped ? distance * Evaluate(ease, elapsed, duration) : distance);
    co_await NextFrame();
}

Ref<PendingRoutine> WheelStripStrategy::StopAtIndex(int32_t index, float duration, int32_t direction, EaseType easeType,
                                                    int32_t stripLoops, float overShootDistance) {
    return New<PendingRoutine>(
        Stop(RefTo(this), index, duration, direction >= 1, easeType, stripLoops, overShootDistance));
}

Routine WheelStripStrategy::Stop(Ref<WheelStripStrategy> self, int32_t index, float duration, bool isForward,
                                 EaseType ease, int32_t loops, float overshoot) {
    if (_motion == Motion::Idling || _motion == Motion::EndingIdle || _isStopping || _cards.empty()) co_return;
    _isStopping = true;
    const struct Stopped { // resets the flag even if the calling routine is stopped
        bool& isStopping;
        ~Stopped() { isStopping = false; }
    } stopped{_isStopping};
    while (_motion == Motion::Spinning) co_await NextFrame();

    const int32_t from = WinningIndex(), loopSteps = static_cast<int32_t>(StripData->Items().size()) * loops;
    const int32_t steps = loopSteps + WrapStripIndex(isForward ? from - index : index - from);
    const float distance = _size * static_cast<float>(isForward ? steps : -steps);
    const float toTarget = distance - CurrentCardDisplacement();
    co_await MoveOverTime(self, toTarget + overshoot, 0, duration, ease, false);
    if (WinningIndex() == WrapStripIndex(index)) co_return;
    QzLogger::LogError("WheelStripStrategy", "FROM {0} STOPPED AT {1}! instead of {2}", from, WinningIndex(), index);
    QzLogger::LogError("WheelStripStrategy",
                       "debugStripLoops = {0}\ndebugLoops = {1}\ndebugIndexDistance = {2}\ndebugDistanceToTarget = "
                       "{3}\ndebugFinalDistance = {4}\ndebugFinalFinalDistance = {5}\n",
                       loops, loopSteps, steps, distance, toTarget, toTarget + overshoot);
}

} // namespace ZodaDerira2::Strategies
