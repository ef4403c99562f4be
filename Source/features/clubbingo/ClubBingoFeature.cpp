#include "features/clubbingo/ClubZidorDialog.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature ClubBingoFeature() {
    return {.Components = {&TypeOf<ClubZidorDialog>(), &TypeOf<ClubZidorEndWeekFlowPage>(),
                           &TypeOf<ClubZidorBallTemplate>()}};
}

} // namespace Brackwen::Client
