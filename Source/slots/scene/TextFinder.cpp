#include "slots/scene/TextFinder.h"

#include "engine/ui/Label.h"

namespace ZodaDerira2 {

namespace {

class LabelTextDisplay final : public Object, public ITextDisplay {
public:
    explicit LabelTextDisplay(Label& label) : _label(&label) {}
    void SetText(const std::string& text) override {
        if (_label) _label->_text = text;
    }

private:
    Handle<Label> _label;
};

} // namespace

Ref<ITextDisplay> LabelTextResolver::GetTextDisplay(SceneObject& object) const {
    auto* label = object.Get<Label>();
    return label ? New<LabelTextDisplay>(*label) : Ref<LabelTextDisplay>();
}

TextFinder::TextFinder(SlotGame& game) {
    if (auto own = game.Host->AdditionalTextResolvers())
        _textResolvers = std::move(*own);
    else
        _textResolvers.push_back(New<LabelTextResolver>());
}

Ref<ITextDisplay> TextFinder::GetTextDisplay(SceneObject& object) const {
    for (const auto& resolver : _textResolvers)
        if (auto display = resolver->GetTextDisplay(object)) return display;
    return {};
}

} // namespace ZodaDerira2
