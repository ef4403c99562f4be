#include "screens/binding/binders/StarBinders.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(StarControl, Component, _filledStar, _emptyStar)
QZ_COMPONENT(StarBinder, SmartBinder<PrimitiveModel>, Stars)
QZ_COMPONENT(CenteredStarBinder, SmartBinder<PrimitiveModel>, Stars)

void StarControl::SetFilled(bool isFilled) const {
    if (_filledStar) _filledStar->SetActive(isFilled);
    if (_emptyStar) _emptyStar->SetActive(!isFilled);
}

static void LogNoStars(const SmartBinderBase& binder) {
    QzLogger::LogWarning(binder.GetType().Name(), "StarBinder ({0}) does not have its Stars array set.",
                         binder.DataKey.GetFullKey().ToString());
}

void StarBinder::Apply() {
    if (Stars.empty()) LogNoStars(*this);
    int32_t remaining = DataContext()->AsInt();
    for (const Handle<StarControl>& star : Stars) {
        if (star) star->SetFilled(remaining > 0);
        --remaining;
    }
}

void CenteredStarBinder::Apply() {
    if (Stars.empty()) LogNoStars(*this);
    int32_t remaining = DataContext()->AsInt();
    for (const Handle<SceneObject>& star : Stars) {
        if (star) star->SetActive(remaining > 0);
        --remaining;
    }
}

} // namespace Brackwen::Client
