#include "screens/binding/models/InputModels.h"

#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(InputModel, NamedModelCollection, Value)
QZ_SCREEN_DATA(ToggleModel, PrimitiveModelOf<bool>)
QZ_SCREEN_DATA(DropdownModel, NamedModelCollection, Value, _index, _values)
QZ_SCREEN_DATA(TabModel, NamedModelCollection, Index, TabName, IsActive, IsFirst, IsLast)
void ChoiceModel::Describe(DescriptionOf<ChoiceModel>& type) {
    type.Base<DropdownModel>();
    type.Field("Values", &ChoiceModel::_values);
}

InputModel::InputModel(std::string value, bool requireValueChanged, const Callback& onValueChanged,
                       const Callback& onValueSubmit)
    : Value(std::move(value)), _requireValueChanged(requireValueChanged) {
    if (onValueChanged) OnValueChanged.Add(onValueChanged);
    if (onValueSubmit) OnValueSubmit.Add(onValueSubmit);
}

void InputModel::Set(const std::string& newValue) {
    if (Value->Set(newValue)) OnPropertyChanged();
}

bool InputModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const bool isSubmit = actionName == "Set";
    if (!isSubmit && actionName != "Changed") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    const auto* text = FirstParam<StringParam>(params);
    if (!text) return true;
    const bool isChanged = Value->Set(text->Value);
    if (isSubmit ? isChanged || !_requireValueChanged : isChanged)
        (isSubmit ? OnValueSubmit : OnValueChanged).Raise(std::string(Value->Value()));
    return true;
}

bool ToggleModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Toggle") return PrimitiveModelOf::TryDefaultActionHandling(actionName, params);
    const auto* isOn = FirstParam<BoolParam>(params);
    if (isOn && Set(isOn->Value)) OnToggle.Raise(isOn->Value);
    return true;
}

DropdownModel::DropdownModel(const std::vector<std::string>& values)
    : Value(values.at(0)), _index(0, static_cast<int32_t>(values.size()) - 1, 0) {
    for (const std::string& value : values) _values->Add(New<StringModel>(value));
}

void DropdownModel::InitFromValue(const std::string& value) {
    for (int32_t i = _values->Count() - 1; i >= 0; --i)
        if (_values->At<StringModel>(i)->Value() == value) return _index->Current->SetUntyped(i);
}

void DropdownModel::OnAdd() {
    NamedModelCollection::OnAdd();
    const auto handler = WeakDelegate(this, &DropdownModel::OnIndexChanged);
    if (!_index->Current->PropertyChanged.Contains(handler)) _index->Current->PropertyChanged.Add(handler);
}

void DropdownModel::OnRemove() {
    _index->Current->PropertyChanged.Remove(WeakDelegate(this, &DropdownModel::OnIndexChanged));
    NamedModelCollection::OnRemove();
}

void DropdownModel::UpdateValue() {
    const int32_t index = _index->Current->AsInt();
    if (index < 0 || index >= _values->Count()) return;
    Value->Set(_values->At<StringModel>(index)->Value());
    if (std::exchange(_shownIndex, index) != index) OnPropertyChanged();
}

void ChoiceModel::SetIndex(int32_t index) {
    _index->Current->SetUntyped(index);
    UpdateValue();
}

} // namespace Brackwen::Client
