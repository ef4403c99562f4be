#include "features/events/AwardScreenEventCollectiblesPanel.h"

#include "engine/animation/Animator.h"

namespace Brackwen::Client {

using DeferredClient::ISequencer;
using Engine::Animator;

static constexpr int32_t STICKER_ANIMATE_IN_STAGGER_DELAY = 130; // milliseconds

void AwardScreenEventCollectiblesPanel::Describe(DescriptionOf<AwardScreenEventCollectiblesPanel>& type) {
    using Self = AwardScreenEventCollectiblesPanel;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("StickersParent", &Self::StickersParent);
    type.Method("AnimateInStickers", &Self::AnimateInStickers);
    type.Injects(&Self::_sequencer);
}

static Task<> ShowOneByOne(Ref<ISequencer> sequencer, std::vector<Handle<Animator>> stickers) {
    for (const Handle<Animator>& sticker : stickers) {
        if (!sticker) continue; // the sticker was destroyed with its screen
        sticker->SetTrigger("In");
        co_await sequencer->ScaledDelay(STICKER_ANIMATE_IN_STAGGER_DELAY);
    }
}

void AwardScreenEventCollectiblesPanel::AnimateIn(const Ref<ISequencer>& sequencer,
                                                  const Handle<SceneObject>& stickers) {
    if (!stickers) return;
    std::vector<Handle<Animator>> all;
    for (Animator* sticker : stickers->GetAllBelow<Animator>(Engine::Among::Active)) all.emplace_back(sticker);
    sequencer->RunUnsequenced([sequencer, all] { return ShowOneByOne(sequencer, all); });
}

} // namespace Brackwen::Client
