#pragma once
// A short message that appears, plays its animations and vanishes. Get one from FlyoffManager::GetFlyoff().
//
//     {"type": "GenericFlyoff", "_text": ["Text:Label"], "_coloredText": ["Text:Label"], "_sizeScaleRoot": "Text",
//      "_animations": [":TimelinePlayer"]}
#include "engine/animation/TimelinePlayer.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "screens/EngineNames.h"
#include "screens/binding/EventList.h"
#include "screens/ui/effects/FlyoffData.h"

namespace Brackwen::Client {

class FlyoffManager;

class GenericFlyoff final : public Component {
public:
    static void Describe(DescriptionOf<GenericFlyoff>& type);

    Handle<Image> _icon;
    std::vector<Handle<Label>> _text, _coloredText; // labels that show the text; labels that take the message's colour
    Handle<SceneObject> _sizeScaleRoot;
    std::vector<Handle<TimelinePlayer>> _animations; // the message is shown until the longest one ends

    void SetMessage(const std::string& message);
    void SetIcon(const std::string& picture); // empty: hides the icon
    void SetColor(Color color);
    void SetScale(float scale);
    void Set(const FlyoffData& data);

    // Sets the message's origin and queues the message, or shows it immediately if `instant` is true. With
    // `trackPosition`, the message follows its origin. Without a camera, `worldPosition` must be the position of a UI
    // element, not of an object in the game's world.
    void Init(const SceneObject& origin, bool trackPosition = false, bool instant = false);
    void Init(Vec3 worldPosition, Camera* camera, bool trackPosition = false, bool instant = false);

    void Dispatch(); // shows the message immediately
    void Stop();
    EventList<GenericFlyoff&> OnDisabled;
    const Handle<const SceneObject>& Origin() const noexcept { return _origin; } // null if the origin is a point
    bool HasLostOrigin() const { return !_origin.IsEmpty() && !_origin; }
    Handle<FlyoffManager> Manager;

    void Created() override;
    void Update() override;
    void LateUpdate() override;

private:
    void ShowOrQueue(bool instant);
    void UpdatePosition();
    void ShiftOntoScreen(); // keeps messages near the screen's edge fully visible

    Handle<const SceneObject> _origin;
    Handle<Camera> _camera;
    Vec3 _worldPosition;
    bool _tracksPosition = false;
    float _shift = 0;
    float _length = 0, _runTimer = 0;
};

} // namespace Brackwen::Client
