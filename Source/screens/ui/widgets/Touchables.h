#pragma once
// Elements with special touch handling.
//
//     {"type": "QzButton", "TargetGraphics": ["Frame:Image", "Icon:Image"], "_transition": "ColorTint"}
//     {"type": "DragDisabledScrollRect", "_content": "Pages"}                                          // moved by code
//     {"type": "BrackwenEventTrigger",                                                                 // on double tap
//      "Clicked": [{"target": "Card:Animator", "method": "SetTrigger", "arguments": ["Zoom"]}]}
#include "engine/scene/MethodCall.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

// A button with several graphics. They change their colours or pictures while the button is pressed or disabled.
class QzButton final : public Button {
public:
    enum class Transition : int32_t { None, ColorTint, SpriteSwap };

    static void Describe(DescriptionOf<QzButton>& type);
    std::vector<Handle<Graphic>> TargetGraphics;
    Transition _transition = Transition::ColorTint;
    std::string _pressedPicture, _disabledPicture; // paths below Data/pictures; empty: keeps the graphic's own picture

    void Created() override;

protected:
    void Show(Look look, float progress) override;

private:
    std::vector<std::string> _ownPictures; // the graphics' own pictures
};
void Describe(DescriptionOf<QzButton::Transition>& type);

class BrackwenEventTrigger final : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<BrackwenEventTrigger>& type);
    std::vector<MethodCall> Clicked;

    void OnPointerClick(PointerEvent& event) override {
        if (event.clicks == 2) Invoke(Clicked);
    }
};

class DragDisabledScrollRect final : public ScrollView {
public:
    static void Describe(DescriptionOf<DragDisabledScrollRect>& type);
    void OnBeginDrag(PointerEvent&) override {}
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent&) override {}
    void OnScroll(PointerEvent&) override {}
};

// Restricts the characters that players can enter in the input field on its object. The field is for the player's name.
class QzENameInputValidator final : public Component {
public:
    static void Describe(DescriptionOf<QzENameInputValidator>& type);
    bool AllowWhiteSpace = true, AllowLeadingWhiteSpace = false;
    bool AllowLowerLetter = true, AllowUpperLetter = true, AllowDigit = true;
    bool AllowPunctuation = false, AllowSymbol = false;
    std::string AllowChars = "_", DisallowChars; // take precedence over the settings above

    bool IsAllowed(char32_t character, size_t at) const;
    void Created() override;
};

} // namespace Brackwen::Client
