#pragma once
// Components that position objects relative to the screen or to other objects.
//
//     {"type": "ObjectCommandAnchor", "toggle": true, "objectToCommand": "Coin", "anchor": "UpperRight"}    of the screen
//     {"type": "RendererBoundsAnchor", "Target": "Title", "AnchorLocation": "Right", "Padding": 10}         beside Title
//     {"type": "ObjectFolder", "foldNormal": ["LeftPage"], "foldReverse": ["RightPage"], "fold": 70}        like pages
#include "slots/scene/Anchors.h"

namespace ZodaDerira2 {

class ObjectCommandAnchor final : public Component {
public:
    static void Describe(DescriptionOf<ObjectCommandAnchor>& type);
    void Start() override;
    void Update() override;

private:
    bool toggle = false; // whether the object is kept at the anchor
    Handle<SceneObject> objectToCommand;
    AnchorLocation anchor = AnchorLocation::MiddleCenter;
};

class RendererBoundsAnchor final : public Component {
public:
    enum class Direction : int32_t { Left, Right, Top, Bottom };
    static void Describe(DescriptionOf<RendererBoundsAnchor>& type);
    void Start() override { UpdateAnchor(); }
    void Update() override {
        if (!RunOnlyOnce) UpdateAnchor();
    }
    void UpdateAnchor();
    void AnchorX(float targetX); // moves the object to this world x, at the target's height
    void AnchorY(float targetY);

private:
    Handle<SceneObject> Target;
    Direction AnchorLocation = Direction::Left;
    float Padding = 0;
    bool RunOnlyOnce = true;
    bool WithBoundSize = true; // whether its edge is placed next to the target, instead of its centre
};
void Describe(DescriptionOf<RendererBoundsAnchor::Direction>& type);

// Rotates groups of objects about their vertical axis. Clips animate `fold`.
class ObjectFolder final : public Component {
public:
    static void Describe(DescriptionOf<ObjectFolder>& type);
    void LateUpdate() override;

private:
    void SetSpacing(); // moves all objects except those of rootFold aside by `pageSize`

    using Group = std::vector<Handle<SceneObject>>;
    Group rootFold, foldFlat, foldNormal, foldReverse;
    float fold = 0; // degrees; the objects of rootFold turn half as far
    float pageSize = 0;
};

} // namespace ZodaDerira2
