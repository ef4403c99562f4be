#pragma once
// Shows a three-dimensional object on an element of the screen, turned in any way.
//
//     {"type": "UIObject3DRenderer_Template", "ObjectTemplate": "World/Trophy", "View": {"AutoScale": true}},
//     {"type": "UIObject3D_DragRotate"}                                         // the player turns it
//     {"type": "UIObject3DRenderer_CharacterUX", "_playSoundOnPointerClick": "Play_hello"}    // a binder says who
//
// The object is far away from the world, in front of a camera of its own. The camera's picture is drawn when something
// has changed, or all the time.
#include "engine/space/CameraView.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PointerEvents.h"
#include "screens/characters/CharacterUX.h"

namespace Brackwen::Client {

struct UIObject3DView {
    static void Describe(DescriptionOf<UIObject3DView>& type);
    Vec3 TargetRotation; // degrees, from 0 up to 360
    Vec2 TargetOffset;
    bool AutoScale = false; // as large as there is room for it
    float TargetScale = 1;  // without AutoScale
    float CameraFOV = 35, CameraDistance = -3.5f;
    bool RenderConstantly = false; // for objects that move by themselves
    bool LimitFrameRate = false;
    float FrameRateLimit = 30;
};

// Derived classes create the object.
class UIObject3DRenderer : public Component, public ISizeListener {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer>& type);

    Ref<SceneObject> SpawnTemplateOnLoad; // shown with the object: its lights, or a floor

    SceneObject* Target() const { return _target.Get(); }
    CameraView* ImageComponent() const { return _image.Get(); } // null until it was first active
    const UIObject3DView& View() const noexcept { return _view; }
    void SetView(const UIObject3DView& view);
    void SetTargetRotation(Vec3 degrees);

    // With `instantRender` it is drawn immediately, whatever the limit of the frame rate.
    void UpdateDisplay(bool instantRender = false);

    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    void SizeChanged() override { Refit(); }

protected:
    virtual void SetupTarget() = 0; // creates the object and passes it to Show, now or when it has loaded
    virtual void CleanupTarget() {}
    void RefreshTarget(); // to be called when another object is to be shown
    void Show(SceneObject* target);
    SceneObject& TargetContainer() const { return *_targetContainer; }

private:
    void SetupScene();
    void Refit(); // calculates its scale again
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

// Shows a character of the game, once the character has loaded.
class UIObject3DRenderer_CharacterUX final : public UIObject3DRenderer, public IPointerDownHandler {
public:
    static void Describe(DescriptionOf<UIObject3DRenderer_CharacterUX>& type);
    std::string _playSoundOnLoad, _playSoundOnPointerClick; // empty: none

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
    float RotateXSpeed = 45, RotateYSpeed = 45, RotateZSpeed = 45; // degrees a second
    bool InvertX = false, InvertY = false, InvertZ = false;

    void Update() override;
};

class UIObject3D_DragRotate final : public Component, public IDragHandler {
public:
    static void Describe(DescriptionOf<UIObject3D_DragRotate>& type);
    // RotateX: by drags to the side. RotateY: by drags up and down.
    bool RotateX = true, InvertX = false, RotateY = true, InvertY = false;
    float Sensitivity = 0.5f; // degrees a pixel

    void OnDrag(PointerEvent& event) override;
};

} // namespace Brackwen::Client
