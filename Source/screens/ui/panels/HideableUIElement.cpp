#include "screens/ui/panels/HideableUIElement.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/layers/UILayerManager.h"

namespace Brackwen::Client {

using enum TransitionState;

void HideableUIElement::Describe(DescriptionOf<HideableUIElement>& type) {
    type.Base<Component>();
    type.Field("ShowSoundEvent", &HideableUIElement::ShowSoundEvent);
    type.Field("HideSoundEvent", &HideableUIElement::HideSoundEvent);
    type.InjectsIfThere(&HideableUIElement::_dataProvidingService, &HideableUIElement::_layerManager,
                        &HideableUIElement::_audio);
}

TransitionState HideableUIElement::State() const {
    const TransitionManager* transitions = Transitions();
    return transitions ? transitions->CurrentTransitionState() : lifecycle_hidden;
}

void HideableUIElement::Show() {
    if (!Transitions())
        QzLogger::LogError("HideableUIElement", "{0} can't be shown: it has no TransitionManager.", Owner().Name);
    else if (!_isRevealWaiting && (State() == lifecycle_hidden || State() == lifecycle_closing)) {
        PreAnimateIn();
        OnShow.Raise(*this);
        Transitions()->Initialize();
        _isRevealWaiting = true;
        if (IsActive()) _reveal = StartRoutine(RevealAtFrameEnd(*this));
    }
    if (!ManuallyAddBackHandler()) AddBackHandler();
}

// Hiding the layer stops the reveal routine, so it is restarted here.
void HideableUIElement::Enabled() {
    if (_isRevealWaiting) _reveal = StartRoutine(RevealAtFrameEnd(*this));
}

Routine HideableUIElement::RevealAtFrameEnd(HideableUIElement& element) {
    co_await EndOfFrame();
    element._isRevealWaiting = false;
    element.AnimateIn();
    element.PlaySound(element.ShowSoundEvent);
}

void HideableUIElement::CancelReveal() {
    if (std::exchange(_isRevealWaiting, false)) StopRoutine(_reveal);
}

void HideableUIElement::Hide() {
    const Ref<HideableUIElement> keepAlive = RefTo(this);
    if (_isRevealWaiting) {
        CancelReveal();
        PreAnimateOut();
        OnHide.Raise(*this);
        OnHideComplete();
    } else if (Transitions() && Transitions()->DesiredTransitionState() == revealed) { // shown or opening
        PreAnimateOut();
        OnHide.Raise(*this);
        AnimateOut();
        PlaySound(HideSoundEvent);
    }
    if (!ManuallyAddBackHandler()) RemoveBackHandler();
}

void HideableUIElement::PreAnimateIn() {
    if (!Owner().IsActiveSelf()) Owner().SetActive(true);
}

void HideableUIElement::AnimateIn() {
    Transitions()->Reveal([self = Handle<HideableUIElement>(this)] {
        if (self) self->OnShowComplete();
    });
}

void HideableUIElement::AnimateOut() {
    Transitions()->StackHide([self = Handle<HideableUIElement>(this)] {
        if (self) self->OnHideComplete();
    });
}

// Destroys the object, unless it has been deactivated for reuse.
void HideableUIElement::OnHideComplete() {
    ReleaseAll();
    if (Owner().IsActiveSelf()) GetWorld().Destroy(Owner());
}

bool HideableUIElement::ShouldPlaySound() const { return _layerManager && !_layerManager->LoadingScreenIsActive(); }

void HideableUIElement::PlaySound(const std::string& event) const {
    if (_audio && ShouldPlaySound()) _audio->PostEvent(event);
}

// Each element needs its own key: if two elements of the same class are open, closing one mustn't remove the other's
// handler.
void HideableUIElement::AddBackHandler() {
    const auto handler = RefTo(this).As<IBackHandler>();
    if (!handler || !_dataProvidingService) return;
    const auto& active = _dataProvidingService->GetActiveBackHandlers();
    for (int number = 1; _backHandlerKey.empty(); ++number) {
        const std::string key = Owner().Name + " (" + GetType().FullName() + ") " + std::to_string(number);
        if (!active.Find(key)) _backHandlerKey = key;
    }
    _dataProvidingService->AddActiveBackHandler(_backHandlerKey, handler);
}

void HideableUIElement::RemoveBackHandler() {
    if (const std::string key = std::exchange(_backHandlerKey, {}); !key.empty())
        _dataProvidingService->RemoveActiveBackHandler(key);
}

} // namespace Brackwen::Client
