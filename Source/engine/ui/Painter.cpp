#include "engine/ui/Painter.h"

#include "engine/ui/DrawOrder.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"

namespace Qz::Engine {

// One layout pass over a tree: parents are placed before their children.
class Painter::LayoutPass {
public:
    explicit LayoutPass(Vec2 screen) : _screen(screen) {}
    std::vector<Handle<Component>> resized; // components whose SizeChanged is called after the pass

    void Place(SceneObject& object, const Rect& parent, const Matrix& toClip, const Canvas* around) {
        const Vec2 before = object.Area.size;
        auto* canvas = object.Get<Canvas>();
        if (canvas && !around) {
            PlaceCanvas(*canvas, parent, toClip);
        } else {
            if (canvas) canvas->_scale = around->_scale;
            PlaceInParent(object, parent, toClip);
        }
        for (const auto& component : object.Components()) {
            if (const auto* pressed = CastTo<Selectable>(component.Get()); pressed && pressed->ShownScale() != 1)
                object.ToClip = object.ToClip * Matrix::Scaled(Vec2{1, 1} * pressed->ShownScale());
            if (auto* group = CastTo<LayoutGroup>(component.Get()); group && group->IsActive())
                group->Arrange(object.Area.size);
            if (before != object.Area.size && CastTo<ISizeListener>(component.Get()))
                resized.push_back(component.Get());
        }
        for (const auto& child : object.Children())
            if (child->IsActive()) Place(*child, object.Area, object.ToClip, canvas ? canvas : around);
    }

private:
    void PlaceInParent(SceneObject& object, const Rect& parent, const Matrix& toClip) {
        ApplyFitters(object, parent.size);
        const Vec2 size = SizeIn(object, parent.size);
        object.Area = {object.Place.pivot * size * -1, size};
        object.ToClip = toClip * object.Place.ToParent(parent);
    }

    // A canvas that isn't in the world fills the screen, regardless of its object's Placement.
    void PlaceCanvas(Canvas& canvas, const Rect& parent, const Matrix& toClip) {
        SceneObject& object = canvas.Owner();
        if (canvas._isInWorld) {
            PlaceInParent(object, parent, toClip);
            if (const Camera* camera = canvas.GetCamera()) object.ToClip = camera->ToClip() * object.ToWorld();
            return;
        }
        canvas._scale = std::min(_screen.x / canvas._size.x, _screen.y / canvas._size.y);
        const Vec2 size = _screen * (1 / canvas._scale);
        object.Area = {size * -0.5f, size};
        object.ToClip = Matrix::Scaled({2 / size.x, 2 / size.y});
        object.ToClip.z = {}; // objects on the canvas are visible at any depth
    }

    const Vec2 _screen;
};

void Painter::LayOut(SceneObject& root) {
    // SizeChanged may change other sizes, so up to three passes are needed.
    for (int i = 0; i < 3; ++i) {
        LayoutPass pass(screen.Size);
        _pass = ++_passes;
        pass.Place(root, {}, {}, nullptr);
        _pass = 0;
        for (const Handle<Component>& each : pass.resized)
            if (each && each->IsActive()) CastTo<ISizeListener>(each.Get())->SizeChanged();
        if (pass.resized.empty()) return;
    }
}

// Draws a border around the object that was selected with keys.
static void DrawSelectionBorder(Batch& batch, const SceneObject& object) {
    const auto* image = object.Get<Image>();
    const float radius = image && image->_radius > 0 ? image->_radius : 16;
    const auto draw = [&](float width, Color color) {
        const Vec2 grown{width, width};
        batch.Add(object.ToClip, {.area = {object.Area.min - grown, object.Area.size + grown * 2},
                                  .radius = radius + width,
                                  .border = width,
                                  .top = {1, 1, 1, 0},
                                  .bottom = {1, 1, 1, 0},
                                  .edge = color});
    };
    draw(11, Color::FromHex("#2c0f78"));
    draw(8, Color::FromHex("#ffe14a"));
}

void Painter::Draw(SceneObject& root) {
    batch->Begin(screen.Size);
    const SceneObject* selected = screen.Input.SelectedByKeys();
    DrawOrder order;
    for (const Canvas* canvas : CanvasesInOrder(root)) {
        order.List(*canvas);
        int32_t mask = DrawOrder::cNoMask;
        for (const DrawOrder::Entry& entry : order.Entries) {
            ChangeMask(order, mask, entry.mask);
            alpha = entry.alpha;
            if (selected && entry.graphic->Owner().IsBelow(*selected))
                DrawSelectionBorder(*batch, *std::exchange(selected, nullptr));
            entry.graphic->Draw(*this);
        }
        ChangeMask(order, mask, DrawOrder::cNoMask);
    }
    batch->End();
}

// Pops the masks that don't apply to the next entry, then pushes the missing ones. A mask has a higher index than the
// masks around it.
void Painter::ChangeMask(const DrawOrder& order, int32_t& from, int32_t to) const {
    std::vector<int32_t> entered;
    for (int32_t wanted = to; from != wanted;) {
        if (from > wanted) {
            batch->PopMask();
            from = order.Masks[static_cast<size_t>(from)].around;
        } else {
            entered.push_back(wanted);
            wanted = order.Masks[static_cast<size_t>(wanted)].around;
        }
    }
    for (size_t i = entered.size(); i-- > 0;) {
        const SceneObject& mask = *order.Masks[static_cast<size_t>(entered[i])].object;
        batch->PushMask(mask.ToClip, mask.Area, mask.Get<Mask>()->_radius);
    }
    from = to;
}

void DrawCanvases(SceneObject& root, Painter& painter) {
    painter.LayOut(root);
    if (painter.batch) painter.Draw(root);
}

} // namespace Qz::Engine
