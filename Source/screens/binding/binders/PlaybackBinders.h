#pragma once
// Binders that start and stop the timelines, transitions and particles on the same object.
//
//     {"type": "TimelineBinder", "DataKey": ".Rank", "Operation": "LessThan", "ComparisonValue": 4,
//      "TimelineIfTrue": "Race/Winner", "TimelineIfFalse": "Race/Next"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/binding/binders/FlagBinder.h"

namespace Brackwen::Client {

// Plays one timeline if the comparison is true, and another one if it is false. Either may be null.
class TimelineBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<TimelineBinder>& type);
    bool CheckOnEnable = true; // also applies the value when the binder is enabled or bound
    bool PlayOnlyIfValueChanged = false;
    Ref<Timeline> TimelineIfTrue, TimelineIfFalse;

    void Enabled() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;

private:
    std::optional<bool> _previousValue;
};

// Plays the timeline's group whose name is the model's value, and all tracks outside of groups.
class TimelineModelWithMuteGroupBinder final : public SmartBinder<StringModel> {
public:
    static void Describe(DescriptionOf<TimelineModelWithMuteGroupBinder>& type);
    Handle<TimelinePlayer> _playableDirector;

protected:
    void Apply() override;
};

// Plays its timeline from the start each time the value is set to true.
class PlayableDirectorBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<PlayableDirectorBinder>& type);
    bool StartInvisible = false; // hides the CanvasGroup on its object until the timeline plays

protected:
    void OnDataContextSet() override;
    void Apply() override;
};

// Reveals or closes its object, using the TransitionManager on it.
class TransitionManagerBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<TransitionManagerBinder>& type);
    std::function<void()> OnReveal, OnClose; // called when the transition has ended

    void Created() override;

protected:
    void Apply() override;
};

class ParticleSystemControlBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<ParticleSystemControlBinder>& type);

protected:
    void Apply() override;
};

class UIParticalScaleBinder final : public SmartBinder<FloatModel> {
public:
    static void Describe(DescriptionOf<UIParticalScaleBinder>& type);
    Handle<Component> UiParticle;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
