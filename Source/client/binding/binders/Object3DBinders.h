#pragma once
// Show three-dimensional objects and characters among the flat ones, by the renderer on the same object.
//
//     {"type": "UIObject3DBinder", "DataKey": "Shop.Trophy"}                // a UIObject3DTemplateModel
//     {"type": "UIObject3DCharacterUXBinder", "DataKey": "Player.Hero"}     // a UIObject3DCharacterUXModel
//
// The object fades in once it is there.
#include "client/binding/SmartBinder.h"
#include "client/binding/models/AssetModels.h"
#include "engine/ui/Canvas.h"

namespace Brackwen::Client {

struct UIObject3DView {
    Vec3 TargetRotation; // degrees
    Vec2 TargetOffset;
    bool AutoScale = false;
    float TargetScale = 1, CameraFOV = 35, CameraDistance = -3.5f;
    bool RenderConstantly = false, LimitFrameRate = false;
    float FrameRateLimit = 30;
};

// Draws an object of its own, seen by a camera of its own, into the image on its object.
class IUIObject3DRenderer {
public:
    virtual ~IUIObject3DRenderer() = default;
    virtual void SetView(const UIObject3DView& view) = 0;
    virtual void UpdateDisplay(bool instantRender) = 0;
    virtual Graphic* ImageComponent() const = 0; // may be null
};
class IUIObject3DTemplateRenderer : public IUIObject3DRenderer {
public:
    virtual void SetObjectTemplate(const Ref<SceneObject>& objectTemplate) = 0;
};
class IUIObject3DCharacterRenderer : public IUIObject3DRenderer {
public:
    virtual void SetProtoCharacter(const Ref<Sim::Proto::ProtoCharacter>& character) = 0;
    virtual bool IsCharacterUXReady() const = 0;
    EventList<> FinishedLoading;
};

class UIObject3DBinder final : public SmartBinder<UIObject3DTemplateModel> {
public:
    static void Describe(DescriptionOf<UIObject3DBinder>& type);
    bool FadeToWhiteOnLoad = true; // else it is there at once

    void Enabled() override;
    void Disabled() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;
    void RemoveEventFromDataContext(ModelBase& left) override;

private:
    void OnMeshUpdated(AnyAssetModel&) { ShowMesh(); }
    void OnSettingChanged(ModelBase&, const std::string&) { Apply(); }
    void ShowMesh();

    Ref<IAssetLoader> _assetLoader;
};

class UIObject3DCharacterUXBinder final : public SmartBinder<UIObject3DCharacterUXModel> {
public:
    static void Describe(DescriptionOf<UIObject3DCharacterUXBinder>& type);
    bool FadeToWhiteOnLoad = true; // else it is there at once

    void Created() override;
    void Enabled() override { FadeObjectIn(); }
    void Disabled() override;

protected:
    void Apply() override;

private:
    void FadeObjectIn();
};

} // namespace Brackwen::Client
