#include "features/room/connectivity/ZidorGameConnectivityUtil.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "features/room/connectivity/ZidorGameLostConnectionDialog.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/binding/controls/ButtonControl.h"
#include "screens/ui/root/ZidorRoundEvents.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

// How long a new message box ignores taps, in seconds. It may cover a card that the player is tapping, and leaving the
// round costs the bet.
static constexpr float cUnreadTime = 0.7f;

void ZidorGameConnectivityUtil::Describe(DescriptionOf<ZidorGameConnectivityUtil>& type) {
    type.Base<Object>().Implements<IZidorGameConnectivityDialogs>();
    type.Constructor<>();
    type.Injects(&ZidorGameConnectivityUtil::_panels, &ZidorGameConnectivityUtil::_protoResolver,
                 &ZidorGameConnectivityUtil::_actionRegistry);
    type.InjectsIfThere(&ZidorGameConnectivityUtil::_restart);
}

ZidorGameConnectivityUtil::DialogType
ZidorGameConnectivityUtil::GetDialogTypeFromConfig(ConnectionFailurePhases phase) const {
    const auto misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const auto config = misc->ConnectivityConfig;
    switch (phase) {
    case ConnectionFailurePhases::PreZidor: return config ? config->PreZidorFailDialogType : DialogType::None;
    case ConnectionFailurePhases::StartMatch:
        return config ? config->StartMatchFailDialogType : DialogType::StartFailed_Lobby;
    case ConnectionFailurePhases::DuringGame:
        return config ? config->DuringGameFailDialogType : DialogType::LostConnection_Retry_or_Lobby;
    default: return DialogType::None;
    }
}

Task<ZidorGameConnectivityActionType> ZidorGameConnectivityUtil::PreGameCheckConnectivity() {
    return HasInternetConnection() ? CompletedTask(Action::None) : AskPlayer(ConnectionFailurePhases::PreZidor);
}

Task<ZidorGameConnectivityActionType> ZidorGameConnectivityUtil::DuringGameFail(std::function<void()> retryInPlace) {
    return AskPlayer(ConnectionFailurePhases::DuringGame, std::move(retryInPlace));
}

void ZidorGameConnectivityUtil::RestartAppDueToBadGameState() {
    if (const auto restart = _restart.Lock()) restart->RestartAppDueToBadGameState();
}

Task<ZidorGameConnectivityActionType> ZidorGameConnectivityUtil::AskPlayer(ConnectionFailurePhases phase,
                                                                           std::function<void()> retryInPlace) {
    if (_question) return _question->GetTask();
    ++_questionNumber;
    const Task<Action> answer = _question.emplace().GetTask();
    ShowDialog(GetDialogTypeFromConfig(phase), std::move(retryInPlace));
    return answer;
}

// Ignores answers to earlier questions, because their dialogs may still be closing when the next question is asked.
void ZidorGameConnectivityUtil::Answer(int32_t question, Action action) {
    if (!_question || question != _questionNumber) return;
    const TaskCompletionSource<Action> asked = *std::exchange(_question, std::nullopt);
    asked.TrySetResult(action);
}

void ZidorGameConnectivityUtil::ShowDialog(DialogType type, std::function<void()> retryInPlace) {
    if (type == DialogType::None) {
        QzLogger::LogWarning("ZidorGameConnectivityUtil", "Probably not intentional: {0}", type);
        return Answer(_questionNumber, Action::None);
    }
    if (type != DialogType::LostConnection_Prefab_Retry_or_Lobby) return ShowMessageBox(type);
    const auto intent = New<ConnectivityIntent>();
    intent->RetryInPlace = std::move(retryInPlace);
    intent->Answer = [self = WeakTo(this), question = _questionNumber](Action action) {
        if (const auto util = self.Lock()) util->Answer(question, action);
    };
    using Dialog = ZidorGameLostConnectionDialogDataProvider;
    CloseOnReconnectOrRoundEnd(Dialog::cDialog.layer, _panels.Lock()->Open<Dialog>(intent));
}

