#include "screens/binding/models/EffectModels.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(FlyoffModel, ModelBase)
QZ_SCREEN_DATA(LootVomitModel, ModelBase)

void FlyoffModel::Set(FlyoffData data) {
    _data = std::move(data);
    OnPropertyChanged();
}

bool LootVomitModel::ValidateData(const Ref<LootVomitData>& data) {
    if (!data) return false;
    if (data->TargetId.empty()) {
        QzLogger::LogError("LootVomitModel", "TargetId cannot be empty or null");
        return false;
    }
    return data->Quantity > 0;
}

void LootVomitModel::Set(const Ref<LootVomitData>& data) {
    if (!ValidateData(data)) return;
    _data = data;
    OnPropertyChanged();
}

void LootVomitModel::Clear() {
    _data = nullptr;
    OnPropertyChanged();
}

} // namespace Brackwen::Client
