#include "engine/ui/Dropdown.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"

namespace Qz::Engine {

QZ_COMPONENT(Dropdown, Selectable, _options, _value, _label, _list, _item)

void Dropdown::Created() {
    if (_list) _list->SetActive(false);
    if (_item) _item->SetActive(false);
    SetSilently(_value);
}

void Dropdown::SetSilently(int32_t value) {
    _value = std::clamp(value, 0, std::max(0, static_cast<int32_t>(_options.size()) - 1));
    if (_label) _label->_text = _options.empty() ? "" : _options[_value];
}

void Dropdown::Set(int32_t value) {
    const int32_t before = _value;
    SetSilently(value);
    if (_value != before) Changed.Invoke(_value);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    Close();
    _options = std::move(options);
    SetSilently(_value);
}

bool Dropdown::IsOpen() const { return _list && _list->IsActiveSelf(); }

static Label* FindLabel(const SceneObject& object) {
    if (auto* label = object.Get<Label>()) return label;
    for (const auto& child : object.Children())
        if (Label* found = FindLabel(*child)) return found;
    return nullptr;
}

void Dropdown::Open() {
    if (!_list || !_item || IsOpen()) return;
    for (size_t i = 0; i < _options.size(); ++i) {
        const Ref<SceneObject> item = _item->Instantiate(_item->Parent());
        item->SetActive(true);
        if (Label* label = FindLabel(*item)) label->_text = _options[i];
        if (auto* button = item->Get<Button>())
            button->Clicked.Add({this, [i](Dropdown& self) {
                                     self.Close();
                                     self.Set(static_cast<int32_t>(i));
                                 }});
        _openItems.push_back(item.Get());
    }
    _list->SetActive(true);
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    _list->SetActive(false);
    for (const Handle<SceneObject>& item : std::exchange(_openItems, {}))
        if (item) GetWorld().Destroy(*item);
}

void Dropdown::OnPointerClick(PointerEvent&) {
    if (!IsInteractable()) return;
    if (IsOpen())
        Close();
    else
        Open();
}

} // namespace Qz::Engine
