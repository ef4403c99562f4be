#include "screens/audio/AnimationEventReceiver.h"

namespace Brackwen::Client {

QZ_ENUMERATION(ImpactType, Back, Down, Front, Magic, Up)
QZ_RECORD(AudioEventLibrary, BaseEntries)

void AudioEventLibrary::Entry::Describe(DescriptionOf<Entry>& type) {
    type.Field("Name", &Entry::Name);
    type.Field("Event", &Entry::Event);
}

const AudioEventLibrary::Entry* AudioEventLibrary::GetEntry(std::string_view name) const {
    const auto found = std::ranges::find(BaseEntries, name, &Entry::Name);
    return found == BaseEntries.end() ? nullptr : &*found;
}

void AnimationEventReceiver::Describe(DescriptionOf<AnimationEventReceiver>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("AnimationEvent", &AnimationEventReceiver::AnimationEvent, {"name"});
    type.Method("ImpactEvent", &AnimationEventReceiver::ImpactEvent, {"type", "count"});
    type.Method("PlaySound", &AnimationEventReceiver::PlaySound, {"name"});
    type.Method("Footstep", &AnimationEventReceiver::Footstep);
    type.Method("GrabBowstring", &AnimationEventReceiver::GrabBowstring, {"joint"});
    type.Method("ReleaseBowstring", &AnimationEventReceiver::ReleaseBowstring);
    type.Method("TurnOffObject", &AnimationEventReceiver::TurnOffObject);
}

} // namespace Brackwen::Client
