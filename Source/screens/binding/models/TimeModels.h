#pragma once
// Models of timers and timestamps whose texts update automatically.
//
//     Own<TimerModel> Sale{_timeProvider, TimerModel::Window{.End = offer->EndTime}, "Over"};
//     // "Sale.TimeRemaining" shows "2h 5m", then "Over"; "Sale.Progress", "Sale.Active", "Sale.Complete", …
//     Sale->UpdateEndTime(offer->EndTime);
//
//     auto sent = New<DateTimeModel>(message->Time, resolver, _timeProvider, true);
//     sent->SetRefreshInterval(TimeSpan::FromMinutes(1));           // "AbsoluteTimeModel", "RelativeTimeModel": "5m ago"
//
// Both models use the time on which the client and the server agree.
#include "content/IProtoResolver.h"
#include "core/localization/LocalizedString.h"
#include "core/time/RelativeTime.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/models/BoundedNumberModel.h"
#include "simulation/time/ITimeProvider.h"

namespace Brackwen::Client {

class TimerModel final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    // If End is empty, the timer is inactive. If End is DateTime::MaxValue, the timer never ends.
    struct Window {
        std::optional<DateTime> Start, End;
    };

    explicit TimerModel(Ref<ITimeProvider> timeProvider, Window window = {}, std::string displayWhenReady = {},
                        bool updateTimeRemainingText = true);
    static void Describe(DescriptionOf<TimerModel>& type);
    Ref<TimerModel> Copy() const { return New<TimerModel>(_timeProvider, _window, _displayWhenReady); }

    void Set(DateTime start, DateTime end) { SetWindow({start, end}); }
    void Set(const Ref<TimerModel>& rhs) { SetWindow(rhs ? rhs->_window : Window()); }
    void UpdateEndTime(DateTime end) { SetWindow({_window.Start, end}); }
    void Clear() { SetWindow({}); }

    int32_t CompareTo(const TimerModel& other) const; // orders timers by end time; timers without an end come last
    static DateTime ToNearestSecond(DateTime time);   // rounds up

    void Update() override {
        if (AutoUpdate) UpdateData();
    }
    void UpdateData();

    bool AutoUpdate = true; // if false, only UpdateData() updates the timer

    Own<StringModel> TimeRemaining;
    Own<FloatModel> Progress;
    Own<BoundedNumberModel> BoundedProgress{0.0f, 1.0f, 0.0f};
    Own<BoolModel> Active, Complete, IsLastDay;

private:
    void SetWindow(Window window);
    void Show(float progress, bool isRunning);

    Ref<ITimeProvider> _timeProvider;
    Window _window; // the end is rounded up to a whole second
    std::string _displayWhenReady;
    bool _updateTimeRemainingText; // whether TimeRemaining counts down
    DateTime _lastUpdateStringTime;
};

class DateTimeModel final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    using TimeInterval = Time::RelativeTime::TimeInterval;

    // If `usePastTense` is false, all past times are shown as "now".
    DateTimeModel(DateTime dateTime, const Ref<IProtoResolver>& protoResolver, Ref<ITimeProvider> timeProvider,
                  bool usePastTense);
    static void Describe(DescriptionOf<DateTimeModel>& type);

    DateTime TimeStamp() const noexcept { return _timestamp; }
    void SetTime(DateTime dateTime);

    // Update() refreshes the texts at multiples of this interval. With TimeSpan::MaxValue, the default, it never
    // refreshes them.
    TimeSpan RefreshInterval() const noexcept { return _refreshInterval; }
    void SetRefreshInterval(TimeSpan interval); // throws ArgumentOutOfRangeException if `interval` isn't positive
    void Update() override;

    // Returns how much later `lhs` is than `rhs`, in the largest calendar unit that fits. Days are counted by date:
    // Monday evening to Wednesday morning is two days.
    static std::pair<int32_t, TimeInterval> GetInterval(DateTime lhs, DateTime rhs);

    Own<StringModel> AbsoluteTimeModel, RelativeTimeModel;

private:
    std::string RelativeText(DateTime now) const;

    Ref<ITimeProvider> _timeProvider;
    Ref<LocalizedString> _nowString, _soonString, _pastRelativeTime, _futureRelativeTime;
    DateTime _timestamp;
    bool _usePastTense;
    TimeSpan _refreshInterval = TimeSpan::MaxValue;
    DateTime _nextRefresh = DateTime::MaxValue;
};

} // namespace Brackwen::Client
