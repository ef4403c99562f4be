#include "screens/binding/models/ResourceModels.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/Culture.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(AnyCostModel, StringModel)
QZ_SCREEN_DATA(ProtoResourcesModel, PrimitiveModelOf<Ref<ProtoResource>>)

void AnyCostModel::Show(const std::vector<SpendableAndAmount>& costs) {
    std::string text;
    for (const SpendableAndAmount& cost : costs) {
        if (!text.empty()) text += _separator;
        const auto resource = _protoResolver->GetByID<ProtoResource>(cost.Spendable->GetProtoId());
        text += Format(DeviceCulture(), "<sprite={0}> {1:N0}", resource->SpriteIndex, int64_t{cost.Amount} * _quantity);
    }
    StringModel::Set(std::move(text));
}

void ProtoResourcesModel::SetUntyped(const Qz::Value& val) {
    if (val.IsEmpty())
        QzLogger::LogError("ProtoResourcesModel", "ProtoResourcesModel :: value is null");
    else if (val.Is<ProtoResource>())
        SetValue(val.As<Resource>());
    else
        QzLogger::LogError("ProtoResourcesModel", "ProtoResourcesModel :: value is not type ProtoResource");
}

void ProtoResourcesModel::SetValue(Resource protoResource) {
    _value = std::move(protoResource);
    OnPropertyChanged();
}

std::string ProtoResourcesModel::AsString() const { return _value ? _value->ProtoPath() : std::string(); }
int32_t ProtoResourcesModel::AsInt() const { return _value ? _value->ProtoID() : 0; }

} // namespace Brackwen::Client
