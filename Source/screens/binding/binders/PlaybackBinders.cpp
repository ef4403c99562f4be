#include "screens/binding/binders/PlaybackBinders.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

QZ_COMPONENT(TimelineBinder, FlagBinder, Operation, ComparisonValue, CheckOnEnable, PlayOnlyIfValueChanged,
             TimelineIfTrue, TimelineIfFalse)
QZ_COMPONENT(TimelineModelWithMuteGroupBinder, SmartBinder<StringModel>, _playableDirector)
QZ_COMPONENT(PlayableDirectorBinder, FlagBinder, StartInvisible)
QZ_COMPONENT(TransitionManagerBinder, FlagBinder)
QZ_COMPONENT(ParticleSystemControlBinder, FlagBinder)
QZ_COMPONENT(UIParticalScaleBinder, SmartBinder<FloatModel>, UiParticle)

void TimelineBinder::Enabled() {
    if (CheckOnEnable) Apply();
}
void TimelineBinder::OnDataContextSet() {
    if (CheckOnEnable) Apply();
}

void TimelineBinder::Apply() {
    const bool value = IsTrue();
    if (PlayOnlyIfValueChanged && std::exchange(_previousValue, value) == value) return;
    const Ref<Timeline>& timeline = value ? TimelineIfTrue : TimelineIfFalse;
    auto* player = Owner().Get<TimelinePlayer>();
    if (player && timeline) player->Play(timeline);
}

void TimelineModelWithMuteGroupBinder::Apply() {
    const std::string group = DataContext()->Value();
    if (group.empty()) return;
    if (!_playableDirector) {
        QzLogger::LogError("TimelineModelWithMuteGroupBinder",
                           "A TimelineModelWithMuteGroupBinder does not have its target set");
        return;
    }
    if (!_playableDirector->Asset()) return;
    for (TimelineTrack& track : _playableDirector->Asset()->Tracks)
        track.isMuted = track.isGroup && track.name != group;
    _playableDirector->Stop(); // muting takes effect at the next Play()
    _playableDirector->Play();
}

void PlayableDirectorBinder::OnDataContextSet() {
    if (auto* group = StartInvisible ? Owner().Get<CanvasGroup>() : nullptr) group->Alpha = 0;
    Apply();
}

void PlayableDirectorBinder::Apply() {
    if (!IsTrue()) return;
    if (auto* group = StartInvisible ? Owner().Get<CanvasGroup>() : nullptr) group->Alpha = 1;
    auto* player = Owner().Get<TimelinePlayer>();
    if (!player) return;
    player->Stop();
    player->Play();
}

void TransitionManagerBinder::Created() {
    if (!Owner().Get<TransitionManager>())
        QzLogger::LogError("TransitionManagerBinder", "There is no TransitionManager on {0}.", Owner().Name);
}

void TransitionManagerBinder::Apply() {
    auto* transitions = Owner().Get<TransitionManager>();
    if (!transitions) return;
    if (IsTrue())
        transitions->Reveal(OnReveal);
    else
        transitions->Close(OnClose);
}

void ParticleSystemControlBinder::Apply() {
    if (!Owner().Get<IParticles>()) return;
    for (IParticles* particles : Owner().GetAllBelow<IParticles>())
        if (IsTrue())
            particles->Play();
        else
            particles->Stop();
}

void UIParticalScaleBinder::Apply() {
    if (auto* particles = CastTo<IParticles>(UiParticle.Get()))
        particles->SetScale(DataContext()->Value());
    else
        QzLogger::LogError("UIParticalScaleBinder", "A UIParticalScaleBinder does not have its target set");
}

} // namespace Brackwen::Client
