#pragma once
// Checks whether an input field contains an email address. If it doesn't, shows an error message and disables the
// button that submits the text.
//
//     {"type": "InputFieldValidator", "_errorMessageTextBox": "Error:Label", "_inactiveButton": "Save:Button"}
#include "core/localization/Translated.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Selectable.h"
#include "loyalty/Names.h"

namespace Orvenna {

bool IsEmailAddress(std::string_view text);

class InputFieldValidator : public Component {
public:
    static void Describe(DescriptionOf<InputFieldValidator>& type);
    std::string _errorMessage = Translatable("Improperly formatted text.");
    Color _inputFieldErrorColor{0.85f, 0.1f, 0.2f};
    Handle<Label> _errorMessageTextBox;
    Handle<Button> _inactiveButton;

    void Created() override;
    void Enabled() override { ShowValidity(true); }
    void Disabled() override { ShowValidity(true); } // enables the button, because it may still be visible

private:
    void Validate(const std::string& input);
    void ShowValidity(bool isValid);

    Color _textColor;
};

} // namespace Orvenna
