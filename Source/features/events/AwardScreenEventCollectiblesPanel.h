#pragma once
// The event's stickers on the awards screen. A timeline calls AnimateInStickers to make them appear one after another:
//
//     {"type": "AwardScreenEventCollectiblesPanel", "StickersParent": "Stickers"}
//     "calls": [[0.3, "AnimateInStickers"]]
//
// Each sticker below "Stickers" needs an Animator with the trigger "In".
#include "screens/EngineNames.h"
#include "screens/frame/ISequencer.h"

namespace Brackwen::Client {

class AwardScreenEventCollectiblesPanel final : public Component {
public:
    static void Describe(DescriptionOf<AwardScreenEventCollectiblesPanel>& type);
    static void AnimateIn(const Ref<DeferredClient::ISequencer>& sequencer, const Handle<SceneObject>& stickers);

    Handle<SceneObject> StickersParent;
    void AnimateInStickers() { AnimateIn(_sequencer, StickersParent); }

private:
    Ref<DeferredClient::ISequencer> _sequencer;
};

} // namespace Brackwen::Client
