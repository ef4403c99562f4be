#pragma once
// Shows one of several options. A tap opens a list, in which the player can choose another option.
//
//     {"type": "Dropdown", "_options": ["Easy", "Hard"], "_label": "Chosen:Label", "_list": "List", "_item": "List/Item"}
//
// `_item` has a Button, and a Label on the same object or below it. The list gets a copy of `_item` for each option.
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

namespace Qz::Engine {

class Dropdown : public Selectable, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Dropdown>& type);
    std::vector<std::string> _options;
    Handle<Label> _label;
    Handle<SceneObject> _list, _item;

    int32_t Value() const noexcept { return _value; } // index of the current option
    void Set(int32_t value);
    void SetSilently(int32_t value);
    void SetOptions(std::vector<std::string> options);
    Core::WeakEvent<int32_t> Changed;

    bool IsOpen() const;
    void Open();
    void Close();

    void Created() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    int32_t _value = 0;
    std::vector<Handle<SceneObject>> _openItems;
};

} // namespace Qz::Engine
