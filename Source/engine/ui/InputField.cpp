#include "engine/ui/InputField.h"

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

void InputField::SetSilently(std::string text) {
    _text = std::move(text);
    _at = _text.size();
}

void InputField::Set(std::string text) {
    if (text == _text) return;
    SetSilently(std::move(text));
    Changed.Invoke(_text);
}

bool InputField::IsAllowed(char32_t c) const {
    if (Accepts && !Accepts(c, _at)) return false;
    const bool isDigit = c >= '0' && c <= '9', isAscii = c < 128;
    switch (_kind) {
    case InputKind::Integer: return isDigit || (c == '-' && _at == 0);
    case InputKind::Decimal: return isDigit || (c == '-' && _at == 0) || (c == '.' && _text.find('.') == _text.npos);
    case InputKind::Letters: return !isAscii || std::isalnum(static_cast<int>(c));
    case InputKind::Email: return isAscii && c > ' ';
    default: return c >= ' ';
    }
}

void InputField::OnText(const std::string& text) {
    if (!IsInteractable()) return;
    const std::string before = _text;
    for (size_t next = 0; next < text.size();) {
        const size_t from = next;
        if (!IsAllowed(DecodeUtf8(text, next))) continue;
        if (_limit > 0 && CountCharacters(_text) >= static_cast<size_t>(_limit)) break;
        _text.insert(_at, text, from, next - from);
        _at += next - from;
    }
    _blink = 0;
    if (_text != before) Changed.Invoke(_text);
}

bool InputField::OnKey(Key key) {
    const auto before = [&](size_t at) {
        while (at > 0 && (_text[--at] & 0xc0) == 0x80) {
        }
        return at;
    };
    const auto behind = [&](size_t at) {
        if (at < _text.size()) DecodeUtf8(_text, at);
        return at;
    };
    const auto erase = [&](size_t from, size_t to) {
        if (from == to) return;
        _text.erase(from, to - from);
        _at = from;
        Changed.Invoke(_text);
    };
    _blink = 0;
    switch (key) {
    case Key::Backspace: erase(before(_at), _at); break;
    case Key::Delete: erase(_at, behind(_at)); break;
    case Key::Left: _at = before(_at); break;
    case Key::Right: _at = behind(_at); break;
    case Key::Home: _at = 0; break;
    case Key::End: _at = _text.size(); break;
    case Key::Enter:
        Screen::Of(*this).Input.Select(nullptr);
        Submitted.Invoke(_text);
        break;
    case Key::Back: Screen::Of(*this).Input.Select(nullptr); break;
    default: return false;
    }
    return true;
}

void InputField::OnSelect() { _blink = 0; }
void InputField::OnDeselect() { Ended.Invoke(_text); }

// The caret goes to the nearest gap between two characters. A letter and its accent have none between them, nor do the
// parts of an emoji.
void InputField::OnPointerClick(PointerEvent& event) {
    const std::optional<Vec2> at = _label ? ScreenToLocal(_label->Owner(), event.position) : std::nullopt;
    if (!at) return;
    const float x = at->x - _label->Corner().x;
    float nearest = 1e9f;
    for (size_t i = 0;; DecodeUtf8(_text, i)) {
        if (const float off = std::abs(CaretAt(i) - x); off <= nearest) {
            nearest = off;
            _at = i;
        }
        if (i >= _text.size()) break;
    }
    // The end of right-to-left text may be on its left. But a player who taps to the right of the text wants to
    // continue it.
    const float width = _label->Layout().Size().x;
    if (x > width && CaretAt(_text.size()) < width) _at = _text.size();
}

std::string InputField::Shown(size_t end) const {
    if (_kind != InputKind::Password) return Replace(_text.substr(0, end), "\n", " "); // as the label does
    std::string dots;
    for (size_t i = CountCharacters(_text.substr(0, end)); i > 0; --i) dots += "•";
    return dots;
}

float InputField::CaretAt(size_t at) const {
    const Ref<Font> font = Screen::Of(*this).Files.GetFont(_label->_font);
    return _label->Layout().CaretAt(*font, Shown(at).size(), _label->_size);
}

void InputField::LateUpdate() {
    const bool isEdited = IsEdited();
    if (_placeholder) _placeholder->SetActive(_text.empty() && !isEdited);
    if (_label) _label->_text = Shown(_text.size());
    if (!_label) return;
    const float room = _label->Owner().Area.size.x, free = room - _label->PreferredSize().x;
    if (free >= 0)
        _label->_align = _align;
    else if (!isEdited || !_caret)
        _label->_align = CaretAt(_text.size()) > room ? 1 : 0; // shows the end of the text
    if (!_caret) return;
    _blink = std::fmod(_blink + Screen::Of(*this).FrameSeconds, 1.0f);
    _caret->SetActive(isEdited && _blink < 0.5f);
    if (!_caret->IsActive()) return;
    const float at = CaretAt(_at);
    if (free < 0) // the text moves until the caret is seen
        _label->_align = std::clamp(free * _label->_align, -at, room - at) / free;
    Placement& place = _caret->Place;
    place.anchorMin.x = place.anchorMax.x = 0;
    place.position.x = _label->Corner().x - _label->Owner().Area.min.x + at;
}

} // namespace Qz::Engine
