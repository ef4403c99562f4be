#include "features/account/InitSocialMessageBoxDataProvider.h"

#include "core/config/Json.h"
#include "features/settings/SettingsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/player/PlayerCommands.h"
#include "game/player/ProtoPlayer.h"
#include "runtime/text/Strings.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/frame/TaskExtensions.h"
#include "session/MetaSessionProvider.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;

QZ_SCREEN_DATA(InitSocialModel, NamedModelCollection, _titleString, _descriptionString, _messageString,
               _nameMeetsMinRequirements, _authenticationOnly, NameExpired, playerName)

// Returns the player's region according to the server, or an empty string if there is no session.
static std::string RegionOf(Container& container) {
    const auto session =
        container.Has<MetaSessionProvider>() ? container.Resolve<MetaSessionProvider>()->Session() : nullptr;
    return session ? Json::GetValue<std::string>(session->Configuration().EnvConfigJson, "region") : "";
}

static NameRules RulesOf(const MetaServices& services, Container& container) {
    const auto player = services.Content<ProtoPlayer>(HardCodedProtoIDs::Player);
    return {container.Resolve<IAssetLoader>()->Load<DataAsset>("QzFilter/config.json"),
            RegionOf(container),
            {player->MinNameLength, player->MaxNameLength}};
}

InitSocialModel::InitSocialModel(const MetaServices& services, Container& container,
                                 const Ref<InitSocialIntent>& intent)
    : _authenticationOnly(intent->IsAuthenticationOnly), NameExpired(intent->NameExpired), playerName(intent->Name),
      _container(RefTo(&container)), _services(services), _rules(RulesOf(services, container)), _intent(intent) {
    const auto player = services.Content<ProtoPlayer>(HardCodedProtoIDs::Player);
    _titleString->Set(
        services.Text(intent->IsAuthenticationOnly ? Strings::AuthenticationTitle : Strings::SetNameTitle));
    _descriptionString->Set(services.Text(Strings::SetNameDescription, player->MinNameLength, player->MaxNameLength));
    _messageString->Set(services.Text(Strings::SetNameMessage));
    playerName->OnValueChanged.Add(WeakDelegate(this, &InitSocialModel::OnNameChanged));
    playerName->OnValueSubmit.Add(WeakDelegate(this, &InitSocialModel::OnNameChanged));
    _nameMeetsMinRequirements->Set(_rules.HasRightLength(intent->Name));
}

void InitSocialModel::OnAdd() {
    NamedModelCollection::OnAdd();
    _actions.On(_services.Actions, "submit_player_name", this, &InitSocialModel::OnSubmit);
}

void InitSocialModel::OnRemove() {
    _actions.UnsubscribeAll();
    if (_authenticationOnly->Value()) _services.Actions->TryTriggerAction("close_authentication_panel");
    NamedModelCollection::OnRemove();
}

// Removes the space that phones add after a suggested word, because a name can't end with one.
void InitSocialModel::OnNameChanged(const std::string& name) {
    _intent->Name = Trim(name);
    _nameMeetsMinRequirements->Set(_rules.HasRightLength(_intent->Name));
}

void InitSocialModel::OnSubmit() {
    if (_waitingOnSimCommand) return;
    if (const std::string fault = _rules.FaultOf(_intent->Name); !fault.empty())
        return ShowFault(*NameRules::MessageFor(fault));
    DeferredClient::ForgetTask(Submit(_intent->Name));
}

Task<> InitSocialModel::Submit(std::string name) {
    const auto command = New<SetPlayerNameCmd>();
    command->Name = name;
    _waitingOnSimCommand = true;
    const Task<bool> dispatched = _services.Commands->CheckAndDispatchAsync(command, _services.Messages());
    co_await dispatched.End();
    _waitingOnSimCommand = false;
    if (dispatched.HasFailed()) {
        const auto message = NameRules::MessageFor(MessageOf(dispatched.Failure()));
        if (message) co_return ShowFault(*message);
        _container.Lock()->Resolve<ExceptionManager>()->HandleException(
            dispatched.Failure(), ExceptionPresentation::ForceReset, {.ContextHint = "SetPlayerNameCmd"});
    } else if (dispatched.Result()) {
        // If the command took long, a notice has temporarily replaced the dialog. The dialog can only be closed once it
        // is back.
        const auto& [dialog, layer] = InitSocialMessageBoxDataProvider::cDialog;
        const BrackwenStackPanelManager& panels = _services.Panels();
        while (!panels.IsPanelActive(dialog) && panels.HasAnyActivePanelAtLayers({{layer}})) co_await Yield();
        _services.Actions->TryTriggerAction("close_init_social");
        _services.Actions->TryTriggerAction("publish_social_player_sample");
    }
}

void InitSocialModel::ShowFault(int32_t message) const {
    _services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, _services.Text(Strings::SetNameErrorTitle), _services.Text(message), false,
        StackInsertPosition::Active, {{.ButtonText = TextOf(BuiltInLocStrings::OK)}});
}

void InitSocialMessageBoxDataProvider::Describe(DescriptionOf<InitSocialMessageBoxDataProvider>& type) {
    using Self = InitSocialMessageBoxDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("initSocialData", &Self::initSocialData);
}

void InitSocialMessageBoxDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto socialIntent = intent.As<InitSocialIntent>();
    initSocialData =
        New<InitSocialModel>(Services(), *_container.Lock(), socialIntent ? socialIntent : New<InitSocialIntent>());
}

void InitSocialMessageBoxPanel::Describe(DescriptionOf<InitSocialMessageBoxPanel>& type) {
    type.Base<ActionDialog>();
    type.Constructor<>();
    type.Field("_inputField", &InitSocialMessageBoxPanel::_inputField);
    type.Injects(&InitSocialMessageBoxPanel::_protoResolver);
}

void InitSocialMessageBoxPanel::Show() {
    ActionDialog::Show();
    _inputField->_limit = _protoResolver->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player)->MaxNameLength;
}

// The dialog can also offer to sign in, and needs a SettingsDataProvider for that. SettingsDialog already has one, so
// it opens the dialog without this function.
void AskForName(BrackwenStackPanelManager& panels, NameRequest request) {
    const auto intent = New<InitSocialIntent>();
    intent->IsAuthenticationOnly = request.IsAuthenticationOnly;
    intent->NameExpired = request.NameExpired;
    const DialogPlace& dialog = InitSocialMessageBoxDataProvider::cDialog;
    panels.ActivatePanel(dialog.panelId, dialog.layer,
                         {{&TypeOf<InitSocialMessageBoxDataProvider>(), intent},
                          {&TypeOf<SettingsDataProvider>(), New<SettingsIntent>()}});
}

} // namespace Brackwen::Client
