#pragma once
// Data for the dialog in which players choose the portrait, badge and frame that other players see.
//
//     const auto intent = New<PortraitSelectIntent>();
//     intent->StartingPage = ePortraitOptionType::Badge;
//     panels->ActivatePanel("PortraitSelectDialog", UILayerId::LocalPopupLayer5,
//                           {{&TypeOf<PortraitSelectDataProvider>(), intent}});
//
// Portraits, badges and frames each have a page of options: "PortraitSelection", "BadgeSelection" and "FrameSelection".
// Buttons trigger these actions:
//
//     Select with an option and its page     selects it, or shows how to earn it in "PortraitOptionDetails"
//     select_none with a page                removes the badge
//     sort_alphabetically, sort_by_order_acquired with a page
//     show_selection with a page             switches to the page
//     claim_badge                            claims the badge shown in the details, if its quest is complete
//     Submit                                 saves the portrait, badge and frame, and closes the dialog
#include "features/MetaDataProvider.h"
#include "features/people/PortraitOptions.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"

namespace Brackwen::Client {

using Sim::Meta::ePortraitOptionType;

struct PortraitSelectIntent final : IntentRecord {
    ePortraitOptionType StartingPage = ePortraitOptionType::Portrait;
};

// A page with the options of one type.
class PortraitSelectModel final : public NamedModelCollection {
public:
    using Option = Ref<PortraitOptionModel>;

    PortraitSelectModel(const MetaServices& services, ePortraitOptionType type) : Type(type), _services(services) {}
    static void Describe(DescriptionOf<PortraitSelectModel>& type);

    // Replaces the page's options. Selects the `chosen` option, or the first one if `chosen` isn't offered.
    void Show(const std::vector<Ref<ProtoPortraitOption>>& offered, int32_t chosen, bool isLoginOffered);
    void Sort(bool isAlphabetical);
    void SelectOption(const Option& option); // the player must own the option
    void HideSelection();                    // keeps LastSelected
    void UpdatePips();
    int32_t ProtoID() const { return LastSelected ? LastSelected->Proto->ProtoID() : 0; }

    const ePortraitOptionType Type;
    Option LastSelected;                      // the option saved by "Submit"; null if the page has no options
    Own<PortraitOptionModel> CurrentSelected; // copy of LastSelected, for the preview with portrait, badge and frame
    Own<ArrayModel> Options;                  // PortraitOptionModels
    Own<BoolModel> IsAlphabeticallySorted{true};
    Own<BoolModel> HasUnseenOptions;

private:
    const MetaServices _services;
};

class PortraitSelectDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<PortraitSelectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PortraitSelectIntent, or null
    void OnAdd() override;
    void OnRemove() override;

    void ShowPage(const Ref<PortraitSelectModel>& page);

    Own<BoolModel> ShowPortraitSelect, ShowBadgeSelect, ShowFrameSelect; // exactly one is true
    Ref<PortraitSelectModel> PortraitSelection, BadgeSelection, FrameSelection;
    Own<BoolModel> ShowBadge; // whether the player displays a badge
    Ref<PortraitItemDetailsModel> PortraitOptionDetails;
    Own<BoolModel> ShowDetails;

    bool LoggingInToSelect = false; // the player is logging in to use the social network's picture as the portrait

private:
    using Page = Ref<PortraitSelectModel>;

    bool CanLogIn() const; // whether the player can log in to the social network and hasn't done so yet
    void FillPage(const Page& page, int32_t chosen);
    void Select(const Value& param);
    void SelectNone(const Page& page);
    void Submit();
    Task<> ClaimBadge();
    void OnLoggedIn();
    Task<> MarkUnlocksAsSeen(Page page);

    Ref<FacebookSDKManager> _socialNetwork;
    Ref<IAuthService> _accounts;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
