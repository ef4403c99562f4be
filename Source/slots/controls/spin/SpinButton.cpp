#include "slots/controls/spin/SpinButton.h"

#include "core/localization/Translated.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(SpinButtonFace, SpinHoldToAutoSpin, Spin, AutoSpin, AutoSpinStop, Stop, Skip, Continue, FreeSpin,
               LastFreeSpin, SpinTilIWin, FinalText, Respin, RespinCount)
QZ_COMPONENT_IGNORING(SpinButton, BaseButton,
                      (ButtonTextObjects, BetBoosterTray, _activateAutoSpinTime, SpinHoldToAutoSpin, Spin, AutoSpin,
                       AutoSpinStop, Stop, Skip, Continue, FreeSpin, LastFreeSpin, SpinTilIWin, FinalText, Respin,
                       RespinCount),
                      "sparkles", "_activateAutoSpinDelay", "_spinLock")

namespace {

constexpr TimeSpan cReaction = TimeSpan::FromMilliseconds(250);  // time until players notice that the face has changed
constexpr TimeSpan cSecondTap = TimeSpan::FromMilliseconds(400); // the maximum time between two quick taps

constexpr Color cInactive{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1},
    cGreen{108 / 255.0f, 198 / 255.0f, 2 / 255.0f, 1};

// The colour of enabled spin buttons. It is stored per machine, so that the next stage's button starts with it.
struct SpinButtonColor : Object {
    explicit SpinButtonColor(SlotGame&) {}
    Color normal = cGreen;
};

} // namespace

Color& SpinButton::NormalColor() const { return SlotGame::Of(*this).Service<SpinButtonColor>().normal; }

void SpinButton::Created() {
    BaseButton::Created();
    const SceneObject* fill = Owner().Find("BGFill");
    _fill = fill ? fill->Get<Image>() : nullptr;
    if (_fill) _fill->_color = NormalColor();
}

void SpinButton::Show(SpinButtonFace face, const std::string& number) {
    if (std::exchange(_face, face) != face) {
        _faceNoticed = std::max(_faceNoticed, GetWorld().GameTime.Elapsed() + cReaction);
        Owner().SetNew(); // taps during a long frame were meant for the previous face
    }
    if (!ButtonTextObjects) return;
    const std::string& name = TypeOf<SpinButtonFace>().Enumerators()[static_cast<size_t>(face)].name;
    const auto given = GetType().FindField(name)->Read(*this).As<Ref<SceneObject>>();
    const SceneObject* shown = given ? given.Get() : ButtonTextObjects->Find(name);
    for (const auto& each : ButtonTextObjects->Children()) each->SetActive(each.Get() == shown);
    const SceneObject* text = shown && !number.empty() ? shown->Find("bottomText") : nullptr;
    if (auto* label = text ? text->Get<Label>() : nullptr) label->_text = number;
}

void SpinButton::ShowFreeSpins(int32_t left) {
    if (left < 1)
        Show(SpinButtonFace::LastFreeSpin);
    else
        Show(SpinButtonFace::FreeSpin, std::to_string(left));
}

void SpinButton::ShowRespins(int32_t left) {
    Show(SpinButtonFace::RespinCount, left < 1 ? Translated("LAST") : std::to_string(left));
}

void SpinButton::ShowTray(bool isShown) {
    if (BetBoosterTray) BetBoosterTray->SetActive(isShown);
}

void SpinButton::SetButtonEnabled(bool isEnabled) {
    SetButtonEnabledWithColor(isEnabled, isEnabled ? NormalColor() : cInactive);
}

void SpinButton::SetButtonEnabledWithColor(bool isEnabled, Color color) {
    BaseButton::SetButtonEnabled(isEnabled);
    if (!isEnabled) StopRoutine(_holding);
    SetColor(color);
    IParticles* const sparkles = Sparkles();
    if (sparkles && isEnabled != sparkles->IsPlaying()) {
        if (isEnabled)
            sparkles->Play();
        else
            sparkles->Stop();
    }
}

void SpinButton::SetColor(Color color) {
    Owner().SetActive(true);
    if (!_fill) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_coloring);
    if (IsActive())
        _coloring = tweens.Start(Toward(*_fill, &Image::_color, color, 1));
    else
        _fill->_color = color;
}

void SpinButton::SetDefaultColor(Color color) {
    SetColor(color);
    NormalColor() = color;
}

void SpinButton::ResetAutoSpinActive() { AutoSpinActive = AutoSpinActive && IsAutoSpinning(SlotGame::Of(*this)); }

// Right after the button has changed to SPIN, a tap was still meant for the previous face, such as STOP. So was the
// second of two quick taps. It mustn't pay for the next spin. Holding the button still starts auto spins.
void SpinButton::OnFingerDown() {
    BaseButton::OnFingerDown();
    const TimeSpan now = GetWorld().GameTime.Elapsed();
    const bool isSpin = _face == SpinButtonFace::SpinHoldToAutoSpin;
    _isForPreviousFace = isSpin && now < _faceNoticed;
    if (!isSpin) _faceNoticed = now + cSecondTap;
    StopRoutine(_holding);
    _hasStartedAutoSpins = false;
    ResetAutoSpinActive();
    _holding = StartRoutine(StartAutoSpinsIfHeld());
}

Routine SpinButton::StartAutoSpinsIfHeld() {
    co_await TimeSpan::FromSeconds(_activateAutoSpinTime);
    // The machine is already auto-spinning. Lifting the finger will end the auto spins.
    if (_face == SpinButtonFace::AutoSpin || _face == SpinButtonFace::AutoSpinStop) co_return;
    AutoSpinActive = _hasStartedAutoSpins = true;
    ScaleButtonUp();
    FireEvent();
}

void SpinButton::OnFingerUp() {
    StopRoutine(_holding);
    if (!_hasStartedAutoSpins) AutoSpinActive = false;
    BaseButton::OnFingerUp();
}

// If this press started auto spins that are still active, lifting the finger doesn't count as another press.
void SpinButton::OnTap() {
    if (!_isForPreviousFace && (!_hasStartedAutoSpins || !AutoSpinActive)) FireEvent();
}

// Restores the button's colour every few seconds, in case something has tinted it.
Routine SpinButton::Pulse() {
    while (true) {
        co_await TimeSpan::FromSeconds(5.2);
        const IParticles* const sparkles = Sparkles();
        if (_fill && sparkles && sparkles->IsPlaying() && IsAcceptingInput)
            GetWorld().Animations.Start(Toward(*_fill, &Image::_color, NormalColor(), 0.2f));
    }
}

} // namespace ZodaDerira2
