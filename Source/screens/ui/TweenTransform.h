#pragma once
// Moves its object through a list of positions, each relative to the resting position. By default, the animation
// repeats forever.
//
//     {"type": "TweenTransform", "_transitions": [{"Offset": [0, 20], "Duration": 0.3}, {"Duration": 0.3}]}
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class TweenTransform final : public Component {
public:
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);
        Vec2 Offset;
        float Wait = 0, Duration = 0; // seconds
        Engine::Ease Ease = Engine::Ease::QuadraticInOut;
    };

    static void Describe(DescriptionOf<TweenTransform>& type);

    std::vector<Entry> _transitions;
    bool _loop = true;

    Vec2 LocalPosition() const { return Owner().Place.position; }
    void SetLocalPosition(Vec2 position); // changes the resting position

    void Created() override { _localPosition = LocalPosition(); }
    void Enabled() override { Setup(); }
    void Disabled() override;

private:
    void Setup();

    Vec2 _localPosition;
    TweenId _sequence;
};

} // namespace Brackwen::Client
