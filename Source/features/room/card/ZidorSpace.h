#pragma once
// One space of a card on the screen. The card creates it, and tells it what happens there. A ButtonControl with the
// action "zidor_space_tapped" on the same object lets it react to taps.
//
//     {"type": "RelativeBindingContainer"},
//     {"type": "ZidorSpace", "_daubSpawnLocation": "Middle", "_highlightAnimator": "Light:Animator"}
#include "engine/animation/Animator.h"
#include "screens/ui/scene/Playables.h"

namespace Brackwen::Client {

class ZidorSpace final : public Component {
public:
    static void Describe(DescriptionOf<ZidorSpace>& type);

    Handle<SceneObject> _daubSpawnLocation; // where daubs, powerups and messages appear
    Handle<Animator> _highlightAnimator;    // has the triggers "Highlight_On", "SingleRoomHighlight", "Highlight_Off"
    Handle<TimelinePlayer> _powerballDaubDirector;

    int32_t CardIndex = -1, SpaceNumber = -1; // SpaceNumber: the number of the space's ball

    SceneObject& Middle() const { return _daubSpawnLocation ? *_daubSpawnLocation : Owner(); }
    void Highlight(const char* trigger) {
        if (_highlightAnimator) _highlightAnimator->SetTrigger(trigger);
    }
    void PlayPowerballDaub() { Restart(_powerballDaubDirector); }
};

} // namespace Brackwen::Client
