#pragma once
// The cheat panel for testers, provided by the host program. Its buttons compose a cheat, and its input field shows the
// result. CheatAdapterStrategy fills the panel.
#include "engine/ui/InputField.h"
#include "runtime/collections/Dictionary.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ICheatView {
public:
    struct Cheat {
        std::function<void(const std::string& text)> action;
        std::string text; // the action's argument; "CustomApply" receives the panel's text instead
    };
    virtual ~ICheatView() = default;
    virtual void SetCheats(const Dictionary<std::string, Cheat>& cheats,
                           const std::vector<std::string>& viewCustomCheatNames) = 0;
    virtual SceneObject* GetViewCustomCheatObject(std::string_view name) const = 0; // null if there is none
    virtual InputField& CustomCheatInputField() const = 0;
    virtual void ClearCheats() = 0;
};

} // namespace ZodaDerira2
