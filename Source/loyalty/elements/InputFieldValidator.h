#pragma once
// Checks that the text of an input field is an e-mail address. If it isn't, tells the player, and locks the button that
// would send it.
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
    void Enabled() override { Show(true); }
    void Disabled() override { Show(true); } // unlocks the button, which may still be shown

private:
    void Validate(const std::string& input);
    void Show(bool isGood);

    Color _textColor;
};

} // namespace Orvenna
