#include "screens/binding/models/ValueModels.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void AnyEnumModel::Describe(DescriptionOf<AnyEnumModel>& type) {
    type.Base<ModelBase>().Implements<ITypelessModelSetter>();
}
QZ_SCREEN_DATA(Vector2Model, NamedModelCollection)
QZ_SCREEN_DATA(Vector3Model, NamedModelCollection)
QZ_SCREEN_DATA(SimIdModel, ModelBase)
QZ_SCREEN_DATA(LinkModel, NamedModelCollection, URI, Requirement)

void AnyEnumModel::Set(int32_t val) {
    for (const Enumerator& enumerator : _enumeration.Enumerators())
        if (enumerator.value == val) return SetValue(enumerator.value);
    QzLogger::LogWarning("Morvane", "Can't convert integer {0} to enum type {1}", val, _enumeration.Name());
}

void AnyEnumModel::Set(const std::string& name) {
    for (const Enumerator& enumerator : _enumeration.Enumerators())
        if (enumerator.name == name) return SetValue(enumerator.value);
    QzLogger::LogWarning("Morvane", "Can't convert string {0} to enum type {1}", name, _enumeration.Name());
}

void AnyEnumModel::SetUntyped(const Value& val) {
    if (val.Is<int32_t>())
        Set(val.As<int32_t>());
    else if (val.Is<std::string>())
        Set(val.As<std::string>());
    else
        QzLogger::LogWarning("EnumModel", "Attempting to set as a {0} isn't supported.",
                             val.IsEmpty() ? std::string() : val.GetType().FullName());
}

Vector2Model::Vector2Model(const Vector2<float>& vector) {
    Set(vector);
    AddModel("X", X);
    AddModel("Y", Y);
}
void Vector2Model::Set(const Vector2<float>& vector) {
    X = New<FloatModel>(vector.x);
    Y = New<FloatModel>(vector.y);
    OnPropertyChanged();
}

Vector3Model::Vector3Model(const Vector3<float>& vector) {
    Set(vector);
    AddModel("X", X);
    AddModel("Y", Y);
    AddModel("Z", Z);
}
void Vector3Model::Set(const Vector3<float>& vector) {
    X = New<FloatModel>(vector.x);
    Y = New<FloatModel>(vector.y);
    Z = New<FloatModel>(vector.z);
    OnPropertyChanged();
}

LinkModel::LinkModel(const Ref<ProtoLink>& proto, const Context& context)
    : URI(proto->Uri), Requirement(!proto->UriRequirement || proto->UriRequirement->CheckRequirements(context)) {}

} // namespace Brackwen::Client
