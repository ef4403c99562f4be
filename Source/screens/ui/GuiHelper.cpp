#include "screens/ui/GuiHelper.h"

#include "core/helpers/Rounding.h"
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "game/resources/Resource.h"
#include "runtime/text/Culture.h"

#include <array>

namespace Brackwen::Client::UI::GuiHelper {

namespace {

constexpr int32_t cFields = 4;
constexpr const char* cTexts[] = {Translatable("{0}d"), Translatable("{0}h"), Translatable("{0}m"),
                                  Translatable("{0}s")};

// Splits a duration into days, hours, minutes and seconds, and formats selected fields as text.
class TimeFields {
public:
    explicit TimeFields(TimeSpan span) : _values{span.Days(), span.Hours(), span.Minutes(), span.Seconds()} {}

    int32_t operator[](int32_t field) const { return _values[static_cast<size_t>(field)]; }
    void Write(int32_t field) {
        if (!_text.empty()) _text += ' ';
        _text += Translated(cTexts[field], (*this)[field]);
        ++_written;
    }
    void WriteFrom(int32_t field) {
        for (; field < cFields; ++field) Write(field);
    }
    int32_t Written() const { return _written; }
    const std::string& Text() const { return _text; }

private:
    std::array<int32_t, cFields> _values;
    std::string _text;
    int32_t _written = 0;
};

std::string TextWithSeconds(TimeFields time, int32_t targetFields) {
    for (int32_t field = 0; field < cFields && time.Written() < targetFields; ++field) {
        const bool isMinutes = field == 2;
        if (time.Written() == 0 && cFields - field == targetFields) {
            time.WriteFrom(field);
            break;
        }
        if (time[field] > 0) time.Write(field);
        if (isMinutes && time.Written() < targetFields) {
            time.WriteFrom(cFields - (targetFields - time.Written()));
            break;
        }
    }
    return time.Text();
}

std::string TextToTheMinute(TimeFields time, int32_t targetFields) {
    if (targetFields == 3) {
        for (int32_t field = 0; field < 3; ++field) time.Write(field);
    } else if (targetFields == 2) {
        const bool hasDays = time[0] > 0;
        time.Write(hasDays ? 0 : 1);
        time.Write(hasDays && time[1] > 0 ? 1 : 2);
    } else if (targetFields == 1) {
        time.Write(time[0] > 0 ? 0 : time[1] > 0 ? 1 : 2);
    }
    return time.Text();
}

} // namespace

// Translates "1st" separately, because it is the only special form in some languages.
std::string GetOrdinalNumberString(int32_t value) {
    if (value == 1) return Translated("1st");
    const int32_t lastTwo = value % 100, last = lastTwo >= 11 && lastTwo <= 13 ? 0 : value % 10;
    return last == 1   ? Translated("{0}st", value)
           : last == 2 ? Translated("{0}nd", value)
           : last == 3 ? Translated("{0}rd", value)
                       : Translated("{0}th", value);
}

std::string GetFriendlyTimeString(TimeSpan span, bool showSeconds, int32_t targetFields) {
    if (targetFields > cFields) {
        QzLogger::LogWarning("GuiHelper",
                             "GetFriendlyTimeString: targetFields = {0}. Method only supports up to {1} time fields!",
                             targetFields, cFields);
        targetFields = cFields;
    }
    if (targetFields > 3 && !showSeconds) {
        QzLogger::LogWarning("GuiHelper", "GetFriendlyTimeString: Can't show more than 3 fields if not showing the "
                                          "seconds field. Showing 3 fields instead.");
        targetFields = 3;
    }
    const TimeFields time(std::max(Ceiling(span, TimeSpan::cTicksPerSecond), TimeSpan::Zero));
    return showSeconds ? TextWithSeconds(time, targetFields) : TextToTheMinute(time, targetFields);
}

std::string GetFriendlyTimeString(int32_t days, int32_t hours, int32_t mins, int32_t seconds) {
    const TimeSpan span = TimeSpan::FromDays(days) + TimeSpan::FromHours(hours) + TimeSpan::FromMinutes(mins) +
                          TimeSpan::FromSeconds(seconds);
    return GetFriendlyTimeString(span, true, 2);
}

std::string GetDigitalTimeString(TimeSpan span) {
    const TimeSpan time = std::max(Ceiling(span, TimeSpan::cTicksPerSecond), TimeSpan::Zero);
    return Format("{0}:{1:D2}", time.Minutes(), time.Seconds());
}

std::string GetCostsString(std::span<const SpendableAndAmount> costs, char delimiter) {
    std::string text;
    for (const SpendableAndAmount& cost : costs) {
        const auto resource = cost.Spendable.As<Resource>();
        if (!resource) continue;
        if (!text.empty()) text += delimiter;
        text +=
            Format(DeviceCulture(), "<nobr><sprite={0}> {1:N0}</nobr>", resource->Proto()->SpriteIndex, cost.Amount);
    }
    return text;
}

std::string GetAssetName(const std::string& name, const std::string& basePath, const std::string& defaultName,
                         const std::string& overrideDefault) {
    if (name.empty()) return overrideDefault.empty() ? defaultName : overrideDefault;
    return name.starts_with("UI/") ? name : basePath + name;
}

} // namespace Brackwen::Client::UI::GuiHelper
