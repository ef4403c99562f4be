#include "features/events/AwardScreenEventCollectiblesPanel.h"
#include "features/events/EventPageDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature EventsFeature() {
    return {.Components = {&TypeOf<EventDialog>(), &TypeOf<EventPageDialog>(),
                           &TypeOf<AwardScreenEventCollectiblesPanel>()}};
}

} // namespace Brackwen::Client
