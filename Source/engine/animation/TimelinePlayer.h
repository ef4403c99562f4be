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
// Calls run as the time passes them. Those that SetTime jumps over don't, but the one that it jumps onto does. Whatever
// a timeline has moved stays where it is when it stops.
#include "core/weak/WeakEvent.h"
#include "engine/animation/Timeline.h"

namespace Qz::Engine {

// The behaviour at the end: it stays there and continues to play, restarts, or stops.
enum class TimelineWrap : int32_t { Hold, Loop, None };
void Describe(DescriptionOf<TimelineWrap>& type);

class TimelinePlayer : public Component {
public:
    static void Describe(DescriptionOf<TimelinePlayer>& type);

    void Play(); // from the present time on; does nothing while it plays, is inactive or has no timeline
    void Play(Ref<Timeline> timeline); // plays this one from its start
    void Stop();                       // returns to the start

    bool IsPlaying() const noexcept { return _playing != nullptr; }
    float Time() const noexcept { return _time; }
    float Duration() const noexcept { return _timeline ? _timeline->Length : 0; }
    void SetTime(float seconds);
    void Evaluate(); // shows the present time immediately, without any calls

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
    int32_t UpdateOrder() const override { return 1; } // so that it has the last word over animators

private:
    struct Performance {
        Ref<Timeline> timeline; // held, as the player may get another in the meantime
        std::vector<PlayingMotion> tracks;
    };
    std::shared_ptr<Performance> BindTracks() const;
    SceneObject* TargetOf(const TimelineTrack& track) const;
    bool MoveTo(float time); // makes the calls on the way; returns false if one of them stopped or moved it

    Ref<Timeline> _timeline;
    std::unordered_map<std::string, Handle<EngineObject>> _bindings;
    std::shared_ptr<Performance> _playing; // null while it is stopped
    float _time = 0;
    float _calledUntil = 0;
    bool _isCallDueThere = true; // calls at exactly that time are due, because it was set
};

} // namespace Qz::Engine
