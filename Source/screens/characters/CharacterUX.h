#pragma once
// A character of the game, as players see and hear it.
//
//     Ref<CharacterUX> ada = New<CharacterUX>(character, assetLoader, audio);    // starts loading immediately
//     co_await ada->ActivateAsync(stage);                                        // appears there, with its attachments
//     ada->PlayTimeline("UI_Idle", TimelineWrap::Loop);
//     ada->PlaySoundUI("celebration_small");
//     ada->DamageFlash();
//     co_await ada->DeathDissolve(1.5f);                                         // it can't be seen any longer
//     ada->Shutdown();                                                           // removes it, even while it loads
//
// Joints are the objects of the model, by name. If something is missing, a warning is logged, and the character does
// without it.
#include "engine/animation/TimelinePlayer.h"
#include "screens/audio/AnimationEventReceiver.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/characters/CharacterTint.h"
#include "screens/characters/DissolveController.h"

namespace Brackwen::Sim::Proto {
class ProtoCharacter;
}

namespace Brackwen::Client {

class QzAudioManager;

// The animations and sounds of a character, in a template that has only this component.
//
//     {"type": "CharacterLibrary", "Entries": [{"Name": "UI_Idle", "Timeline": "Characters/AdaIdle"}],
//      "Sounds": [{"Name": "celebration_small", "Event": "Play_ada_cheers"}]}
class CharacterLibrary final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Name;
        Ref<Engine::Timeline> Timeline;
        std::vector<Ref<Engine::Timeline>> TargetCountTimelines; // used instead of Timeline: for one target, for two …
    };
    static void Describe(DescriptionOf<CharacterLibrary>& type);

    std::vector<Entry> Entries;
    AudioEventLibrary Sounds;

    Ref<Engine::Timeline> GetTimeline(std::string_view name, size_t targets = 0) const; // null if there is none
};

class CharacterUX final : public Object {
public:
    CharacterUX(Ref<Sim::Proto::ProtoCharacter> character, Ref<IAssetLoader> assetLoader, Ref<QzAudioManager> audio);

    Task<> ActivateAsync(Handle<SceneObject> parent);
    SceneObject* Model() const { return _model.Get(); } // null until it is active, or if it has none

    void Deactivate(); // until the next ActivateAsync

    bool HasTimeline(std::string_view name) const;
    // The task ends with the timeline, or immediately if the timeline loops. With a `wait`, the task ends after `wait`
    // seconds instead, which are counted from the timeline's start or, with TimelineWrap::Hold, from its end.
    Task<> PlayTimeline(std::string name, TimelineWrap wrap, float wait = 0);
    void PlaySoundUI(const std::string& name, float volume = 1, float pitch = 1); // the same volume everywhere
    // Plays the sound at the character's position. The task ends with the sound.
    Task<> PlaySound(std::string name, float volume = 1, float pitch = 1);

    SceneObject* GetJoint(std::string_view name) const; // null if there is none
    std::vector<SceneObject*> GetAttachments(std::string_view name) const;
    void SetShowWeapons(bool isShown) const;
    void SetInTown(bool isInTown); // its animator may let it stand at ease there
    void SetVisibility(bool isVisible) const;

    CharacterTint Tint;
    void DamageFlash() { Tint.Flash({1, 0, 0}, 0.5f, 0.45f); }
    void HealFlash() { Tint.Flash({32 / 255.0f, 1, 48 / 255.0f}, 0.25f, 0.45f); }
    Task<> DeathDissolve(float seconds); // its tints are hidden until ResetDissolve
    void ResetDissolve();

    // Ends in any of these states, or after so many seconds if the animator doesn't reach them.
    Task<> WaitUntilAnimatorState(std::vector<std::string> states, float timeout);
    EventList<CharacterUX&, ImpactType, int32_t> OnImpactEvent; // from its animations
    EventList<CharacterUX&, const std::string&> OnGenericEvent;

    void Shutdown();

private:
    // {0} in the `warning` is the path, {1} the character's name. `what` names the loaded part in the log.
    Task<Ref<SceneObject>> Load(std::string path, const char* warning, std::string what);
    Task<> WaitForSounds(Handle<SceneObject> parent) const;
    void EachBank(const std::function<void(const std::string&)>& visit) const;
    void Wear(const SceneObject& attachment, size_t index);
    void AddTouchArea() const;
    void Build(const SceneObject& pattern, SceneObject& parent);
    void ListenToAnimations();
    void GrabBowstring(const std::string& joint) const;
    void TellAnimator() const;
    std::string EventOf(const std::string& sound) const;
    const CharacterLibrary* Timelines() const;

    const Ref<Sim::Proto::ProtoCharacter> _character;
    const Ref<IAssetLoader> _assetLoader;
    const Ref<QzAudioManager> _audio; // may be null
    Handle<SceneObject> _model;
    Handle<DissolveController> _dissolveController;
    Task<Ref<SceneObject>> _modelTemplate, _dissolveTemplate, _timelines, _sounds;
    std::vector<Task<Ref<SceneObject>>> _attachments;
    std::vector<std::pair<std::string, Task<>>> _soundBanks;        // by their names
    std::vector<std::pair<std::string, Handle<SceneObject>>> _worn; // by their names in the content
    bool _isShutDown = false, _isInTown = false;
};

} // namespace Brackwen::Client
