#include "screens/binding/binders/Object3DBinders.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "game/characters/ProtoCharacter.h"
#include "screens/ui/scene/UIObject3D.h"

namespace Brackwen::Client {

void UIObject3DBinder::Describe(DescriptionOf<UIObject3DBinder>& type) {
    type.Base<SmartBinder<UIObject3DTemplateModel>>();
    type.Constructor<>();
    type.Field("FadeToWhiteOnLoad", &UIObject3DBinder::FadeToWhiteOnLoad);
    type.InjectsIfThere(&UIObject3DBinder::_assetLoader);
}
QZ_COMPONENT(UIObject3DCharacterUXBinder, SmartBinder<UIObject3DCharacterUXModel>, FadeToWhiteOnLoad)

static constexpr Color cClear{0, 0, 0, 0};

static void StopFading(const Component& binder, const UIObject3DRenderer* renderer) {
    if (Graphic* image = renderer ? renderer->ImageComponent() : nullptr) binder.GetWorld().Animations.Stop(*image);
}

static void Hide(const Component& binder, const UIObject3DRenderer& renderer) {
    StopFading(binder, &renderer);
    if (Graphic* image = renderer.ImageComponent()) image->_color = cClear;
}

static void FadeIn(const Component& binder, UIObject3DRenderer& renderer, bool fades) {
    renderer.UpdateDisplay(true);
    Graphic* image = renderer.ImageComponent();
    if (!image) return;
    StopFading(binder, &renderer);
    image->_color = fades ? cClear : Color();
    if (fades) binder.GetWorld().Animations.Start(Toward(*image, &Graphic::_color, Color(), 0.25f));
}

static std::vector<Ref<ModelBase>> SettingsOf(const UIObject3DModel& model) {
    return {model.Rotation,  model.OffsetX,        model.OffsetY,          model.ShouldAutoScale, model.Scale,
            model.CameraFOV, model.CameraDistance, model.RenderConstantly, model.LimitFrameRate,  model.FrameRateLimit};
}

void UIObject3DBinder::Enabled() {
    auto* renderer = Owner().Get<UIObject3DRenderer_Template>();
    if (renderer && DataContext() && DataContext()->Mesh->Asset()) FadeIn(*this, *renderer, FadeToWhiteOnLoad);
}
void UIObject3DBinder::Disabled() { StopFading(*this, Owner().Get<UIObject3DRenderer_Template>()); }

void UIObject3DBinder::OnDataContextSet() {
    const Ref<UIObject3DTemplateModel> model = DataContext();
    model->Mesh->SetAssetLoader(_assetLoader, false);
    ShowMesh();
    Apply();
    model->Mesh->AssetUpdated.Add(WeakDelegate(this, &UIObject3DBinder::OnMeshUpdated));
    for (const Ref<ModelBase>& setting : SettingsOf(*model))
        setting->PropertyChanged.Add(WeakDelegate(this, &UIObject3DBinder::OnSettingChanged));
}

void UIObject3DBinder::RemoveEventFromDataContext(ModelBase& oldModel) {
    SmartBinder::RemoveEventFromDataContext(oldModel);
    const auto& model = static_cast<UIObject3DTemplateModel&>(oldModel);
    model.Mesh->AssetUpdated.Remove(WeakDelegate(this, &UIObject3DBinder::OnMeshUpdated));
    for (const Ref<ModelBase>& setting : SettingsOf(model))
        setting->PropertyChanged.Remove(WeakDelegate(this, &UIObject3DBinder::OnSettingChanged));
}

void UIObject3DBinder::ShowMesh() {
    auto* renderer = Owner().Get<UIObject3DRenderer_Template>();
    if (!renderer) return;
    const Ref<SceneObject> mesh = DataContext()->Mesh->Asset();
    if (!mesh) return Hide(*this, *renderer);
    renderer->SetObjectTemplate(mesh);
    FadeIn(*this, *renderer, FadeToWhiteOnLoad);
}

void UIObject3DBinder::Apply() {
    auto* renderer = Owner().Get<UIObject3DRenderer_Template>();
    if (!renderer) return;
    const UIObject3DModel& model = *DataContext();
    const Vector3<float> rotation = model.Rotation->Value();
    renderer->SetView({.TargetRotation = {rotation.x, rotation.y, rotation.z},
                       .TargetOffset = {model.OffsetX->Value(), model.OffsetY->Value()},
                       .AutoScale = model.ShouldAutoScale->Value(),
                       .TargetScale = model.Scale->Value(),
                       .CameraFOV = model.CameraFOV->Value(),
                       .CameraDistance = model.CameraDistance->Value(),
                       .RenderConstantly = model.RenderConstantly->Value(),
                       .LimitFrameRate = model.LimitFrameRate->Value(),
                       .FrameRateLimit = model.FrameRateLimit->AsFloat()});
}

void UIObject3DCharacterUXBinder::Created() {
    if (auto* renderer = Owner().Get<UIObject3DRenderer_CharacterUX>())
        renderer->FinishedLoading.Add(WeakDelegate(this, &UIObject3DCharacterUXBinder::FadeObjectIn));
}

void UIObject3DCharacterUXBinder::Disabled() { StopFading(*this, Owner().Get<UIObject3DRenderer_CharacterUX>()); }

void UIObject3DCharacterUXBinder::FadeObjectIn() {
    auto* renderer = Owner().Get<UIObject3DRenderer_CharacterUX>();
    if (!renderer) return;
    if (renderer->IsCharacterUXReady())
        FadeIn(*this, *renderer, FadeToWhiteOnLoad);
    else
        Hide(*this, *renderer);
}

// The character's content, not the model, defines its rotation, its scale and the camera.
void UIObject3DCharacterUXBinder::Apply() {
    auto* renderer = Owner().Get<UIObject3DRenderer_CharacterUX>();
    if (!renderer) return;
    const Value& value = DataContext()->ProtoCharacter->Get();
    const auto character = value.IsEmpty() ? nullptr : value.As<Ref<Object>>().As<Sim::Proto::ProtoCharacter>();
    renderer->SetProtoCharacter(character); // also if null, so that the same character can be shown again later
    if (!character) return Hide(*this, *renderer);
    renderer->SetView({.TargetRotation = {character->UI3DRotationX, character->UI3DRotationY, character->UI3DRotationZ},
                       .TargetOffset = {character->UI3DOffsetX, character->UI3DOffsetY},
                       .AutoScale = character->UI3DAutoScale,
                       .TargetScale = character->UI3DScale,
                       .CameraFOV = character->UI3DCameraFOV,
                       .CameraDistance = character->UI3DCameraDistance,
                       .RenderConstantly = character->UI3DRenderConstantly,
                       .LimitFrameRate = character->UI3DLimitFrameRate,
                       .FrameRateLimit = static_cast<float>(character->UI3DFrameRateLimit)});
}

} // namespace Brackwen::Client
