#include "engine/frame/Tweens.h"

#include "runtime/tasks/UnseenFailures.h"

#include <cmath>
#include <random>

namespace Qz::Engine {

struct Tweens::Running {
    uint64_t number;
    Tween tween;
    float elapsed = 0;
    bool isOver = false;
    std::optional<TaskCompletionSource<>> ended = {}; // completes the task that Play returned, if any
};

void Tween::Show(float progress) const {
    if (!step) return;
    const float whole = std::floor(progress), part = progress - whole;
    const bool runsBack = isSwinging && std::fmod(whole, 2.0f) == 1;
    step(static_cast<float>(Core::Math::Ease::Interpolate(ease, runsBack ? 1 - part : part)));
}

TweenId Tweens::Start(Tween tween) {
    if (tween.loops == 0 && tween.seconds <= 0) throw ArgumentException("An endless tween needs a length.");
    _all.push_back(std::make_shared<Running>(++_lastNumber, std::move(tween)));
    return {_lastNumber};
}

Task<> Tweens::Play(Tween tween) {
    Start(std::move(tween));
    return _all.back()->ended.emplace().GetTask();
}

TweenId Tweens::CallLater(Handle<EngineObject> target, float seconds, std::function<void()> call) {
    return Start({.target = std::move(target), .seconds = seconds, .step = nullptr, .done = std::move(call)});
}

bool Tweens::IsRunning(TweenId id) const {
    return std::ranges::any_of(_all, [&](const auto& one) { return one->number == id.number && !one->isOver; });
}
bool Tweens::HasTweens(const EngineObject& target) const {
    return std::ranges::any_of(_all,
                               [&](const auto& one) { return one->tween.target.Get() == &target && !one->isOver; });
}

// Iterates over a copy, because a tween's `done` may start or end other tweens. Tweens that `done` starts aren't
// affected.
void Tweens::EndMatching(const auto& which, void (Tweens::*end)(Running&)) {
    for (const auto& one : std::vector(_all))
        if (!one->isOver && which(*one)) (this->*end)(*one);
}
void Tweens::Stop(TweenId id) {
    EndMatching([&](const Running& one) { return one.number == id.number; }, &Tweens::Cancel);
}
void Tweens::Complete(TweenId id) {
    EndMatching([&](const Running& one) { return one.number == id.number; }, &Tweens::Finish);
}
void Tweens::Stop(const EngineObject& target) {
    EndMatching([&](const Running& one) { return one.tween.target.Get() == &target; }, &Tweens::Cancel);
}
void Tweens::Complete(const EngineObject& target) {
    EndMatching([&](const Running& one) { return one.tween.target.Get() == &target; }, &Tweens::Finish);
}

void Tweens::Cancel(Running& running) {
    running.isOver = true;
    if (running.ended) running.ended->SetCancelled();
}

void Tweens::Finish(Running& running) {
    const Tween& tween = running.tween;
    if (tween.loops == 0 || tween.HasLostTarget()) return Cancel(running);
    running.isOver = true;
    const bool endsAtStart = tween.isSwinging && tween.loops % 2 == 0;
    if (tween.step) tween.step(endsAtStart ? 0 : 1);
    if (tween.done) tween.done();
    if (running.ended) running.ended->SetResult();
}

void Tweens::Advance(Running& running, float seconds) {
    const Tween& tween = running.tween;
    if (tween.HasLostTarget()) return Cancel(running);
    running.elapsed += seconds;
    const float time = running.elapsed - tween.delay;
    if (time < 0) return;
    const float end = tween.seconds * static_cast<float>(tween.loops) - cTimeTolerance;
    if (tween.loops > 0 && time >= end) return Finish(running);
    tween.Show(time / tween.seconds);
}

void Tweens::Step(float scaledSeconds, float realSeconds) {
    for (size_t i = 0, count = _all.size(); i < count; ++i) {
        const std::shared_ptr<Running> running = _all[i];
        if (running->isOver) continue;
        try {
            Advance(*running, running->tween.isUnscaled ? realSeconds : scaledSeconds);
        } catch (...) {
            ReportUnseenFailure(std::current_exception());
            if (!running->isOver) Cancel(*running);
        }
    }
    std::vector<std::shared_ptr<Running>> over; // destroyed last, because captured objects may use the tweens
    for (auto& one : _all)
        if (one->isOver) over.push_back(std::move(one));
    std::erase(_all, nullptr);
}

Tween TurnTo(SceneObject& object, Vec3 degrees, float seconds) {
    return {.target = &object,
            .seconds = seconds,
            .step = [handle = Handle<SceneObject>(&object), degrees, from = std::optional<Vec3>()](float t) mutable {
                if (!from) from = handle->Place.turn;
                handle->Place.turn = t == 1 ? degrees : Lerp(*from, NearestTurn(*from, degrees), t);
            }};
}

namespace {

Vec2 Swing(Vec2 strength, float angle) { return strength * Vec2{std::cos(angle), std::sin(angle)}; }
Vec3 Swing(Vec3 strength, float angle) {
    return {strength.x * std::cos(angle), strength.y * std::sin(angle), strength.z * std::cos(angle)};
}

// Moves the object from one random offset to the next, and finally back. Each step only adds the change of the offset,
// so that other animations can move the object at the same time.
template<class V> Tween ShakeBy(SceneObject& object, V Placement::*part, V strength, float seconds, ShakeForm form) {
    std::vector<V> offsets{V()};
    std::minstd_rand random(form.seed);
    std::uniform_real_distribution<float> deviation(-form.randomness, form.randomness);
    const int swings = std::max(1, static_cast<int>(form.vibrato * seconds));
    float degrees = deviation(random) * 2;
    for (int i = 0; i < swings; ++i, degrees += 180 + deviation(random)) {
        const float strengthLeft = form.isFading ? 1 - static_cast<float>(i) / static_cast<float>(swings) : 1;
        offsets.push_back(Swing(strength, degrees * 0.0174532925f) * strengthLeft);
    }
    offsets.push_back(V());
    return {.target = &object,
            .seconds = seconds,
            .ease = Ease::Linear,
            .step = [handle = Handle<SceneObject>(&object), part, offsets, last = V()](float t) mutable {
                const float position = t * static_cast<float>(offsets.size() - 1);
                const size_t index = std::min(static_cast<size_t>(position), offsets.size() - 2);
                const V offset = Lerp(offsets[index], offsets[index + 1], position - static_cast<float>(index));
                handle->Place.*part = handle->Place.*part + (offset - std::exchange(last, offset));
            }};
}

} // namespace

Tween Shake(SceneObject& object, Vec2 Placement::*part, Vec2 strength, float seconds, ShakeForm form) {
    return ShakeBy(object, part, strength, seconds, form);
}
Tween Shake(SceneObject& object, Vec3 Placement::*part, Vec3 strength, float seconds, ShakeForm form) {
    return ShakeBy(object, part, strength, seconds, form);
}

} // namespace Qz::Engine
