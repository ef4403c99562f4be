#pragma once
// Lets an object's animation clips play sounds by name. The object's template defines the sounds.
//
//     {"type": "PlaySoundEventFromAnimator",
//      "_entriesForDictionary": [{"Key": "Creak", "EventData": {"SoundName": "DoorCreak", "Volume": 0.8}}]}
//     "calls": [[0.5, "PlayEventByName", ["Creak"]]]                                    in the clip's track
#include "runtime/collections/Dictionary.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2 {

class PlaySoundEventFromAnimator final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Key;
        SoundEventData EventData;
    };
    static void Describe(DescriptionOf<PlaySoundEventFromAnimator>& type);
    void Created() override; // throws ArgumentException if two entries have the same key

private:
    void PlayEventByName(const std::string& key);

    std::vector<Entry> _entriesForDictionary;
    Dictionary<std::string, SoundEventData> _soundEventsData;
};

} // namespace ZodaDerira2
