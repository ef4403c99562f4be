#pragma once
// Components that keep objects in place relative to something that moves.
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
    bool toggle = false; // whether it is on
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
    void AnchorX(float targetX); // in the world, at the height of the target
    void AnchorY(float targetY);

private:
    Handle<SceneObject> Target;
    Direction AnchorLocation = Direction::Left;
    float Padding = 0;
    bool RunOnlyOnce = true;
    bool WithBoundSize = true; // places its own edge there, else its middle
};
void Describe(DescriptionOf<RendererBoundsAnchor::Direction>& type);

// Turns groups of objects about their upright axis. Clips move `fold`.
class ObjectFolder final : public Component {
public:
    static void Describe(DescriptionOf<ObjectFolder>& type);
    void LateUpdate() override;

private:
    void SetSpacing(); // moves all but the root aside by a page's width

    using Group = std::vector<Handle<SceneObject>>;
    Group rootFold, foldFlat, foldNormal, foldReverse;
    float fold = 0; // degrees; the objects of rootFold turn half as far
    float pageSize = 0;
};

} // namespace ZodaDerira2
