#include "screens/ui/scene/UIObject3D.h"

#include "core/injection/Container.h"
#include "engine/space/Solid.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/assets/helpers/SceneHelpers.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"

#include <cmath>

namespace Brackwen::Client {

QZ_RECORD(UIObject3DView, TargetRotation, TargetOffset, AutoScale, TargetScale, CameraFOV, CameraDistance,
          RenderConstantly, LimitFrameRate, FrameRateLimit)
QZ_COMPONENT(UIObject3D_AutoRotate, Component, RotateX, RotateXSpeed, InvertX, RotateY, RotateYSpeed, InvertY, RotateZ,
             RotateZSpeed, InvertZ)
QZ_COMPONENT(UIObject3D_DragRotate, Component, RotateX, InvertX, RotateY, InvertY, Sensitivity)

void UIObject3DRenderer::Describe(DescriptionOf<UIObject3DRenderer>& type) {
    type.Base<Component>();
    type.Field("View", &UIObject3DRenderer::_view);
    type.Field("SpawnTemplateOnLoad", &UIObject3DRenderer::SpawnTemplateOnLoad);
    type.Field("_objectLayer", &UIObject3DRenderer::_objectLayer);
}

void UIObject3DRenderer_Template::Describe(DescriptionOf<UIObject3DRenderer_Template>& type) {
    type.Base<UIObject3DRenderer>();
    type.Constructor<>();
    type.Field("ObjectTemplate", &UIObject3DRenderer_Template::_objectTemplate);
}

void UIObject3DRenderer_CharacterUX::Describe(DescriptionOf<UIObject3DRenderer_CharacterUX>& type) {
    type.Base<UIObject3DRenderer>();
    type.Constructor<>();
    type.Field("_playSoundOnLoad", &UIObject3DRenderer_CharacterUX::_playSoundOnLoad);
    type.Field("_playSoundOnPointerClick", &UIObject3DRenderer_CharacterUX::_playSoundOnPointerClick);
    type.Injects(&UIObject3DRenderer_CharacterUX::_assetLoader).InjectsIfThere(&UIObject3DRenderer_CharacterUX::_audio);
}

static constexpr float cRadians = 0.0174532925f;

static SceneObject& AddObject(SceneObject& parent, std::string name, int32_t layer) {
    const Ref<SceneObject> object = New<SceneObject>();
    object->Name = std::move(name);
    object->Place.size = {};
    object->Layer = layer;
    object->SetParent(&parent);
    return *object;
}

// Each scene is placed 50 units beyond the farthest existing one, so that no camera sees the object of another scene.
void UIObject3DRenderer::SetupScene() {
    constexpr const char* cScenes = "UIObject3D Scenes";
    SceneObject& world = GetWorld().Root();
    SceneObject* scenes = world.Find(cScenes);
    if (!scenes) scenes = &AddObject(world, cScenes, 0);
    std::optional<float> farthest;
    for (const Ref<SceneObject>& other : scenes->Children())
        farthest = std::max(farthest.value_or(0), other->Place.position.x);

    _scene = &AddObject(*scenes, "UIObject3D [" + std::to_string(_objectLayer) + "]", _objectLayer);
    _scene->Place.position.x = farthest ? *farthest + 50 : 0;
    _targetContainer = &AddObject(*_scene, "Target Container", _objectLayer);
    if (SpawnTemplateOnLoad) SetLayer(*SpawnTemplateOnLoad->Instantiate(_scene.Get()), _objectLayer, true);
    _camera = &AddObject(*_scene, "Camera (UIObject3D)", _objectLayer).Add<Camera>();
    _camera->SetEnabled(false); // only the CameraView uses it
    _camera->_near = 0.1f;
    _camera->_far = 50;
    _camera->_layers = 1u << _objectLayer;
}

void UIObject3DRenderer::Enabled() {
    _image = Owner().Get<CameraView>();
    if (!_image) _image = &Owner().Add<CameraView>();
    if (!Owner().Get<LayoutElement>()) Owner().Add<LayoutElement>()._flexible = {1, 1};
    SetupScene();
    _image->camera = _camera;
    _image->scene = _scene;
    _image->SetEnabled(true);
    _refreshTarget = true;
    Refit();
}

void UIObject3DRenderer::Disabled() {
    if (_image) _image->SetEnabled(false);
    CleanupTarget();
    if (_scene) GetWorld().Destroy(*_scene);
    _scene = _targetContainer = _target = nullptr;
    _camera = nullptr;
}

void UIObject3DRenderer::SetView(const UIObject3DView& view) {
    _view = view;
    _fittedScale.reset();
    SetTargetRotation(view.TargetRotation);
}

void UIObject3DRenderer::SetTargetRotation(Vec3 degrees) {
    const auto wrap = [](float angle) { return angle - 360 * std::floor(angle / 360); };
    _view.TargetRotation = {wrap(degrees.x), wrap(degrees.y), wrap(degrees.z)};
    UpdateDisplay();
}

void UIObject3DRenderer::RefreshTarget() {
    _refreshTarget = true;
    UpdateDisplay();
}

void UIObject3DRenderer::Refit() {
    _fittedScale.reset();
    UpdateDisplay();
}

void UIObject3DRenderer::SetTarget(SceneObject* target) {
    _target = target;
    _fittedScale.reset();
    if (!target) return;
    Placement& place = target->Place;
    place.position = {};
    place.depth = 0;
    place.turn = {};
    SetLayer(*target, _objectLayer, true);
}

Vec2 UIObject3DRenderer::TextureSize() const {
    if (!_target) return {1, 1};
    const Vec2 size = Owner().Area.size;
    const Vec2 whole{std::floor(std::abs(size.x)), std::floor(std::abs(size.y))};
    return whole.x == 0 || whole.y == 0 ? Vec2{256, 256} : whole;
}

void UIObject3DRenderer::UpdateDisplay(bool instantRender) {
    if (!IsActive() || !_scene) return;
    if (std::exchange(_refreshTarget, false)) SetupTarget();
    const auto* canvas = Owner().GetAbove<Canvas>();
    const Vec2 size = TextureSize();
    _image->pixels = size * std::max(1.0f, canvas ? canvas->Scale() : 1); // as sharp as the surrounding UI
    _camera->Owner().Place.depth = _view.CameraDistance;
    _camera->_fieldOfView = _view.CameraFOV;
    if (_target) {
        if (_view.AutoScale && !_fittedScale) _fittedScale = FittedScale(size.x / size.y);
        const float scale = _view.AutoScale ? *_fittedScale : _view.TargetScale;
        Placement& place = _targetContainer->Place;
        place.position = _view.TargetOffset;
        place.turn = _view.TargetRotation;
        place.scale = {scale, scale};
        place.depthScale = scale;
    }
    _renderQueued = true;
    if (instantRender) _image->Refresh();
}

float UIObject3DRenderer::FittedScale(float aspect) const {
    const Matrix placed = _target->Place.ToParent(_targetContainer->Area); // characters have a scale of their own
    Bounds bounds = BoundsOf(*_target, Matrix::Turned(_view.TargetRotation) * placed);
    bounds.Add(Vec3()); // includes the origin, because the object turns around it
    const Vec3 size = bounds.Size();
    const float height = std::tan(_view.CameraFOV / 2 * cRadians) * (std::abs(_view.CameraDistance) + 2);
    const float scale = std::min(height * aspect / size.x, height / size.y);
    return std::isfinite(scale) ? scale : 1; // the scale is infinite if the object is a single point
}

void UIObject3DRenderer::LateUpdate() {
    _timeSinceLastRender += GetWorld().RealFrameSeconds();
    if (_view.LimitFrameRate && _timeSinceLastRender < 1 / _view.FrameRateLimit) return;
    if (!std::exchange(_renderQueued, false) && !_view.RenderConstantly) return;
    _image->Refresh();
    _timeSinceLastRender = 0;
}

void UIObject3DRenderer_Template::SetObjectTemplate(const Ref<SceneObject>& objectTemplate) {
    if (_objectTemplate == objectTemplate) return;
    _objectTemplate = objectTemplate;
    RefreshTarget();
}

void UIObject3DRenderer_Template::SetupTarget() {
    if (Target()) GetWorld().Destroy(*Target());
    const Ref<SceneObject> copy = _objectTemplate ? _objectTemplate->Instantiate(&TargetContainer()) : nullptr;
    if (copy) {
        copy->Name = "Target - " + _objectTemplate->Name;
        copy->Place.scale = {1, 1};
        copy->Place.depthScale = 1;
    }
    SetTarget(copy.Get());
}

void UIObject3DRenderer_CharacterUX::SetProtoCharacter(const Ref<Sim::Proto::ProtoCharacter>& character) {
    if (_protoCharacter == character) return;
    _protoCharacter = character;
    RefreshTarget();
}

void UIObject3DRenderer_CharacterUX::SetupTarget() {
    CleanupTarget();
    SetTarget(nullptr);
    if (!_protoCharacter) return;
    _character = New<CharacterUX>(_protoCharacter, _assetLoader, _audio);
    DeferredClient::ForgetTask(Load(WeakTo(this), _character, &TargetContainer()));
}

Task<> UIObject3DRenderer_CharacterUX::Load(WeakRef<UIObject3DRenderer_CharacterUX> renderer,
                                            Ref<CharacterUX> character, Handle<SceneObject> place) {
    co_await character->ActivateAsync(place);
    if (const Ref<UIObject3DRenderer_CharacterUX> self = renderer.Lock()) self->OnLoaded(character);
}

void UIObject3DRenderer_CharacterUX::OnLoaded(const Ref<CharacterUX>& character) {
    if (character != _character || !IsActive() || !character->Model()) return;
    SetTarget(character->Model());
    DeferredClient::ForgetTask(character->PlayTimeline("UI_Idle", TimelineWrap::Loop));
    FinishedLoading.Raise();
    if (!_playSoundOnLoad.empty()) character->PlaySoundUI(_playSoundOnLoad);
    UpdateDisplay();
}

void UIObject3DRenderer_CharacterUX::OnPointerDown(PointerEvent&) {
    if (IsCharacterUXReady() && !_playSoundOnPointerClick.empty()) _character->PlaySoundUI(_playSoundOnPointerClick);
}

void UIObject3DRenderer_CharacterUX::CleanupTarget() {
    if (_character) _character->Shutdown();
    _character = nullptr;
}

void UIObject3D_AutoRotate::Update() {
    auto* renderer = Owner().Get<UIObject3DRenderer>();
    if (!renderer) return;
    const auto step = [seconds = GetWorld().FrameSeconds()](bool isTurned, float speed, bool isInverted) {
        return isTurned ? (isInverted ? -speed : speed) * seconds : 0;
    };
    const Vec3 now = renderer->View().TargetRotation;
    renderer->SetTargetRotation({now.x + step(RotateX, RotateXSpeed, InvertX),
                                 now.y + step(RotateY, RotateYSpeed, InvertY),
                                 now.z + step(RotateZ, RotateZSpeed, InvertZ)});
}

// Returns the angles of an object that is turned by `first` and then by `second`.
static Vec3 CombineTurns(Vec3 first, Vec3 second) { return (Matrix::Turned(second) * Matrix::Turned(first)).Angles(); }

void UIObject3D_DragRotate::OnDrag(PointerEvent& event) {
    auto* renderer = Owner().Get<UIObject3DRenderer>();
    if (!renderer) return;
    const Vec2 degrees = event.delta * Sensitivity;
    Vec3 turn = renderer->View().TargetRotation;
    if (RotateX) turn = CombineTurns(turn, {0, InvertX ? degrees.x : -degrees.x, 0});
    if (RotateY) turn = CombineTurns(turn, {InvertY ? -degrees.y : degrees.y, 0, 0});
    renderer->SetTargetRotation(turn);
}

} // namespace Brackwen::Client
