#pragma once
// The interfaces through which objects of the world, such as buildings on the map, learn of the fingers on them. A
// component implements one or more of them, and the FingerInputPanel calls them.
//
//     class Building : public Component, public IFingersTapHandler {
//         bool OnFingersTap(const Finger*) override { Open(); return true; }        // true: no other object is told
//     };
#include "screens/EngineNames.h"

namespace Brackwen::Client {

struct Finger {
    int32_t Id = 0;
    Vec2 Position; // pixels
};

// Fingers that are down together, in the order in which they came.
struct FingerData {
    std::vector<Finger> fingers;

    size_t Count() const noexcept { return fingers.size(); }
    Finger* GetById(int32_t fingerId) {
        const auto found = std::ranges::find(fingers, fingerId, &Finger::Id);
        return found == fingers.end() ? nullptr : &*found;
    }
    // The centre of the box around all fingers; 0 without any.
    Vec2 MedianCenter() const {
        if (fingers.empty()) return {};
        Vec2 low = fingers.front().Position, high = low;
        for (const Finger& finger : fingers) {
            low = {std::min(low.x, finger.Position.x), std::min(low.y, finger.Position.y)};
            high = {std::max(high.x, finger.Position.x), std::max(high.y, finger.Position.y)};
        }
        return (low + high) * 0.5f;
    }
};

class IFingersTapAndHoldHandler {
public:
    virtual bool OnFingersTapAndHold(const Finger& finger) = 0;
};
class IFingersTapHandler {
public:
    virtual bool OnFingersTap(const Finger* finger) = 0; // null: a tutorial taps, not a finger
};
class IFingersDoubleTapHandler {
public:
    virtual bool OnFingersDoubleTap(const Finger& finger) = 0;
};
class IFingersDragHandler {
public:
    virtual bool OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) = 0;
    virtual bool OnFingersStartDrag(const Finger& finger) = 0; // true: it gets the drag
    virtual bool OnFingersEndDrag(const Finger& finger) = 0;
    virtual bool OnFingersOffDrag(const Finger& finger) = 0; // the first finger isn't over it
};
class IFingersDownHandler {
public:
    virtual bool OnFingerDown(const Finger& finger, const FingerData& fingerData) = 0;
};
class IFingersUpHandler {
public:
    virtual bool OnFingerUp(const Finger& finger, const FingerData& fingerData) = 0;
};
class IFingersClickDisqualified {
public:
    virtual bool OnFingersClickDisqualified() = 0; // the touch on it can't become a tap any more
};

} // namespace Brackwen::Client
