#include "slots/sound/PlaySoundEventFromAnimator.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/animation/EventSenders.h"

namespace ZodaDerira2 {

QZ_RECORD(PlaySoundEventFromAnimator::Entry, Key, EventData)

void PlaySoundEventFromAnimator::Describe(DescriptionOf<PlaySoundEventFromAnimator>& type) {
    using Self = PlaySoundEventFromAnimator;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _entriesForDictionary)
    type.Method("PlayEventByName", &Self::PlayEventByName, {"key"});
}

void PlaySoundEventFromAnimator::Created() {
    for (const Entry& entry : _entriesForDictionary) _soundEventsData.Add(entry.Key, entry.EventData);
}

void PlaySoundEventFromAnimator::PlayEventByName(const std::string& key) {
    const SoundEventData* sound = _soundEventsData.Find(key);
    if (!sound) return QzLogger::LogError("Audio", "No sound event with name [{0}] in {1}", key, Owner().Name);
    if (EventSystem* events = FindEventSystemOf(*this)) events->DispatchEvent(CoreEvents::SOUND_EVENT, *sound);
}

} // namespace ZodaDerira2
