#include "engine/animation/TimelinePlayer.h"

#include "engine/frame/World.h"

#include <cmath>

namespace Qz::Engine {

QZ_ENUMERATION(TimelineWrap, Hold, Loop, None)

void TimelinePlayer::Describe(DescriptionOf<TimelinePlayer>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_timeline", &TimelinePlayer::_timeline);
    type.Field("Wrap", &TimelinePlayer::Wrap);
    type.Field("PlaysWhenEnabled", &TimelinePlayer::PlaysWhenEnabled);
    type.Field("Speed", &TimelinePlayer::Speed);
    type.Method("Play", static_cast<void (TimelinePlayer::*)()>(&TimelinePlayer::Play));
    type.Method("Stop", &TimelinePlayer::Stop);
}

void TimelinePlayer::Enabled() {
    if (PlaysWhenEnabled) Play();
}

void TimelinePlayer::Play() {
    if (_playing || !_timeline || !IsActive()) return;
    _playing = BindTracks();
    Played.Invoke(RefTo(this));
}

void TimelinePlayer::Play(Ref<Timeline> timeline) {
    SetAsset(std::move(timeline));
    Play();
}

void TimelinePlayer::Stop() {
    SetTime(0);
    const bool wasPlaying = std::exchange(_playing, nullptr) != nullptr;
    if (wasPlaying) Stopped.Invoke(RefTo(this));
}

void TimelinePlayer::SetAsset(Ref<Timeline> timeline) {
    Stop();
    _timeline = std::move(timeline);
}

void TimelinePlayer::SetTime(float seconds) {
    _time = _calledUntil = std::clamp(seconds, 0.0f, Duration());
    _isTimeNew = true;
}

void TimelinePlayer::Evaluate() {
    const auto shown = _playing ? _playing : BindTracks();
    for (const PlayingMotion& track : shown->tracks) track.Show(_time);
}

std::shared_ptr<TimelinePlayer::BoundTimeline> TimelinePlayer::BindTracks() const {
    const auto bound = std::make_shared<BoundTimeline>(_timeline);
    if (!_timeline) return bound;
    for (const TimelineTrack* track : _timeline->UnmutedTracks())
        if (SceneObject* target = TargetOf(*track)) bound->tracks.emplace_back(track->motion, *target);
    return bound;
}

SceneObject* TimelinePlayer::TargetOf(const TimelineTrack& track) const {
    const auto bound = _bindings.find(track.name);
    if (bound == _bindings.end()) return track.target.empty() ? &Owner() : Owner().Find(track.target);
    const auto* component = dynamic_cast<Component*>(bound->second.Get());
    return component ? &component->Owner() : dynamic_cast<SceneObject*>(bound->second.Get());
}

void TimelinePlayer::Animate() {
    if (!IsPlaying()) return;
    const float length = Duration(), time = _time + GetWorld().FrameSeconds() * Speed;
    const bool isAtEnd = time >= length - cTimeTolerance;
    const bool hasArrived = MoveTo(isAtEnd ? length : time);
    if (!isAtEnd || !hasArrived) return;
    if (Wrap == TimelineWrap::None) return Stop();
    if (Wrap == TimelineWrap::Hold || length <= 0) return;
    SetTime(0);
    MoveTo(std::fmod(std::max(time, length), length));
}

bool TimelinePlayer::MoveTo(float time) {
    const auto playing = _playing;
    const float after = std::exchange(_calledUntil, time);
    const bool includesAfter = std::exchange(_isTimeNew, false);
    const auto shouldContinue = [&] { return playing == _playing && !_isTimeNew; };
    _time = time;
    Evaluate();
    for (const PlayingMotion& track : playing->tracks) track.MakeCalls(after, time, includesAfter, shouldContinue);
    return shouldContinue();
}

} // namespace Qz::Engine
