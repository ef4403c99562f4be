#pragma once
// A panel of the program around the machine, for testers: buttons that put a cheat together, and a text that shows it.
// CheatAdapterStrategy fills it.
#include "engine/ui/InputField.h"
#include "runtime/collections/Dictionary.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ICheatView {
public:
    struct Cheat {
        std::function<void(const std::string& text)> action;
        std::string text; // for the action, unless the button sends what the panel shows
    };
    virtual ~ICheatView() = default;
    virtual void SetCheats(const Dictionary<std::string, Cheat>& cheats,
                           const std::vector<std::string>& viewCustomCheatNames) = 0;
    virtual SceneObject* GetViewCustomCheatObject(std::string_view name) const = 0; // null if it has none
    virtual InputField& CustomCheatInputField() const = 0;
    virtual void ClearCheats() = 0;
};

} // namespace ZodaDerira2
