#pragma once
// Data for the panel in which players combine two words into their title, such as "Lucky" and "Dauber". Each word is
// picked from a list that scrolls like a wheel.
//
//     panels->ActivatePanel("TitleSelectPanel", UILayerId::LocalPopupLayer6,
//                           {{&TypeOf<TitleSelectDataProvider>(), nullptr}});
//
//     pre_selection_changed, post_selection_changed                 with the index of the selected word
//     pre_list_visibility_changed, post_list_visibility_changed     with the first and last visible index
//     randomize_title                                               picks two random words that the player owns
//     title_see_unlock_requirements                                 with a word: shows how to earn it
//     submit_player_title                                           saves the title and closes, unless a word is locked
#include "features/MetaDataProvider.h"
#include "game/player/ProtoPlayer.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// One of the two words in a title.
class PlayerTitleOptionModelData final : public NamedModelCollection {
public:
    using Option = Ref<Sim::Proto::ProtoPlayerTitleOption>;

    static void Describe(DescriptionOf<PlayerTitleOptionModelData>& type);
    void Set(const Option& option, const Ref<MetaSimulation>& player, bool isSelected);

    Option Proto;
    Own<StringModel> Title;
    Own<BoolModel> IsSelected, IsUnlocked;
    Own<StringModel> LockedRequirementMessage, DeepLinkURI; // how and where to earn the word
};

class PlayerTitleSelectModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PlayerTitleSelectModelData>& type);

    Own<ArrayModel> TitleOptions; // PlayerTitleOptionModelData objects; words that the player owns come first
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
    Own<BoolModel> CanSubmit{true}; // whether the player owns both words
    // Whether the lists can be scrolled further up or down.
    Own<BoolModel> PreOptionsAbove, PreOptionsBelow, PostOptionsAbove, PostOptionsBelow;

private:
    // The models of one wheel, and the actions that it triggers.
    struct Wheel {
        Own<PlayerTitleOptionModelData> TitleSelectDataProvider::*selected;
        Own<IntModel> TitleSelectDataProvider::*index;
        Own<PlayerTitleSelectModelData> TitleSelectDataProvider::*list;
        Own<BoolModel> TitleSelectDataProvider::*above, TitleSelectDataProvider::*below;
        const char *turned, *scrolled;
    };
    static const Wheel cPre, cPost;

    void Fill(const Wheel& wheel, Sim::Proto::ProtoPlayerTitleOption::ePlayerTitleOptionType type,
              const PlayerTitleOptionModelData::Option& own);
    void Listen(const Wheel& wheel);
    void Choose(const Wheel& wheel, int32_t index);
    void Randomize();
    void Submit();
    void ShowUnlockRequirement(const PlayerTitleOptionModelData& title) const;
    void ShowLockedMessage(const std::string& message, bool isDefault) const;

    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
