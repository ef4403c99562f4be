#pragma once
// Shows an object of the world on an element of the screen, turned as one likes.
//
//     {"type": "UIObject3DRenderer_Template", "ObjectTemplate": "World/Trophy", "_view": {"AutoScale": true}},
//     {"type": "UIObject3D_DragRotate"}                                         // the player turns it
//
// One unit of the object is as large as a camera at that distance would see it. The pictures of which it is made are
// drawn where they stand in its tree, without perspective.
#include "client/EngineNames.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PointerEvents.h"

namespace Brackwen::Client {

// Whoever makes the object derives from this, and sets it.
class UIObject3DRenderer : public Component, public ISizeListener {
public:
    struct View {
        static void Describe(DescriptionOf<View>& type);
        Vec3 TargetRotation;    // degrees, from 0 up to 360
        Vec2 TargetOffset;      // in units of the object
        bool AutoScale = false; // as large as there is room for it
        float TargetScale = 1;  // if it isn't to be found
        float CameraFOV = 35, CameraDistance = -3.5f;
    };
    static void Describe(DescriptionOf<UIObject3DRenderer>& type);

    SceneObject* Target() const { return _target.Get(); }
    const View& GetView() const noexcept { return _view; }
    void SetView(const View& view);
    void SetTargetRotation(Vec3 degrees);

    void Enabled() override { UpdateDisplay(); }
    void SizeChanged() override { UpdateDisplay(); }

protected:
    void SetTarget(const Ref<SceneObject>& target); // destroys the one before

private:
    void UpdateDisplay();
    float FittedScale() const;

    Handle<SceneObject> _container, _target;
    View _view;
};

// Shows a copy of a template.
class UIObject3DRenderer_Template final : public UIObject3DRenderer {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer_Template>& type);
    const Ref<SceneObject>& ObjectTemplate() const noexcept { return _objectTemplate; }
    void SetObjectTemplate(const Ref<SceneObject>& objectTemplate);

    void Created() override;

private:
    Ref<SceneObject> _objectTemplate;
};

class UIObject3D_AutoRotate final : public Component {
public:
    static void Describe(DescriptionOf<UIObject3D_AutoRotate>& type);
    Vec3 Speed{45, 45, 45}; // degrees a second about each axis

    void Update() override;
};

class UIObject3D_DragRotate final : public Component, public IDragHandler {
public:
    static void Describe(DescriptionOf<UIObject3D_DragRotate>& type);
    bool RotateX = true, InvertX = false, RotateY = true, InvertY = false; // by drags to the side, and up
    float Sensitivity = 0.5f;                                              // degrees a pixel

    void OnDrag(PointerEvent& event) override;
};

} // namespace Brackwen::Client
