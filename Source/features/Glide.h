#pragma once
// Animates a model's value.
//
//     co_await Glide(services, TimeSpan::FromSeconds(1.5), [marker, from, to](float t) { marker->Set(Lerp(from, to, t)); });
#include "features/MetaServices.h"
#include "runtime/time/TimeSpan.h"

#include <functional>

namespace Brackwen::Client {

// Calls `show` in each frame with the progress from 0 to 1, eased in and out.
inline Task<> Glide(MetaServices services, TimeSpan duration, std::function<void(float)> show) {
    const TimeSpan start = services.Clock->Elapsed();
    for (float progress = 0; progress < 1; co_await Yield()) {
        progress = std::min(
            static_cast<float>((services.Clock->Elapsed() - start).TotalSeconds() / duration.TotalSeconds()), 1.0f);
        show(progress * progress * (3 - 2 * progress));
    }
}

} // namespace Brackwen::Client
