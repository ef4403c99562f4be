#include "features/news/MOTDDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature NewsFeature() { return {.Components = {&TypeOf<MOTDDialog>()}}; }

} // namespace Brackwen::Client
