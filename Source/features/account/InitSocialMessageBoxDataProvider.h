#pragma once
// Where the player chooses the name by which others know him.
//
//     AskForName(panels);                                        // above everything else
//     AskForName(panels, {.NameExpired = true});                 // he has to: the box stays until he has one
//
// The input field sends its text to "initSocialData.playerName", the button triggers "submit_player_name".
// "close_init_social" closes the box, and "publish_social_player_sample" tells that he has a new name.
#include "engine/ui/InputField.h"
#include "features/ActionDialog.h"
#include "features/MetaDataProvider.h"
#include "features/account/NameRules.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class InitSocialModel final : public NamedModelCollection {
public:
    InitSocialModel(const MetaServices& services, Container& container, const InitSocialIntent& intent);
    static void Describe(DescriptionOf<InitSocialModel>& type);
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> _titleString, _descriptionString, _messageString;
    Own<BoolModel> _nameMeetsMinRequirements; // the name that he has written is neither too short nor too long
    Own<BoolModel> _authenticationOnly;       // he is to sign in, and not to choose a name
    Own<BoolModel> NameExpired;
    Own<InputModel> playerName;

private:
    void OnNameChanged(const std::string& name);
    void OnSubmit();
    Task<> Submit(std::string name);
    void ShowFault(int32_t message) const;

    const WeakRef<Container> _container;
    const MetaServices _services;
    const NameRules _rules;
    std::string _playerRequestedName;
    bool _waitingOnSimCommand = false;
    ActionSubscriber _actions;
};

class InitSocialMessageBoxDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"InitSocialMessageBox", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<InitSocialMessageBoxDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an InitSocialIntent, or none

    Ref<InitSocialModel> initSocialData;
};

// The box itself: its field takes no more than a name may have.
class InitSocialMessageBoxPanel final : public ActionDialog {
public:
    static void Describe(DescriptionOf<InitSocialMessageBoxPanel>& type);
    Handle<Engine::InputField> _inputField;

    void Show() override;

private:
    Ref<IProtoResolver> _protoResolver;
};

struct NameRequest {
    bool IsAuthenticationOnly = false, NameExpired = false;
};
void AskForName(BrackwenStackPanelManager& panels, NameRequest request = {});

} // namespace Brackwen::Client
