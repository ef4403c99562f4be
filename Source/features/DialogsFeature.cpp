#include "features/ActionDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature DialogsFeature() {
    return {.Components = {&TypeOf<ActionDialog>(), &TypeOf<ActionTimeline>(), &TypeOf<ActionWhenShown>(),
                           &TypeOf<ActionTrigger>()}};
}

} // namespace Brackwen::Client
