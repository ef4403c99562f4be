#pragma once
// The button that spins the reels. It has a face for each thing that it can do, and shows one of them. Holding it for
// half a second starts auto spins: the press is reported while the finger is still down.
//
//     {"type": "SpinButton", "ButtonTextObjects": "Faces"}     // below it an object for each SpinButtonFace, by its name
//     {"type": "SpinButton", "ButtonTextObjects": "Faces", "Stop": "Faces/Hand"}      // one face has another name
//
//     button.Show(SpinButtonFace::Stop);
//     button.Show(SpinButtonFace::FreeSpin, "12");             // a number is on the child "bottomText" of its face
//     button.SetDefaultColor(green);                           // its child "BGFill" takes the colour within a second
//     if (button.AutoSpinActive) …                             // after a press: whether it was held
#include "engine/animation/IParticles.h"
#include "engine/ui/Image.h"
#include "slots/controls/BaseButton.h"

namespace ZodaDerira2 {

enum class SpinButtonFace : int32_t {
    SpinHoldToAutoSpin,
    Spin,
    AutoSpin,
    AutoSpinStop,
    Stop,
    Skip,
    Continue,
    FreeSpin,
    LastFreeSpin,
    SpinTilIWin,
    FinalText,
    Respin,
    RespinCount
};
void Describe(DescriptionOf<SpinButtonFace>& type);

class SpinButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<SpinButton>& type);
    void Created() override;
    void Enabled() override { StartRoutine(Pulse()); }

    void Show(SpinButtonFace face, const std::string& number = {});
    void ShowFreeSpins(int32_t left); // the last one has a face of its own
    void ShowRespins(int32_t left) { Show(SpinButtonFace::RespinCount, left < 1 ? "LAST" : std::to_string(left)); }
    void ShowTray(bool isShown); // the tray of the bet boost

    void SetButtonEnabled(bool isEnabled) override;
    void SetButtonEnabledWithColor(bool isEnabled, Color color);
    void SetColor(Color color);
    void SetDefaultColor(Color color); // the button takes this colour whenever it is enabled

    bool AutoSpinActive = false;
    void ForgetLongPress(); // clears AutoSpinActive, unless the machine is auto-spinning
    float _activateAutoSpinTime = 0.5f;

    Handle<SceneObject> ButtonTextObjects, BetBoosterTray;
    // The objects of the faces. If one is null, the object with its name below ButtonTextObjects is used.
    Handle<SceneObject> SpinHoldToAutoSpin, Spin, AutoSpin, AutoSpinStop, Stop, Skip, Continue, FreeSpin, LastFreeSpin,
        SpinTilIWin, FinalText, Respin, RespinCount;

private:
    void FingerDown() override;
    void FingerUp() override;
    void Tapped() override;
    Routine TurnToAutoSpin();
    Routine Pulse();
    IParticles* Sparkles() const { return Owner().GetBelow<IParticles>(); }
    Color& NormalColor() const;

    SpinButtonFace _face = SpinButtonFace::SpinHoldToAutoSpin;
    RoutineId _holding;
    bool _hasTurnedToAutoSpin = false; // whether the current or last press has started auto spins
    Handle<Image> _fill;
    TweenId _coloring;
};

} // namespace ZodaDerira2
