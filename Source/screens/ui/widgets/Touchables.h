#pragma once
// Elements that answer to touches in their own way.
//
//     {"type": "QzButton", "TargetGraphics": ["Frame:Image", "Icon:Image"], "_transition": "ColorTint"}
//     {"type": "DragDisabledScrollRect", "_content": "Pages"}                                          // moved by code
//     {"type": "BrackwenEventTrigger",                                                                 // a double tap
//      "Clicked": [{"target": "Card:Animator", "method": "SetTrigger", "arguments": ["Zoom"]}]}
#include "engine/scene/MethodCall.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

// A button that shows on several graphics whether it is pressed or disabled, by its colours or by other pictures.
class QzButton final : public Button {
public:
    enum class Transition : int32_t { None, ColorTint, SpriteSwap };

    static void Describe(DescriptionOf<QzButton>& type);
    std::vector<Handle<Graphic>> TargetGraphics;
    Transition _transition = Transition::ColorTint;
    std::string _pressedPicture, _disabledPicture; // below Data/pictures; none: the graphic's own

    void Created() override;

protected:
    void Show(Look look, float progress) override;

private:
    std::vector<std::string> _ownPictures; // the pictures of the graphics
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

// Decides which characters are allowed in the input field on its object, which is for the player's name.
class QzENameInputValidator final : public Component {
public:
    static void Describe(DescriptionOf<QzENameInputValidator>& type);
    bool AllowWhiteSpace = true, AllowLeadingWhiteSpace = false;
    bool AllowLowerLetter = true, AllowUpperLetter = true, AllowDigit = true;
    bool AllowPunctuation = false, AllowSymbol = false;
    std::string AllowChars = "_", DisallowChars; // whatever their kind

    bool IsAllowed(char32_t character, size_t at) const;
    void Created() override;
};

} // namespace Brackwen::Client
