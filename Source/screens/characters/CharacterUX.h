#pragma once
// The model, animations and sounds of a game character.
//
//     Ref<CharacterUX> ada = New<CharacterUX>(character, assetLoader, audio);    // starts loading immediately
//     co_await ada->ActivateAsync(stage);                                        // shows the model and its attachments
//     ada->PlayTimeline("UI_Idle", TimelineWrap::Loop);
//     ada->PlaySoundUI("celebration_small");
//     ada->DamageFlash();
//     co_await ada->DeathDissolve(1.5f);                                         // the character is now invisible
//     ada->Shutdown();                                                           // removes the character at any time
//
// Joints are named objects in the model. Missing assets are logged, and the character works without them.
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

// A character's animations and sounds. The library is the only component of its template.
//
//     {"type": "CharacterLibrary", "Entries": [{"Name": "UI_Idle", "Timeline": "Characters/AdaIdle"}],
//      "Sounds": [{"Name": "celebration_small", "Event": "Play_ada_cheers"}]}
class CharacterLibrary final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Name;
        Ref<Engine::Timeline> Timeline;
        std::vector<Ref<Engine::Timeline>> TargetCountTimelines; // replace Timeline for one target, two targets, …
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
    SceneObject* Model() const { return _model.Get(); } // null until ActivateAsync has loaded it

    void Deactivate(); // hides the character until the next ActivateAsync

    bool HasTimeline(std::string_view name) const;
    // The task ends with the timeline, or immediately if the timeline loops. If `wait` is positive, the task ends
    // `wait` seconds after the timeline's start instead, or after its end with TimelineWrap::Hold.
    Task<> PlayTimeline(std::string name, TimelineWrap wrap, float wait = 0);
    void PlaySoundUI(const std::string& name, float volume = 1, float pitch = 1); // ignores the character's position
    // Plays the sound at the character's position. The task ends with the sound.
    Task<> PlaySound(std::string name, float volume = 1, float pitch = 1);

    SceneObject* GetJoint(std::string_view name) const; // null if there is none
    std::vector<SceneObject*> GetAttachments(std::string_view name) const;
    void SetShowWeapons(bool isShown) const;
    void SetInTown(bool isInTown); // passed on to the character's animator
    void SetVisibility(bool isVisible) const;

    CharacterTint Tint;
    void DamageFlash() { Tint.Flash({1, 0, 0}, 0.5f, 0.45f); }
    void HealFlash() { Tint.Flash({32 / 255.0f, 1, 48 / 255.0f}, 0.25f, 0.45f); }
    Task<> DeathDissolve(float seconds); // disables `Tint` until ResetDissolve
    void ResetDissolve();

    // Waits until the animator is in one of these states, but no longer than `timeout` seconds.
    Task<> WaitUntilAnimatorState(std::vector<std::string> states, float timeout);
    EventList<CharacterUX&, ImpactType, int32_t> OnImpactEvent; // raised by the character's animations
    EventList<CharacterUX&, const std::string&> OnGenericEvent;

    void Shutdown();

private:
    // In `warning`, {0} is the path and {1} is the character's name. `partName` is used for logging.
    Task<Ref<SceneObject>> Load(std::string path, const char* warning, std::string partName);
    Task<> WaitForSounds(Handle<SceneObject> parent) const;
    void ForEachSoundBank(const std::function<void(const std::string&)>& visit) const;
    void AddAttachment(const SceneObject& attachment, size_t index);
    void AddTouchArea() const;
    void CreateModel(const SceneObject& modelTemplate, SceneObject& parent);
    void ListenToAnimations();
    void GrabBowstring(const std::string& joint) const;
    void SetAnimatorParameters() const;
    std::string GetSoundEvent(const std::string& sound) const;
    const CharacterLibrary* Timelines() const;

    const Ref<Sim::Proto::ProtoCharacter> _character;
    const Ref<IAssetLoader> _assetLoader;
    const Ref<QzAudioManager> _audio; // may be null
    Handle<SceneObject> _model;
    Handle<DissolveController> _dissolveController;
    Task<Ref<SceneObject>> _modelTemplate, _dissolveTemplate, _timelines, _sounds;
    std::vector<Task<Ref<SceneObject>>> _attachments;
    std::vector<std::pair<std::string, Task<>>> _soundBanks; // each bank's name, and the task that loads it
    std::vector<std::pair<std::string, Handle<SceneObject>>> _attachedObjects; // attachments by name in the content
    bool _isShutDown = false, _isInTown = false;
};

} // namespace Brackwen::Client
