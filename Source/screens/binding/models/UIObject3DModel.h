#pragma once
// Models of 3D objects in the user interface, with their rotation, scale and camera.
//
//     Own<UIObject3DCharacterUXModel> Hero;
//     Hero->SetModel(character);
//     Hero->SetRotationAndOffset({0, 30, 0}, {0, -0.5f});
//
// Each Set… function notifies listeners of all properties that it sets, even if their values are unchanged.
#include "screens/binding/models/ValueModels.h"

namespace Brackwen::Sim::Proto {
class ProtoCharacter;
}

namespace Brackwen::Client {

class UIObject3DModel : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<UIObject3DModel>& type);

    void SetRotationAndOffset(const Vector3<float>& eulerRotation, const Vector2<float>& offset);
    void SetScale(bool autoScale, float scaleValue);
    void SetCameraSettings(float fov, float distance);
    // The frame rate is limited only if `renderConstantly` is true.
    void SetPerformanceOptions(bool renderConstantly, bool limitFrameRate, int32_t framerate);

    Own<Vector3Model> Rotation; // in degrees about each axis
    Own<FloatModel> OffsetX, OffsetY;
    Own<BoolModel> ShouldAutoScale;
    Own<FloatModel> Scale{1.0f};
    Own<FloatModel> CameraFOV{35.0f}, CameraDistance{-3.5f};
    Own<BoolModel> RenderConstantly, LimitFrameRate;
    Own<IntModel> FrameRateLimit{cDefaultFrameRate};

protected:
    UIObject3DModel() = default;

private:
    static constexpr int32_t cDefaultFrameRate = 30;
    void NotifyPropertiesChanged(std::initializer_list<const char*> names);
};

class UIObject3DCharacterUXModel final : public UIObject3DModel {
public:
    using Character = Ref<Sim::Proto::ProtoCharacter>;

    explicit UIObject3DCharacterUXModel(const Character& character = {}) : ProtoCharacter(Value(character)) {}
    static void Describe(DescriptionOf<UIObject3DCharacterUXModel>& type);

    void SetModel(const Character& character);
    void Clear() { SetModel(nullptr); }

    Own<ObjectModel> ProtoCharacter;
};

} // namespace Brackwen::Client
