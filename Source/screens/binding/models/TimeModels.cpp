#include "screens/binding/models/TimeModels.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/helpers/Rounding.h"
#include "core/localization/Translated.h"
#include "game/HardCodedStrings.h"
#include "runtime/text/TimeText.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(TimerModel, NamedModelCollection, TimeRemaining, Progress, BoundedProgress, Active, Complete, IsLastDay)
QZ_SCREEN_DATA(DateTimeModel, NamedModelCollection, AbsoluteTimeModel, RelativeTimeModel)

namespace {

constexpr std::string_view MAX_VALUE_TIME_STRING = "--";
constexpr TimeSpan cTextInterval = TimeSpan::FromMilliseconds(250);
constexpr TimeSpan cDay{TimeSpan::cTicksPerDay};

// Returns the number of complete calendar months between two times. If the later month is too short, its last day
// completes the month: 31 January to 28 February is one month.
int32_t WholeMonths(DateTime later, DateTime earlier) {
    const CalendarTime to = later.Calendar(), from = earlier.Calendar();
    const int32_t day = std::min(from.day, DaysInMonth(to.year, to.month));
    const bool isComplete = std::pair(to.day, later.TimeOfDay()) >= std::pair(day, earlier.TimeOfDay());
    return (to.year - from.year) * 12 + to.month - from.month - (isComplete ? 0 : 1);
}

} // namespace

TimerModel::TimerModel(Ref<ITimeProvider> timeProvider, Window window, std::string displayWhenReady,
                       bool updateTimeRemainingText)
    : _timeProvider(std::move(timeProvider)), _displayWhenReady(std::move(displayWhenReady)),
      _updateTimeRemainingText(updateTimeRemainingText) {
    SetWindow(window);
}

// Rounds up to a whole second. In the calendar's last second, returns DateTime::MaxValue, so the timer never ends.
DateTime TimerModel::ToNearestSecond(DateTime time) {
    static constexpr int64_t cSecond = TimeSpan::cTicksPerSecond;
    return time > Floor(DateTime::MaxValue, cSecond) ? DateTime::MaxValue : Ceiling(time, cSecond);
}

// Rounds only the end. If the start were rounded too, a timer that starts now would show no text until the next second.
void TimerModel::SetWindow(Window window) {
    if (window.End) window.End = ToNearestSecond(*window.End);
    _window = window;
    _lastUpdateStringTime = {};
    UpdateData();
}

int32_t TimerModel::CompareTo(const TimerModel& other) const {
    if (!_window.End || !other._window.End) return _window.End ? -1 : 1;
    return *_window.End < *other._window.End ? -1 : *_window.End > *other._window.End;
}

void TimerModel::Show(float progress, bool isRunning) {
    Progress->Set(progress);
    BoundedProgress->SetUntyped(progress);
    Active->Set(isRunning);
    Complete->Set(false);
}

void TimerModel::UpdateData() {
    const DateTime now = _timeProvider->CoordinatedNow();
    const auto [start, end] = _window;
    const TimeSpan sinceLastText = now - _lastUpdateStringTime;
    const bool isTextDue = _updateTimeRemainingText && std::max(sinceLastText, -sinceLastText) > cTextInterval;
    if (isTextDue) _lastUpdateStringTime = now;
    IsLastDay->Set(!start && end && now < *end && *end - now < cDay);

    if (!end || (start && *start > now)) {
        TimeRemaining->Set("");
        return Show(0, false);
    }
    if (now >= *end) {
        TimeRemaining->Set(_displayWhenReady);
        Progress->Set(1);
        BoundedProgress->SetUntyped(1);
        Active->Set(true);
        Complete->Set(true);
        return;
    }
    if (*end == DateTime::MaxValue) {
        TimeRemaining->Set(std::string(MAX_VALUE_TIME_STRING));
        return Show(0, true);
    }
    if (isTextDue) TimeRemaining->Set(UI::GuiHelper::GetFriendlyTimeString(*end - now, true, 2));
    Show(start ? static_cast<float>((now - *start).ticks) / static_cast<float>((*end - *start).ticks) : 0, true);
}

DateTimeModel::DateTimeModel(DateTime dateTime, const Ref<IProtoResolver>& protoResolver,
                             Ref<ITimeProvider> timeProvider, bool usePastTense)
    : _timeProvider(std::move(timeProvider)), _usePastTense(usePastTense) {
    namespace Strings = HardCodedProtoIDs::Strings;
    const auto text = [&](int32_t id) { return protoResolver->GetByID<InterpolatedLocString>(id)->Evaluate(); };
    _nowString = text(Strings::RelativeTimeNow);
    _soonString = text(Strings::RelativeTimeSoon);
    _pastRelativeTime = text(Strings::RelativeTimeAgo);
    _futureRelativeTime = text(Strings::RelativeTime);
    SetTime(dateTime);
}

void DateTimeModel::SetTime(DateTime dateTime) {
    _timestamp = dateTime;
    AbsoluteTimeModel->Set(TextOf(dateTime.ToLocalTime(), {}, DeviceCulture()));
    RelativeTimeModel->Set(RelativeText(_timeProvider->CoordinatedNow()));
}

std::string DateTimeModel::RelativeText(DateTime now) const {
    static constexpr const char* cTexts[] = {"",
                                             Translatable("{0}m"),
                                             Translatable("{0}h"),
                                             Translatable("{0}d"),
                                             Translatable("{0}mo"),
                                             Translatable("{0}y")};
    const bool isFuture = _timestamp > now;
    if (!isFuture && !_usePastTense) return TextOf(_nowString);
    const auto [value, unit] = isFuture ? GetInterval(_timestamp, now) : GetInterval(now, _timestamp);
    if (unit == TimeInterval::Second) return TextOf(value == 0 || !isFuture ? _nowString : _soonString);
    const auto& phrase = isFuture ? _futureRelativeTime : _pastRelativeTime;
    return TextOf(phrase->Format(Translated(cTexts[static_cast<size_t>(unit)], value)));
}

void DateTimeModel::SetRefreshInterval(TimeSpan interval) {
    if (interval <= TimeSpan::Zero) throw ArgumentOutOfRangeException("interval");
    _refreshInterval = interval;
    _nextRefresh =
        interval == TimeSpan::MaxValue ? DateTime::MaxValue : Ceiling(_timeProvider->CoordinatedNow(), interval.ticks);
}

void DateTimeModel::Update() {
    const DateTime now = _timeProvider->CoordinatedNow();
    if (now < _nextRefresh) return;
    SetTime(_timestamp);
    const int64_t missed = (now - _nextRefresh).ticks / _refreshInterval.ticks;
    _nextRefresh += TimeSpan{(missed + 1) * _refreshInterval.ticks};
}

std::pair<int32_t, DateTimeModel::TimeInterval> DateTimeModel::GetInterval(DateTime lhs, DateTime rhs) {
    const TimeSpan span = lhs - rhs;
    if (span <= TimeSpan::Zero) return {0, TimeInterval::Second};
    if (span < cDay) {
        if (span.Hours() >= 1) return {span.Hours(), TimeInterval::Hour};
        if (span.Minutes() >= 1) return {span.Minutes(), TimeInterval::Minute};
        return {span.Seconds(), TimeInterval::Second};
    }
    if (span == cDay) return {1, TimeInterval::Day};
    const int32_t months = WholeMonths(lhs, rhs);
    if (months >= 12) return {months / 12, TimeInterval::Year};
    if (months >= 1) return {months, TimeInterval::Month};
    return {(lhs.Date() - rhs.Date()).Days(), TimeInterval::Day};
}

} // namespace Brackwen::Client
