#pragma once
// Binders that start and stop what plays on the same object: timelines, transitions and particles.
//
//     {"type": "TimelineBinder", "DataKey": ".Rank", "Operation": "LessThan", "ComparisonValue": 4,
//      "TimelineIfTrue": "Race/Winner", "TimelineIfFalse": "Race/Next"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/binding/binders/FlagBinder.h"

namespace Brackwen::Client {

// Plays one timeline if the comparison is true, another if it isn't. Either may be null.
class TimelineBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<TimelineBinder>& type);
    bool CheckOnEnable = true; // also when it appears and when it is bound, not only at changes
    bool PlayOnlyIfValueChanged = false;
    Ref<Timeline> TimelineIfTrue, TimelineIfFalse;

    void Enabled() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;

private:
    std::optional<bool> _previousValue;
};

// Plays one group of a timeline, by name, and everything outside the groups.
class TimelineModelWithMuteGroupBinder final : public SmartBinder<StringModel> {
public:
    static void Describe(DescriptionOf<TimelineModelWithMuteGroupBinder>& type);
    Handle<TimelinePlayer> _playableDirector;

protected:
    void Apply() override;
};

// Plays its timeline from the start each time that the value is true.
class PlayableDirectorBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<PlayableDirectorBinder>& type);
    bool StartInvisible = false; // hides the CanvasGroup on its object until it plays

protected:
    void OnDataContextSet() override;
    void Apply() override;
};

// Reveals and closes its object with the TransitionManager on it.
class TransitionManagerBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<TransitionManagerBinder>& type);
    std::function<void()> OnReveal, OnClose; // called at the end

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
