#pragma once
// Restricts what the mouse can click, passes keys to the selected object, and reports touches to telemetry. It is a
// component of the root of all scenes.
//
//     input->AddAllowedObject(buyButton);        // the mouse can't click anything else
//     input->ClearAllowedObjects();
//
// Arrow keys, Enter and Back are sent to the selected object (INavigationHandler). Touches ignore the list of allowed
// objects, so code that uses the list to guide the player must also cover the rest of the screen.
#include "screens/EngineNames.h"

namespace Qz::Engine {
class Screen;
}

namespace Brackwen::Client {

class IUITelemetry;

class QzInputModule final : public Component {
public:
    static void Describe(DescriptionOf<QzInputModule>& type);

    float InputActionsPerSecond = 10; // steps per second while an arrow key is held
    float RepeatDelay = 0.5f;         // seconds between the first step and the second

    std::vector<Handle<SceneObject>> AllowedObjects() const { return _allowedObjects; }
    void AddAllowedObject(SceneObject& object) { _allowedObjects.emplace_back(&object); }
    void RemoveAllowedObject(const SceneObject& object);
    void ClearAllowedObjects() { _allowedObjects.clear(); }
    bool IsInteractionBlocked(const SceneObject* object) const; // true if only other objects are allowed

    SceneObject* GetCurrentFocusedSceneObject() const; // the object under the mouse

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void ReportTouch(const Screen& screen) const;
    void HandleKeys(const Pointer& pointer);
    bool MoveSelection(Vec2 direction);

    std::vector<Handle<SceneObject>> _allowedObjects;
    Vec2 _lastMove;
    int32_t _movesInARow = 0;
    float _sinceLastMove = 1; // seconds
    Ref<IUITelemetry> _telemetryHelper;
};

} // namespace Brackwen::Client
