#pragma once
// Counts the changes that a stat value reports, and stores its number at the last report.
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
