#include "slots/screens/SliderDialog.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT(CardSliderPageIndicator, Component, inactiveDot, activeDot, Attach, DotSpacing, maxPages)
QZ_COMPONENT_IGNORING(SliderDialog, Dialog, (slider, cards, leftButton, rightButton, pageIndicator, allowSliding),
                      "cardIndex", "slideSpeed", "cardOffset", "pageDragThreshold", "arrowButtonOffset",
                      "shouldCreateLeftRightButtons")

void CardSliderPageIndicator::ShowPage(int32_t page, int32_t count) {
    if (!inactiveDot || !activeDot) return;
    const int32_t max = std::max(maxPages, 1);
    const int32_t pagesPerDot = std::max(1, (count + max - 1) / max);
    const auto dots = static_cast<size_t>((count + pagesPerDot - 1) / pagesPerDot);
    const auto placeOf = [&](size_t dot) {
        return Vec2{DotSpacing * (static_cast<float>(dot) - static_cast<float>(dots - 1) / 2), 0};
    };
    while (_dots.size() < dots) _dots.emplace_back(inactiveDot->Instantiate(&DotParent()).Get());
    for (size_t i = 0; i < _dots.size(); ++i) {
        _dots[i]->SetActive(count > 1 && i < dots);
        _dots[i]->Place.position = placeOf(i);
    }
    inactiveDot->SetActive(false);
    activeDot->SetActive(count > 1);
    activeDot->Place.position =
        placeOf(std::min(static_cast<size_t>((page + pagesPerDot - 1) / pagesPerDot), std::max<size_t>(dots, 1) - 1));
    activeDot->SetParent(&DotParent()); // moves the active dot in front of the others
}

void SliderDialog::Created() {
    Dialog::Created();
    for (const auto& card : cards)
        if (card && card->Parent() != slider->_content.Get()) AddCard(*card);
    if (leftButton) leftButton->ButtonPressedEvent.Add({this, &SliderDialog::LeftButtonPressed});
    if (rightButton) rightButton->ButtonPressedEvent.Add({this, &SliderDialog::RightButtonPressed});
}

// Updates the controls in every frame, because cards may be added at any time.
void SliderDialog::Update() {
    const int32_t page = CardIndex(), count = CardCount();
    const bool canSlide = allowSliding && count > 1;
    slider->SetEnabled(canSlide);
    if (leftButton) leftButton->Owner().SetActive(canSlide && page > 0);
    if (rightButton) rightButton->Owner().SetActive(canSlide && page < count - 1);
    if (pageIndicator) pageIndicator->ShowPage(page, count);
}

} // namespace ZodaDerira2
