#pragma once
// A dialog that shows cards side by side. The player swipes or taps an arrow to move to another card.
//
//     {"type": "SliderDialog", "slider": "Body/Cards:ScrollView", "leftButton": "Body/Left:BaseButton",
//      "rightButton": "Body/Right:BaseButton", "pageIndicator": "Body/Dots:CardSliderPageIndicator"}
//
//     dialog.AddCard(*card);                                // appends the card
//     dialog.CardChanged().Add({this, &Paytable::OnCard});  // receives the index of the current card
//     dialog.SetAllowSliding(false);
//
// The slider's content must be a Row with a SizeFitter, so that it is as wide as its cards.
#include "engine/ui/ScrollView.h"
#include "slots/screens/Dialog.h"

namespace ZodaDerira2 {

// Shows one dot per card, or one dot for several cards if there are more than `maxPages`. The dot of the current card
// is highlighted.
class CardSliderPageIndicator final : public Component {
public:
    static void Describe(DescriptionOf<CardSliderPageIndicator>& type);
    void ShowPage(int32_t page, int32_t count); // shows no dots if there is only one page

private:
    SceneObject& DotParent() const { return Attach ? *Attach : Owner(); }

    Handle<SceneObject> inactiveDot, activeDot; // inactiveDot is copied for each dot
    Handle<SceneObject> Attach;                 // the parent of the dots; null: this object
    float DotSpacing = 40;
    int32_t maxPages = 24; // maximum number of dots
    std::vector<Handle<SceneObject>> _dots;
};

class SliderDialog final : public Dialog {
public:
    static void Describe(DescriptionOf<SliderDialog>& type);
    void Created() override;
    void Update() override;

    void AddCard(SceneObject& card) const { card.SetParent(slider->_content.Get()); }
    int32_t CardCount() const { return slider->PageCount(); }
    int32_t CardIndex() const { return slider->Page(); }
    void SlideToPage(int32_t page, bool isImmediate = false) const { slider->GoToPage(page, isImmediate); }
    const SceneObject& Cards() const { return *slider->_content; }
    void SetAllowSliding(bool isAllowed) { allowSliding = isAllowed; }
    Core::WeakEvent<int32_t>& CardChanged() const { return slider->PageChanged; }

private:
    void LeftButtonPressed(Ref<BaseButton>) { SlideToPage(CardIndex() - 1); }
    void RightButtonPressed(Ref<BaseButton>) { SlideToPage(CardIndex() + 1); }

    Handle<ScrollView> slider;
    std::vector<Handle<SceneObject>> cards;     // the template's cards; Created() adds them to the slider
    Handle<BaseButton> leftButton, rightButton; // hidden if there is no card on that side
    Handle<CardSliderPageIndicator> pageIndicator;
    bool allowSliding = true;
};

} // namespace ZodaDerira2
