#include "loyalty/elements/AccountInput.h"

#include "core/localization/Translated.h"
#include "engine/ui/DescribeComponent.h"

#include <algorithm>

namespace Orvenna {

QZ_COMPONENT(AccountInput, Component, _edits)

namespace {

struct AccountField {
    std::string_view name;
    std::string AwardsAccountInfo::*value;
    const char* placeholder;
    int32_t limit = 0;
    bool hasOnlyLettersAndDigits = false;
};
constexpr AccountField cFields[] = {
    {"FirstName", &AwardsAccountInfo::FirstName, Translatable("First Name")},
    {"LastName", &AwardsAccountInfo::LastName, Translatable("Last Name")},
    {"Email", &AwardsAccountInfo::Email, Translatable("Email")},
    {"Phone", &AwardsAccountInfo::Phone, Translatable("Phone"), 14},
    {"Address", &AwardsAccountInfo::Address, Translatable("Address")},
    {"Address2", &AwardsAccountInfo::Address2, Translatable("Apt.")},
    {"City", &AwardsAccountInfo::City, Translatable("City")},
    {"State", &AwardsAccountInfo::State, Translatable("State"), 2},
    {"Zip", &AwardsAccountInfo::Zip, Translatable("Zip"), 0, true},
    {"Country", &AwardsAccountInfo::Country, Translatable("Country"), 2},
};

const AccountField& FindField(std::string_view name) {
    const auto* field = std::ranges::find(cFields, name, &AccountField::name);
    if (field == std::end(cFields)) throw KeyNotFoundException("Accounts have no field " + std::string(name) + ".");
    return *field;
}

bool IsDigit(char32_t character) { return character >= '0' && character <= '9'; }
bool IsLetterOrDigit(char32_t character) {
    return IsDigit(character) || ((character | 0x20) >= 'a' && (character | 0x20) <= 'z');
}

} // namespace

std::string FormatPhone(std::string_view text) {
    std::string digits;
    std::ranges::copy_if(text, std::back_inserter(digits), IsDigit);
    digits.resize(std::min<size_t>(digits.size(), 10));
    std::string phone;
    for (size_t i = 0; i < digits.size(); ++i) {
        if (i == 0) phone += "(";
        if (i == 3) phone += ") ";
        if (i == 6) phone += "-";
        phone += digits[i];
    }
    return phone;
}

void AccountInput::Created() {
    const AccountField& field = FindField(_edits);
    InputField& input = Input();
    if (field.limit) input._limit = field.limit;
    if (field.hasOnlyLettersAndDigits)
        input.Accepts = [](char32_t character, size_t) { return IsLetterOrDigit(character); };
    if (Label* label = input._placeholder ? input._placeholder->Get<Label>() : nullptr)
        label->_text = Translated(field.placeholder);
    input.Changed.Add({this, &AccountInput::OnChanged});
    input.Ended.Add({this, &AccountInput::OnEnded});
}

void AccountInput::Bind(const Ref<AwardsAccountInfo>& account) {
    _account = account;
    if (!account) return;
    _lastText = (*account).*FindField(_edits).value;
    Input().SetSilently(_lastText);
}

void AccountInput::OnChanged(const std::string& text) {
    if (_edits == "Phone") // the caret stays behind the same digit
        Input().SetSilently(FormatPhone(text), FormatPhone(Input().TextBeforeCaret()).size());
    if (_account && !text.empty()) (*_account).*FindField(_edits).value = Input().Text();
}

// Restores the previous text if the player has emptied the field. The record is restored too: OnChanged ignores empty
// text, so the record still contains the last deleted character.
void AccountInput::OnEnded(const std::string& text) {
    if (!_account) return;
    if (text.empty())
        Input().SetSilently((*_account).*FindField(_edits).value = _lastText);
    else
        _lastText = text;
}

void BindInputs(SceneObject& root, const Ref<AwardsAccountInfo>& account) {
    for (AccountInput* input : root.GetAllBelow<AccountInput>()) input->Bind(account);
}

} // namespace Orvenna
