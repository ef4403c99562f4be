#include "slots/controls/bets/UIBetsicleAdapterStrategy.h"

#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"
#include "slots/model/WinModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(UIBetsicleAdapterStrategy, AViewStrategy,
            (BundleName, AssetPath, AttachToAnchor, PaytableDialog, ShowPosition, HalfHidePosition, HidePosition,
             UIElement, MessageBarHud),
            (Init, Show, HalfHide, Hide, ShowMessageHud, ShowMessageHudInstant, HideMessageHud, Lock, UnLock, InfoLock,
             InfoUnlock, SetMainMessage, SetPaylineWinText, GetPlusButtonObject),
            "UITransform", "MessageBarStrategies", "ButtonSelectSoundName", "ButtonSelectionErrorSoundName")

// Builds the bet control, unless the machine's scene already contains one.
Routine UIBetsicleAdapterStrategy::Init() {
    SceneObject* widget = Game().Tags.Get("UIControls");
    Ref<SceneObject> built;
    if (!widget && AttachToAnchor) {
        co_await AttachToAnchor->BuildControl("Betsicle", BundleName, AssetPath, built);
        widget = built.Get();
    }
    _widget = widget ? widget->GetBelow<BetsicleUI>() : nullptr; // there may also be an unused BetsicleUIController
    if (!_widget && widget) _widget = widget->GetBelow<BetsicleUIController>();
    if (!_widget) co_return;
    UIElement = widget;
    HUDItem* const bar = _widget->MessageBar();
    if (bar && (built || !MessageBarHud)) MessageBarHud = &bar->Owner();

    auto* overrides = widget->Get<SidebarCollectionOverrideComponent>();
    if (!overrides) overrides = &widget->Add<SidebarCollectionOverrideComponent>();
    overrides->Hide = [self = Handle<UIBetsicleAdapterStrategy>(this)] {
        if (self) self->Hide();
    };
    _widget->Init(BundleName);
    HideMessageHud();
    On("LockBetsicle", &UIBetsicleAdapterStrategy::Lock);
    On("UnlockBetsicle", &UIBetsicleAdapterStrategy::UnLock);
    On("ShowPaytable", &UIBetsicleAdapterStrategy::Handle_ShowPaytable);
    On(ArtEvent::FREESPIN_ENTER, &UIBetsicleAdapterStrategy::Handle_FREESPIN_ENTER);
}

void UIBetsicleAdapterStrategy::Handle_ShowPaytable() {
    if (PaytableDialog) StartRoutine(PaytableDialog->ShowPaytable());
}

void UIBetsicleAdapterStrategy::MoveTo(Vec3 position) {
    if (UIElement) SetLocalPosition(*UIElement, position);
}

void UIBetsicleAdapterStrategy::SetMainMessage(const std::string& message, float, bool isOfBonus) {
    if (_widget && (!_isInBonus || isOfBonus)) _widget->SetMessage(message);
}
void UIBetsicleAdapterStrategy::SetPaylineWinText(const std::string& paylineWin, const std::string& totalWin) {
    if (_widget && !_isInBonus) _widget->SetPaylineWinText(paylineWin, totalWin);
}

// Checks the models of the last response. Each machine is configured with either the general or the Zanbara models.
bool UIBetsicleAdapterStrategy::HasWon() const {
    Ref<PaylineModelStrategy> lines = Model<PaylineModelStrategy>();
    if (!lines) lines = Model<ZanbaraPaylineModelStrategy>();
    Ref<WaysModelStrategy> ways = Model<WaysModelStrategy>();
    if (!ways) ways = Model<ZanbaraWaysModelStrategy>();
    Ref<ScatterPayModelStrategy> scatter = Model<ScatterPayModelStrategy>();
    if (!scatter) scatter = Model<ZanbaraScatterPayModelStrategy>();
    return (lines && !lines->PLW.empty()) || (ways && !ways->ProcessedWays.empty()) ||
           (scatter && !scatter->ProcessedScatter.empty());
}

HUDItem* UIBetsicleAdapterStrategy::MessageBar() const {
    return MessageBarHud ? MessageBarHud->Get<HUDItem>() : nullptr;
}
void UIBetsicleAdapterStrategy::ShowMessageHud() {
    if (_showsMessages || HasWon()) ShowMessageHudInstant();
}
void UIBetsicleAdapterStrategy::ShowMessageHudInstant() {
    _showsMessages = true;
    if (HUDItem* bar = MessageBar()) bar->Show(HUDItem::cInterval);
}
void UIBetsicleAdapterStrategy::HideMessageHud() {
    _showsMessages = false;
    if (HUDItem* bar = MessageBar()) bar->Hide(HUDItem::cInterval);
}

void UIBetsicleAdapterStrategy::Lock() {
    if (_widget) _widget->Lock();
}
void UIBetsicleAdapterStrategy::UnLock() {
    if (_widget) _widget->Unlock();
    _isInBonus = false;
}
void UIBetsicleAdapterStrategy::InfoLock() {
    if (_widget) _widget->InfoLock();
}
void UIBetsicleAdapterStrategy::InfoUnlock() {
    if (_widget) _widget->InfoUnlock();
}

} // namespace ZodaDerira2::Strategies
