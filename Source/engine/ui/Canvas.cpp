#include "engine/ui/Canvas.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Qz::Engine {

QZ_COMPONENT(Canvas, Component, _size, _sortingOrder, _overridesSorting, _ordersByDepth, _isInWorld, _camera)
QZ_COMPONENT(CanvasGroup, Component, Alpha, Interactable, BlocksTaps, IgnoresParentGroups)
void Graphic::Describe(DescriptionOf<Graphic>& type) {
    type.Base<Component>();
    type.Field("_color", &Graphic::_color);
    type.Field("_takesTaps", &Graphic::_takesTaps);
    type.Field("_order", &Graphic::_order);
}

// The objects only appear when the group becomes visible, such as in the second frame of a dialog that fades in.
void CanvasGroup::LateUpdate() {
    const bool isInvisible = Alpha <= 0;
    if (std::exchange(_wasInvisible, isInvisible) || isInvisible) Owner().SetNew();
}

static Camera* FindCamera(const SceneObject& object) {
    if (!object.IsActive()) return nullptr;
    if (auto* camera = object.Get<Camera>(); camera && camera->IsActive()) return camera;
    for (const auto& child : object.Children())
        if (Camera* found = FindCamera(*child)) return found;
    return nullptr;
}

Camera* Canvas::GetCamera() const {
    if (!_isInWorld) return nullptr;
    Camera* camera = _camera.Get();
    for (const SceneObject* around = &Owner(); around && !camera; around = around->Parent())
        camera = FindCamera(*around);
    return camera;
}

// Calls `visit` for each active group from the object upwards, up to the first one that ignores its parents.
static void EachGroup(const SceneObject* object, const auto& visit) {
    for (; object; object = object->Parent()) {
        const auto* group = object->Get<CanvasGroup>();
        if (!group || !group->IsActive()) continue;
        visit(*group);
        if (group->IgnoresParentGroups) return;
    }
}

bool AllGroupsHave(const SceneObject& object, bool CanvasGroup::*flag) {
    bool all = true;
    EachGroup(&object, [&](const CanvasGroup& group) { all &= group.*flag; });
    return all;
}

float AlphaOf(const SceneObject& object) {
    float alpha = 1;
    EachGroup(&object, [&](const CanvasGroup& group) { alpha *= group.Alpha; });
    return alpha;
}

static void CollectCanvases(SceneObject& object, bool isOnCanvas, std::vector<Canvas*>& into) {
    if (!object.IsActive()) return;
    if (auto* canvas = object.Get<Canvas>()) {
        if (!canvas->IsActive()) return;
        if (!isOnCanvas || canvas->_overridesSorting) into.push_back(canvas);
        isOnCanvas = true;
    }
    for (const auto& child : object.Children()) CollectCanvases(*child, isOnCanvas, into);
}

std::vector<Canvas*> CanvasesInOrder(SceneObject& root) {
    std::vector<Canvas*> canvases;
    CollectCanvases(root, false, canvases);
    std::ranges::stable_sort(canvases, {}, &Canvas::_sortingOrder);
    return canvases;
}

std::optional<Vec2> ScreenToLocal(const SceneObject& object, Vec2 pixel) {
    const Vec2 screen = Screen::Of(object).Size;
    return object.ToClip.FindOnPlane({pixel.x / screen.x * 2 - 1, pixel.y / screen.y * 2 - 1});
}

Vec2 LocalToScreen(const SceneObject& object, Vec2 point) {
    const Vec4 clip = object.ToClip.Place(point);
    return Vec2{clip.x / clip.w + 1, clip.y / clip.w + 1} * 0.5f * Screen::Of(object).Size;
}

} // namespace Qz::Engine
