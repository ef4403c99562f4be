#pragma once
// Limits what the mouse can click, passes keys to the selected object, and reports touches. The root of all scenes has
// one.
//
//     input->AddAllowedObject(buyButton);        // nothing else answers to the mouse
//     input->ClearAllowedObjects();
//
// Arrow keys, Enter and Back go to the selected object (INavigationHandler). Touches ignore the list of allowed
// objects, so code that guides the player with this list has to cover the rest of the screen.
#include "screens/EngineNames.h"

namespace Qz::Engine {
class Screen;
}

namespace Brackwen::Client {

class IUITelemetry;

class QzInputModule final : public Component {
public:
    static void Describe(DescriptionOf<QzInputModule>& type);

    float InputActionsPerSecond = 10; // steps while an arrow key is held
    float RepeatDelay = 0.5f;         // seconds between the first step and the second

    std::vector<Handle<SceneObject>> AllowedObjects() const { return _allowedObjects; }
    void AddAllowedObject(SceneObject& object) { _allowedObjects.emplace_back(&object); }
    void RemoveAllowedObject(const SceneObject& object);
    void ClearAllowedObjects() { _allowedObjects.clear(); }
    bool IsInteractionBlocked(const SceneObject* object) const; // true if objects are allowed, but not this one

    SceneObject* GetCurrentFocusedSceneObject() const; // the one under the mouse

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void ReportTouch(const Screen& screen) const;
    void Navigate(const Pointer& pointer);
    bool Move(Vec2 way);

    std::vector<Handle<SceneObject>> _allowedObjects;
    Vec2 _lastMove;
    int32_t _movesInARow = 0;
    float _sinceLastMove = 1; // seconds
    Ref<IUITelemetry> _telemetryHelper;
};

} // namespace Brackwen::Client
