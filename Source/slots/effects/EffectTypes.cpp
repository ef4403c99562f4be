#include "slots/SlotTypes.h"
#include "slots/effects/ActivationSwitch.h"
#include "slots/effects/AnticipationSparkleModule.h"
#include "slots/effects/BounceScript.h"
#include "slots/effects/BoxMask.h"
#include "slots/effects/BoxSparkles.h"
#include "slots/effects/DooberToTargetEffect.h"
#include "slots/effects/EaseType.h"
#include "slots/effects/EffectsUtilityTool.h"
#include "slots/effects/EffectsVertControl.h"
#include "slots/effects/FillLineRenderer.h"
#include "slots/effects/FireEffect.h"
#include "slots/effects/HighlightModules.h"
#include "slots/effects/Movements.h"
#include "slots/effects/ObjectPlaces.h"
#include "slots/effects/ObjectSpawner.h"
#include "slots/effects/ParticlePathFlow.h"
#include "slots/effects/ParticleSteering.h"
#include "slots/effects/PulseScale.h"
#include "slots/effects/Randomizer.h"
#include "slots/effects/RendererGroups.h"
#include "slots/effects/SortingLayer.h"
#include "slots/scene/MaterialOverrideController.h"

namespace ZodaDerira2 {

void RegisterEffectTypes() {
    // Lights
    Types::Register({&TypeOf<AnticipationSparkleModule>(), &TypeOf<BoxMask>(), &TypeOf<BoxParticles>(),
                     &TypeOf<BoxParticlesScript>(), &TypeOf<BoxSparkleModule>(), &TypeOf<FillLineRenderer>(),
                     &TypeOf<FireEffect>(), &TypeOf<GridHighlightModule>(), &TypeOf<ScrolledPicture>(),
                     &TypeOf<SquareHighlightSparkleModule>()});
    Types::Register({&TypeOf<EffectsVertControl>(), &TypeOf<ParticleContactPlayEffect>(),
                     &TypeOf<ParticleDirectionalRotationScript>(), &TypeOf<ParticleFlow>(), &TypeOf<ParticlePathFlow>(),
                     &TypeOf<ParticleSystemEmitter>(), &TypeOf<ParticleSystemSeedControl>()});
    // Movements
    Types::Register({&TypeOf<AutoRotate>(), &TypeOf<BounceScript>(), &TypeOf<DooberToTargetEffect>(),
                     &TypeOf<FollowTransform>(), &TypeOf<ObjectCommandAnchor>(), &TypeOf<ObjectFolder>(),
                     &TypeOf<ObjectSpawner>(), &TypeOf<ObjectSpawnerBurst>(), &TypeOf<OffsetRandom>(),
                     &TypeOf<Pendulum>(), &TypeOf<PulseScale>(), &TypeOf<RendererBoundsAnchor>(),
                     &TypeOf<RepeatingMotion>(), &TypeOf<Reposition>(), &TypeOf<Rotate>(), &TypeOf<Randomizer>(),
                     &TypeOf<EffectsUtilityTool>()});
    // Changes to other objects
    Types::Register({&TypeOf<ActivationSwitch>(), &TypeOf<Atlas>(), &TypeOf<EaseType>(), &TypeOf<EffectAdd>(),
                     &TypeOf<MaterialOverrideController>(), &TypeOf<MultiObjectColorControl>(),
                     &TypeOf<ObjectDestroyTimer>(), &TypeOf<ObjectDisableTimer>(), &TypeOf<OffScreen>(),
                     &TypeOf<RendererSortOrder>(), &TypeOf<SortingLayer>(), &TypeOf<UnpausableEffect>()});
}

} // namespace ZodaDerira2
