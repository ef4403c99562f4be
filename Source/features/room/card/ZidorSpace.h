#pragma once
// A space of a card in the scene. ZidorCard creates the spaces and controls their effects. To react to taps, a space
// needs a ButtonControl with the action "zidor_space_tapped" on the same object.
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

    int32_t CardIndex = -1, SpaceNumber = -1; // SpaceNumber is the bingo number on the space

    SceneObject& Middle() const { return _daubSpawnLocation ? *_daubSpawnLocation : Owner(); }
    void Highlight(const char* trigger) {
        if (_highlightAnimator) _highlightAnimator->SetTrigger(trigger);
    }
    void PlayPowerballDaub() { Restart(_powerballDaubDirector); }
};

} // namespace Brackwen::Client
