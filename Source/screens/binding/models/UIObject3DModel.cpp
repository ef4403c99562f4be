#include "screens/binding/models/UIObject3DModel.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(UIObject3DModel, NamedModelCollection, Rotation, OffsetX, OffsetY, ShouldAutoScale, Scale, CameraFOV,
               CameraDistance, RenderConstantly, LimitFrameRate, FrameRateLimit)
QZ_SCREEN_DATA(UIObject3DCharacterUXModel, UIObject3DModel, ProtoCharacter)

void UIObject3DModel::NotifyPropertiesChanged(std::initializer_list<const char*> names) {
    for (const char* name : names) OnPropertyChanged(name);
}

void UIObject3DModel::SetRotationAndOffset(const Vector3<float>& eulerRotation, const Vector2<float>& offset) {
    Rotation->Set(eulerRotation);
    OffsetX->Set(offset.x);
    OffsetY->Set(offset.y);
    NotifyPropertiesChanged({"Rotation", "OffsetX", "OffsetY"});
}

void UIObject3DModel::SetScale(bool autoScale, float scaleValue) {
    ShouldAutoScale->Set(autoScale);
    Scale->Set(scaleValue);
    NotifyPropertiesChanged({"ShouldAutoScale", "Scale"});
}

void UIObject3DModel::SetCameraSettings(float fov, float distance) {
    CameraFOV->Set(fov);
    CameraDistance->Set(distance);
    NotifyPropertiesChanged({"CameraFOV", "CameraDistance"});
}

void UIObject3DModel::SetPerformanceOptions(bool renderConstantly, bool limitFrameRate, int32_t framerate) {
    const bool isLimited = renderConstantly && limitFrameRate;
    RenderConstantly->Set(renderConstantly);
    LimitFrameRate->Set(isLimited);
    FrameRateLimit->Set(isLimited ? framerate : cDefaultFrameRate);
    NotifyPropertiesChanged({"RenderConstantly", "LimitFrameRate", "FrameRateLimit"});
}

void UIObject3DCharacterUXModel::SetModel(const Character& character) {
    ProtoCharacter->SetValue(character);
    OnPropertyChanged("ProtoCharacter");
}

} // namespace Brackwen::Client
