#include "screens/ui/scene/SceneComponents.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "screens/ui/actions/UIActionRegistry.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(PlayableDirectorSync, Component, _ignoreTimescale)
QZ_COMPONENT(EnvironmentControl, Component, setWorldFade, worldFadeColor, worldFadeAmount, setHeightFog, heightFogColor,
             heightFogMin, heightFogMax, heightFogAmount)
QZ_COMPONENT(RandomTrigger, Component, stateName, triggerName, fidgetChance)
QZ_COMPONENT(CameraClone, Component, cameraToClone)
QZ_COMPONENT(CameraFit, Component, _size, _distance)

void PlayableDirectorReporter::Describe(DescriptionOf<PlayableDirectorReporter>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&PlayableDirectorReporter::_actionRegistry);
}

void PlayableDirectorReporter::Created() {
    auto* player = Owner().Get<TimelinePlayer>();
    if (!player) return;
    player->Played.Add({this, &PlayableDirectorReporter::OnPlayed});
    player->Stopped.Add({this, &PlayableDirectorReporter::OnStopped});
}

void PlayableDirectorReporter::OnPlayed(const Ref<TimelinePlayer>& player) {
    _actionRegistry->TryTriggerAction("director_played", player);
}

void PlayableDirectorReporter::OnStopped(const Ref<TimelinePlayer>& player) {
    _actionRegistry->TryTriggerAction("director_stopped", player);
}

void PlayableDirectorSync::Enabled() {
    auto* player = Owner().Get<TimelinePlayer>();
    if (!player || player->Duration() <= 0) return;
    const ScaledClock& time = GetWorld().GameTime;
    const TimeSpan now = _ignoreTimescale ? time.UtcNow() - DateTime::UnixEpoch : time.Elapsed();
    player->SetTime(static_cast<float>(std::fmod(now.TotalSeconds(), player->Duration())));
}

void RandomTrigger::Created() {
    if (auto* animator = Owner().Get<Animator>()) animator->StateEntered.Add({this, &RandomTrigger::OnStateEntered});
}

void RandomTrigger::OnStateEntered(const Ref<Animator>& animator) {
    if (!stateName.empty() && animator->State() != stateName) return;
    if (std::uniform_real_distribution<float>()(_random) <= fidgetChance) animator->SetTrigger(triggerName);
}

void CameraClone::LateUpdate() {
    auto* camera = Owner().Get<Camera>();
    if (!camera || !cameraToClone) return;
    camera->_isOrthographic = cameraToClone->_isOrthographic;
    camera->_fieldOfView = cameraToClone->_fieldOfView;
    camera->_height = cameraToClone->_height;
    camera->_near = cameraToClone->_near;
    camera->_far = cameraToClone->_far;
    const SceneObject& other = cameraToClone->Owner();
    Owner().SetWorldPosition(other.WorldPosition());
    const SceneObject* parent = Owner().Parent();
    const std::optional<Matrix> toParent = parent ? parent->ToWorld().Inverse() : Matrix();
    if (toParent) Owner().Place.turn = (*toParent * other.ToWorld()).Angles();
}

void EnvironmentControl::Enabled() {
    _before = Screen::Of(*this).Atmosphere;
    Apply();
}

void EnvironmentControl::FieldsChanged() {
    Component::FieldsChanged();
    if (IsActive() && _before) Apply();
}

void EnvironmentControl::Apply() {
    Surroundings& now = Screen::Of(*this).Atmosphere;
    if (setWorldFade) {
        now._WorldFadeColor = worldFadeColor;
        now._WorldFade = worldFadeAmount;
    }
    if (!setHeightFog) return;
    now._FogColor = heightFogColor;
    now._HeightFog = heightFogAmount;
    now._FogHeightMin = heightFogMin;
    now._FogHeightMax = heightFogMax;
}

void EnvironmentControl::Disabled() {
    if (_before) Screen::Of(*this).Atmosphere = *_before;
    _before.reset();
}

void CameraFit::Fit() {
    auto* camera = Owner().Get<Camera>();
    if (!camera) return;
    const Vec2 screen = Screen::Of(*this).Size;
    const float height = std::max(_size.y, _size.x * screen.y / screen.x);
    camera->_fieldOfView = 2 * std::atan(height / 2 / _distance) * 57.2957795f;
}

} // namespace Brackwen::Client
