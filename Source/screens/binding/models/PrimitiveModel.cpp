#include "screens/binding/models/PrimitiveModel.h"

#include "core/logging/QzLogger.h"
#include "core/numbers/NumberCast.h"
#include "runtime/text/Culture.h"
#include "runtime/text/Parse.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

void PrimitiveModel::Describe(DescriptionOf<PrimitiveModel>& type) {
    type.Base<ModelBase>().Implements<ITypelessModelSetter>();
}
QZ_SCREEN_DATA(BoolModel, PrimitiveModelOf<bool>)
QZ_SCREEN_DATA(IntModel, NumberModel<int32_t>)
QZ_SCREEN_DATA(LongModel, NumberModel<int64_t>)
QZ_SCREEN_DATA(FloatModel, NumberModel<float>)
QZ_SCREEN_DATA(StringModel, PrimitiveModelOf<std::string>)
QZ_SCREEN_DATA(ObjectModel, PrimitiveModel)

namespace {

template<class... Args> void Warn(std::string_view message, const Args&... args) {
    QzLogger::LogWarning("PrimitiveModel", message, args...);
}

template<class T> std::string ToDeviceFormat(const T& number) { return TextOf(number, {}, DeviceCulture()); }
std::string TextOfFlag(bool flag) { return flag ? "true" : "false"; }

void Replace(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
}

template<class T> std::optional<T> ParseDeviceFormat(std::string text) {
    if constexpr (std::floating_point<T>) {
        const Culture& culture = DeviceCulture();
        if (culture.decimalSeparator != ".") {
            Replace(text, culture.groupSeparator, "");
            Replace(text, culture.decimalSeparator, ".");
        }
    }
    return TryParse<T>(text);
}

void LogBadFormat(std::string_view channel, std::string_view article, const std::string& text) {
    QzLogger::LogVerbose(channel, "String \"{0}\" is poorly formatted to be used as value for {1} {2}", text, article,
                         channel);
}

template<class T> Ref<IValueAccessorClamped<T>> AsClamped(const Value& value) {
    return value.GetType().IsHeldByRef() ? value.As<Ref<Object>>().As<IValueAccessorClamped<T>>() : nullptr;
}

} // namespace

void PrimitiveModel::SetUntyped(const Qz::Value& val) {
    if (val.IsEmpty()) return Warn("null value passed to SetUntyped.");
    const Type& type = val.GetType();
    if (&type == &TypeOf<int32_t>()) return SetFromInt(val.As<int32_t>());
    if (&type == &TypeOf<float>()) return SetFromFloat(val.As<float>());
    if (&type == &TypeOf<std::string>()) return SetFromText(val.As<std::string>());
    if (&type == &TypeOf<bool>()) return SetFromBool(val.As<bool>());
    if (&type == &TypeOf<FixedPointNumber>()) return SetFromFloat(val.As<FixedPointNumber>().ToFloat());
    if (const auto clamped = AsClamped<int32_t>(val)) return SetFromInt(clamped->Current());
    if (const auto clamped = AsClamped<FixedPointNumber>(val)) return SetFromFloat(clamped->Current().ToFloat());
    Warn("Attempting to set as a {0} isn't supported.", type.FullName());
}

void PrimitiveModel::SetFromText(const std::string&) { Warn("Attempting to set as a string isn't supported."); }
void PrimitiveModel::SetFromInt(int32_t) { Warn("Attempting to set as a int isn't supported."); }
void PrimitiveModel::SetFromFloat(float) { Warn("Attempting to set as a float isn't supported."); }
void PrimitiveModel::SetFromBool(bool) { Warn("Attempting to set as a bool isn't supported."); }

std::string PrimitiveModel::AsString() const {
    Warn("Attempting to access as a string isn't supported.");
    return {};
}
float PrimitiveModel::AsFloat() const {
    Warn("Attempting to access as a float isn't supported.");
    return 0;
}
int32_t PrimitiveModel::AsInt() const {
    Warn("Attempting to access as an int isn't supported.");
    return 0;
}
int64_t PrimitiveModel::AsLong() const {
    Warn("Attempting to access as a long isn't supported.");
    return 0;
}
bool PrimitiveModel::AsBool() const {
    Warn("Attempting to access as a bool isn't supported.");
    return false;
}

bool PrimitiveModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Set") return ModelBase::TryDefaultActionHandling(actionName, params);
    if (const auto* number = FirstParam<IntParam>(params))
        SetFromInt(number->Value);
    else if (const auto* flag = FirstParam<BoolParam>(params))
        SetFromBool(flag->Value);
    else if (const auto* fraction = FirstParam<FloatParam>(params))
        SetFromFloat(fraction->Value);
    else if (const auto* clamped = FirstParam<FClampedParam>(params))
        SetFromFloat(clamped->Value->Current().ToFloat());
    else if (const auto* fixed = FirstParam<FixedPointNumberParam>(params))
        SetFromFloat(fixed->Value.ToFloat());
    else if (const auto* text = FirstParam<StringParam>(params))
        SetFromText(text->Value);
    else
        return ModelBase::TryDefaultActionHandling(actionName, params);
    return true;
}

std::string BoolModel::AsString() const { return TextOfFlag(_value); }
void BoolModel::SetFromText(const std::string& text) {
    if (const std::optional<bool> flag = TryParse<bool>(text))
        Set(*flag);
    else
        LogBadFormat("BoolModel", "an", text);
}

template<class T> std::string NumberModel<T>::AsString() const { return ToDeviceFormat(this->_value); }
template<class T> int32_t NumberModel<T>::AsInt() const { return CastNumber<int32_t>(this->_value); }
template<class T> int64_t NumberModel<T>::AsLong() const { return CastNumber<int64_t>(this->_value); }
template<class T> bool NumberModel<T>::AsBool() const {
    if constexpr (std::floating_point<T>)
        return std::abs(this->_value) > FloatModel::EPSILON;
    else
        return this->_value != 0;
}
template<class T> void NumberModel<T>::SetFromFloat(float number) { this->Set(CastNumber<T>(number)); }
template<class T> void NumberModel<T>::SetFromText(const std::string& text) {
    if (const std::optional<T> number = ParseDeviceFormat<T>(text)) {
        this->Set(*number);
        return;
    }
    if constexpr (std::same_as<T, int32_t>)
        LogBadFormat("IntModel", "an", text);
    else
        LogBadFormat(std::same_as<T, int64_t> ? "LongModel" : "FloatModel", "a", text);
}
template class NumberModel<int32_t>;
template class NumberModel<int64_t>;
template class NumberModel<float>;

void StringModel::SetFromInt(int32_t number) { Set(ToDeviceFormat(number)); }
void StringModel::SetFromFloat(float number) { Set(ToDeviceFormat(number)); }
void StringModel::SetFromBool(bool flag) { Set(TextOfFlag(flag)); }

void ObjectModel::SetValue(Qz::Value value) {
    _value = std::move(value);
    OnPropertyChanged();
}

} // namespace Brackwen::Client
