#include "screens/Feature.h"
#include "screens/audio/AnimationEventReceiver.h"
#include "screens/audio/SceneAudio.h"

namespace Brackwen::Client {

Feature AudioFeature() {
    return {.Components = {&TypeOf<AudioEventPoster>(), &TypeOf<PostSoundEvent>(), &TypeOf<AudioListenerCoordinator>(),
                           &TypeOf<AudioAnimationEvents>(), &TypeOf<AnimationEventReceiver>()}};
}

} // namespace Brackwen::Client
