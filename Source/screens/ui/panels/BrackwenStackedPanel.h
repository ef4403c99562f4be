#pragma once
// A dialog. Each layer shows one at a time (BrackwenStackPanelManager.h). The template needs a TransitionManager and,
// if it has a CanvasGroup, a transition that fades it in.
//
//     class RoomUnlockDialog final : public BrackwenStackedPanel {
//     public:
//         static void Describe(DescriptionOf<RoomUnlockDialog>& type);
//         bool Initialize() override;                           // before each show; call the base, too
//         void OnPlay() { CloseWithDefaultAction(); }
//     };
//
// The code that opens it can set a CloseAction, and a DefaultAction for its main button.
#include "screens/binding/SmartBinder.h"
#include "screens/ui/panels/PanelBase.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class IUITelemetry;

class BrackwenStackedPanel : public PanelBase, public IDataOwner {
public:
    static void Describe(DescriptionOf<BrackwenStackedPanel>& type);

    std::function<void()> DefaultAction, CloseAction;
    EventList<BrackwenStackedPanel&> StackedPanelClosed;                     // for good, not only pushed aside
    std::vector<Ref<BrackwenDataProviderBase>> DataProviders;                // created for this panel
    bool AreActionsComplete() const noexcept { return _areActionsComplete; } // it is closing for good, or has closed

    virtual int32_t PoolSize() const { return 1; } // copies that are created in advance
    virtual bool Initialize();
    virtual void CleanUp();

    void CloseWithDefaultAction();        // runs both actions
    virtual void CloseWithoutAction();    // runs the CloseAction
    virtual void CloseWithoutAnyAction(); // runs none
    void CloseQuickly();                  // runs the CloseAction, without animation
    void TriggerPanelClosed() { StackedPanelClosed.Raise(*this); }

    Ref<ModelBase> FindOwnModel(DataKeyPath key, const Type& wanted) override;
    template<class T> Ref<T> GetDataProvider() const { // null if it has none of that class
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
