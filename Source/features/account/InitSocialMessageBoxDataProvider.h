#pragma once
// The dialog in which players choose the name that others see.
//
//     AskForName(panels);                                        // opens above everything else
//     AskForName(panels, {.NameExpired = true});                 // mandatory: stays open until the player has a name
//
// The input field is bound to "initSocialData.playerName", and the button triggers "submit_player_name".
// "close_init_social" closes the dialog. "publish_social_player_sample" is triggered after the name has changed.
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
    InitSocialModel(const MetaServices& services, Container& container, const Ref<InitSocialIntent>& intent);
    static void Describe(DescriptionOf<InitSocialModel>& type);
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> _titleString, _descriptionString, _messageString;
    Own<BoolModel> _nameMeetsMinRequirements; // the entered name is neither too short nor too long
    Own<BoolModel> _authenticationOnly;       // the player is asked to sign in, not to choose a name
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
    const Ref<InitSocialIntent> _intent; // keeps the name while a message box replaces the dialog
    bool _waitingOnSimCommand = false;
    ActionSubscriber _actions;
};

class InitSocialMessageBoxDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"InitSocialMessageBox", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<InitSocialMessageBoxDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an InitSocialIntent or null

    Ref<InitSocialModel> initSocialData;
};

// The dialog itself. Limits the input field to the maximum length of a name.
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
