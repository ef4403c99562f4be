#include "features/city/WorldProps.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "game/adventures/AdventurePoint.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(RandomStartRotation, Component, possibleRotations)
QZ_COMPONENT(ConstructionBoxBreak, Component, pieces, forceLocation, forceAmount, forceRadius, upwardsMod,
             randomForceMultiplier, gravity, lifetime)
void CloudDissipator::Describe(DescriptionOf<CloudDissipator>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("Show", &CloudDissipator::Show);
    type.Method("Dissipate", &CloudDissipator::Dissipate, {"isInstant"});
}
QZ_COMPONENT(AdventurePointModel, Component, activatedGroup, unlockedGroup, completedGroup, activatedFx, unlockedFx,
             completedFx)

static std::minstd_rand& RandomGenerator() {
    static std::minstd_rand sChance(1);
    return sChance;
}
static float RandomBetween(float min, float max) {
    return std::uniform_real_distribution<float>(min, max)(RandomGenerator());
}

void RandomStartRotation::Start() {
    if (!possibleRotations.empty())
        Owner().Place.turn = possibleRotations[RandomGenerator()() % possibleRotations.size()];
}

// The force decreases with the distance from its origin to the piece.
void ConstructionBoxBreak::Start() {
    const Vec3 origin = (forceLocation ? *forceLocation : Owner()).WorldPosition();
    for (const Handle<SceneObject>& piece : pieces) {
        const Vec3 offset = piece ? piece->WorldPosition() - origin : Vec3();
        const float distance = std::sqrt(Dot(offset, offset)), strength = std::max(0.0f, 1 - distance / forceRadius);
        const Vec3 randomDirection{RandomBetween(-1, 1), RandomBetween(-1, 1), RandomBetween(-1, 1)};
        _speeds.push_back(Unit(offset + Vec3{0, upwardsMod, 0}) * (forceAmount * strength) +
                          Unit(randomDirection) * randomForceMultiplier);
    }
    GetWorld().Animations.CallLater(&Owner(), lifetime, [box = Handle(&Owner())] { box->GetWorld()->Destroy(*box); });
}

void ConstructionBoxBreak::Update() {
    const float seconds = GetWorld().FrameSeconds();
    for (size_t i = 0; i < _speeds.size(); ++i) {
        if (!pieces[i]) continue;
        _speeds[i].y -= gravity * seconds;
        pieces[i]->SetWorldPosition(pieces[i]->WorldPosition() + _speeds[i] * seconds);
    }
}

void CloudDissipator::SetPlaying(bool isPlaying) {
    for (const auto& [player, speed] : std::exchange(_paused, {}))
        if (player) player->Speed = speed;
    for (auto* player : Owner().GetAllBelow<TimelinePlayer>())
        if (isPlaying)
            player->Play();
        else
            _paused.emplace_back(player, std::exchange(player->Speed, 0.0f));
    for (IParticles* effect : Owner().GetAllBelow<IParticles>())
        if (isPlaying)
            effect->Play();
        else
            effect->Stop();
}

static CanvasGroup& GetOrAddCanvasGroup(SceneObject& object) {
    auto* group = object.Get<CanvasGroup>();
    return group ? *group : object.Add<CanvasGroup>();
}

void CloudDissipator::Show() {
    if (IsShowing()) return;
    GetWorld().Animations.Stop(*this);
    _isFading = false;
    GetOrAddCanvasGroup(Owner()).Alpha = 1;
    Owner().SetActive(true);
    SetPlaying(true);
}

void CloudDissipator::Dissipate(bool isInstant) {
    if (!IsShowing() && !isInstant) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(*this);
    SetPlaying(false);
    _isFading = !isInstant;
    if (isInstant) return Owner().SetActive(false);
    tweens.Start({.target = this,
                  .seconds = 2,
                  .step = [this](float t) { GetOrAddCanvasGroup(Owner()).Alpha = 1 - t; },
                  .done =
                      [this] {
                          _isFading = false;
                          Owner().SetActive(false);
                      }});
}

void AdventurePointModel::SetAdventurePoint(const Ref<Sim::Adventures::AdventurePoint>& point) {
    using enum Sim::Adventures::PointState;
    _point = point;
    if (!point) return SetInactive();
    const bool isComplete = point->State() == Complete;
    if (isComplete && point->HasPlayerSeenComplete)
        SetCompleted(true);
    else if (isComplete || (point->State() == Unlocked && point->HasPlayerSeenUnlock))
        SetUnlocked(true);
    else
        SetActivated(true);
}

void AdventurePointModel::SetUnlocked(bool isInstant) {
    const auto proto = _point ? _point->Proto() : nullptr;
    QzLogger::LogDebug("AdventurePointModel", "Set Unlocked {0}", proto ? proto->ProtoPath() : "");
    ShowGroup(&unlockedGroup, isInstant ? nullptr : unlockedFx);
}

void AdventurePointModel::ShowGroup(const Handle<SceneObject>* group, const Ref<SceneObject>& effect) {
    for (const auto* each : {&activatedGroup, &unlockedGroup, &completedGroup})
        if (*each) (*each)->SetActive(each == group);
    if (!effect || !Owner().Parent()) return;
    const Ref<SceneObject> shown = effect->Instantiate(Owner().Parent());
    shown->SetWorldPosition(Owner().WorldPosition());
    GetWorld().Animations.CallLater(shown.Get(), 6,
                                    [passing = Handle(shown.Get())] { passing->GetWorld()->Destroy(*passing); });
}

} // namespace Brackwen::Client
