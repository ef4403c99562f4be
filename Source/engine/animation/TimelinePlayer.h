#pragma once
// Plays a timeline on its object.
//
//     {"type": "TimelinePlayer", "_timeline": "Cards/Intro", "Wrap": "None", "PlaysWhenEnabled": true}
//
//     player.Bind("Box", box);                                  // stays for all later plays
//     player.Stopped.Add({this, &Dialog::OnIntroStopped});
//     player.Play();
//     player.SetTime(player.Duration()), player.Evaluate();     // shows the end; it stops in the next frame
//
// Calls run as the time passes them. SetTime skips the calls in between, but a call at exactly the new time runs.
// Whatever a timeline has moved stays where it is when it stops.
#include "core/weak/WeakEvent.h"
#include "engine/animation/Timeline.h"

namespace Qz::Engine {

// The behaviour at the end: it stays there and continues to play, restarts, or stops.
enum class TimelineWrap : int32_t { Hold, Loop, None };
void Describe(DescriptionOf<TimelineWrap>& type);

class TimelinePlayer : public Component {
public:
    static void Describe(DescriptionOf<TimelinePlayer>& type);

    void Play();                       // from Time() on; does nothing while it plays, is inactive or has no timeline
    void Play(Ref<Timeline> timeline); // plays this one from its start
    void Stop();                       // and sets the time to 0

    bool IsPlaying() const noexcept { return _playing != nullptr; }
    float Time() const noexcept { return _time; }
    float Duration() const noexcept { return _timeline ? _timeline->Length : 0; }
    void SetTime(float seconds);
    void Evaluate(); // shows the objects as they are at Time(), immediately and without any calls

    const Ref<Timeline>& Asset() const noexcept { return _timeline; } // may be null
    void SetAsset(Ref<Timeline> timeline);                            // stops what plays
    // Takes effect when it is next played. A track that is bound to null doesn't move anything.
    void Bind(const std::string& track, EngineObject* target) { _bindings[track] = target; }

    TimelineWrap Wrap = TimelineWrap::None;
    bool PlaysWhenEnabled = false;
    float Speed = 1; // not below 0

    Core::WeakEvent<Ref<TimelinePlayer>> Played, Stopped;

    void Enabled() override;
    void Disabled() override { Stop(); }
    void Animate() override;
    int32_t UpdateOrder() const override { return 1; } // after the animators, so that it overrides them

private:
    struct Performance {
        Ref<Timeline> timeline; // kept alive, because a call may set another timeline
        std::vector<PlayingMotion> tracks;
    };
    std::shared_ptr<Performance> BindTracks() const;
    SceneObject* TargetOf(const TimelineTrack& track) const;
    // Runs the calls on the way. Returns false if one of them stopped the player or set its time.
    bool MoveTo(float time);

    Ref<Timeline> _timeline;
    std::unordered_map<std::string, Handle<EngineObject>> _bindings;
    std::shared_ptr<Performance> _playing; // null while it is stopped
    float _time = 0;
    float _calledUntil = 0;
    bool _isCallDueThere = true; // calls at exactly `_calledUntil` are still due
};

} // namespace Qz::Engine
