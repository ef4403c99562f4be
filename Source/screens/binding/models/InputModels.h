#pragma once
// The models of everything that the player enters and chooses.
//
//     Own<InputModel> Name{"Ann"};                                  // a text field
//     Name->OnValueSubmit.Add(WeakDelegate(this, &Profile::OnName));
//     Own<ToggleModel> Music{true};                                 // a switch
//     Own<ChoiceModel> Stake{stakes};                               // one of several texts
//     Stake->SetIndex(2);
//
// The controls of the screen send them actions. Providers get the player's input through callbacks such as
// OnValueSubmit.
#include "screens/binding/models/ArrayModel.h"
#include "screens/binding/models/BoundedNumberModel.h"

namespace Brackwen::Client {

class InputModel final : public NamedModelCollection {
public:
    using Callback = Delegate<void(const std::string&)>;

    // With `requireValueChanged` the text that it holds can't be submitted again.
    explicit InputModel(std::string value = {}, bool requireValueChanged = false, const Callback& onValueChanged = {},
                        const Callback& onValueSubmit = {});
    static void Describe(DescriptionOf<InputModel>& type);

    // Updates the text field, too. Text that comes from the field itself isn't sent back to it.
    void Set(const std::string& newValue);
    std::string ToString() const override { return Value->Value(); }

    // Handles the actions "Changed" (each edit) and "Set" (the end of the input), with the text as a StringParam.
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

// A choice from a fixed list of texts. The screen finds the chosen text as "Value", its index as "_index", and all
// texts as "_values".
class DropdownModel : public NamedModelCollection {
public:
    explicit DropdownModel(const std::vector<std::string>& values); // at least one
    static void Describe(DescriptionOf<DropdownModel>& type);

    // Chooses the last text that equals `value`. `Value` follows in the service's next Update().
    void InitFromValue(const std::string& value);

    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> Value;

protected:
    void ShowChoice();

    Own<BoundedNumberModel> _index;
    Own<ArrayModel> _values;

private:
    void OnIndexChanged(ModelBase&, const std::string&) { ShowChoice(); }

    int32_t _shownIndex = 0;
};

// A DropdownModel with functions for providers to read and set the choice. The screen finds all texts as "Values", too.
class ChoiceModel final : public DropdownModel {
public:
    using DropdownModel::DropdownModel;
    static void Describe(DescriptionOf<ChoiceModel>& type);

    int32_t Index() const { return _index->Current->AsInt(); }
    void SetIndex(int32_t index);
    const Ref<ArrayModel>& Values() const { return _values; }
};

// One tab of several.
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
