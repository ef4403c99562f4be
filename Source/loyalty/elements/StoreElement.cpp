#include "loyalty/elements/StoreElement.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/store/ViewManager.h"
#include "runtime/text/Culture.h"

namespace Orvenna {

QZ_COMPONENT(StoreElement, Component, _shows)

namespace {

using ShowFunction = std::function<void(StoreElement&, const Object*)>;

// Returns a function that calls `show` for records of class R, and does nothing for null or other records.
template<class R, class F> ShowFunction OnlyFor(F show) {
    return [show](StoreElement& element, const Object* record) {
        if (const R* known = dynamic_cast<const R*>(record)) show(element, *known);
    };
}
void SetText(const StoreElement& element, const std::string& text) { element.Owner().Get<Label>()->_text = text; }
std::string FormatWholeNumber(double number) { return Format(DeviceCulture(), "{0:N0}", number); }

template<class R> ShowFunction Text(std::string R::*field) {
    return OnlyFor<R>([field](StoreElement& element, const R& record) { SetText(element, record.*field); });
}
template<class R> ShowFunction Amount(double R::*field) {
    return OnlyFor<R>(
        [field](StoreElement& element, const R& record) { SetText(element, FormatWholeNumber(record.*field)); });
}
template<class R> ShowFunction PictureAt(std::string R::*field) {
    return OnlyFor<R>([field](StoreElement& element, const R& record) { element.ShowPicture(record.*field); });
}
// The following functions hide the element if there is nothing to show.
template<class R> ShowFunction VisibleIf(bool (*isSeen)(const R&)) {
    return OnlyFor<R>([isSeen](StoreElement& element, const R& record) { element.Owner().SetActive(isSeen(record)); });
}
template<class R> ShowFunction HiddenIfEmpty(std::string R::*field, ShowFunction show) {
    return OnlyFor<R>([field, show](StoreElement& element, const R& record) {
        element.Owner().SetActive(!(record.*field).empty());
        if (!(record.*field).empty()) show(element, &record);
    });
}
template<class R> ShowFunction OptionalText(std::string R::*field) { return HiddenIfEmpty(field, Text(field)); }

} // namespace

struct StoreElement::Kind {
    std::string_view name;
    ShowFunction show;
};

const StoreElement::Kind& StoreElement::FindKind(std::string_view name) {
    static const Kind sKinds[] = {
        {"AwardTitleElement", Text(&Award::Title)},
        {"AwardSubTitleElement", Text(&Award::SubTitle)},
        {"AwardSubTitle2Element", Text(&Award::SubTitle2)},
        {"AwardDescriptionElement", Text(&AwardDetail::Description)},
        {"AwardImageElement", PictureAt(&Award::ImageURL)},
        {"AwardPriceElement", Amount(&Award::Price)},
        {"AwardSnipeElement", OptionalText(&Award::SnipeText)},
        {"AwardFeaturedElement", VisibleIf<Award>([](const Award& award) { return award.Featured; })},
        {"AwardSoldOutElement", VisibleIf<Award>([](const Award& award) { return award.Quantity == 0; })},
        {"AwardPanelElement", VisibleIf<Award>([](const Award& award) {
             const auto* detail = dynamic_cast<const AwardDetail*>(&award);
             return detail && !detail->Links.empty();
         })},
        {"AwardRedemptionCodeElement", OptionalText(&AwardOwned::ConfirmationCode)},
        {"AwardLinkTitle", Text(&AwardLink::Title)},
        {"AwardLinkLabel", Text(&AwardLink::Label)},
        {"AwardPopoutTitle", Text(&AwardPopout::Title)},

        {"LaneHeaderTitleElement", Text(&LaneMetadata::Title)},
        {"LaneHeaderSubTitleElement", OptionalText(&LaneMetadata::SubTitle)},
        {"LaneHeaderDescriptionElement", OptionalText(&LaneMetadata::Description)},
        {"LaneHeaderImageElement", HiddenIfEmpty(&LaneMetadata::HeroImageURL, PictureAt(&LaneMetadata::HeroImageURL))},
        {"LaneTitleElement", Text(&LaneMetadata::Title)},
        {"LaneDescriptionElement", OptionalText(&LaneMetadata::Description)},
        {"LaneImageElement", HiddenIfEmpty(&LaneMetadata::ImageURL, PictureAt(&LaneMetadata::ImageURL))},

        {"SectionTitleElement", Text(&Section::Title)},
        {"SectionSubTitleElement", Text(&Section::SubTitle)},
        {"SectionImageElement", PictureAt(&Section::CellImageURL)},
        {"SectionLogoImageElement", HiddenIfEmpty(&Section::LogoImageURL, PictureAt(&Section::LogoImageURL))},

        {"LoyaltyAmountElement", Amount(&LoyaltyResponse::Loyalty)},

        {"UserLabelFirstNameElement", Text(&AwardsAccountInfo::FirstName)},
        {"UserLabelLastNameElement", Text(&AwardsAccountInfo::LastName)},
        {"UserLabelEmailElement", Text(&AwardsAccountInfo::Email)},
        {"UserLabelPhoneElement", Text(&AwardsAccountInfo::Phone)},
        {"UserLabelAddressElement", Text(&AwardsAccountInfo::Address)},
        {"UserLabelAddress2Element", Text(&AwardsAccountInfo::Address2)},
        {"UserLabelCityElement", Text(&AwardsAccountInfo::City)},
        {"UserLabelStateElement", Text(&AwardsAccountInfo::State)},
        {"UserLabelZipElement", Text(&AwardsAccountInfo::Zip)},
        {"UserLabelCountryElement", Text(&AwardsAccountInfo::Country)},
        {"UserLabelSupportCodeElement", Text(&AwardsAccountInfo::SupportCode)},
    };
    for (const Kind& kind : sKinds)
        if (kind.name == name) return kind;
    throw KeyNotFoundException("The loyalty store has no element " + std::string(name) + ".");
}

void StoreElement::Created() { FindKind(_shows); } // throws immediately if the name is misspelled

void StoreElement::Bind(const Object* record) { FindKind(_shows).show(*this, record); }

void StoreElement::ShowPicture(const std::string& url) {
    StopRoutine(_loading);
    std::string& picture = Owner().Get<Image>()->_picture;
    if (!_templatePicture) _templatePicture = picture;
    picture = *_templatePicture;
    _loading = StartRoutine(LoadPicture(url));
}

Routine StoreElement::LoadPicture(std::string url) {
    const auto* store = Owner().GetAbove<AwardsStoreViewManager>();
    if (!store) co_return;
    if (const Ref<Picture> picture = co_await store->Pictures->Load(url)) Owner().Get<Image>()->SetPicture(picture);
}

void BindElements(SceneObject& root, const Object* record) {
    for (StoreElement* element : root.GetAllBelow<StoreElement>()) element->Bind(record);
}

} // namespace Orvenna
