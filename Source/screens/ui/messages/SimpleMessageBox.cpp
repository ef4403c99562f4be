#include "screens/ui/messages/SimpleMessageBox.h"

#include "core/localization/LocalizedString.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"

namespace Brackwen::Client {

namespace {

// Runs a button's callback, then destroys the message box.
class SimpleButton final : public Component {
public:
    static void Describe(DescriptionOf<SimpleButton>& type) { type.Base<Component>(); }
    SimpleButton(SceneObject& box, std::function<void()> callback) : _box(&box), _callback(std::move(callback)) {}

    void OnClick() {
        const Ref<SimpleButton> keepAlive = RefTo(this);
        if (!_box) return;
        if (const auto callback = std::exchange(_callback, nullptr)) callback();
        if (_box) GetWorld().Destroy(*std::exchange(_box, nullptr));
    }

private:
    Handle<SceneObject> _box;
    std::function<void()> _callback;
};

SceneObject& AddChild(SceneObject& parent, const std::string& name) {
    const Ref<SceneObject> child = New<SceneObject>();
    child->Name = name;
    child->SetParent(&parent);
    return *child;
}

std::string Bold(const std::string& text) { return "<b>" + text + "</b>"; }

Label& AddText(SceneObject& object, const std::string& text) {
    auto& label = object.Add<Label>();
    label._text = text;
    label._color = {0, 0, 0, 1};
    label._wraps = true;
    return label;
}

void AddButton(SceneObject& box, SceneObject& row, const std::string& text, std::function<void()> callback) {
    SceneObject& object = AddChild(row, text);
    Label& label = AddText(object, Bold(text));
    auto& button = object.Add<Button>();
    button._target = &label;
    const auto action = New<SimpleButton>(box, std::move(callback));
    object.Add(action);
    button.Clicked.Add({action.Get(), &SimpleButton::OnClick});
}

} // namespace

void ShowSimpleMessageBox(SceneObject& parent, const std::string& title, const std::string& message,
                          bool showCloseButton, const std::vector<GenericMessageBoxOption>& options) {
    SceneObject& box = AddChild(parent, "LocalMessageBox");
    box.Place.anchorMin = {0.1f, 0.5f};
    box.Place.anchorMax = {0.9f, 0.5f};
    box.Place.size = {0, 0};
    box.Add<Image>()._color = {1, 1, 1, 1};
    auto& column = box.Add<Column>();
    column._padding = {20, 20, 20, 20};
    column._spacing = 50;
    column._setsWidth = column._setsHeight = column._fillsWidth = true;
    box.Add<SizeFitter>()._height = Fit::Preferred;

    AddText(AddChild(box, "Title"), Bold(title))._align = 0;
    AddText(AddChild(box, "Text"), message);

    SceneObject& buttons = AddChild(box, "Buttons");
    auto& row = buttons.Add<Row>();
    row._setsWidth = row._setsHeight = row._fillsWidth = true;
    for (const GenericMessageBoxOption& option : options)
        AddButton(box, buttons, option.ButtonText, option.ButtonCallback);
    if (showCloseButton) AddButton(box, buttons, TextOf(LocalizedString::CreateFromRaw("Close")), nullptr);
}

} // namespace Brackwen::Client
