#pragma once
// A character of the game as one sees and hears him.
//
//     Ref<CharacterUX> ada = New<CharacterUX>(character, assetLoader, audio);    // loads at once
//     co_await ada->ActivateAsync(stage);                                        // stands there, with what he wears
//     ada->PlayTimeline("UI_Idle", TimelineWrap::Loop);
//     ada->PlaySoundUI("celebration_small");
//     ada->Shutdown();                                                           // he is gone, also while he loads
//
// His joints are the objects of his model by their names. What is missing is a warning, and he does without it.
#include "client/audio/AnimationEventReceiver.h"
#include "client/binding/models/IAssetLoader.h"
#include "engine/animation/TimelinePlayer.h"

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
    };
    static void Describe(DescriptionOf<CharacterLibrary>& type);

    std::vector<Entry> Entries;
    AudioEventLibrary Sounds;
};

class CharacterUX final : public Object {
public:
    CharacterUX(Ref<Sim::Proto::ProtoCharacter> character, Ref<IAssetLoader> assetLoader, Ref<QzAudioManager> audio);

    Task<> ActivateAsync(Handle<SceneObject> parent);
    SceneObject* Model() const { return _model.Get(); } // null until then, or if he has none

    void PlayTimeline(const std::string& name, TimelineWrap wrap);
    void PlaySoundUI(const std::string& name, float volume = 1, float pitch = 1);

    void Shutdown();

private:
    Task<Ref<SceneObject>> Load(std::string path);
    void EachBank(const std::function<void(const std::string&)>& visit) const;
    void Wear(const SceneObject& attachment, size_t index);

    const Ref<Sim::Proto::ProtoCharacter> _character;
    const Ref<IAssetLoader> _assetLoader;
    const Ref<QzAudioManager> _audio; // may be empty
    Handle<SceneObject> _model;
    Task<Ref<SceneObject>> _modelTemplate, _timelines, _sounds;
    std::vector<Task<Ref<SceneObject>>> _attachments;
    bool _isShutDown = false;
};

} // namespace Brackwen::Client
