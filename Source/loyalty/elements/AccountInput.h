#pragma once
// A line of the account form. What the player types is stored in the record immediately. If the player empties the
// line, it gets back what was there.
//
//     {"type": "AccountInput", "_edits": "Email"}          // beside an InputField; the fields are in AccountInput.cpp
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
    std::string _kept; // what the line said before the player touched it
};

void BindInputs(SceneObject& root, const Ref<AwardsAccountInfo>& account);

// Formats "5551234" as "(555) 123-4". Ignores anything but digits, and all digits after the tenth.
std::string FormatPhone(std::string_view text);

} // namespace Orvenna
