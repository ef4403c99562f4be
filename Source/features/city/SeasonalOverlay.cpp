#include "features/city/SeasonalOverlay.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

void SeasonalOverlay::Describe(DescriptionOf<SeasonalOverlay>& type) {
    using Self = SeasonalOverlay;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Shown, From, Until)
    type.Injects(&Self::_clock);
}

void SeasonalOverlay::Enabled() {
    const std::string today = Format("{0:MM-dd}", _clock->UtcNow().ToLocalTime());
    const bool hasBegun = From <= today, isNotOver = today <= Until;
    // If `Until` is before `From`, the period spans New Year.
    if (Shown) Shown->SetActive(From <= Until ? hasBegun && isNotOver : hasBegun || isNotOver);
}

} // namespace Brackwen::Client
