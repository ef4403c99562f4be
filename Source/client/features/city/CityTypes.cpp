#include "client/features/city/CityTypes.h"

#include "client/features/city/CasinoLabelUpdater.h"
#include "client/features/city/StripSceneManager.h"
#include "client/features/city/WorldProps.h"
#include "client/features/city/WorldViewCameraNavigation.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterCityTypes() {
    Types::Register({&TypeOf<StripSceneManager>(), &TypeOf<StripCameraNavigation>(), &TypeOf<BuildingPad>(),
                     &TypeOf<BuildingTemplate>(), &TypeOf<CasinoLabelUpdater>(), &TypeOf<JumbotronPanel>(),
                     &TypeOf<JumbotronEntry>(), &TypeOf<Helicopter>(), &TypeOf<CarSpawner>(),
                     &TypeOf<RandomStartRotation>(), &TypeOf<ConstructionBoxBreak>(), &TypeOf<CloudDissipator>(),
                     &TypeOf<AdventurePointModel>(), &TypeOf<WorldViewCameraNavigation>()});
}

} // namespace Brackwen::Client
