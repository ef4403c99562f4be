#include "screens/binding/models/ActionHandlingModels.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(IdActionHandlingModel, LongModel)
QZ_SCREEN_DATA(SimIdActionHandlingModel, SimIdModel)

bool IdActionHandlingModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return LongModel::TryDefaultActionHandling(actionName, params) ||
           (UIActionRegistry && UIActionRegistry->TryTriggerAction(actionName, Value()));
}

bool SimIdActionHandlingModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return SimIdModel::TryDefaultActionHandling(actionName, params) ||
           (UIActionRegistry && UIActionRegistry->TryTriggerAction(actionName, SimIdParam{Value()}));
}

} // namespace Brackwen::Client
