#include "screens/ui/effects/LootVomitTarget.h"

#include "core/injection/Container.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void LootVomitTarget::Describe(DescriptionOf<LootVomitTarget>& type) {
    using Self = LootVomitTarget;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("TargetId", &Self::TargetId);
    type.Field("DestinationReachedSound", &Self::DestinationReachedSound);
    type.Field("TargetCamera", &Self::TargetCamera);
    type.Field("DestinationReachedParticles", &Self::DestinationReachedParticles);
    type.Field("EmitCountPerTargetHit", &Self::EmitCountPerTargetHit);
    type.Field("DestinationReachedPulseTransform", &Self::DestinationReachedPulseTransform);
    type.Field("OnFirstVomitReachedDestination", &Self::OnFirstVomitReachedDestination);
    type.Field("OnEachVomitReachedDestination", &Self::OnEachVomitReachedDestination);
    type.Field("OnLastVomitReachedDestination", &Self::OnLastVomitReachedDestination);
    type.Injects(&Self::_actionRegistry).InjectsIfThere(&Self::_provider, &Self::_audio);
}

bool LootVomitTarget::IsIntendedTarget(const std::string& id) const {
    return TargetId == id || (TargetId == LootVomitProvider::TARGET_ZIDOR_MONTH_ID &&
                              id == LootVomitProvider::RESOURCES_ZIDOR_MONTH_SWEEPSTAKE);
}

void LootVomitTarget::Start() { _actions.On(_actionRegistry, "loot_vomit", this, &LootVomitTarget::OnLootVomit); }

void LootVomitTarget::OnLootVomit(const Ref<LootVomitData>& data) {
    if (!Owner().IsActive() || !data) return;
    if (IsIntendedTarget(data->TargetId)) return Queue(data);
    if (!IsFallbackLootVomitTarget() || data->Claimed()) return;
    GetWorld().Animations.CallLater(this, 0.001f, [this, data] { // gives the other targets time to take the burst
        if (!data->Claimed()) Queue(data);
    });
}

void LootVomitTarget::Queue(const Ref<LootVomitData>& data) {
    if (!_provider) return;
    // Used if this target is destroyed while the reward is flying.
    data->TargetScreenPosition = ScreenPointOf(Owner(), TargetCamera.Get());
    if (!TargetCamera) data->TargetTransform = &Owner();
    data->OnReachDestination.Add(WeakDelegate(this, &LootVomitTarget::OnArrival));
    data->OnEffectFinished.Add(WeakDelegate(this, &LootVomitTarget::OnFinished));
    _firstVomitReached = false;
    _provider->QueueLoot(data);
}

void LootVomitTarget::OnArrival() {
    if (_audio) _audio->PostEvent(DestinationReachedSound);
    if (DestinationReachedParticles) DestinationReachedParticles->Emit(EmitCountPerTargetHit);
    Pulse();
    if (!std::exchange(_firstVomitReached, true)) Invoke(OnFirstVomitReachedDestination);
    Invoke(OnEachVomitReachedDestination);
}

void LootVomitTarget::Pulse() {
    if (!DestinationReachedPulseTransform) return;
    SceneObject& pulsing = *DestinationReachedPulseTransform;
    const float scale = _provider->RandomBetween(1.12f, 1.2f);
    pulsing.Place.scale = {scale, scale};
    GetWorld().Animations.Stop(_pulse);
    Tween back = Toward(pulsing, &Placement::scale, {1, 1}, 0.25f);
    back.ease = Ease::QuadraticInOut;
    _pulse = GetWorld().Animations.Start(back);
}

} // namespace Brackwen::Client
