#pragma once
// Models of player input: text fields, toggles, dropdowns and tabs.
//
//     Own<InputModel> Name{"Ann"};                                  // a text field
//     Name->OnValueSubmit.Add(WeakDelegate(this, &Profile::OnName));
//     Own<ToggleModel> Music{true};                                 // a toggle
//     Own<ChoiceModel> Stake{stakes};                               // a dropdown
//     Stake->SetIndex(2);
//
// Controls send the player's input to these models as actions. Data providers receive it through events such as
// OnValueSubmit.
#include "screens/binding/models/ArrayModel.h"
#include "screens/binding/models/BoundedNumberModel.h"

namespace Brackwen::Client {

class InputModel final : public NamedModelCollection {
public:
    using Callback = Delegate<void(const std::string&)>;

    // If `requireValueChanged` is true, OnValueSubmit is raised only for text that differs from the current value.
    explicit InputModel(std::string value = {}, bool requireValueChanged = false, const Callback& onValueChanged = {},
                        const Callback& onValueSubmit = {});
    static void Describe(DescriptionOf<InputModel>& type);

    // Also updates the text field. Text that the player enters isn't sent back to the field.
    void Set(const std::string& newValue);
    std::string ToString() const override { return Value->Value(); }

    // Handles the actions "Changed" (sent on each edit) and "Set" (sent on submit), with the text as a StringParam.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<StringModel> Value;
    EventList<const std::string&> OnValueChanged, OnValueSubmit;

private:
    bool _requireValueChanged;
};

class ToggleModel final : public PrimitiveModelOf<bool> {
public:
    explicit ToggleModel(bool isOn = false) : PrimitiveModelOf(isOn) {}
    static void Describe(DescriptionOf<ToggleModel>& type);

    bool AsBool() const override { return _value; }
    // Handles the action "Toggle", with the new state as a BoolParam.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    EventList<bool> OnToggle;
};

// A selection from a fixed list of options. Binders access the selected option as "Value", its index as "_index", and
// all options as "_values".
class DropdownModel : public NamedModelCollection {
public:
    explicit DropdownModel(const std::vector<std::string>& values); // must not be empty
    static void Describe(DescriptionOf<DropdownModel>& type);

    // Selects the last option that equals `value`. `Value` changes in the service's next Update().
    void InitFromValue(const std::string& value);

    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> Value;

protected:
    void UpdateValue();

    Own<BoundedNumberModel> _index;
    Own<ArrayModel> _values;

private:
    void OnIndexChanged(ModelBase&, const std::string&) { UpdateValue(); }

    int32_t _shownIndex = 0;
};

// A DropdownModel whose selection data providers can read and change. Binders can also access all options as "Values".
class ChoiceModel final : public DropdownModel {
public:
    using DropdownModel::DropdownModel;
    static void Describe(DescriptionOf<ChoiceModel>& type);

    int32_t Index() const { return _index->Current->AsInt(); }
    void SetIndex(int32_t index);
    const Ref<ArrayModel>& Values() const { return _values; }
};

class TabModel final : public NamedModelCollection {
public:
    TabModel(int32_t index, std::string tabName, bool isActive, bool isFirst, bool isLast)
        : Index(index), TabName(std::move(tabName)), IsActive(isActive), IsFirst(isFirst), IsLast(isLast) {}
    static void Describe(DescriptionOf<TabModel>& type);

    Own<IntModel> Index;
    Own<StringModel> TabName;
    Own<BoolModel> IsActive, IsFirst, IsLast;
};

} // namespace Brackwen::Client
