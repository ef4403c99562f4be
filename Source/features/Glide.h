#pragma once
// Lets a model change little by little.
//
//     co_await Glide(services, TimeSpan::FromSeconds(1.5), [marker, from, to](float way) { marker->Set(Lerp(from, to, way)); });
#include "features/MetaServices.h"
#include "runtime/time/TimeSpan.h"

#include <functional>

namespace Brackwen::Client {

// Tells with each frame how much of the way is done, from 0 to 1; slowly at both ends.
inline Task<> Glide(MetaServices services, TimeSpan duration, std::function<void(float)> show) {
    const TimeSpan begun = services.Clock->Elapsed();
    for (TimeSpan passed; passed < duration; passed = services.Clock->Elapsed() - begun) {
        const auto way = static_cast<float>(passed.TotalSeconds() / duration.TotalSeconds());
        show(way * way * (3 - 2 * way));
        co_await services.Sequencer->ScaledDelay(TimeSpan::FromMilliseconds(1)); // until the next frame
    }
    show(1);
}

} // namespace Brackwen::Client
