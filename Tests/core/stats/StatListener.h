#pragma once
// Counts the reports of a stat value, and keeps what its number was at the last one.
#include "core/stats/StatValue.h"

namespace Qz::Core::Math {

template<class Number> class StatListener : public Object {
public:
    template<class Stat> explicit StatListener(const Ref<Stat>& stat) {
        stat->AddOnChangeCallback({this, [](StatListener& self, const Ref<Stat>& changed) {
                                       ++self._reports;
                                       self.seen = changed->Current();
                                   }});
    }
    int TakeReports() { return std::exchange(_reports, 0); }

    Number seen{};

private:
    int _reports = 0;
};

template<class Stat> auto Listen(const Ref<Stat>& stat) { return New<StatListener<decltype(stat->Current())>>(stat); }

} // namespace Qz::Core::Math
