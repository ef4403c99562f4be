// The predefined dialogs: message boxes and tap tips.
#include "screens/ui/panels/BrackwenStackPanelManager.h"

#include "content/compiler/InterpolatedLocString.h"
#include "engine/frame/World.h"
#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "game/HardCodedStrings.h"
#include "game/resources/Resource.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/messages/GenericMessageBox.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"
#include "screens/ui/messages/SimpleMessageBox.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Transition = GenericMessageBoxOption::Transition;

static constexpr const char* cButtonActions[GenericMessageBoxDataProvider::cMaxOptions] = {
    "GENERIC_MESSAGEBOX_BUTTON_1", "GENERIC_MESSAGEBOX_BUTTON_2", "GENERIC_MESSAGEBOX_BUTTON_3"};
static constexpr std::pair<const char*, Transition> cCloseActions[] = {
    {"close_message_box_without_action", Transition::CloseWithoutAction},
    {"close_message_box_without_any_action", Transition::CloseWithoutAnyAction},
    {"close_message_box_with_default_action", Transition::CloseWithDefaultAction}};

static constexpr float cMinTipTime = 1.5f; // seconds

void BrackwenStackPanelManager::Initialize(SceneObject& uiRoot) {
    _uiRoot = &uiRoot;
    using Self = BrackwenStackPanelManager;
    for (size_t button = 0; button < std::size(cButtonActions); ++button)
        _actions.On(_actionRegistry, cButtonActions[button], this, [button](Self& self) {
            if (GenericMessageBox* box = self.TopmostMessageBox()) box->PressButton(button);
        });
    for (const auto& [action, transition] : cCloseActions)
        _actions.On(_actionRegistry, action, this, [transition = transition](Self& self) {
            if (GenericMessageBox* box = self.TopmostMessageBox()) box->Close(transition);
        });
}

static ptrdiff_t CountTouches(const SceneObject& uiRoot) {
    return std::ranges::count_if(Engine::Screen::Of(uiRoot).Input.Fingers(), &PointerEvent::isDown);
}
static bool IsTouched(const SceneObject& uiRoot) { return CountTouches(uiRoot) > 0; }

// A tip that is no longer held open closes with the next tap, or when the player presses Back. A finger that rests on
// the screen doesn't close it.
void BrackwenStackPanelManager::Update() {
    const ptrdiff_t touches = CountTouches(*_uiRoot);
    const bool hasInput =
        touches > std::exchange(_touches, touches) || Engine::Screen::Of(*_uiRoot).Input.WentDown(Engine::Key::Back);
    if (std::exchange(_closesTapTips, false) || (hasInput && !IsTapTipActive())) CloseTapTip();
}

// Returns the topmost message box that is visible and isn't closing, or null.
GenericMessageBox* BrackwenStackPanelManager::TopmostMessageBox() const {
    GenericMessageBox* topmost = nullptr;
    size_t highest = 0;
    for (BrackwenStackedPanel* panel : DisplayedPanels()) {
        auto* box = dynamic_cast<GenericMessageBox*>(panel);
        if (!box || box->AreActionsComplete() || !box->IsActive()) continue;
        const size_t height = box->ContainingLayer() ? box->ContainingLayer()->Owner().Index() : 0;
        if (topmost && height < highest) continue;
        topmost = box;
        highest = height;
    }
    return topmost;
}

bool BrackwenStackPanelManager::HasTemplate(const std::string& panelId) const {
    return static_cast<bool>(_assetLoader->Load<SceneObject>("/UI/" + panelId));
}

