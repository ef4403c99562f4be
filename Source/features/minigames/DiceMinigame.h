#pragma once
// The scene of a minigame that isn't a slot machine, and the only kind so far: two dice that roll.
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

    std::vector<Handle<TimelinePlayer>> _rollDirectors; // one of them plays
    std::vector<Handle<SceneObject>> _diceRotators;     // one for each die
    std::vector<Vec3> _resultRotations;                 // by the number that was rolled

    void PlayAnimation(const std::vector<FixedPointNumber>& results) override;

private:
    void OnStopped(const Ref<TimelinePlayer>& director);
    const Core::WeakAction<Ref<TimelinePlayer>> _onStopped{this, &DiceMinigame::OnStopped};

    Ref<UIActionRegistry> _actionRegistry;
    LCGRandom _random; // only for the looks
};

} // namespace Brackwen::Client
