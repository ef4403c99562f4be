#include "features/minigames/DiceMinigame.h"

#include "core/injection/Container.h"

namespace Brackwen::Client {

void DiceMinigame::Describe(DescriptionOf<DiceMinigame>& type) {
    type.Base<MinigameBase>();
    type.Constructor<>();
    type.Field("_rollDirectors", &DiceMinigame::_rollDirectors);
    type.Field("_diceRotators", &DiceMinigame::_diceRotators);
    type.Field("_resultRotations", &DiceMinigame::_resultRotations);
    type.Injects(&DiceMinigame::_actionRegistry);
}

void DiceMinigame::PlayAnimation(const std::vector<FixedPointNumber>& results) {
    for (size_t i = 0; i < std::min(results.size(), _diceRotators.size()); ++i) {
        if (!_diceRotators[i] || _resultRotations.empty()) continue;
        const auto last = static_cast<int32_t>(_resultRotations.size()) - 1;
        const int32_t shown = std::clamp(static_cast<int32_t>(results[i]), 0, last);
        _diceRotators[i]->Place.turn = _resultRotations[static_cast<size_t>(shown)];
    }
    if (_rollDirectors.empty()) return _actionRegistry->TriggerAction("minigame_animation_finished");
    TimelinePlayer& director =
        *_rollDirectors[static_cast<size_t>(_random.Range(0, static_cast<int32_t>(_rollDirectors.size()) - 1))];
    director.Stop();
    director.Stopped.Add(_onStopped);
    director.Play();
}

void DiceMinigame::OnStopped(const Ref<TimelinePlayer>& director) {
    director->Stopped.Remove(_onStopped);
    _actionRegistry->TriggerAction("minigame_animation_finished");
}

} // namespace Brackwen::Client
