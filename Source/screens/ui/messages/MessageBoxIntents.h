#pragma once
// Intents for message boxes and tap tips, with their texts and the actions of their buttons.
//
//     panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Leave?", "Your round goes on without you.", true,
//         StackInsertPosition::Active,
//         {{.ButtonText = "Yes", .ButtonCallback = [this] { Leave(); }, .IsDefaultAction = true}, {.ButtonText = "No"}});
#include "core/vectors/Vector3.h"
#include "screens/binding/IIntent.h"

#include <functional>
#include <string>
#include <vector>

namespace Brackwen::Client {

// A button of a message box. Pressing it runs ButtonCallback, then closes the box.
struct GenericMessageBoxOption {
    enum class Transition : int32_t { CloseWithoutAction, CloseWithoutAnyAction, CloseWithDefaultAction };

    std::string ButtonText;
    std::function<void()> ButtonCallback = nullptr;
    Transition ButtonTransition = Transition::CloseWithoutAction;
    bool IsDefaultAction = false; // chosen automatically if the player can't be asked
    // Whether the device's back button presses this button, too. If no button has this flag, Back only closes the box.
    bool IsPressedByBack = false;
    std::string ButtonClickEvent = "Play_ui_button_click";
};

class GenericMessageBoxIntent final : public Object, public IIntent {
public:
    std::string Title, Message, Message2;
    std::vector<GenericMessageBoxOption> Options; // only the first three are shown
    bool ShowCloseButton = false;
};

class ErrorMessageIntent final : public Object, public IIntent {
public:
    std::string ExceptionString;
};

class InfoDialogIntent final : public Object, public IIntent {};

// The intent of a tap tip, a small bubble that explains the element under the player's finger.
class GenericTapTipIntent : public Object, public IIntent {
public:
    std::string Title, Message;
};
class GenericTapTipAutoHideIntent final : public GenericTapTipIntent { // closes automatically
public:
    enum class Direction : int32_t { Up, Right, Down, Left };
    Vector3<float> Size;
    float LifeTime = 0; // seconds
    Direction ArrowDirection = Direction::Up;
    bool ActiveArrow = true;
};
void Describe(DescriptionOf<GenericTapTipAutoHideIntent::Direction>& type);

} // namespace Brackwen::Client
