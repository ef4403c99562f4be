#include "screens/ui/scene/TimelineActions.h"

#include "core/injection/Container.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

void TimelineActions::Describe(DescriptionOf<TimelineActions>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("PlayUISound", &TimelineActions::PlayUISound, {"name", "volume", "pitch"});
    type.Method("JumpTo", &TimelineActions::JumpTo, {"seconds", "times"});
    type.Method("ShakeCamera", &TimelineActions::ShakeCamera,
                {"seconds", "position", "rotation", "fadesOut", "positionVibrato", "rotationVibrato"})
        .Defaults({0.8f, 0.03f, 0.5f, true, 10, 10});
    type.Injects(&TimelineActions::_actionRegistry).InjectsIfThere(&TimelineActions::_audio);
}
QZ_COMPONENT(ScreenFade, Component, Fade)

void TimelineActions::PlayUISound(const std::string& name, float volume, float pitch) {
    if (_audio && !name.empty()) _audio->PostEvent(name, volume, pitch);
}

// The jump counts are reset each time the timeline starts, even if it was stopped halfway before.
void TimelineActions::Created() {
    auto* player = Owner().Get<TimelinePlayer>();
    if (!player) return;
    player->Played.Add({this, &TimelineActions::ClearJumps});
    player->Stopped.Add({this, &TimelineActions::ClearJumps});
}

// A jump is identified by its start and its end. After `times` jumps, its entry is removed, so that counting starts
// over when the timeline reaches this point again.
void TimelineActions::JumpTo(float seconds, int32_t times) {
    auto* player = Owner().Get<TimelinePlayer>();
    if (!player || !player->IsPlaying()) return;
    const auto isSameJump = [&](const Jump& jump) {
        return jump.to == seconds && std::abs(jump.from - player->Time()) < 0.1f;
    };
    const auto jumpEntry = std::ranges::find_if(_jumps, isSameJump);
    const int32_t jumpsMade = jumpEntry == _jumps.end() ? 0 : jumpEntry->count;
    if (jumpsMade == times) {
        if (jumpEntry != _jumps.end()) _jumps.erase(jumpEntry);
        return;
    }
    if (jumpEntry == _jumps.end())
        _jumps.push_back({player->Time(), seconds, 1});
    else
        ++jumpEntry->count;
    player->SetTime(seconds);
}

void TimelineActions::ShakeCamera(float seconds, float position, float rotation, bool fadesOut, int32_t positionVibrato,
                                  int32_t rotationVibrato) {
    _actionRegistry->TryTriggerAction(
        "camera_shake", CameraShakeParam{seconds, fadesOut, position, positionVibrato, rotation, rotationVibrato});
}

void ScreenFade::LateUpdate() {
    if (Fade.a <= 0) return Disabled();
    if (!_cover) {
        const Ref<SceneObject> canvas = New<SceneObject>(), color = New<SceneObject>();
        canvas->Name = "ScreenFadeCanvas";
        canvas->Add<Canvas>()._sortingOrder = CANVAS_ORDER;
        color->Place = {.anchorMin = {0, 0}, .anchorMax = {1, 1}, .size = {}};
        color->Add<Image>()._takesTaps = false;
        color->SetParent(canvas.Get());
        canvas->SetParent(&GetWorld().Root());
        _cover = canvas.Get();
    }
    _cover->GetBelow<Image>()->_color = Fade;
}

void ScreenFade::Disabled() {
    if (_cover) GetWorld().Destroy(*_cover);
    _cover = {};
}

} // namespace Brackwen::Client
