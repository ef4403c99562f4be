#pragma once
// An input field of the account form. Every change is stored in the account record immediately. If the player leaves
// the field empty, its previous text is restored.
//
//     {"type": "AccountInput", "_edits": "Email"}   // next to an InputField; AccountInput.cpp lists the valid names
#include "engine/ui/InputField.h"
#include "loyalty/network/AwardsRecords.h"

namespace Orvenna {

class AccountInput : public Component {
public:
    static void Describe(DescriptionOf<AccountInput>& type);
    std::string _edits;

    void Created() override;
    void Bind(const Ref<AwardsAccountInfo>& account);

private:
    void OnChanged(const std::string& text);
    void OnEnded(const std::string& text);
    InputField& Input() const { return *Owner().Get<InputField>(); }

    Ref<AwardsAccountInfo> _account;
    std::string _lastText; // restored if the player leaves the field empty
};

void BindInputs(SceneObject& root, const Ref<AwardsAccountInfo>& account);

// Formats "5551234" as "(555) 123-4". Ignores all other characters and any digits after the tenth.
std::string FormatPhone(std::string_view text);

} // namespace Orvenna
