#include "loyalty/elements/InputFieldValidator.h"

#include "engine/ui/DescribeComponent.h"

#include <regex>

namespace Orvenna {

QZ_COMPONENT(InputFieldValidator, Component, _errorMessage, _inputFieldErrorColor, _errorMessageTextBox,
             _inactiveButton)

bool IsEmailAddress(std::string_view text) {
    static const std::regex sAddress(R"([^@\s]+@[^@\s]+\.[^@\s]+)");
    // No address is longer, and std::regex overflows the stack for a very long text.
    return text.size() <= 254 && std::regex_match(text.begin(), text.end(), sAddress);
}

void InputFieldValidator::Created() {
    InputField& input = *Owner().Get<InputField>();
    _textColor = input._label->_color;
    input.Ended.Add({this, &InputFieldValidator::Validate});
}

void InputFieldValidator::Validate(const std::string& input) {
    if (!input.empty()) ShowValidity(IsEmailAddress(input));
}

void InputFieldValidator::ShowValidity(bool isValid) {
    Owner().Get<InputField>()->_label->_color = isValid ? _textColor : _inputFieldErrorColor;
    if (_errorMessageTextBox) _errorMessageTextBox->_text = isValid ? "" : Translated(_errorMessage);
    if (_inactiveButton) _inactiveButton->Interactable = isValid;
}

} // namespace Orvenna
