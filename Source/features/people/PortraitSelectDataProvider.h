#pragma once
// Where the player chooses how others see him: a portrait, a badge that he wears on it, and a frame around it.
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
//     claim_badge                            the shown one is his, if its quest is done
//     Submit                                 all three count, and the dialog closes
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

    // Anew, with this one chosen; with the first, if it isn't offered.
    void Show(const std::vector<Ref<ProtoPortraitOption>>& offered, int32_t chosen, bool isLoginOffered);
    void Sort(bool isAlphabetical);
    void Pick(const Option& option); // one that he owns
    void Unmark();                   // what was picked stays so, but nothing says it
    void UpdatePips();
    int32_t ProtoID() const { return LastSelected ? LastSelected->Proto->ProtoID() : 0; }

    const ePortraitOptionType Type;
    Option LastSelected;                      // that counts when he submits; empty if there are none at all
    Own<PortraitOptionModel> CurrentSelected; // the same, for the picture of all three
    Own<ArrayModel> Options;                  // of PortraitOptionModels
    Own<BoolModel> IsAlphabeticallySorted{true};
    Own<BoolModel> HasUnseenOptions;

private:
    const MetaServices _services;
};

class PortraitSelectDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<PortraitSelectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PortraitSelectIntent, or none
    void OnAdd() override;
    void OnRemove() override;

    void ShowPage(const Ref<PortraitSelectModel>& page);

    Own<BoolModel> ShowPortraitSelect, ShowBadgeSelect, ShowFrameSelect; // the page that is seen
    Ref<PortraitSelectModel> PortraitSelection, BadgeSelection, FrameSelection;
    Own<BoolModel> ShowBadge; // he wears one
    Ref<PortraitItemDetailsModel> PortraitOptionDetails;
    Own<BoolModel> ShowDetails;

    bool LoggingInToSelect = false; // to have his picture of the social network

private:
    using Page = Ref<PortraitSelectModel>;

    bool CanLogIn() const; // and hasn't yet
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
