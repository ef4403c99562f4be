#include "engine/ui/InputField.h"

#include "engine/text/Unicode.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

#include <cmath>

namespace Qz::Engine {

QZ_ENUMERATION(InputKind, Any, Integer, Decimal, Letters, Email, Password)
QZ_COMPONENT(InputField, Selectable, _text, _label, _placeholder, _caret, _kind, _limit)

static size_t CountCharacters(std::string_view text) {
    return std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; });
}

void InputField::Created() {
    if (_label) {
        _label->_isPlain = true;
        _align = _label->_align;
    }
    SetSilently(_text);
}

bool InputField::IsEdited() const { return Screen::Of(*this).Input.Selected() == &Owner(); }

void InputField::SetSilently(std::string text, size_t cursor) {
    _text = std::move(text);
    _cursor = std::min(cursor, _text.size());
}

void InputField::Set(std::string text) {
    if (text == _text) return;
    SetSilently(std::move(text));
    Changed.Invoke(_text);
}

bool InputField::IsAllowed(char32_t c) const {
    if (Accepts && !Accepts(c, _cursor)) return false;
    const bool isDigit = c >= '0' && c <= '9', isAscii = c < 128;
    switch (_kind) {
    case InputKind::Integer: return isDigit || (c == '-' && _cursor == 0);
    case InputKind::Decimal:
        return isDigit || (c == '-' && _cursor == 0) || (c == '.' && _text.find('.') == _text.npos);
    case InputKind::Letters: return !isAscii || std::isalnum(static_cast<int>(c));
    case InputKind::Email: return isAscii && c > ' ';
    default: return c >= ' ';
    }
}

void InputField::OnText(const std::string& text) {
    if (!IsInteractable()) return;
    const std::string before = _text;
    for (size_t next = 0; next < text.size();) {
        const size_t end = EndOfLetter(text, next);
        const std::string_view letter = std::string_view(text).substr(next, end - next);
        if (_limit > 0 && CountUtf16(_text) + CountUtf16(letter) > _limit) break; // a part of a flag is another one
        while (next < end) {
            const size_t from = next;
            if (!IsAllowed(DecodeUtf8(text, next))) continue;
            _text.insert(_cursor, text, from, next - from);
            _cursor += next - from;
        }
    }
    _blink = 0;
    if (_text != before) Changed.Invoke(_text);
}

bool InputField::OnKey(Key key) {
    const auto previousCharacter = [&](size_t at) {
        while (at > 0 && (_text[--at] & 0xc0) == 0x80) {
        }
        return at;
    };
    const auto erase = [&](size_t from, size_t to) {
        if (from == to) return;
        _text.erase(from, to - from);
        _cursor = from;
        Changed.Invoke(_text);
    };
    _blink = 0;
    switch (key) {
    case Key::Backspace: erase(previousCharacter(_cursor), _cursor); break; // phones send one for each character
    case Key::Delete: erase(_cursor, EndOfLetter(_text, _cursor)); break;
    case Key::Left: _cursor = StartOfLetter(_text, _cursor); break;
    case Key::Right: _cursor = EndOfLetter(_text, _cursor); break;
    case Key::Home: _cursor = 0; break;
    case Key::End: _cursor = _text.size(); break;
    case Key::Enter:
        Screen::Of(*this).Input.Select(nullptr);
        Submitted.Invoke(_text);
        break;
    case Key::Back: Screen::Of(*this).Input.Select(nullptr); break;
    default: return false;
    }
    return true;
}

void InputField::OnSelect() {
    _blink = 0;
    _isTapNew = true;
}
void InputField::OnDeselect() {
    _cursor = _text.size(); // now the end of the text is visible, and mustn't move when the player clicks on it
    Ended.Invoke(_text);
}

// Moves the caret to the nearest gap between two letters. The tap that selects the field leaves the caret at the end:
// players tap the middle of the field to continue their text.
void InputField::OnPointerClick(PointerEvent& event) {
    if (_isTapNew) return;
    const std::optional<Vec2> at = _label ? ScreenToLocal(_label->Owner(), event.position) : std::nullopt;
    if (!at) return;
    const float x = at->x - _label->Corner().x;
    float nearest = 1e9f;
    for (size_t i = 0;; i = EndOfLetter(_text, i)) {
        if (const float off = std::abs(CaretAt(i) - x); off <= nearest) {
            nearest = off;
            _cursor = i;
        }
        if (i >= _text.size()) break;
    }
    // The end of right-to-left text may be on its left. But a tap to the right of the text always moves the caret to
    // the end.
    const float width = _label->Layout().Size().x;
    if (x > width && CaretAt(_text.size()) < width) _cursor = _text.size();
}

std::string InputField::ShownText(size_t end) const {
    if (_kind != InputKind::Password) return Replace(_text.substr(0, end), "\n", " "); // like the label's single line
    std::string dots;
    for (size_t i = CountCharacters(_text.substr(0, end)); i > 0; --i) dots += "•";
    return dots;
}

float InputField::CaretAt(size_t at) const {
    const Ref<Font> font = Screen::Of(*this).Files.GetFont(_label->_font);
    return _label->Layout().CaretAt(*font, ShownText(at).size(), _label->_size);
}

void InputField::LateUpdate() {
    const bool isEdited = IsEdited();
    _isTapNew = _isTapNew && IsPressed();
    if (_placeholder) _placeholder->SetActive(_text.empty() && !isEdited);
    if (_label) _label->_text = ShownText(_text.size());
    if (!_label) return;
    const float fieldWidth = _label->Owner().Area.size.x, free = fieldWidth - _label->PreferredSize().x;
    if (free >= 0)
        _label->_align = _align;
    else if (!isEdited || !_caret)
        _label->_align = CaretAt(_text.size()) > fieldWidth ? 1 : 0; // keeps the end of the text visible
    if (!_caret) return;
    _blink = std::fmod(_blink + Screen::Of(*this).FrameSeconds, 1.0f);
    _caret->SetActive(isEdited && _blink < 0.5f);
    if (!_caret->IsActive()) return;
    const float at = CaretAt(_cursor);
    if (free < 0) // scrolls the text so that the caret is visible
        _label->_align = std::clamp(free * _label->_align, -at, fieldWidth - at) / free;
    Placement& place = _caret->Place;
    place.anchorMin.x = place.anchorMax.x = 0;
    place.position.x = _label->Corner().x - _label->Owner().Area.min.x + at;
}

} // namespace Qz::Engine
