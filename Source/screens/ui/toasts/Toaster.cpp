#include "screens/ui/toasts/Toaster.h"

#include "core/injection/Container.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"
#include "game/player/DefaultNames.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/transitions/TransitionManager.h"

#include <cmath>

namespace Brackwen::Client {

static constexpr float cTimeToRead = 1; // seconds

void Toaster::Describe(DescriptionOf<Toaster>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_titleLabel", &Toaster::_titleLabel);
    type.Field("_backingTitleLabel", &Toaster::_backingTitleLabel);
    type.Field("_messageLabel", &Toaster::_messageLabel);
    type.Field("_iconImage", &Toaster::_iconImage);
    type.Field("_backingImage", &Toaster::_backingImage);
    type.Field("_group", &Toaster::_group);
    type.Field("_holdTime", &Toaster::_holdTime);
    type.Field("_moveUpSpeed", &Toaster::_moveUpSpeed);
    type.Injects(&Toaster::_manager).InjectsIfThere(&Toaster::_tutorial, &Toaster::_content);
}

void ToasterStack::Describe(DescriptionOf<ToasterStack>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_toasterTemplate", &ToasterStack::_toasterTemplate);
    type.Field("_displayLimit", &ToasterStack::_displayLimit);
    type.Field("_yOffset", &ToasterStack::_yOffset);
    type.Field("_place", &ToasterStack::_place);
    type.Injects(&ToasterStack::_manager)
        .InjectsIfThere(&ToasterStack::_tutorial, &ToasterStack::_layers, &ToasterStack::_panels);
}

static void ShowPicture(const Handle<Image>& image, const std::string& name) {
    if (!image) return;
    image->_picture = name;
    image->Owner().SetActive(!name.empty());
}

void Toaster::Show(ToasterData data) {
    for (const auto& label : {_titleLabel, _backingTitleLabel})
        if (label) label->_text = data.title;
    if (_messageLabel) _messageLabel->_text = TranslateDefaultNames(data.message, _content);
    ShowPicture(_iconImage, data.iconName);
    ShowPicture(_backingImage, data.backingName);
    _data = std::move(data);
    Handle(Owner().Get<TransitionManager>())->Reveal([this] {
        _phase = Phase::Holding;
        Tweens& tweens = GetWorld().Animations;
        tweens.CallLater(this, std::min(cTimeToRead, _holdTime), [this] { _isRead = true; });
        _hold = tweens.CallLater(this, _holdTime, [this] { AnimateOut(); });
    });
}

void Toaster::AnimateOut() {
    if (_phase >= Phase::Out) return;
    _phase = Phase::Out;
    GetWorld().Animations.Stop(_hold);
    if (_group) _group->BlocksTaps = false;
    const Handle transitions = Owner().Get<TransitionManager>();
    if (transitions->CurrentTransitionState() != TransitionState::revealed) transitions->RevealImmediate();
    transitions->Close([this] { CancelToaster(); });
}

void Toaster::CancelToaster() {
    if (std::exchange(_phase, Phase::Gone) == Phase::Gone) return;
    if (!_isRead) _manager->PutBack(std::move(_data));
    Finished.Invoke(RefTo(this));
}

void Toaster::MoveUp(float targetY) {
    if (_phase >= Phase::Out) return;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_move);
    const float distance = std::abs(targetY - Owner().Place.position.y);
    Tween move = Toward(Owner(), &Placement::position, {Owner().Place.position.x, targetY}, distance / _moveUpSpeed);
    move.ease = Ease::Linear;
    _move = tweens.Start(std::move(move));
}

void Toaster::Update() {
    const bool isMoving = _phase != Phase::Holding || GetWorld().Animations.IsRunning(_move);
    if (_manager->IsPaused() && isMoving) CancelToaster();
}

void Toaster::OnPointerClick(PointerEvent&) {
    const Ref<Toaster> keepAlive = RefTo(this);
    _isRead = true;
    if (_data.onClick && !(_tutorial && _tutorial->IsBusy())) _data.onClick();
    if (!IsDestroyed()) AnimateOut();
}

bool ToasterStack::WouldDisturb() const {
    if (_layers && _layers->LoadingScreenIsActive()) return true; // the loading screen would hide the toasts
    if (_tutorial && _tutorial->IsBusy()) return true;            // toasts would distract from the tutorial
    // A toast's page would open below the dialogs on these layers.
    static constexpr UILayerId cLayersAbove[] = {UILayerId::LocalPopupLayer5, UILayerId::LocalPopupLayer6,
                                                 UILayerId::CelebrationLayer, UILayerId::GlobalPopupLayer};
    if (_panels && _panels->HasAnyActivePanelAtLayers(cLayersAbove)) return true;
    if (!_place) return false;
    const Pointer& input = Screen::Of(*this).Input;
    const Rect& area = _place->Area;
    const auto isNeeded = [&](Vec2 part) {
        for (const SceneObject* object : input.FindAll(LocalToScreen(*_place, area.min + area.size * part))) {
            if (object->GetAbove<ToasterStack>()) continue;
            const auto* button = object->GetAbove<Selectable>();
            const auto* text = object->Get<Label>();
            return (button && button->IsInteractable()) || (text && !text->_text.empty());
        }
        return false;
    };
    constexpr float cParts[] = {0, 0.25f, 0.5f, 0.75f, 1};
    for (const float x : cParts)
        for (const float y : cParts)
            if (isNeeded({x, y})) return true;
    return false;
}

void ToasterStack::Update() {
    if (_activeToasters.empty() && !_manager->HasNext()) return;
    _waitSeconds -= Screen::Of(*this).FrameSeconds;
    // While no toast is shown, WouldDisturb() is only called now and then, because it is slow, and a dialog or a round
    // may last long.
    const bool isPaused = _manager->IsPaused();
    _wasBlocked |= isPaused;
    if (_activeToasters.empty() && (_waitSeconds > 0 || isPaused)) return;
    if (WouldDisturb()) {
        _wasBlocked = true;
        _waitSeconds = 0.3f;
        for (const Handle<Toaster>& toaster : std::vector(_activeToasters)) toaster->AnimateOut();
        return;
    }
    if (_waitSeconds > 0 || isPaused || std::ssize(_activeToasters) >= _displayLimit) return;
    if (std::exchange(_wasBlocked, false)) { // waits longer, because the next page may be about to open
        _waitSeconds = 0.5f;
        return;
    }
    if (std::optional<ToasterData> next = _manager->TakeNext()) SpawnToaster(std::move(*next));
}

void ToasterStack::SpawnToaster(ToasterData data) {
    const Ref<SceneObject> made = _toasterTemplate->Instantiate(&Owner());
    made->Place.position.y = PositionYOf(_activeToasters.size());
    const Handle toaster = made->Get<Toaster>();
    _activeToasters.push_back(toaster);
    toaster->Finished.Add({this, &ToasterStack::OnFinished});
    toaster->Show(std::move(data));
}

void ToasterStack::OnFinished(const Ref<Toaster>& toaster) {
    std::erase_if(_activeToasters, [&](const auto& each) { return !each || each.Get() == toaster.Get(); });
    GetWorld().Destroy(toaster->Owner());
    for (size_t i = 0; i < _activeToasters.size(); ++i) _activeToasters[i]->MoveUp(PositionYOf(i));
}

} // namespace Brackwen::Client
