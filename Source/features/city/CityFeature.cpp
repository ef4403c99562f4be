#include "features/city/CasinoLabelUpdater.h"
#include "features/city/SeasonalOverlay.h"
#include "features/city/StripSceneManager.h"
#include "features/city/TerritoryScene.h"
#include "features/city/WorldProps.h"
#include "features/city/WorldViewCameraNavigation.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature CityFeature() {
    return {.Components = {&TypeOf<StripSceneManager>(), &TypeOf<StripCameraNavigation>(), &TypeOf<BuildingPad>(),
                           &TypeOf<BuildingTemplate>(), &TypeOf<CasinoLabelUpdater>(), &TypeOf<JumbotronPanel>(),
                           &TypeOf<JumbotronEntry>(), &TypeOf<Helicopter>(), &TypeOf<CarSpawner>(),
                           &TypeOf<RandomStartRotation>(), &TypeOf<ConstructionBoxBreak>(), &TypeOf<CloudDissipator>(),
                           &TypeOf<AdventurePointModel>(), &TypeOf<WorldViewCameraNavigation>(),
                           &TypeOf<DoubleClickAction>(), &TypeOf<PanToController>(), &TypeOf<PlayAreaClamp>(),
                           &TypeOf<TerritoryModelTransitionController>(), &TypeOf<SeasonalOverlay>()}};
}

} // namespace Brackwen::Client
