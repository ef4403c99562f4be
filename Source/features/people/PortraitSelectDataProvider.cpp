#include "features/people/PortraitSelectDataProvider.h"

#include "content/ProtoCollection.h"
#include "features/ModelParam.h"
#include "features/lobby/LobbyServices.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/quests/QuestCommands.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/sorting/SortOrders.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using enum ePortraitOptionType;
namespace IDs = HardCodedProtoIDs;

QZ_SCREEN_DATA(PortraitSelectModel, NamedModelCollection, CurrentSelected, Options, IsAlphabeticallySorted,
               HasUnseenOptions)
void PortraitSelectDataProvider::Describe(DescriptionOf<PortraitSelectDataProvider>& type) {
    using Self = PortraitSelectDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ShowPortraitSelect, ShowBadgeSelect, ShowFrameSelect, PortraitSelection, BadgeSelection,
            FrameSelection, ShowBadge, PortraitOptionDetails, ShowDetails)
    type.Injects(&Self::_socialNetwork, &Self::_accounts);
}

// A page.

void PortraitSelectModel::Show(const std::vector<Ref<ProtoPortraitOption>>& offered, int32_t chosen,
                               bool isLoginOffered) {
    LastSelected = {};
    Options->Clear();
    for (const Ref<ProtoPortraitOption>& proto : offered) {
        const auto option = New<PortraitOptionModel>();
        option->Set(proto, *_services.Player, isLoginOffered && proto->ProtoID() == IDs::DefaultPortraitKey);
        if (!LastSelected || proto->ProtoID() == chosen) LastSelected = option;
        Options->Add(option);
    }
    if (LastSelected) {
        LastSelected->IsSelected->Set(true);
        CurrentSelected->Set(LastSelected->Proto, *_services.Player, false);
    }
    Sort(IsAlphabeticallySorted->Value());
    UpdatePips();
}

void PortraitSelectModel::Sort(bool isAlphabetical) {
    IsAlphabeticallySorted->Set(isAlphabetical);
    std::vector<Option> options;
    for (const Ref<ModelBase>& each : *Options) options.push_back(each.Cast<PortraitOptionModel>());
    SortAndFilterHelper<PortraitOptionModel> helper(options, [this](FilterSortEventType stage, const auto& sorted) {
        if (stage != FilterSortEventType::Complete) return;
        Options->ClearWithoutDisposing();
        Options->AddRange({sorted.begin(), sorted.end()});
    });
    if (isAlphabetical)
        helper.SetFilterSortProvider<AlphabeticalPortraitOptionSortAndFilterProvider<PortraitOptionModel>>();
    else
        helper.SetFilterSortProvider<OrderAcquiredPortraitItemSortAndFilterProvider<PortraitOptionModel>>();
    helper.RefreshFilterAndSort();
}

void PortraitSelectModel::SelectOption(const Option& option) {
    HideSelection();
    option->IsSelected->Set(true);
    LastSelected = option;
    CurrentSelected->Set(option->Proto, *_services.Player, false);
}

void PortraitSelectModel::HideSelection() {
    if (LastSelected) LastSelected->IsSelected->Set(false);
}

void PortraitSelectModel::UpdatePips() {
    const Sim::Meta::PortraitItemInventory& owned = *_services.Player->PortraitItems();
    for (const Ref<ModelBase>& each : *Options) {
        const auto option = each.Cast<PortraitOptionModel>();
        option->HasSeen->Set(owned.HasSeen(option->Proto->ProtoID()));
        option->CanClaim->Set(ClaimFulfillmentQuestCmd(option->Proto->AwardingQuest).CanClaim(_services.Player));
    }
    HasUnseenOptions->Set(owned.UnseenPortraitItems(Type) > 0);
}

// The dialog.

void PortraitSelectDataProvider::Initialize(const Ref<IIntent>& intent) {
    const Sim::Meta::PlayerPortrait& own = Services().Player->Player()->Portrait();
    ShowBadge->Set(own.BadgeSet);
    PortraitOptionDetails = New<PortraitItemDetailsModel>(_container.Lock()->TryResolve<IDeepLinks>());
    PortraitSelection = New<PortraitSelectModel>(Services(), Portrait);
    BadgeSelection = New<PortraitSelectModel>(Services(), Badge);
    FrameSelection = New<PortraitSelectModel>(Services(), Frame);
    FillPage(PortraitSelection, own.PortraitKey);
    FillPage(BadgeSelection, own.BadgeKey);
    FillPage(FrameSelection, own.FrameKey);
    const auto opened = intent.As<PortraitSelectIntent>();
    const ePortraitOptionType first = opened ? opened->StartingPage : Portrait;
    ShowPage(first == Badge ? BadgeSelection : first == Frame ? FrameSelection : PortraitSelection);
}

void PortraitSelectDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = PortraitSelectDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    const auto onPage = [&](const char* action, auto act) {
        _actions.On(actions, action, this, [act](Self& self, const Value& param) {
            if (const auto page = ModelParam<PortraitSelectModel>(param)) act(self, page);
        });
    };
    onPage("show_selection", [](Self& self, const Page& page) { self.ShowPage(page); });
    onPage("select_none", [](Self& self, const Page& page) { self.SelectNone(page); });
    onPage("sort_alphabetically", [](Self&, const Page& page) { page->Sort(true); });
    onPage("sort_by_order_acquired", [](Self&, const Page& page) { page->Sort(false); });
    _actions.On(actions, "Select", this, &Self::Select);
    _actions.On(actions, "Submit", this, &Self::Submit);
    _actions.On(actions, "hide_details", this, [](Self& self) { self.ShowDetails->Set(false); });
    _actions.On(actions, "claim_badge", this, [](Self& self) { ForgetTask(self.ClaimBadge()); });
    _actions.On(actions, "logged_in_successfully", this, &Self::OnLoggedIn);
    _actions.On(actions, "failed_to_login", this, [](Self& self) { self.LoggingInToSelect = false; });
}

void PortraitSelectDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

bool PortraitSelectDataProvider::CanLogIn() const {
    return _socialNetwork->IsAvailable() && !_socialNetwork->IsLoggedIn() &&
           _accounts->GetCurrentAuthProvider() != "apple";
}

void PortraitSelectDataProvider::FillPage(const Page& page, int32_t chosen) {
    const auto all = Services().Content<ProtoCollection<ProtoPortraitOption>>(IDs::PortraitOptions);
    std::vector<Ref<ProtoPortraitOption>> offered;
    for (const Ref<ProtoPortraitOption>& option : *all)
        if (option->OptionType == page->Type && (page->Type != Badge || option->IsValid(Services().Player)))
            offered.push_back(option);
    page->Show(offered, chosen, CanLogIn());
    if (page->Type == Badge && !ShowBadge->Value()) page->HideSelection();
}

// Sorts the options again, so that options that are no longer new move to their regular position. Keeps the selection.
void PortraitSelectDataProvider::ShowPage(const Page& page) {
    page->Sort(page->IsAlphabeticallySorted->Value());
    ShowPortraitSelect->Set(page->Type == Portrait);
    ShowBadgeSelect->Set(page->Type == Badge);
    ShowFrameSelect->Set(page->Type == Frame);
    ForgetTask(MarkUnlocksAsSeen(page));
}

// Marks all new options on the page as seen.
Task<> PortraitSelectDataProvider::MarkUnlocksAsSeen(Page page) {
    const Ref<UIActionRegistry> actions = Services().Actions;
    const auto markAsSeen = New<SeenAllPortraitOptionsUnlockCmd>(page->Type);
    const Task<bool> seen = Services().Commands->CheckAndDispatchAsync(markAsSeen);
    co_await seen.End();
    page->UpdatePips();
    actions->TryTriggerAction("update_pips");
}

void PortraitSelectDataProvider::Select(const Value& param) {
    const auto option = ModelParam<PortraitOptionModel>(param);
    const auto page = ModelParam<PortraitSelectModel>(param, 1);
    if (!option || !page) return;
    if (option->Owned->Value()) {
        page->SelectOption(option);
        if (page->Type == Badge) ShowBadge->Set(true);
    } else {
        ShowDetails->Set(true);
    }
    PortraitOptionDetails->Set(*option, Services().Player, option->Owned->Value());
    if (option->Proto->ProtoID() != IDs::DefaultPortraitKey || !CanLogIn()) return;
    LoggingInToSelect = true;
    Services().Actions->TryTriggerAction("login_to_facebook");
}

Task<> PortraitSelectDataProvider::ClaimBadge() {
    if (!PortraitOptionDetails->CanClaim->Value()) co_return;
    PortraitOptionDetails->CanClaim->Set(false);
    const auto claim = New<ClaimFulfillmentQuestCmd>(PortraitOptionDetails->AwardingQuest);
    const auto loot = co_await DispatchForLoot(Services(), claim);
    ShowDetails->Set(false);
    FillPage(BadgeSelection, BadgeSelection->ProtoID());
    // The rewards are shown on a layer of their own. On this dialog's layer, they would replace the dialog.
    ShowRewards(Services(), loot, UILayerId::CelebrationLayer);
}

void PortraitSelectDataProvider::SelectNone(const Page& page) {
    if (page->Type == Portrait) return;
    page->HideSelection();
    if (page->Type == Badge) ShowBadge->Set(false);
}

void PortraitSelectDataProvider::Submit() {
    const auto choose = New<SetPlayerPortraitCmd>();
    choose->PortraitProtoID = PortraitSelection->ProtoID();
    choose->BadgeProtoID = BadgeSelection->ProtoID();
    choose->FrameProtoID = FrameSelection->ProtoID();
    choose->HasBadgeSet = ShowBadge->Value();
    ForgetTask(DeferredClient::Then(
        Services().Commands->CheckAndDispatchAsync(choose),
        [actions = Services().Actions](const Task<bool>&) { actions->TryTriggerAction("close_portrait_select"); }));
}

// Refreshes the portraits, because the default portrait now shows the player's picture from the social network.
void PortraitSelectDataProvider::OnLoggedIn() {
    if (!LoggingInToSelect || !_socialNetwork->IsLoggedIn()) return;
    LoggingInToSelect = false;
    FillPage(PortraitSelection, PortraitSelection->ProtoID());
}

} // namespace Brackwen::Client
