#pragma once
// A character of the game as one sees and hears him.
//
//     Ref<CharacterUX> ada = New<CharacterUX>(character, assetLoader, audio);    // loads at once
//     co_await ada->ActivateAsync(stage);                                        // stands there, with what he wears
//     ada->PlayTimeline("UI_Idle", TimelineWrap::Loop);
//     ada->PlaySoundUI("celebration_small");
//     ada->DamageFlash();
//     co_await ada->DeathDissolve(1.5f);                                         // he is no longer seen
//     ada->Shutdown();                                                           // he is gone, also while he loads
//
// His joints are the objects of his model by their names. What is missing is a warning, and he does without it.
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

// What a character can do, and what his voice says: a template with nothing but this.
//
//     {"type": "CharacterLibrary", "Entries": [{"Name": "UI_Idle", "Timeline": "Characters/AdaIdle"}],
//      "Sounds": [{"Name": "celebration_small", "Event": "Play_ada_cheers"}]}
class CharacterLibrary final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        std::string Name;
        Ref<Engine::Timeline> Timeline;
        std::vector<Ref<Engine::Timeline>> TargetCountTimelines; // in its place: for one target, for two …
    };
    static void Describe(DescriptionOf<CharacterLibrary>& type);

    std::vector<Entry> Entries;
    AudioEventLibrary Sounds;

    Ref<Engine::Timeline> GetTimeline(std::string_view name, size_t targets = 0) const; // empty if there is none
};

class CharacterUX final : public Object {
public:
    CharacterUX(Ref<Sim::Proto::ProtoCharacter> character, Ref<IAssetLoader> assetLoader, Ref<QzAudioManager> audio);

    Task<> ActivateAsync(Handle<SceneObject> parent);
    SceneObject* Model() const { return _model.Get(); } // null until then, or if he has none

    void Deactivate(); // until the next ActivateAsync

    bool HasTimeline(std::string_view name) const;
    // Ends with the timeline, but at once for one that begins anew. With a `wait` it goes on after so many seconds.
    Task<> PlayTimeline(std::string name, TimelineWrap wrap, float wait = 0);
    void PlaySoundUI(const std::string& name, float volume = 1, float pitch = 1); // it is heard wherever he is
    Task<> PlaySound(std::string name, float volume = 1, float pitch = 1);        // from where he is, to its end

    SceneObject* GetJoint(std::string_view name) const; // null if he has none
    std::vector<SceneObject*> GetAttachments(std::string_view name) const;
    void SetShowWeapons(bool isShown) const;
    void SetInTown(bool isInTown); // his animator may let him stand at ease there
    void SetVisibility(bool isVisible) const;

    CharacterTint Tint;
    void DamageFlash() { Tint.Flash({1, 0, 0}, 0.5f, 0.45f); }
    void HealFlash() { Tint.Flash({32 / 255.0f, 1, 48 / 255.0f}, 0.25f, 0.45f); }
    Task<> DeathDissolve(float seconds); // his tints don't show until he is whole again
    void ResetDissolve();

    // Also after so many seconds, whatever his animator does.
    Task<> WaitUntilAnimatorState(std::vector<std::string> states, float timeout);
    EventList<CharacterUX&, ImpactType, int32_t> OnImpactEvent; // of his animations
    EventList<CharacterUX&, const std::string&> OnGenericEvent;

    void Shutdown();

private:
    Task<Ref<SceneObject>> Load(std::string path, const char* warning); // {0} is the path, {1} his name
    void EachBank(const std::function<void(const std::string&)>& visit) const;
    void Wear(const SceneObject& attachment, size_t index);
    void LetFingersFindHim() const;
    void Build(const SceneObject& pattern, SceneObject& parent);
    void ListenToAnimations();
    void GrabBowstring(const std::string& joint) const;
    void TellAnimator() const;
    std::string EventOf(const std::string& sound) const;
    const CharacterLibrary* Timelines() const;

    const Ref<Sim::Proto::ProtoCharacter> _character;
    const Ref<IAssetLoader> _assetLoader;
    const Ref<QzAudioManager> _audio; // may be empty
    Handle<SceneObject> _model;
    Handle<DissolveController> _dissolveController;
    Task<Ref<SceneObject>> _modelTemplate, _dissolveTemplate, _timelines, _sounds;
    std::vector<Task<Ref<SceneObject>>> _attachments;
    std::vector<std::pair<std::string, Handle<SceneObject>>> _worn; // by the names of the content
    bool _isShutDown = false, _isInTown = false;
};

} // namespace Brackwen::Client
