#pragma once
// A dialog. Each layer shows one dialog at a time (BrackwenStackPanelManager.h). The template needs a
// TransitionManager. If it has a CanvasGroup, it also needs a transition that fades it in.
//
//     class RoomUnlockDialog final : public BrackwenStackedPanel {
//     public:
//         static void Describe(DescriptionOf<RoomUnlockDialog>& type);
//         bool Initialize() override;                           // runs before each show; call the base class, too
//         void OnPlay() { CloseWithDefaultAction(); }
//     };
//
// The code that opens a dialog can set a CloseAction, and a DefaultAction for the dialog's main button.
#include "screens/binding/SmartBinder.h"
#include "screens/ui/panels/PanelBase.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class IUITelemetry;

class BrackwenStackedPanel : public PanelBase, public IDataOwner {
public:
    static void Describe(DescriptionOf<BrackwenStackedPanel>& type);

    std::function<void()> DefaultAction, CloseAction;
    EventList<BrackwenStackedPanel&> StackedPanelClosed; // raised when the dialog closes, not when it is interrupted
    std::vector<Ref<BrackwenDataProviderBase>> DataProviders;                // created for this panel
    bool AreActionsComplete() const noexcept { return _areActionsComplete; } // true once the dialog is closing for good

    virtual int32_t PoolSize() const { return 1; } // number of copies created in advance
    virtual bool Initialize();
    virtual void CleanUp();

    void CloseWithDefaultAction();        // runs DefaultAction, then CloseAction
    virtual void CloseWithoutAction();    // runs only CloseAction
    virtual void CloseWithoutAnyAction(); // runs neither action
    void CloseQuickly();                  // runs CloseAction and skips the animation
    void TriggerPanelClosed() { StackedPanelClosed.Raise(*this); }

    Ref<ModelBase> FindOwnModel(DataKeyPath key, const Type& wanted) override;
    template<class T> Ref<T> GetDataProvider() const { // null if the dialog has no provider of this class
        for (const auto& provider : DataProviders)
            if (const Ref<T> found = provider.template As<T>()) return found;
        return nullptr;
    }

    void Destroyed() override;

protected:
    void OnShowComplete() override;
    void AnimateOut() override;
    void OnHideComplete() override;

private:
    void BeginClosing(const char* telemetryAction, bool closesTapTips);

    bool _areActionsComplete = false;
    Ref<BrackwenStackPanelManager> _stackPanelManager;
    Ref<IUITelemetry> _telemetryHelper;
};

} // namespace Brackwen::Client
