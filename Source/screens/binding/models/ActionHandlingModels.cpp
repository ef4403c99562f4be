#include "screens/binding/models/ActionHandlingModels.h"

namespace Brackwen::Client {

MODELS(IdActionHandlingModel, IntModel)
MODELS(SimIdActionHandlingModel, SimIdModel)

bool IdActionHandlingModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return IntModel::TryDefaultActionHandling(actionName, params) ||
           (UIActionRegistry && UIActionRegistry->TryTriggerAction(actionName, IntParam{Value()}));
}

bool SimIdActionHandlingModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return SimIdModel::TryDefaultActionHandling(actionName, params) ||
           (UIActionRegistry && UIActionRegistry->TryTriggerAction(actionName, SimIdParam{Value()}));
}

} // namespace Brackwen::Client
