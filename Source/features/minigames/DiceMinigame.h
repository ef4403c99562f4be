#pragma once
// The scene of the minigame with two rolling dice, the only minigame so far that isn't a slot machine.
//
//     {"type": "DiceMinigame", "_rollDirectors": ["RollLeft:TimelinePlayer", "RollRight:TimelinePlayer"],
//      "_diceRotators": ["First/Faces", "Second/Faces"], "_resultRotations": [[0, 0, 0], [0, 0, 0], [0, 0, 60], …]}
//
// When a roll has ended, "minigame_animation_finished" is triggered.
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

    std::vector<Handle<TimelinePlayer>> _rollDirectors; // each roll plays a random one
    std::vector<Handle<SceneObject>> _diceRotators;     // one for each die
    std::vector<Vec3> _resultRotations;                 // by the number that was rolled

    void PlayAnimation(const std::vector<FixedPointNumber>& results) override;

private:
    void OnStopped(const Ref<TimelinePlayer>& director);
    const Core::WeakAction<Ref<TimelinePlayer>> _onStopped{this, &DiceMinigame::OnStopped};

    Ref<UIActionRegistry> _actionRegistry;
    LCGRandom _random; // only chooses the animation
};

} // namespace Brackwen::Client
