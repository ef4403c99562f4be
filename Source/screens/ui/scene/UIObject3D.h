#pragma once
// Shows a 3D object on a UI element, at any rotation.
//
//     {"type": "UIObject3DRenderer_Template", "ObjectTemplate": "World/Trophy", "View": {"AutoScale": true}},
//     {"type": "UIObject3D_DragRotate"}                                         // lets the player turn it
//     {"type": "UIObject3DRenderer_CharacterUX", "_playSoundOnPointerClick": "Play_hello"}    // bound to a character
//
// The object is placed far away from the game's world, in front of its own camera. The camera renders when something
// has changed, or constantly with RenderConstantly.
#include "engine/space/CameraView.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PointerEvents.h"
#include "screens/characters/CharacterUX.h"

namespace Brackwen::Client {

struct UIObject3DView {
    static void Describe(DescriptionOf<UIObject3DView>& type);
    Vec3 TargetRotation; // degrees, from 0 up to 360
    Vec2 TargetOffset;
    bool AutoScale = false; // scales the object to fit the element
    float TargetScale = 1;  // used if AutoScale is false
    float CameraFOV = 35, CameraDistance = -3.5f;
    bool RenderConstantly = false; // for objects that move on their own
    bool LimitFrameRate = false;
    float FrameRateLimit = 30;
};

// Base class of the renderers. Derived classes create the object.
class UIObject3DRenderer : public Component, public ISizeListener {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer>& type);

    Ref<SceneObject> SpawnTemplateOnLoad; // shown with the object, such as lights or a floor

    SceneObject* Target() const { return _target.Get(); }
    CameraView* ImageComponent() const { return _image.Get(); } // null until the renderer is first enabled
    const UIObject3DView& View() const noexcept { return _view; }
    void SetView(const UIObject3DView& view);
    void SetTargetRotation(Vec3 degrees);

    // Renders the object again within the frame rate limit, or immediately with `instantRender`.
    void UpdateDisplay(bool instantRender = false);

    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    void SizeChanged() override { Refit(); }

protected:
    virtual void SetupTarget() = 0; // creates the object and passes it to SetTarget, now or when it has loaded
    virtual void CleanupTarget() {}
    void RefreshTarget(); // call this to show another object
    void SetTarget(SceneObject* target);
    SceneObject& TargetContainer() const { return *_targetContainer; }

private:
    void SetupScene();
    void Refit(); // recalculates the object's scale
    float FittedScale(float aspect) const;
    Vec2 TextureSize() const;

    UIObject3DView _view;
    int32_t _objectLayer = 12;
    Handle<CameraView> _image;
    Handle<SceneObject> _scene, _targetContainer, _target;
    Handle<Camera> _camera;
    std::optional<float> _fittedScale;
    bool _refreshTarget = true, _renderQueued = false;
    float _timeSinceLastRender = 0;
};

// Shows a copy of a template.
class UIObject3DRenderer_Template final : public UIObject3DRenderer {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer_Template>& type);
    void SetObjectTemplate(const Ref<SceneObject>& objectTemplate);

protected:
    void SetupTarget() override;

private:
    Ref<SceneObject> _objectTemplate;
};

// Shows a character once it has loaded.
class UIObject3DRenderer_CharacterUX final : public UIObject3DRenderer, public IPointerDownHandler {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer_CharacterUX>& type);
    std::string _playSoundOnLoad, _playSoundOnPointerClick; // empty: no sound

    void SetProtoCharacter(const Ref<Sim::Proto::ProtoCharacter>& character);
    bool IsCharacterUXReady() const { return _character && _character->Model(); }
    EventList<> FinishedLoading;

    void OnPointerDown(PointerEvent& event) override;

protected:
    void SetupTarget() override;
    void CleanupTarget() override;

private:
    static Task<> Load(WeakRef<UIObject3DRenderer_CharacterUX> renderer, Ref<CharacterUX> character,
                       Handle<SceneObject> place);
    void OnLoaded(const Ref<CharacterUX>& character);

    Ref<Sim::Proto::ProtoCharacter> _protoCharacter;
    Ref<CharacterUX> _character;
    Ref<IAssetLoader> _assetLoader;
    Ref<QzAudioManager> _audio;
};

class UIObject3D_AutoRotate final : public Component {
public:
    static void Describe(DescriptionOf<UIObject3D_AutoRotate>& type);
    bool RotateX = true, RotateY = true, RotateZ = true;
    float RotateXSpeed = 45, RotateYSpeed = 45, RotateZSpeed = 45; // degrees per second
    bool InvertX = false, InvertY = false, InvertZ = false;

    void Update() override;
};

class UIObject3D_DragRotate final : public Component, public IDragHandler {
public:
    static void Describe(DescriptionOf<UIObject3D_DragRotate>& type);
    // RotateX enables rotation by horizontal drags, RotateY by vertical drags.
    bool RotateX = true, InvertX = false, RotateY = true, InvertY = false;
    float Sensitivity = 0.5f; // degrees per pixel

    void OnDrag(PointerEvent& event) override;
};

} // namespace Brackwen::Client
