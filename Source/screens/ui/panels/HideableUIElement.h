#pragma once
// Something on the screen that opens and closes with an animation: a panel, a dialog, the shade behind it. It needs a
// TransitionManager on its own object, and is destroyed once it is hidden.
//
//     element->Show();      // it begins to appear at the end of the frame, so that all of it is there by then
//     element->Hide();      // also in the frame in which it was shown: then it never appears
//
// An IBackHandler gets the device's back button while it is shown. Everything that Show() takes (a layer, a shade, the
// back button) is released however the element disappears: derived classes release theirs in ReleaseAll().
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
    bool IsRevealWaiting() const noexcept { return _isRevealWaiting; } // for the end of the frame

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
    virtual void ReleaseAll() { RemoveBackHandler(); } // releases what is still taken; may run more than once

    void CancelReveal();

    Ref<IDataProvidingService> _dataProvidingService;
    Ref<UILayerManager> _layerManager;
    Ref<QzAudioManager> _audio;

private:
    static Routine RevealAtFrameEnd(HideableUIElement& element);
    void PlaySound(const std::string& event) const;

    bool _isRevealWaiting = false;
    RoutineId _reveal;
    std::string _backHandlerKey; // empty: it has none
};

} // namespace Brackwen::Client
