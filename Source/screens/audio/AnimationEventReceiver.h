#pragma once
// Receives the method calls of a character's animation clips, and raises events for them. The first argument of each
// event is the character's object.
//
//     {"type": "AnimationEventReceiver"}                    // clips call PlaySound, Footstep, ImpactEvent …
//     receiver->soundEvent.Add(WeakDelegate(this, &Character::OnSound));
//
// An AudioEventLibrary maps the names of common sounds, such as "damage" and "impact", to the audio events of one
// character.
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"

namespace Brackwen::Client {

enum class ImpactType : int32_t { Back, Down, Front, Magic, Up };
void Describe(DescriptionOf<ImpactType>& type);

class AnimationEventReceiver final : public Component {
public:
    static void Describe(DescriptionOf<AnimationEventReceiver>& type);

    EventList<SceneObject&, const std::string&> genericEvent, soundEvent;
    EventList<SceneObject&, ImpactType, int32_t> impactEvent;       // the last argument is the number of impacts
    EventList<SceneObject&, const std::string&> grabBowstringEvent; // the last argument is the name of the joint
    EventList<SceneObject&> releaseBowstringEvent;

    void AnimationEvent(const std::string& name) { genericEvent.Raise(Owner(), name); }
    void ImpactEvent(ImpactType type, int32_t count) { impactEvent.Raise(Owner(), type, count); }
    void PlaySound(const std::string& name) { soundEvent.Raise(Owner(), name); }
    void Footstep() { PlaySound("Play_impact_footsteps"); }
    void GrabBowstring(const std::string& joint) { grabBowstringEvent.Raise(Owner(), joint); }
    void ReleaseBowstring() { releaseBowstringEvent.Raise(Owner()); }
    void TurnOffObject() { Owner().SetActive(false); }
};

struct AudioEventLibrary {
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Name, Event;
    };
    static constexpr const char* BaseEntryNames[] = {
        "damage", "death",      "effort_large", "effort_small", "celebration_large", "celebration_small",
        "impact", "inquisitive"};
    static void Describe(DescriptionOf<AudioEventLibrary>& type);

    std::vector<Entry> BaseEntries;
    const Entry* GetEntry(std::string_view name) const; // null if there is no such entry
};

} // namespace Brackwen::Client
