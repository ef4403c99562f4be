#pragma once
// A toast, which shows a short notice, and the place where several are shown below each other.
//
//     {"name": "Toasts", "components": [{"type": "ToasterStack", "_toasterTemplate": "UI/Toast", "_place": "Place"}],
//      "children": [{"name": "Place", "place": …}]}
//
// New toasts wait, and visible ones leave, while the game loads, a tutorial is busy, a dialog would cover the pages to
// which toasts lead, or something that can be tapped or read is in their place. One that the player had no time to read
// comes back later. A toast's template has a TransitionManager, and the transitions below that move the toast in and
// out. They have to be on a child, because the toast's own object moves up when one above it has gone.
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
    Handle<Label> _backingTitleLabel;        // has the title once more, as its shadow
    Handle<Image> _iconImage, _backingImage; // the icon's object is hidden if there is none
    Handle<CanvasGroup> _group;              // takes taps until the toast leaves
    float _holdTime = 2;                     // seconds
    float _moveUpSpeed = 1000;               // units a second

    Core::WeakEvent<Ref<Toaster>> Finished; // it has left the screen

    bool Showing() const noexcept { return _phase != Phase::In; }
    void Show(ToasterData data);
    void MoveUp(float targetY); // does nothing once it leaves
    void AnimateOut();
    void CancelToaster(); // immediately; it comes back if the player had no time to read it

    void Update() override;
    void OnPointerClick(PointerEvent&) override;

private:
    enum class Phase : uint8_t { In, Holding, Out, Gone };

    Phase _phase = Phase::In;
    ToasterData _data;
    bool _isRead = false; // it was there for long enough, or tapped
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
    float _yOffset = 271;       // distance from one toast to the next
    Handle<SceneObject> _place; // where the first toast is shown; may be null

    void Created() override { _manager->Clear(); } // removes toasts meant for an earlier screen
    void Update() override;

private:
    bool WouldDisturb() const;
    void SpawnToaster(ToasterData data);
    void OnFinished(const Ref<Toaster>& toaster);
    float PlaceOf(size_t index) const {
        return _toasterTemplate->Place.position.y - _yOffset * static_cast<float>(index);
    }

    std::vector<Handle<Toaster>> _activeToasters; // the oldest first
    float _waitSeconds = 0;                       // until the next check whether a toast would disturb
    bool _wasBlocked = false;                     // the last check found the place in use, or toasts paused
    Ref<ToasterManager> _manager;
    Ref<ITutorialState> _tutorial;
    Ref<UILayerManager> _layers;
    Ref<BrackwenStackPanelManager> _panels;
};

} // namespace Brackwen::Client
