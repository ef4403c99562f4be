#include "screens/audio/SceneAudio.h"
#include "client/fixtures/UIFixture.h"
#include "engine/audio/AudioEvents.h"
#include "screens/audio/QzAudioManager.h"

using testing::ElementsAre;

namespace Brackwen::Client {

// Each posted sound gets the next id, so the id of "next" shows how many sounds were posted before it.
TEST_F(UIFixture, ObjectsPlaySoundsWhenTheyAppearEvenDuringAPause) {
    const auto events = New<Engine::AudioEvents>(stage.Game.MainThread);
    container->AddInstance(New<QzAudioManager>(events));
    stage.Game.GameTime.TimeScale = 0;
    const Ref<SceneObject> object = New<SceneObject>();
    auto& poster = object->Add<AudioEventPoster>();
    poster.AudioEvent = "Play_fanfare", poster.PostOnCreate = true, poster.Delay = 0.5f;
    auto& sound = object->Add<PostSoundEvent>();
    sound.EventWhenEnabled = "Play_fountain";
    const Ref<SceneObject> shown = object->Instantiate(&stage.Game.Root());
    EXPECT_EQ(events->Post("next"), 2u);
    stage.Game.Destroy(*shown); // the delayed fanfare is played anyway
    stage.Play(0.6);
    EXPECT_EQ(events->Post("next"), 4u);
}

} // namespace Brackwen::Client
