#pragma once
// A text field with a single line.
//
//     field->Submitted.Add({this, &Chat::OnSend});     // Enter, or the on-screen keyboard's equivalent
//     field->SetSilently("");
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"

namespace Qz::Engine {

enum class InputKind : int32_t { Any, Integer, Decimal, Letters, Email, Password };
void Describe(DescriptionOf<InputKind>& type);

class InputField : public Selectable, public IPointerClickHandler, public ITypingHandler {
public:
    static void Describe(DescriptionOf<InputField>& type);
    Handle<Label> _label;
    Handle<SceneObject> _placeholder; // visible while there is no text
    Handle<SceneObject> _caret;       // a child of the label's object
    InputKind _kind = InputKind::Any;
    int32_t _limit = 0; // maximum length in UTF-16 units, in which the rules count; 0 for no limit
    std::function<bool(char32_t character, size_t at)> Accepts; // optional filter for a character and its position

    const std::string& Text() const noexcept { return _text; }
    std::string_view TextBeforeCaret() const noexcept { return std::string_view(_text).substr(0, _cursor); }
    void Set(std::string text);
    void SetSilently(std::string text, size_t cursor = std::string::npos);
    bool IsEdited() const;
    Core::WeakEvent<const std::string&> Changed, Submitted, Ended;

    void Created() override;
    void LateUpdate() override;
    void OnPointerClick(PointerEvent& event) override;
    bool OnMove(Vec2) override { return true; } // arrow keys move the caret, and never leave the field
    void OnSelect() override;
    void OnDeselect() override;
    bool OnKey(Key key) override;
    void OnText(const std::string& text) override;

private:
    std::string ShownText(size_t end) const;
    float CaretAt(size_t at) const;
    bool IsAllowed(char32_t character) const;

    std::string _text;
    size_t _cursor = 0; // byte index of the caret in `_text`
    float _blink = 0;
    float _align = 0;       // the label's alignment while the text fits
    bool _isTapNew = false; // whether the current tap has selected the field
};

} // namespace Qz::Engine
