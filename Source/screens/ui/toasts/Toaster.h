#pragma once
// Toaster shows a toast, a short notice on the screen. ToasterStack shows several toasts below each other.
//
//     {"name": "Toasts", "components": [{"type": "ToasterStack", "_toasterTemplate": "UI/Toast", "_place": "Place"}],
//      "children": [{"name": "Place", "place": …}]}
//
// No toasts are shown while the game is loading, while a tutorial is busy, or while a dialog would cover the pages that
// the toasts open. Toasts also never cover anything that can be tapped or read. A toast that the player had no time to
// read is shown again later.
//
// A toast's template needs a TransitionManager, and transitions that move the toast in and out. The transitions must be
// on a child, because the toast's own object moves up when a toast above it disappears.
#include "content/IProtoResolver.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/PointerEvents.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class ITutorialState;
class TransitionManager;
class UILayerManager;

class Toaster final : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<Toaster>& type);
    Handle<Label> _titleLabel, _messageLabel;
    Handle<Label> _backingTitleLabel;        // repeats the title as its shadow
    Handle<Image> _iconImage, _backingImage; // their objects are hidden if the toast has no such picture
    Handle<CanvasGroup> _group;              // receives taps until the toast starts to leave
    float _holdTime = 2;                     // seconds
    float _moveUpSpeed = 1000;               // units per second

    Core::WeakEvent<Ref<Toaster>> Finished; // raised when the toast has left the screen

    bool Showing() const noexcept { return _phase != Phase::In; }
    void Show(ToasterData data);
    void MoveUp(float targetY); // does nothing once the toast is leaving
    void AnimateOut();
    void CancelToaster(); // removes the toast immediately; it is shown again if the player had no time to read it

    void Update() override;
    void OnPointerClick(PointerEvent&) override;

private:
    enum class Phase : uint8_t { In, Holding, Out, Gone };

    Phase _phase = Phase::In;
    ToasterData _data;
    bool _isRead = false; // the toast was shown long enough, or tapped
    TweenId _hold, _move;
    Ref<ToasterManager> _manager;
    Ref<ITutorialState> _tutorial;
    Ref<IProtoResolver> _content; // may be null
};

class ToasterStack final : public Component {
public:
    static void Describe(DescriptionOf<ToasterStack>& type);
    Ref<SceneObject> _toasterTemplate; // its position is used for the first toast
    int32_t _displayLimit = 2;
    float _yOffset = 271;       // distance between toasts
    Handle<SceneObject> _place; // area of the first toast, checked for elements that it would cover; may be null

    void Created() override { _manager->Clear(); } // removes toasts meant for an earlier screen
    void Update() override;

private:
    bool WouldDisturb() const;
    void SpawnToaster(ToasterData data);
    void OnFinished(const Ref<Toaster>& toaster);
    float PositionYOf(size_t index) const {
        return _toasterTemplate->Place.position.y - _yOffset * static_cast<float>(index);
    }

    std::vector<Handle<Toaster>> _activeToasters; // the oldest first
    float _waitSeconds = 0;                       // until the next check whether a toast would disturb
    bool _wasBlocked = false;                     // toasts were paused or would have disturbed at the last check
    Ref<ToasterManager> _manager;
    Ref<ITutorialState> _tutorial;
    Ref<UILayerManager> _layers;
    Ref<BrackwenStackPanelManager> _panels;
};

} // namespace Brackwen::Client
