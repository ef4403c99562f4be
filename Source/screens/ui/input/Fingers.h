#pragma once
// Interfaces for components that handle touch gestures on objects in the world, such as buildings on the map. The
// FingerInputPanel calls them.
//
//     class Building : public Component, public IFingersTapHandler {
//         bool OnFingersTap(const Finger*) override { Open(); return true; }        // true: the tap is handled
//     };
#include "screens/EngineNames.h"

namespace Brackwen::Client {

struct Finger {
    int32_t Id = 0;
    Vec2 Position; // pixels
};

// The fingers on the screen, in the order in which they touched it.
struct FingerData {
    std::vector<Finger> fingers;

    size_t Count() const noexcept { return fingers.size(); }
    Finger* GetById(int32_t fingerId) {
        const auto found = std::ranges::find(fingers, fingerId, &Finger::Id);
        return found == fingers.end() ? nullptr : &*found;
    }
    // Returns the centre of the fingers' bounding box, or zero if there are no fingers.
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
    virtual bool OnFingersTap(const Finger* finger) = 0; // null if a tutorial simulates the tap
};
class IFingersDoubleTapHandler {
public:
    virtual bool OnFingersDoubleTap(const Finger& finger) = 0;
};
class IFingersDragHandler {
public:
    virtual bool OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) = 0;
    virtual bool OnFingersStartDrag(const Finger& finger) = 0; // returns whether the object takes the drag
    virtual bool OnFingersEndDrag(const Finger& finger) = 0;
    virtual bool OnFingersOffDrag(const Finger& finger) = 0; // called while the first finger isn't over this object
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
    virtual bool OnFingersClickDisqualified() = 0; // called when the touch can no longer become a tap
};

} // namespace Brackwen::Client
