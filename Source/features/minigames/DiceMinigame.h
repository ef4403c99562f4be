#pragma once
// The scene of the dice minigame, in which two dice are rolled. It is the only minigame that isn't a slot machine.
//
//     {"type": "DiceMinigame", "_rollDirectors": ["RollLeft:TimelinePlayer", "RollRight:TimelinePlayer"],
//      "_diceRotators": ["First/Faces", "Second/Faces"], "_resultRotations": [[0, 0, 0], [0, 0, 0], [0, 0, 60], …]}
//
// Triggers "minigame_animation_finished" when a roll has ended.
#include "core/numbers/FixedPointNumber.h"
#include "core/random/LCGRandom.h"
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class MinigameBase : public Component {
public:
    static void Describe(DescriptionOf<MinigameBase>& type) { type.Base<Component>(); }
    virtual void PlayAnimation(const std::vector<FixedPointNumber>& results) = 0;
};

class DiceMinigame final : public MinigameBase {
public:
    static void Describe(DescriptionOf<DiceMinigame>& type);

    std::vector<Handle<TimelinePlayer>> _rollDirectors; // animations of a roll; one is picked at random
    std::vector<Handle<SceneObject>> _diceRotators;     // the rotating objects, one for each die
    std::vector<Vec3> _resultRotations;                 // indexed by the number rolled

    void PlayAnimation(const std::vector<FixedPointNumber>& results) override;

private:
    void OnStopped(const Ref<TimelinePlayer>& director);
    const Core::WeakAction<Ref<TimelinePlayer>> _onStopped{this, &DiceMinigame::OnStopped};

    Ref<UIActionRegistry> _actionRegistry;
    LCGRandom _random; // only picks the animation
};

} // namespace Brackwen::Client
