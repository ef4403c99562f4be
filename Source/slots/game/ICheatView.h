#pragma once
// The cheat panel for testers, which the program around the machine provides: buttons that put a cheat together, and an
// input field that shows it. CheatAdapterStrategy fills the panel.
#include "engine/ui/InputField.h"
#include "runtime/collections/Dictionary.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ICheatView {
public:
    struct Cheat {
        std::function<void(const std::string& text)> action;
        std::string text; // the argument for the action; "CustomApply" gets the text of the panel instead
    };
    virtual ~ICheatView() = default;
    virtual void SetCheats(const Dictionary<std::string, Cheat>& cheats,
                           const std::vector<std::string>& viewCustomCheatNames) = 0;
    virtual SceneObject* GetViewCustomCheatObject(std::string_view name) const = 0; // null if there is none
    virtual InputField& CustomCheatInputField() const = 0;
    virtual void ClearCheats() = 0;
};

} // namespace ZodaDerira2
