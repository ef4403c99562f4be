#pragma once
// Plays a timeline on its object.
//
//     {"type": "TimelinePlayer", "_timeline": "Cards/Intro", "Wrap": "None", "PlaysWhenEnabled": true}
//
//     player.Bind("Box", box);                                  // lasts until the track is bound again
//     player.Stopped.Add({this, &Dialog::OnIntroStopped});
//     player.Play();
//     player.SetTime(player.Duration()), player.Evaluate();     // shows the end; the timeline stops in the next frame
//
// Method calls are made when playback reaches their time. SetTime skips the calls before the new time, but not those at
// exactly the new time. When a timeline stops, the animated objects keep their current values.
#include "core/weak/WeakEvent.h"
#include "engine/animation/Timeline.h"

namespace Qz::Engine {

// What a player does at the end of its timeline: Hold stays there and continues to play, Loop restarts, None stops.
enum class TimelineWrap : int32_t { Hold, Loop, None };
void Describe(DescriptionOf<TimelineWrap>& type);

class TimelinePlayer : public Component {
public:
    static void Describe(DescriptionOf<TimelinePlayer>& type);

    void Play();                       // continues from Time(); does nothing if playing, inactive or without a timeline
    void Play(Ref<Timeline> timeline); // replaces the timeline, and plays the new one from its start
    void Stop();                       // also resets the time to 0

    bool IsPlaying() const noexcept { return _playing != nullptr; }
    float Time() const noexcept { return _time; }
    float Duration() const noexcept { return _timeline ? _timeline->Length : 0; }
    void SetTime(float seconds);
    void Evaluate(); // applies the values at Time() immediately, without making calls

    const Ref<Timeline>& Asset() const noexcept { return _timeline; } // may be null
    void SetAsset(Ref<Timeline> timeline);                            // stops the current timeline
    // Binds a track to an object. Null disables the track. Takes effect the next time the timeline starts.
    void Bind(const std::string& track, EngineObject* target) { _bindings[track] = target; }

    TimelineWrap Wrap = TimelineWrap::None;
    bool PlaysWhenEnabled = false;
    float Speed = 1; // must not be negative

    Core::WeakEvent<Ref<TimelinePlayer>> Played, Stopped;

    void Enabled() override;
    void Disabled() override { Stop(); }
    void Animate() override;
    int32_t UpdateOrder() const override { return 1; } // runs after the animators, so that timelines override them

private:
    struct BoundTimeline {
        Ref<Timeline> timeline; // keeps the timeline alive if a call replaces it
        std::vector<PlayingMotion> tracks;
    };
    std::shared_ptr<BoundTimeline> BindTracks() const;
    SceneObject* TargetOf(const TimelineTrack& track) const;
    // Applies the values at `time`, and makes the calls that are due by then. Returns false if a call stopped the
    // player or set its time.
    bool MoveTo(float time);

    Ref<Timeline> _timeline;
    std::unordered_map<std::string, Handle<EngineObject>> _bindings;
    std::shared_ptr<BoundTimeline> _playing; // null while stopped
    float _time = 0;
    float _calledUntil = 0;
    bool _isTimeNew = true; // set by SetTime: calls at exactly `_calledUntil` are still due
};

} // namespace Qz::Engine
