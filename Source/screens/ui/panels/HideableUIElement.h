#pragma once
// Base class of UI elements that open and close with an animation, such as panels, dialogs and scrims. The element
// needs a TransitionManager on its own object. It is destroyed once it is hidden.
//
//     element->Show();      // it begins to appear at the end of the frame, when all its parts exist
//     element->Hide();      // if it is called in the same frame as Show(), the element never appears
//
// An element that implements IBackHandler handles the device's back button while it is shown. Everything that Show()
// acquires (a layer, a scrim, the back button) is released in ReleaseAll(), however the element disappears. Derived
// classes release their own resources there, too.
#include "screens/binding/IDataProvidingService.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

class QzAudioManager;
class UILayerManager;

class HideableUIElement : public Component {
public:
    static void Describe(DescriptionOf<HideableUIElement>& type);

    EventList<HideableUIElement&> OnShow, OnHide; // raised before the animation begins
    std::string ShowSoundEvent = "Play_ui_dialog_open", HideSoundEvent = "Play_ui_dialog_close";

    virtual void Show();
    virtual void Hide();

    TransitionManager* Transitions() const { return Owner().Get<TransitionManager>(); }
    TransitionState State() const;
    bool IsRevealWaiting() const noexcept { return _isRevealWaiting; } // Show() is waiting for the end of the frame

    void Enabled() override;
    void Destroyed() override { ReleaseAll(); }

protected:
    virtual bool ShouldPlaySound() const;
    virtual bool ManuallyAddBackHandler() const { return false; } // true: the class calls AddBackHandler() itself
    void AddBackHandler();
    void RemoveBackHandler();

    virtual void PreAnimateIn();
    virtual void AnimateIn();
    virtual void OnShowComplete() {}
    virtual void PreAnimateOut() {}
    virtual void AnimateOut();
    virtual void OnHideComplete();
    virtual void ReleaseAll() { RemoveBackHandler(); } // releases what Show() has acquired; may run more than once

    void CancelReveal();

    Ref<IDataProvidingService> _dataProvidingService;
    Ref<UILayerManager> _layerManager;
    Ref<QzAudioManager> _audio;

private:
    static Routine RevealAtFrameEnd(HideableUIElement& element);
    void PlaySound(const std::string& event) const;

    bool _isRevealWaiting = false;
    RoutineId _reveal;
    std::string _backHandlerKey; // empty if no back handler is registered
};

} // namespace Brackwen::Client
