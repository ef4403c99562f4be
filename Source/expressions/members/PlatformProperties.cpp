#include "expressions/members/MemberLookup.h"
#include "runtime/text/Utf.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Describe.h"

#include <deque>
#include <mutex>

namespace Qz::Express {

namespace {

// Returns the number of elements in a list, set or dictionary. `function.subject` is the ElementAccess of its type.
Value CountElements(const Method::Function& function, void* collection, Value*) {
    return static_cast<int32_t>(static_cast<const ElementAccess*>(function.subject)->count(collection));
}

Value CountCharacters(const Method::Function&, void* text, Value*) {
    return CountUtf16(*static_cast<const std::string*>(text));
}

template<int32_t CalendarTime::*Part> Value ReadCalendar(const Method::Function&, void* time, Value*) {
    return static_cast<const DateTime*>(time)->Calendar().*Part;
}

struct Table {
    std::mutex mutex;
    std::deque<Property> properties; // a deque keeps the addresses of its elements valid

    const Property* Find(const Type& type, std::string_view name) const {
        for (const Property& property : properties)
            if (property.declaringType == &type && property.name == name) return &property;
        return nullptr;
    }

    const Property* Add(const Type& type, std::string_view name, Method getter) {
        Property& property = properties.emplace_back();
        property.name = name;
        property.declaringType = getter.declaringType = &type;
        property.getter = std::move(getter);
        return &property;
    }
    template<class T, class Getter> void Add(std::string_view name, Getter getter) {
        Add(TypeOf<T>(), name, Detail::MakeMethod(getter));
    }

    Table() {
        Add<TimeSpan>("Days", &TimeSpan::Days);
        Add<TimeSpan>("Hours", &TimeSpan::Hours);
        Add<TimeSpan>("Minutes", &TimeSpan::Minutes);
        Add<TimeSpan>("Seconds", &TimeSpan::Seconds);
        Add<TimeSpan>("Milliseconds", &TimeSpan::Milliseconds);
        Add<TimeSpan>("TotalDays", &TimeSpan::TotalDays);
        Add<TimeSpan>("TotalHours", &TimeSpan::TotalHours);
        Add<TimeSpan>("TotalMinutes", &TimeSpan::TotalMinutes);
        Add<TimeSpan>("TotalSeconds", &TimeSpan::TotalSeconds);
        Add<TimeSpan>("TotalMilliseconds", &TimeSpan::TotalMilliseconds);
        Add<DateTime>("Date", &DateTime::Date);
        Add<DateTime>("TimeOfDay", &DateTime::TimeOfDay);
        Add<DateTime>("Ticks", &DateTime::Ticks);
        Add<DateTime>("DayOfWeek", &DateTime::DayOfWeek);
        AddInteger(TypeOf<DateTime>(), "Year", {.call = &ReadCalendar<&CalendarTime::year>});
        AddInteger(TypeOf<DateTime>(), "Month", {.call = &ReadCalendar<&CalendarTime::month>});
        AddInteger(TypeOf<DateTime>(), "Day", {.call = &ReadCalendar<&CalendarTime::day>});
        AddInteger(TypeOf<DateTime>(), "Hour", {.call = &ReadCalendar<&CalendarTime::hour>});
        AddInteger(TypeOf<DateTime>(), "Minute", {.call = &ReadCalendar<&CalendarTime::minute>});
        AddInteger(TypeOf<DateTime>(), "Second", {.call = &ReadCalendar<&CalendarTime::second>});
        AddInteger(TypeOf<std::string>(), "Length", {.call = &CountCharacters});
    }

    const Property* AddInteger(const Type& type, std::string_view name, Method getter) {
        getter.result = &StorageOf<int32_t>::cStorage;
        return Add(type, name, std::move(getter));
    }
};

} // namespace

const Property* FindPlatformProperty(const Type& type, std::string_view name) {
    static Table table;
    std::lock_guard lock(table.mutex);
    if (const Property* known = table.Find(type, name)) return known;

    const Storage* storage = type.ValueStorage();
    if (!storage || !storage->elements) return nullptr;
    if (name != "Length" && name != "Count") return nullptr; // authors can't tell arrays from lists
    return table.AddInteger(type, name, {.function = {.subject = storage->elements}, .call = &CountElements});
}

} // namespace Qz::Express
