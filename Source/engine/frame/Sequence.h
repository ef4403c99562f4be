#pragma once
// Combines tweens, pauses and calls into a single tween that plays them one after the other.
//
//     Tween intro = Sequence(&card)
//                       .Then(Toward(card, &Placement::scale, {1.2f, 1.2f}, 0.1f))
//                       .Then(Toward(card, &Placement::scale, {1, 1}, 0.2f))
//                       .Insert(0, Toward(*group, &CanvasGroup::Alpha, 1, 0.1f))     // starts at 0 s, in parallel
//                       .Wait(0.5f)
//                       .Call([] { … });
//     intro.loops = 3;
//     world.Animations.Start(intro);
#include "engine/frame/Tweens.h"

namespace Qz::Engine {

class Sequence {
public:
    // The sequence ends when its target is destroyed. Each part also ends when its own target is destroyed.
    explicit Sequence(Handle<EngineObject> target = {}) : _target(std::move(target)) {}

    Sequence& Then(Tween tween) { return Insert(_length, std::move(tween)); }
    Sequence& Insert(float at, Tween tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> call); // runs `call` after everything that was added before it

    operator Tween() const;

private:
    struct Part {
        float start;
        Tween tween;
        bool isOver = false;
    };
    struct Player;

    Handle<EngineObject> _target;
    std::vector<Part> _parts; // sorted by start time
    float _length = 0;
};

} // namespace Qz::Engine
