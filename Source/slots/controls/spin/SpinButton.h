#pragma once
// The button that spins the reels. It has a face for each of its functions, and shows one face at a time. Holding it
// for `_activateAutoSpinTime` seconds starts auto spins; the press is then reported while the finger is still down. A
// finger that slides off the button doesn't start them.
//
//     {"type": "SpinButton", "ButtonTextObjects": "Faces"}     // "Faces" has a child for each SpinButtonFace
//     {"type": "SpinButton", "ButtonTextObjects": "Faces", "Stop": "Faces/Hand"}      // uses "Hand" for Stop
//
//     button.Show(SpinButtonFace::Stop);
//     button.Show(SpinButtonFace::FreeSpin, "12");             // the face's child "bottomText" shows the number
//     button.SetDefaultColor(green);                           // fades its child "BGFill" to this colour
//     if (button.AutoSpinActive) …                             // after a press: whether the button was held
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

class SpinButton final : public BaseButton, public IPointerExitHandler {
public:
    static void Describe(DescriptionOf<SpinButton>& type);
    void Created() override;
    void Enabled() override { StartRoutine(Pulse()); }
    void OnPointerExit(PointerEvent&) override { StopRoutine(_holding); }

    void Show(SpinButtonFace face, const std::string& number = {});
    void ShowFreeSpins(int32_t left); // shows LastFreeSpin if `left` is 0
    void ShowRespins(int32_t left);   // shows "LAST" if `left` is 0
    void ShowTray(bool isShown);      // the bet booster's tray

    void SetButtonEnabled(bool isEnabled) override;
    void SetButtonEnabledWithColor(bool isEnabled, Color color);
    void SetColor(Color color);
    void SetDefaultColor(Color color); // the button's colour whenever it is enabled

    bool AutoSpinActive = false;
    void ResetAutoSpinActive(); // clears AutoSpinActive, unless the machine is auto-spinning
    float _activateAutoSpinTime = 0.5f;

    Handle<SceneObject> ButtonTextObjects, BetBoosterTray;
    // The objects of the faces. If one is null, the child of ButtonTextObjects with that name is used.
    Handle<SceneObject> SpinHoldToAutoSpin, Spin, AutoSpin, AutoSpinStop, Stop, Skip, Continue, FreeSpin, LastFreeSpin,
        SpinTilIWin, FinalText, Respin, RespinCount;

private:
    void OnFingerDown() override;
    void OnFingerUp() override;
    void OnTap() override;
    Routine StartAutoSpinsIfHeld();
    Routine Pulse();
    IParticles* Sparkles() const { return Owner().GetBelow<IParticles>(); }
    Color& NormalColor() const;

    SpinButtonFace _face = SpinButtonFace::SpinHoldToAutoSpin;
    RoutineId _holding;
    bool _hasStartedAutoSpins = false; // whether the latest press started auto spins
    bool _isForPreviousFace = false;   // whether the latest press was meant for the face before SPIN
    TimeSpan _faceNoticed;             // game time from which taps are meant for the current face
    Handle<Image> _fill;
    TweenId _coloring;
};

} // namespace ZodaDerira2
