#pragma once
// Small decorative components for the scenes of the world.
//
//     {"type": "RandomStartRotation", "possibleRotations": [[0, 0, 0], [0, 0, 12]]}
//     {"type": "ConstructionBoxBreak", "pieces": ["Lid", "Left", "Right"], "forceLocation": "Middle"}
//     {"type": "CloudDissipator"}                  // the code that opens an area calls Show and Dissipate
//     {"type": "AdventurePointModel", "unlockedGroup": "Open", "activatedGroup": "Closed"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"
#include "screens/ui/input/Fingers.h"

#include <random>

namespace Brackwen::Sim::Adventures {
class AdventurePoint;
}

namespace Brackwen::Client {

// Gives its object a random initial rotation, so that copies of a template look different.
class RandomStartRotation final : public Component {
public:
    static void Describe(DescriptionOf<RandomStartRotation>& type);
    std::vector<Vec3> possibleRotations;
    void Start() override;
};

// A box that bursts into pieces as soon as it appears, and is destroyed after its lifetime.
class ConstructionBoxBreak final : public Component {
public:
    static void Describe(DescriptionOf<ConstructionBoxBreak>& type);

    std::vector<Handle<SceneObject>> pieces;
    Handle<SceneObject> forceLocation; // the origin of the force; null: the box's position
    float forceAmount = 8, forceRadius = 3, upwardsMod = 0.6f, randomForceMultiplier = 0.5f;
    float gravity = 9.8f;
    float lifetime = 4; // seconds

    void Start() override;
    void Update() override;

private:
    std::vector<Vec3> _speeds; // velocity of each piece
};

// Clouds that cover a part of the map until the player discovers it.
class CloudDissipator final : public Component {
public:
    static void Describe(DescriptionOf<CloudDissipator>& type);

    bool IsShowing() const { return Owner().IsActiveSelf() && !_isFading; }
    void Show();
    void Dissipate(bool isInstant);

private:
    void SetPlaying(bool isPlaying); // starts or stops the animations and particles

    std::vector<std::pair<Handle<TimelinePlayer>, float>> _paused; // paused animations, and their speeds
    bool _isFading = false;
};

// A map marker that shows the player's progress at an adventure point.
class AdventurePointModel final : public Component, public IFingersTapHandler {
public:
    static void Describe(DescriptionOf<AdventurePointModel>& type);

    Handle<SceneObject> activatedGroup, unlockedGroup, completedGroup; // at most one is visible
    Ref<SceneObject> activatedFx, unlockedFx, completedFx;             // shown briefly when the visible group changes
    EventList<AdventurePointModel&, const Finger*> onTap;

    const Ref<Sim::Adventures::AdventurePoint>& Point() const noexcept { return _point; }
    void SetAdventurePoint(const Ref<Sim::Adventures::AdventurePoint>& point);
    void SetActivated(bool isInstant) { ShowGroup(&activatedGroup, isInstant ? nullptr : activatedFx); }
    void SetUnlocked(bool isInstant);
    void SetCompleted(bool isInstant) { ShowGroup(&completedGroup, isInstant ? nullptr : completedFx); }
    void SetInactive() { ShowGroup(nullptr, nullptr); }

    bool OnFingersTap(const Finger* finger) override {
        onTap.Raise(*this, finger);
        return true;
    }

private:
    void ShowGroup(const Handle<SceneObject>* group, const Ref<SceneObject>& effect);

    Ref<Sim::Adventures::AdventurePoint> _point;
};

} // namespace Brackwen::Client
