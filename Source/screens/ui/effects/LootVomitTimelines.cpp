#include "screens/ui/effects/LootVomitTimelines.h"

namespace Brackwen::Client {

void LootVomitEffectTimeline::Describe(DescriptionOf<LootVomitEffectTimeline>& type) {
    using Self = LootVomitEffectTimeline;
    type.Base<LootVomitEffectBase>();
    type.Constructor<>();
    type.Field("Director", &Self::Director);
    type.Field("EffectRoot", &Self::EffectRoot);
    type.Field("ParticleMovers", &Self::ParticleMovers);
    type.Field("ResourceParticleSystem", &Self::ResourceParticleSystem);
    type.Field("ResourceImage", &Self::ResourceImage);
    type.Method("Signal_DooberReachedDestination", &Self::Signal_DooberReachedDestination);
    type.Method("OnParticleReachedDestination", &Self::OnParticleReachedDestination);
    type.Method("Signal_StartDooberReachedDestination", &Self::Signal_StartDooberReachedDestination);
    type.Method("Signal_StopDooberReachedDestination", &Self::Signal_StopDooberReachedDestination);
}

void LootVomitEffectBeam::Describe(DescriptionOf<LootVomitEffectBeam>& type) {
    using Self = LootVomitEffectBeam;
    type.Base<LootVomitEffectBase>();
    type.Constructor<>();
    type.Field("director", &Self::director);
    type.Field("lightningBoltScripts", &Self::lightningBoltScripts);
    type.Field("targetVFX", &Self::targetVFX);
    type.Method("Signal_Started", &Self::Signal_Started);
    type.Method("Signal_DooberReachedDestination", &Self::Signal_DooberReachedDestination);
    type.Method("Signal_EffectCompleted", &Self::Signal_EffectCompleted);
}

void LootVomitEffectTimeline::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    LootVomitEffectBase::Init(provider, data, std::move(onFinish));
    _firingDooberReachedDestination = false;
    if (!Director) return EffectCompleted();
    if (const auto path = FindPath()) {
        if (EffectRoot) EffectRoot->SetWorldPosition(path->from);
        for (const auto& mover : ParticleMovers)
            if (mover) {
                mover->TargetTransform = {};
                mover->TargetPosition = path->to;
            }
    }
    ShowIconOn(ResourceParticleSystem);
    if (ResourceImage) {
        ResourceImage->_picture = data->SpriteId;
        ResourceImage->SetEnabled(!data->SpriteId.empty()); // without a picture, the image would be a white box
    }
    Director->Play();
}

void LootVomitEffectTimeline::LateUpdate() {
    if (!_data) return;
    if (_firingDooberReachedDestination) VomitReachedDestination();
    if (!Director || !Director->IsPlaying() || Director->Time() >= Director->Duration()) EffectCompleted();
}

void LootVomitEffectTimeline::Signal_DooberReachedDestination() {
    if (_data) VomitReachedDestination();
}

void LootVomitEffectTimeline::Signal_StartDooberReachedDestination() {
    if (!_data) return;
    _firingDooberReachedDestination = true;
    VomitReachedDestination();
}

void LootVomitEffectBeam::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    LootVomitEffectBase::Init(provider, data, std::move(onFinish));
    _hasArrived = false;
    const auto path = FindPath();
    if (!path || !director) return Signal_EffectCompleted();
    if (targetVFX) targetVFX->SetWorldPosition(path->to);
    for (const auto& bolt : lightningBoltScripts) {
        if (bolt && bolt->StartObject) bolt->StartObject->SetWorldPosition(path->from);
        if (bolt && bolt->EndObject) bolt->EndObject->SetWorldPosition(path->to);
    }
    director->Play();
}

// If the timeline never calls Signal_EffectCompleted, the effect ends with the timeline.
void LootVomitEffectBeam::LateUpdate() {
    if (_data && !(director && director->IsPlaying())) Signal_EffectCompleted();
}

void LootVomitEffectBeam::Signal_Started() {
    for (const auto& bolt : lightningBoltScripts)
        if (bolt) bolt->Trigger();
}

void LootVomitEffectBeam::Signal_DooberReachedDestination() {
    if (!_data) return;
    _hasArrived = true;
    VomitReachedDestination();
}

// Reports an arrival if there was none, because something may be waiting for it, such as the powerup that the beam
// charges.
void LootVomitEffectBeam::Signal_EffectCompleted() {
    if (!_hasArrived) Signal_DooberReachedDestination();
    if (_data) EffectCompleted();
}

} // namespace Brackwen::Client