int32_t BrackwenStackPanelManager::ActivateGenericMessageBox(const LayerRef& layer, const std::string& title,
                                                             const std::string& message, bool showCloseButton,
                                                             StackInsertPosition insertionPosition, Options options,
                                                             const std::string& failure,
                                                             std::function<void(BrackwenStackedPanel&)> callback) {
    if (!HasTemplate("GenericMessageBox")) {
        const UILayer* uiLayer = _layerManager->GetUILayer(layer.name);
        SceneObject* parent = uiLayer && uiLayer->Owner().IsActive() ? &uiLayer->Owner() : nullptr;
        const Canvas* canvas =
            !parent && _uiRoot ? _uiRoot->GetWorld()->Root().GetBelow<Canvas>(Among::Active) : nullptr;
        if (canvas) parent = &canvas->Owner();
        if (!parent) throw InvalidOperationException("unable to find a canvas to display message box on");
        ShowSimpleMessageBox(*parent, title, message, showCloseButton, options);
        return cNotOpened;
    }
    const auto intent = New<GenericMessageBoxIntent>();
    intent->Title = title;
    intent->Message = message;
    intent->Options = std::move(options);
    intent->ShowCloseButton = showCloseButton;
    std::vector<TypeAndIntent> providers{{&TypeOf<GenericMessageBoxDataProvider>(), intent}};
    if (!failure.empty()) {
        const auto errorIntent = New<ErrorMessageIntent>();
        errorIntent->ExceptionString = failure;
        providers.push_back({&TypeOf<ErrorMessageBoxDataProvider>(), errorIntent});
    }
    return ActivatePanel(failure.empty() ? "GenericMessageBox" : "ErrorMessageBox", layer, providers, insertionPosition,
                         std::move(callback));
}

int32_t BrackwenStackPanelManager::ActivateATTMessageBox(const std::string& title, const std::string& message,
                                                         const std::string& message2, bool showCloseButton,
                                                         const Options& options) {
    if (!HasTemplate("ATTMessageBox")) {
        const auto defaultOption = std::ranges::find(options, true, &GenericMessageBoxOption::IsDefaultAction);
        if (defaultOption != options.end() && defaultOption->ButtonCallback) defaultOption->ButtonCallback();
        return -1;
    }
    const auto intent = New<GenericMessageBoxIntent>();
    intent->Title = title;
    intent->Message = message;
    intent->Message2 = message2;
    intent->Options = options;
    intent->ShowCloseButton = showCloseButton;
    return ActivatePanel("ATTMessageBox", UILayerId::GlobalPopupLayer,
                         {{&TypeOf<GenericMessageBoxDataProvider>(), intent}});
}

std::string BrackwenStackPanelManager::ContentText(int32_t id) const {
    return TextOf(_protoResolver->GetByID<InterpolatedLocString>(id)->Evaluate());
}

void BrackwenStackPanelManager::ActivateComingSoonMessage() {
    ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, Translated("Coming Soon!"),
                              Translated("This feature is coming soon!"), true);
}

void BrackwenStackPanelManager::ActivateFailedCostMessage(const SpendableAndAmount& failedCost) {
    std::string message;
    if (const auto resource = failedCost.Spendable.As<Resource>()) {
        const auto proto = resource->Proto();
        const auto format = _protoResolver->GetByID<InterpolatedLocString>(Strings::RequireResourcesFormat);
        message = TextOf(format->Evaluate()->Format(proto->SpriteIndex,
                                                    LocalizedString::FormatNumber(failedCost.Amount, true),
                                                    proto->FriendlyName, proto->FriendlyDescription));
    } else {
        message = ContentText(Strings::RequireResources);
    }
    if (_audio) _audio->PostEvent("Play_ui_error");
    ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, ContentText(Strings::RequireResourcesTitle), message, true);
}

// A tip that was opened by a tap closes after a while, because the finger is already lifted and nothing else would
// close it.
void BrackwenStackPanelManager::ActivateTapTip(const std::string& tapTipId, const Ref<IIntent>& tapTipData) {
    ActivateTapTip(tapTipId, {&TypeOf<GenericTapTipDataProvider>(), tapTipData}, "TapTips/GenericTapTip");
    if (!IsTouched(*_uiRoot)) TapTipDeactivated(tapTipId);
}

