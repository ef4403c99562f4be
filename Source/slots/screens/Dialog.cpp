#include "slots/screens/Dialog.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT(Dialog, Component, closeButton)
QZ_COMPONENT(SimpleDialog, Component, closeButton)
QZ_COMPONENT(PaytableDialog, SimpleDialog)
QZ_COMPONENT(DialogContentFitter, Component, ContentSize)

void Dialog::Created() {
    for (const char* name : {"Body/NP-closeButton", "Body/CMN_BTN_X"})
        if (!closeButton) closeButton = Owner().Find(name);
    if (!closeButton) return;
    auto* button = closeButton->Get<BaseButton>();
    if (!button) button = &closeButton->Add<BaseButton>();
    button->ButtonPressedEvent.Add({this, &Dialog::OnCloseButton});
}

void Dialog::Open() {
    _isOpening = !std::exchange(_wasOpened, true);
    if (_isOpening) StartRoutine(PlayOpening());
}

Routine Dialog::ScaleBody(Vec2 from, Vec2 to, Ease ease) {
    static constexpr float cSeconds = 0.5f;
    const Handle<SceneObject> body = Body();
    if (!body) co_return;
    body->Place.scale = from;
    Tween scaling = Toward(*body, &Placement::scale, to, cSeconds);
    scaling.ease = ease;
    Tweens& tweens = GetWorld().Animations;
    const TweenId id = tweens.Start(std::move(scaling));
    while (tweens.IsRunning(id)) co_await NextFrame();
}

Routine Dialog::WaitForAnimation() {
    static constexpr float cNearlyAll = 0.95f;
    const Handle<Animator> animator = Owner().Get<Animator>();
    while (animator && animator->Progress() < cNearlyAll) co_await NextFrame();
}

Routine Dialog::PlayOpening() {
    if (Owner().Get<Animator>())
        co_await WaitForAnimation();
    else if (const SceneObject* body = Body())
        co_await ScaleBody({}, body->Place.scale, Ease::BackOut);
    _isOpening = false;
}

void Dialog::Close() {
    if (std::exchange(_isClosing, true)) return;
    SlotGame::Of(*this).Events->DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
    StartRoutine(CloseAndDestroy());
    if (OnClosing) OnClosing();
}

Routine Dialog::CloseAndDestroy() {
    while (_isOpening) co_await NextFrame();
    auto* const animator = Owner().Get<Animator>();
    if (animator && animator->HasState("Close")) {
        animator->Play("Close");
        co_await NextFrame();
        co_await WaitForAnimation();
    } else {
        if (animator) animator->SetEnabled(false);
        if (const SceneObject* body = Body()) co_await ScaleBody(body->Place.scale, {}, Ease::BackIn);
    }
    GetWorld().Destroy(Owner());
}

Routine ShowDialog(SlotGame& game, std::string bundle, std::string path, Handle<Dialog>& shown) {
    static constexpr Vec3 cInFrontOfAll{0, 0, -500};
    Ref<SceneObject> built;
    co_await BuildSceneObject(game, bundle, path, built,
                              {.anchor = AnchorLocation::MiddleCenter, .offset = cInFrontOfAll});
    shown = built ? built->GetBelow<Dialog>() : nullptr;
    if (shown) shown->Open();
}

void SimpleDialog::Start() {
    if (auto* button = closeButton ? closeButton->Get<BaseButton>() : nullptr)
        button->ButtonPressedEvent.Add({this, &SimpleDialog::OnCloseButton});
}

void SimpleDialog::Close() { GetWorld().Destroy(Owner()); }

void PaytableDialog::Close() {
    SimpleDialog::Close();
    EventSystem& events = *SlotGame::Of(*this).Events;
    events.DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
    events.DispatchEvent("ClosePaytable");
}

void DialogContentFitter::Created() {
    Placement& place = Owner().Place;
    place.anchorMin = {0, 0};
    place.anchorMax = {1, 1};
    place.pivot = {0.5f, 0.5f};
    place.size = {};
    LayOutNow(Owner()); // sets the scale before the dialog's opening animates it
}

void DialogContentFitter::SizeChanged() {
    const Vec2 available = Owner().Area.size;
    if (ContentSize == Vec2{} || available.x <= 0 || available.y <= 0) return;
    Owner().Place.scale = Vec2{1, 1} * std::min(available.x / ContentSize.x, available.y / ContentSize.y);
}

} // namespace ZodaDerira2
