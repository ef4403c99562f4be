#include "slots/effects/ObjectSpawner.h"

#include "engine/animation/Body.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/effects/Chance.h"

namespace ZodaDerira2 {

QZ_COMPONENT(AObjectSpawner, Component, objectsToSpawn, particleSystemsAttachedToObjects, systemDuration, loop,
             spawnDelay, minLifeTime, maxLifeTime, fadeInTime, fadeOutTime, minSize, maxSize, shape, minStartRotation,
             maxStartRotation, minDirectionVelocity, maxDirectionVelocity, minRotationVelocity, maxRotationVelocity,
             minDragAmount, maxDragAmount, useGravity)
QZ_COMPONENT(ObjectSpawner, AObjectSpawner, rate, useSizeOverTime, minStartSizePercentage, maxStartSizePercentage,
             minEndSizePercentage, maxEndSizePercentage, sizeOverTimeDurationPercentage, useWorldSpace,
             useTargetObjectLocalSpace, parentObjectHolder)
QZ_COMPONENT(ObjectSpawnerBurst, AObjectSpawner, burstAmount01, burstActivationTime01, burstAmount02,
             burstActivationTime02, burstAmount03, burstActivationTime03, burstAmount04, burstActivationTime04,
             burstAmount05, burstActivationTime05)

void AObjectSpawner::Spawn(int64_t count) {
    static constexpr int64_t cMax = 1000;
    if (count <= 0) return;
    CheckObjectLimits(Owner());
    for (int64_t i = 0; i < std::min(count, cMax); ++i) SpawnOne();
}

void AObjectSpawner::SpawnOne() {
    static constexpr float cExtraSeconds = 0.5f;
    SlotGame& game = SlotGame::Of(*this);
    LCGRandom& random = game.Random;
    if (objectsToSpawn.empty()) return;
    const auto& model =
        objectsToSpawn[static_cast<size_t>(random.Range(0, static_cast<int32_t>(objectsToSpawn.size()) - 1))];
    if (!model) return;

    SceneObject& copy = *Build(game, *model, {.parent = &Owner(), .offset = Between(random, shape * -1, shape)});
    copy.SetActive(true);
    copy.Place.turn = Between(random, minStartRotation, maxStartRotation);
    const float size = Between(random, minSize, maxSize);
    SetLocalScale(copy, {size, size, size});
    for (const auto& particles : particleSystemsAttachedToObjects)
        if (particles) Build(game, *particles, {.parent = &copy});
    auto* body = copy.Get<Body>();
    if (!body) body = &copy.Add<Body>();
    body->Velocity = Between(random, minDirectionVelocity, maxDirectionVelocity);
    body->Spin = Between(random, minRotationVelocity, maxRotationVelocity);
    body->Drag = Between(random, minDragAmount, maxDragAmount);
    body->HasGravity = useGravity;

    _lifeTime = Between(random, minLifeTime, maxLifeTime);
    Tweens& tweens = GetWorld().Animations;
    if (fadeInTime > 0 || fadeOutTime > 0) {
        auto* group = copy.Get<CanvasGroup>();
        if (!group) group = &copy.Add<CanvasGroup>();
        const auto fade = [&](float alpha, float seconds, float delay) {
            Tween change = Toward(*group, &CanvasGroup::Alpha, alpha, seconds);
            change.delay = delay;
            change.ease = Ease::Linear;
            tweens.Start(std::move(change));
        };
        if (fadeInTime > 0) fade(std::exchange(group->Alpha, 0), fadeInTime, 0);
        if (fadeOutTime > 0) fade(0, fadeOutTime, std::max(0.0f, _lifeTime - fadeOutTime));
    }
    tweens.CallLater(&copy, _lifeTime + cExtraSeconds, [&copy] { copy.GetWorld()->Destroy(copy); });
    OnSpawned(copy);
}

Routine ObjectSpawner::Run() {
    co_await TimeSpan::FromSeconds(spawnDelay);
    float due = 0;
    for (float passed = 0; rate > 0 && (loop || passed < systemDuration); passed += GetWorld().FrameSeconds()) {
        due += GetWorld().FrameSeconds() * rate;
        // Limits the copies per frame, because scripts may set any rate. A spawner that doesn't loop creates one copy
        // at a time.
        const auto count = static_cast<int32_t>(std::min(due, loop ? 1e6f : 1.0f));
        due -= static_cast<float>(count);
        Spawn(count);
        co_await NextFrame();
    }
}

void ObjectSpawner::OnSpawned(SceneObject& copy) {
    const Vec3 size = LocalScale(copy);
    if (useWorldSpace) {
        if (!_holder) {
            const auto holder = New<SceneObject>();
            holder->Name = "ObjectHolder";
            holder->SetParent(SlotGame::Of(*this).View.Get());
            _holder = holder.Get();
        }
        copy.SetParent(_holder.Get(), SIZE_MAX, Keep::WorldPlace);
    } else if (useTargetObjectLocalSpace && parentObjectHolder) {
        copy.SetParent(parentObjectHolder.Get(), SIZE_MAX, Keep::WorldPlace);
    }
    if (!useSizeOverTime) return SetLocalScale(copy, size);

    const auto replaceIfInvalid = [](float& share, float replacement) {
        if (!(share >= 0 && share <= 1)) share = replacement;
    };
    for (float* min : {&minStartSizePercentage, &minEndSizePercentage}) replaceIfInvalid(*min, 0);
    for (float* max : {&maxStartSizePercentage, &maxEndSizePercentage, &sizeOverTimeDurationPercentage})
        replaceIfInvalid(*max, 1);
    LCGRandom& random = SlotGame::Of(*this).Random;
    const Vec3 fullScale = LocalScale(copy);
    const Vec3 from = fullScale * Between(random, minStartSizePercentage, maxStartSizePercentage);
    const Vec3 to = fullScale * Between(random, minEndSizePercentage, maxEndSizePercentage);
    SetLocalScale(copy, from);
    GetWorld().Animations.Start({.target = &copy,
                                 .seconds = _lifeTime * sizeOverTimeDurationPercentage,
                                 .ease = Ease::Linear,
                                 .step = [&copy, from, to](float t) { SetLocalScale(copy, Lerp(from, to, t)); }});
}

void ObjectSpawner::Disabled() {
    if (_holder) GetWorld().Destroy(*std::exchange(_holder, {}));
}

Routine ObjectSpawnerBurst::Run() {
    const std::pair<int32_t, float> bursts[] = {{burstAmount01, burstActivationTime01},
                                                {burstAmount02, burstActivationTime02},
                                                {burstAmount03, burstActivationTime03},
                                                {burstAmount04, burstActivationTime04},
                                                {burstAmount05, burstActivationTime05}};
    if (systemDuration <= 0) {
        QzLogger::LogWarning("Slots", "System Duration must be greater that zero (0)");
        co_return;
    }
    co_await TimeSpan::FromSeconds(spawnDelay);
    do {
        float before = -1;
        for (float passed = 0; before < systemDuration; passed += GetWorld().FrameSeconds()) {
            int64_t count = 0;
            for (const auto& [amount, at] : bursts)
                if (at > before && at <= std::min(passed, systemDuration)) count += std::max(amount, 0);
            Spawn(count);
            before = passed;
            co_await NextFrame();
        }
    } while (loop);
}

} // namespace ZodaDerira2
