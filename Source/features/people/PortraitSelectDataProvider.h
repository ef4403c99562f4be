#pragma once
// The dialog in which players choose how others see them: a portrait, a badge on it, and a frame around it.
//
//     const auto intent = New<PortraitSelectIntent>();
//     intent->StartingPage = ePortraitOptionType::Badge;
//     panels->ActivatePanel("PortraitSelectDialog", UILayerId::LocalPopupLayer5,
//                           {{&TypeOf<PortraitSelectDataProvider>(), intent}});
//
// Each of the three has a page of options, "PortraitSelection", "BadgeSelection" and "FrameSelection". Buttons trigger
//
//     Select with an option and its page     picks it, or shows how it is earned: "PortraitOptionDetails"
//     select_none with a page                takes the badge off
//     sort_alphabetically, sort_by_order_acquired with a page
//     show_selection with a page             turns to it
//     claim_badge                            gives the player the shown one, if its quest is done
//     Submit                                 saves all three, and closes the dialog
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

// A page: the options of one kind.
class PortraitSelectModel final : public NamedModelCollection {
public:
    using Option = Ref<PortraitOptionModel>;

    PortraitSelectModel(const MetaServices& services, ePortraitOptionType type) : Type(type), _services(services) {}
    static void Describe(DescriptionOf<PortraitSelectModel>& type);

    // Fills the page again, and selects the chosen option, or the first one if that isn't offered.
    void Show(const std::vector<Ref<ProtoPortraitOption>>& offered, int32_t chosen, bool isLoginOffered);
    void Sort(bool isAlphabetical);
    void Pick(const Option& option); // one that the player owns
    void Unmark();                   // keeps the selection, but doesn't show it
    void UpdatePips();
    int32_t ProtoID() const { return LastSelected ? LastSelected->Proto->ProtoID() : 0; }

    const ePortraitOptionType Type;
    Option LastSelected;                      // the option that is saved on "Submit"; null if there are no options
    Own<PortraitOptionModel> CurrentSelected; // a copy, for the preview of portrait, badge and frame together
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

    Own<BoolModel> ShowPortraitSelect, ShowBadgeSelect, ShowFrameSelect; // one of them is true
    Ref<PortraitSelectModel> PortraitSelection, BadgeSelection, FrameSelection;
    Own<BoolModel> ShowBadge; // the player wears a badge
    Ref<PortraitItemDetailsModel> PortraitOptionDetails;
    Own<BoolModel> ShowDetails;

    bool LoggingInToSelect = false; // the player signs in to use the social network's picture as the portrait

private:
    using Page = Ref<PortraitSelectModel>;

    bool CanLogIn() const; // whether the player can sign in, and hasn't yet
    void Fill(const Page& page, int32_t chosen);
    void Select(const Value& param);
    void SelectNone(const Page& page);
    void Submit();
    Task<> ClaimBadge();
    void OnLoggedIn();
    Task<> SeeUnlocks(Page page);

    Ref<FacebookSDKManager> _socialNetwork;
    Ref<IAuthService> _accounts;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
