#include "screens/ui/TweenTransform.h"

#include "engine/frame/Sequence.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

void TweenTransform::Entry::Describe(DescriptionOf<Entry>& type) {
    type.Field("Offset", &Entry::Offset);
    type.Field("Wait", &Entry::Wait);
    type.Field("Duration", &Entry::Duration);
    type.Field("Ease", &Entry::Ease);
}

QZ_COMPONENT(TweenTransform, Component, _transitions, _loop)

void TweenTransform::Setup() {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_sequence);
    Sequence steps(&Owner());
    for (const Entry& entry : _transitions) {
        Tween move = Toward(Owner(), &Placement::position, LocalPosition() + entry.Offset, entry.Duration);
        move.ease = entry.Ease;
        steps.Wait(entry.Wait).Then(move);
    }
    Tween all = steps;
    all.isUnscaled = true;
    all.loops = _loop && all.seconds > 0 ? 0 : 1;
    _sequence = tweens.Start(all);
}

void TweenTransform::SetLocalPosition(Vec2 position) {
    Owner().Place.position = _localPosition = position;
    if (IsActive()) Setup();
}

void TweenTransform::Disabled() {
    GetWorld().Animations.Stop(_sequence);
    Owner().Place.position = _localPosition;
}

} // namespace Brackwen::Client
