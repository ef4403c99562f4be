#pragma once
// Builds the bet control (BetsicleUIController.h), and makes it available to sequences and other strategies.
//
//     "Bet": {"Type": "UIBetsicleAdapterStrategy", "MetaData": {"BundleName": "_common/zodaderira2",
//             "AssetPath": "Prefabs/Betsicle/Betsicle"}, "Strategies": {"AttachToAnchor": "Bottom"}}
//     "wait Bet Init", …, "call Bet ShowMessageHud"            shows the message bar if the last spin won
//
//     Betsicle->SetMainMessage("GOOD LUCK!");                  // ignored during free spins
//     Bet:SetMainMessage("GOOD LUCK!", 3, false)               -- the same in scripts
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/bets/BetsicleUIController.h"
#include "slots/wins/PaytableDialogStrategy.h"

namespace ZodaDerira2::Strategies {

class UIBetsicleAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<UIBetsicleAdapterStrategy>& type);

    Routine Init();
    void Show() { MoveTo(ShowPosition); }
    void HalfHide() { MoveTo(HalfHidePosition); }
    void Hide() { MoveTo(HidePosition); }

    // The message stays until it is replaced. `seconds` is ignored.
    void SetMainMessage(const std::string& message, float seconds = 0, bool isOfBonus = false);
    void SetPaylineWinText(const std::string& paylineWin, const std::string& totalWin);
    void ShowMessageHud();
    void ShowMessageHudInstant();
    void HideMessageHud();

    void Lock();
    void UnLock(); // also re-enables ordinary messages after free spins
    void InfoLock();
    void InfoUnlock();
    SceneObject* GetPlusButtonObject() const { return _widget ? _widget->PlusButtonObject() : nullptr; }

private:
    void MoveTo(Vec3 position);
    bool HasWon() const;
    HUDItem* MessageBar() const;
    void Handle_ShowPaytable();
    void Handle_FREESPIN_ENTER() { _isInBonus = true; }

    std::string BundleName = "_tolvanex/_common/zodaderira2", AssetPath;
    Handle<AttachToAnchorStrategy> AttachToAnchor;
    Handle<PaytableDialogStrategy> PaytableDialog; // opened by the help button
    Vec3 ShowPosition{0, 0, -2}, HalfHidePosition{0, -150, -2}, HidePosition{0, -320, 99};

    // The widget and its message bar. Scripts can access both. MessageBarHud defaults to the widget's own bar.
    Handle<SceneObject> UIElement, MessageBarHud;

    Handle<BetsicleUIController> _widget;
    bool _isInBonus = false;
    bool _showsMessages = false; // if set, ShowMessageHud() shows the bar even without a win
};

} // namespace ZodaDerira2::Strategies
