#pragma once
// Changes a model gradually.
//
//     co_await Glide(services, TimeSpan::FromSeconds(1.5), [marker, from, to](float way) { marker->Set(Lerp(from, to, way)); });
#include "features/MetaServices.h"
#include "runtime/time/TimeSpan.h"

#include <functional>

namespace Brackwen::Client {

// Calls `show` in each frame with the progress from 0 to 1, which is slower at both ends.
inline Task<> Glide(MetaServices services, TimeSpan duration, std::function<void(float)> show) {
    const TimeSpan start = services.Clock->Elapsed();
    for (float way = 0; way < 1; co_await Yield()) {
        way = std::min(static_cast<float>((services.Clock->Elapsed() - start).TotalSeconds() / duration.TotalSeconds()),
                       1.0f);
        show(way * way * (3 - 2 * way));
    }
}

} // namespace Brackwen::Client
