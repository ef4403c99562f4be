#include "screens/ui/widgets/Touchables.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

namespace Brackwen::Client {

using ButtonTransition = QzButton::Transition;
QZ_ENUMERATION(ButtonTransition, None, ColorTint, SpriteSwap)
QZ_COMPONENT(QzButton, Button, TargetGraphics, _transition, _pressedPicture, _disabledPicture)
QZ_COMPONENT(BrackwenEventTrigger, Component, Clicked)
QZ_COMPONENT(DragDisabledScrollRect, ScrollView)
QZ_COMPONENT_IGNORING(QzENameInputValidator, Component,
                      (AllowWhiteSpace, AllowLeadingWhiteSpace, AllowLowerLetter, AllowUpperLetter, AllowDigit,
                       AllowPunctuation, AllowSymbol, AllowChars, DisallowChars),
                      "AllowLetter")

void QzButton::Created() {
    for (const Handle<Graphic>& graphic : TargetGraphics) {
        const auto* image = dynamic_cast<Image*>(graphic.Get());
        _ownPictures.push_back(image ? image->_picture : std::string());
    }
}

void QzButton::Show(Look look, float progress) {
    const Color& color = look == Look::Pressed ? _pressedColor : look == Look::Disabled ? _disabledColor : _normalColor;
    const std::string* picture = look == Look::Pressed    ? &_pressedPicture
                                 : look == Look::Disabled ? &_disabledPicture
                                                          : nullptr;
    for (size_t i = 0; i < TargetGraphics.size(); ++i) {
        Graphic* const graphic = TargetGraphics[i].Get();
        if (!graphic) continue;
        if (_transition == Transition::ColorTint) graphic->Tint = Mix(graphic->Tint, color, progress);
        auto* const image = dynamic_cast<Image*>(graphic);
        if (!image || _transition != Transition::SpriteSwap) continue;
        std::string& own = _ownPictures.at(i);
        const bool isSwapped = image->_picture == _pressedPicture || image->_picture == _disabledPicture;
        if (!isSwapped || image->_picture.empty()) own = image->_picture; // the graphic's own picture may have changed
        image->_picture = picture && !picture->empty() ? *picture : own;
    }
}

void QzENameInputValidator::Created() {
    if (auto* field = Owner().Get<InputField>())
        field->Accepts = [self = Handle(this)](char32_t character, size_t at) {
            return !self || self->IsAllowed(character, at);
        };
}

static bool Contains(std::string_view text, char32_t character) {
    for (size_t next = 0; next < text.size();)
        if (DecodeUtf8(text, next) == character) return true;
    return false;
}

// Some letters have no counterpart in the other case, such as those in "Weiß", "Işık", "Αδελαΐδα" and "İrem".
static bool IsLowercaseLetter(char32_t character) {
    return ToUpper(character) != character || Contains("ßıΐΰ", character);
}
static bool IsUppercaseLetter(char32_t character) { return ToLower(character) != character || character == U'\u0130'; }

bool QzENameInputValidator::IsAllowed(char32_t character, size_t at) const {
    const bool isDrawn = (character >= 0x20a0 && character < 0x2c00) || character >= 0x1f000; // currency, arrows, emoji
    const bool isDashOrQuote =
        (character >= 0x2010 && character < 0x2028) || (character >= 0x2030 && character < 0x205f);
    const bool isOfAllowedKind = character == ' ' || character == 0xa0
                                     ? AllowWhiteSpace && (at > 0 || AllowLeadingWhiteSpace)
                                 : character >= '0' && character <= '9'                        ? AllowDigit
                                 : IsLowercaseLetter(character)                                ? AllowLowerLetter
                                 : IsUppercaseLetter(character)                                ? AllowUpperLetter
                                 : isDrawn || Contains("$+<=>^`|~¢£¤¥¦¨©¬®¯°±´¸×÷", character) ? AllowSymbol
                                 : isDashOrQuote || Contains("!\"#%&'()*,-./:;?@[\\]_{}¡§«¶·»¿", character)
                                     ? AllowPunctuation
                                     : false; // letters without upper and lower case
    return (isOfAllowedKind || Contains(AllowChars, character)) && !Contains(DisallowChars, character);
}

} // namespace Brackwen::Client
