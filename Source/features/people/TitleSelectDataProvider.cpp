#include "features/people/TitleSelectDataProvider.h"

#include "content/ProtoCollection.h"
#include "core/random/LCGRandom.h"
#include "features/ModelParam.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/sorting/SortOrders.h"

namespace Brackwen::Client {

using Sim::Proto::ProtoPlayerTitleOption;
using enum ProtoPlayerTitleOption::ePlayerTitleOptionType;

QZ_SCREEN_DATA(PlayerTitleOptionModelData, NamedModelCollection, Title, IsSelected, IsUnlocked,
               LockedRequirementMessage, DeepLinkURI)
QZ_SCREEN_DATA(PlayerTitleSelectModelData, NamedModelCollection, TitleOptions)
void TitleSelectDataProvider::Describe(DescriptionOf<TitleSelectDataProvider>& type) {
    using Self = TitleSelectDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SelectedPreTitle, SelectedPostTitle, SelectedPreTitleIndex, SelectedPostTitleIndex,
            PreTitleList, PostTitleList, CanSubmit, PreOptionsAbove, PreOptionsBelow, PostOptionsAbove,
            PostOptionsBelow)
}

using Provider = TitleSelectDataProvider;
const Provider::Wheel Provider::cPre{&Provider::SelectedPreTitle,  &Provider::SelectedPreTitleIndex,
                                     &Provider::PreTitleList,      &Provider::PreOptionsAbove,
                                     &Provider::PreOptionsBelow,   "pre_selection_changed",
                                     "pre_list_visibility_changed"};
const Provider::Wheel Provider::cPost{&Provider::SelectedPostTitle,  &Provider::SelectedPostTitleIndex,
                                      &Provider::PostTitleList,      &Provider::PostOptionsAbove,
                                      &Provider::PostOptionsBelow,   "post_selection_changed",
                                      "post_list_visibility_changed"};

static bool IsDefaultTitle(const ProtoPlayerTitleOption& title) {
    return title.ProtoID() == HardCodedProtoIDs::DefaultPreTitleKey ||
           title.ProtoID() == HardCodedProtoIDs::DefaultPostTitleKey;
}

void PlayerTitleOptionModelData::Set(const Option& option, const Ref<MetaSimulation>& player, bool isSelected) {
    Proto = option;
    Title->Set(TextOf(option->Title));
    IsSelected->Set(isSelected);
    IsUnlocked->Set(player->HasTitle(option) || IsDefaultTitle(*option));
    std::string requirement;
    if (!IsUnlocked->Value() && option->UnlockRequirement) {
        const auto report = option->UnlockRequirement->GenerateReport(New<Sim::Meta::MetaSimContext>(player));
        if (!report.VisibleRequirementStatuses.empty())
            requirement = TextOf(report.VisibleRequirementStatuses.front().UserMessage);
    }
    LockedRequirementMessage->Set(requirement);
    DeepLinkURI->Set(IsUnlocked->Value() ? "" : option->DeepLinkURI);
}

void TitleSelectDataProvider::Initialize(const Ref<IIntent>&) {
    const Sim::Meta::Player& player = *Services().Player->Player();
    Fill(cPre, Pre, player.PreTitleRef().Proto());
    Fill(cPost, Post, player.PostTitleRef().Proto());
}

void TitleSelectDataProvider::Fill(const Wheel& wheel, ProtoPlayerTitleOption::ePlayerTitleOptionType type,
                                   const PlayerTitleOptionModelData::Option& own) {
    using Titles = std::vector<Ref<PlayerTitleOptionModelData>>;
    const Ref<MetaSimulation>& player = Services().Player;
    (this->*wheel.selected)->Set(own, player, true);
    Titles titles;
    const auto all = Services().Content<ProtoCollection<ProtoPlayerTitleOption>>(HardCodedProtoIDs::PlayerTitleOptions);
    for (const Ref<ProtoPlayerTitleOption>& option : *all) {
        if (option->TitleType != type) continue;
        titles.push_back(New<PlayerTitleOptionModelData>());
        titles.back()->Set(option, player, TextOf(option->Title) == TextOf(own->Title));
    }
    SortAndFilterHelper<PlayerTitleOptionModelData>(titles,
                                                    [&](FilterSortEventType, const Titles& sorted) { titles = sorted; })
        .SetFilterSortProvider<TitleSortAndFilterProvider<PlayerTitleOptionModelData>>()
        .RefreshFilterAndSort();
    (this->*wheel.list)->TitleOptions->AddRange({titles.begin(), titles.end()});
    const auto chosen = std::ranges::find_if(titles, [](const auto& title) { return title->IsSelected->Value(); });
    if (chosen != titles.end()) (this->*wheel.index)->Set(static_cast<int32_t>(chosen - titles.begin()));
}

void TitleSelectDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = TitleSelectDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    Listen(cPre);
    Listen(cPost);
    _actions.On(actions, "randomize_title", this, &Self::Randomize);
    _actions.On(actions, "submit_player_title", this, &Self::Submit);
    _actions.On(actions, "title_see_unlock_requirements", this, [](Self& self, const Value& param) {
        if (const auto title = ModelParam<PlayerTitleOptionModelData>(param)) self.ShowUnlockRequirement(*title);
    });
}

void TitleSelectDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void TitleSelectDataProvider::Listen(const Wheel& wheel) {
    using Self = TitleSelectDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, wheel.turned, this, [&wheel](Self& self, const IntParam& index) {
        self.Services().Audio->PostEvent("Play_ui_title_scroll");
        self.Choose(wheel, index.Value);
    });
    _actions.On(actions, wheel.scrolled, this, [&wheel](Self& self, const IntParams& visible) {
        if (visible.Values.size() < 2) return;
        (self.*wheel.above)->Set(visible.Values[0] > 0);
        (self.*wheel.below)->Set(visible.Values[1] < (self.*wheel.list)->TitleOptions->Count() - 1);
    });
}

void TitleSelectDataProvider::Choose(const Wheel& wheel, int32_t index) {
    const ArrayModel& options = *(this->*wheel.list)->TitleOptions;
    if (index < 0 || index >= options.Count()) return;
    (this->*wheel.selected)->Set(options.At<PlayerTitleOptionModelData>(index)->Proto, Services().Player, true);
    (this->*wheel.index)->Set(index);
    CanSubmit->Set(SelectedPreTitle->IsUnlocked->Value() && SelectedPostTitle->IsUnlocked->Value());
}

// Picks two random words that the player owns. Owned words come first in each list.
void TitleSelectDataProvider::Randomize() {
    LCGRandom random;
    for (const Wheel* wheel : {&cPre, &cPost}) {
        const ArrayModel& options = *(this->*wheel->list)->TitleOptions;
        const auto owned = std::ranges::count_if(options, [](const Ref<ModelBase>& each) {
            return each.Cast<PlayerTitleOptionModelData>()->IsUnlocked->Value();
        });
        if (owned > 0) Choose(*wheel, random.Range(0, static_cast<int32_t>(owned) - 1));
    }
}

void TitleSelectDataProvider::Submit() {
    if (!CanSubmit->Value())
        return ShowLockedMessage(Translated("One or more of the selected Titles is locked."), false);
    const auto choose = New<SetPlayerTitleCmd>();
    choose->PreTitleRef = SelectedPreTitle->Proto;
    choose->PostTitleRef = SelectedPostTitle->Proto;
    DeferredClient::ForgetTask(DeferredClient::Then(
        Services().Commands->CheckAndDispatchAsync(choose),
        [actions = Services().Actions](const Task<bool>&) { actions->TryTriggerAction("close_title_select"); }));
}

void TitleSelectDataProvider::ShowUnlockRequirement(const PlayerTitleOptionModelData& title) const {
    if (!title.IsUnlocked->Value()) ShowLockedMessage(title.LockedRequirementMessage->Value(), true);
}

void TitleSelectDataProvider::ShowLockedMessage(const std::string& message, bool isDefault) const {
    Services().Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, Translated("Title Locked"), message, true, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = isDefault}});
}

} // namespace Brackwen::Client
