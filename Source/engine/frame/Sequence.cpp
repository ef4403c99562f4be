#include "engine/frame/Sequence.h"

namespace Qz::Engine {

Sequence& Sequence::Insert(float at, Tween tween) {
    const float start = at + std::exchange(tween.delay, 0.0f);
    if (tween.loops == 0) throw ArgumentException("A part of a sequence must have an end.");
    _length = std::max(_length, start + tween.seconds * static_cast<float>(tween.loops));
    const auto later = std::ranges::upper_bound(_parts, start, {}, &Part::start);
    _parts.insert(later, {start, std::move(tween)});
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    _length += seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> call) {
    return Then({.seconds = 0, .step = nullptr, .done = std::move(call)});
}

struct Sequence::Player {
    std::vector<Part> parts;
    float length;
    float last = 0;

    void PlayTo(float time) {
        for (Part& part : parts) {
            const Tween& tween = part.tween;
            const float passed = time - part.start + cTimeTolerance;
            if (part.isOver || passed < 0 || tween.HasLostTarget()) continue;
            part.isOver = passed >= tween.seconds * static_cast<float>(tween.loops);
            if (!part.isOver) {
                tween.Show(passed / tween.seconds);
            } else {
                if (tween.step) tween.step(tween.isSwinging && tween.loops % 2 == 0 ? 0 : 1);
                if (tween.done) tween.done();
            }
        }
    }
    void operator()(float t) {
        const float time = t == 1 ? length : t * length;
        if (time < last) { // the next loop has begun, so the previous one is completed first
            PlayTo(length);
            for (Part& part : parts) part.isOver = false;
        }
        last = time;
        PlayTo(time);
    }
};

Sequence::operator Tween() const {
    return {.target = _target, .seconds = _length, .ease = Ease::Linear, .step = Player{_parts, _length}};
}

} // namespace Qz::Engine
