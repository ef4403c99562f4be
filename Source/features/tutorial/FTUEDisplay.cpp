#include "features/tutorial/FTUEDisplay.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "game/MetaSimulation.h"
#include "game/tutorial/ProtoFTUE.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Client {

QZ_COMPONENT(FTUEDragTargetController, Component, animation)

void FTUEDisplay::Describe(DescriptionOf<FTUEDisplay>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_label", &FTUEDisplay::_label);
    type.InjectsIfThere(&FTUEDisplay::_metaSimProvider);
}

void FTUEDisplay::Update() {
    const auto sim = _metaSimProvider ? _metaSimProvider->Sim() : nullptr;
    std::vector<std::string> steps;
    for (const auto& step : sim ? sim->ActiveFTUESteps() : std::vector<Ref<ProtoFTUEStep>>())
        steps.push_back(std::string(step->Sequence->ProtoName()) + "." + step->Name);
    _label->_text = Join(steps, " --- ");
}

void FTUEDragTargetController::Update() {
    if (!animation) animation = Owner().Get<TimelinePlayer>();
    if (!animation) return;
    const bool isTouched = std::ranges::any_of(Screen::Of(*this).Input.Fingers(), &PointerEvent::isDown);
    if (isTouched && animation->IsPlaying()) {
        animation->Stop();
        animation->Evaluate();
    } else if (!isTouched) {
        animation->Play();
    }
}

} // namespace Brackwen::Client
