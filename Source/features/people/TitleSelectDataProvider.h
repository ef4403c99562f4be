#pragma once
// The panel in which players put their title together: "Lucky" before "Dauber". Two lists turn like wheels, and the
// words at which they stop are chosen.
//
//     panels->ActivatePanel("TitleSelectPanel", UILayerId::LocalPopupLayer6,
//                           {{&TypeOf<TitleSelectDataProvider>(), nullptr}});
//
//     pre_selection_changed, post_selection_changed                 with the index in that list
//     pre_list_visibility_changed, post_list_visibility_changed     with the first and the last visible index
//     randomize_title                                               from those that the player owns
//     title_see_unlock_requirements                                 with a title: how it is earned
//     submit_player_title                                           saves it and closes the panel, if it was earned
#include "features/MetaDataProvider.h"
#include "game/player/ProtoPlayer.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// A word of a title.
class PlayerTitleOptionModelData final : public NamedModelCollection {
public:
    using Option = Ref<Sim::Proto::ProtoPlayerTitleOption>;

    static void Describe(DescriptionOf<PlayerTitleOptionModelData>& type);
    void Set(const Option& option, const Ref<MetaSimulation>& player, bool isSelected);

    Option Proto;
    Own<StringModel> Title;
    Own<BoolModel> IsSelected, IsUnlocked;
    Own<StringModel> LockedRequirementMessage, DeepLinkURI; // how it is earned, and where
};

class PlayerTitleSelectModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PlayerTitleSelectModelData>& type);

    Own<ArrayModel> TitleOptions; // PlayerTitleOptionModelDatas: those that the player owns come first
};

class TitleSelectDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<TitleSelectDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<PlayerTitleOptionModelData> SelectedPreTitle, SelectedPostTitle;
    Own<IntModel> SelectedPreTitleIndex, SelectedPostTitleIndex;
    Own<PlayerTitleSelectModelData> PreTitleList, PostTitleList;
    Own<BoolModel> CanSubmit{true};                                                      // the player owns both words
    Own<BoolModel> PreOptionsAbove, PreOptionsBelow, PostOptionsAbove, PostOptionsBelow; // there is more to scroll to

private:
    // The models of one wheel.
    struct Wheel {
        Own<PlayerTitleOptionModelData> TitleSelectDataProvider::*selected;
        Own<IntModel> TitleSelectDataProvider::*index;
        Own<PlayerTitleSelectModelData> TitleSelectDataProvider::*list;
        Own<BoolModel> TitleSelectDataProvider::*above, TitleSelectDataProvider::*below;
        const char *turned, *scrolled; // the actions that the wheel triggers
    };
    static const Wheel cPre, cPost;

    void Fill(const Wheel& wheel, Sim::Proto::ProtoPlayerTitleOption::ePlayerTitleOptionType type,
              const PlayerTitleOptionModelData::Option& own);
    void Listen(const Wheel& wheel);
    void Choose(const Wheel& wheel, int32_t index);
    void Randomize();
    void Submit();
    void TellHowToUnlock(const PlayerTitleOptionModelData& title) const;
    void Tell(const std::string& message, bool isDefault) const;

    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