// Closes the dialog when the round ends or the connection is restored, even if another dialog covers it. If the player
// hasn't answered by then, the result is Retry.
void ZidorGameConnectivityUtil::CloseOnReconnectOrRoundEnd(UILayerId layer, int32_t panel) {
    const auto close = [layer, panel, question = _questionNumber](ZidorGameConnectivityUtil& self) {
        self._panels.Lock()->DeactivatePanel(layer, panel);
        self.Answer(question, Action::Retry);
    };
    _roundEnd.UnsubscribeAll();
    _roundEnd.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                              [this, close](const ZidorRoundEndEvent&) { close(*this); });
    _connected.UnsubscribeAll();
    _connected.On(_actionRegistry, "zidor_connection_success", this, close);
}

void ZidorGameConnectivityUtil::ShowMessageBox(DialogType type) {
    struct Texts {
        int32_t title, message;
    };
    struct Button {
        const Ref<LocalizedString>& text;
        Action action;
        bool isDefault = false;
    };
    struct Box {
        DialogType type;
        Texts texts;
        std::vector<Button> buttons;
    };
    constexpr Texts cNoConnection{Strings::ZidorNoConnectionTitle, Strings::ZidorNoConnectionMessage};
    constexpr Texts cJoinFailed{Strings::ZidorJoinFailedTitle, Strings::ZidorJoinFailedMessage};
    constexpr Texts cLostConnection{Strings::ZidorLostConnectionTitle, Strings::ZidorLostConnectionMessage};
    const Button leave{BuiltInLocStrings::EXIT, Action::ExitToLobby, true};
    const Box boxes[] = {
        {DialogType::NoConnection_Lobby, cNoConnection, {{BuiltInLocStrings::OK, Action::ExitToLobby, true}}},
        {DialogType::StartFailed_Restart, cJoinFailed, {{BuiltInLocStrings::EXIT, Action::RestartApp, true}}},
        {DialogType::StartFailed_Lobby, cJoinFailed, {{BuiltInLocStrings::OKAY, Action::ExitToLobby, true}}},
        {DialogType::LostConnection_Restart, cLostConnection, {{BuiltInLocStrings::RESET, Action::RestartApp}}},
        {DialogType::LostConnection_Retry_or_Lobby,
         cLostConnection,
         {leave, {BuiltInLocStrings::RETRY, Action::Retry}}},
    };
    const Box* box = std::ranges::find(boxes, type, &Box::type);
    if (box == std::end(boxes)) {
        QzLogger::LogWarning("ZidorGameConnectivityUtil", "Unsupported dialog type: {0}", type);
        return Answer(_questionNumber, Action::None);
    }
    const auto text = [this](int32_t id) {
        return TextOf(_protoResolver->GetByID<InterpolatedLocString>(id)->Evaluate());
    };
    const auto answer = [self = WeakTo(this), question = _questionNumber](Action action) {
        if (const auto util = self.Lock()) util->Answer(question, action);
    };
    BrackwenStackPanelManager::Options options;
    for (const Button& button : box->buttons)
        options.push_back({.ButtonText = TextOf(button.text),
                           .ButtonCallback = [answer, action = button.action] { answer(action); },
                           .IsDefaultAction = button.isDefault,
                           .IsPressedByBack = button.action == Action::Retry});
    const auto panels = _panels.Lock();
    // If the back button closes the message box, the result is Retry.
    const auto onShow = [answer](BrackwenStackedPanel& shown) {
        for (ButtonControl* button : shown.Owner().GetAllBelow<ButtonControl>())
            button->EnableDelayDuration = cUnreadTime;
        shown.StackedPanelClosed.Add([answer](BrackwenStackedPanel&) { answer(Action::Retry); });
    };
    const int32_t opened =
        panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, text(box->texts.title), text(box->texts.message),
                                          false, StackInsertPosition::Active, std::move(options), {}, onShow);
    CloseOnReconnectOrRoundEnd(UILayerId::GlobalPopupLayer, opened);
}

} // namespace Brackwen::Client