void BrackwenStackPanelManager::ActivateTapTipAutoHide(const std::string& tapTipId,
                                                       const Ref<GenericTapTipAutoHideIntent>& tip) {
    if (IsTapTipActive()) return;
    ActivateTapTip(tapTipId, {&TypeOf<GenericTapTipAutoHideDataProvider>(), tip}, "TapTips/GenericAutoDisableTapTip");
    CloseTapTipAfter(tip->LifeTime > 0 ? tip->LifeTime : cMinTipTime);
}

// Closes the tip once no finger touches the screen. Nothing else closes it if the element under the finger has
// disappeared, or if a tap opened the tip while another finger was on the screen.
static Routine CloseOnceLifted(WeakRef<BrackwenStackPanelManager> panels, Handle<SceneObject> uiRoot,
                               std::string tapTipId) {
    while (uiRoot && IsTouched(*uiRoot)) co_await NextFrame();
    const auto self = panels.Lock();
    if (uiRoot && self) self->TapTipDeactivated(tapTipId);
}

void BrackwenStackPanelManager::ActivateTapTip(const std::string& tapTipId, const TypeAndIntent& data,
                                               const std::string& templateId) {
    if (tapTipId.empty() || IsTapTipActive()) return;
    CloseTapTip(true);
    _currentTapTipPanelId = ActivatePanel(templateId, UILayerId::TapTipLayer, {data});
    _currentTapTipId = tapTipId;
    _actionRegistry->TriggerAction("show_tap_tip", ShowTapTipParam{tapTipId, _currentTapTipPanelId});
    if (IsTouched(*_uiRoot))
        _uiRoot->GetWorld()->Routines.Start(CloseOnceLifted(WeakTo(this), _uiRoot, tapTipId), WeakTo(this));
}

// The tip stays open for a while, so that players who only tap the element can read it, too.
void BrackwenStackPanelManager::TapTipDeactivated(const std::string& tapTipId) {
    if (_currentTapTipId != tapTipId) return;
    _currentTapTipId.clear();
    CloseTapTipAfter(cMinTipTime);
}

// Slow readers, and players who read a foreign language, need about a second to notice a text, and more time for each
// word.
static float SecondsToRead(const SceneObject& tip) {
    constexpr float cToNotice = 1, cPerWord = 0.35f;
    ptrdiff_t words = 0;
    for (const Label* label : tip.GetAllBelow<Label>(Among::Active))
        if (!label->_text.empty()) words += 1 + std::ranges::count(label->_text, ' ');
    return cToNotice + cPerWord * static_cast<float>(words);
}

// Closes the current tip after `seconds`, or once slow readers have read it, if that takes longer. During that extra
// time, the next tap closes the tip. Does nothing if another tip has replaced it.
void BrackwenStackPanelManager::CloseTapTipAfter(float seconds) {
    const auto close = [](BrackwenStackPanelManager* self, int32_t panel, float wait) -> Routine {
        co_await TimeSpan::FromSeconds(wait);
        if (self->_currentTapTipPanelId != panel) co_return;
        self->_currentTapTipId.clear();
        const BrackwenStackedPanel* tip = self->GetPanel(panel);
        const float toRead = tip ? SecondsToRead(tip->Owner()) : 0;
        if (toRead > wait) co_await TimeSpan::FromSeconds(toRead - wait);
        if (self->_currentTapTipPanelId == panel) self->CloseTapTip();
    };
    _uiRoot->GetWorld()->Routines.Start(close(this, _currentTapTipPanelId, seconds), WeakTo(this));
}

void BrackwenStackPanelManager::CloseTapTip(bool instant) {
    _currentTapTipId.clear();
    if (_currentTapTipPanelId != -1)
        DeactivatePanel(UILayerId::TapTipLayer, std::exchange(_currentTapTipPanelId, -1), instant);
}

} // namespace Brackwen::Client
