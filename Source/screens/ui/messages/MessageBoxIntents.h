#pragma once
// The intents of message boxes: their texts, and what their buttons do.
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

// A button. It runs its callback, then the box closes.
struct GenericMessageBoxOption {
    enum class Transition : int32_t { CloseWithoutAction, CloseWithoutAnyAction, CloseWithDefaultAction };

    std::string ButtonText;
    std::function<void()> ButtonCallback = nullptr;
    Transition ButtonTransition = Transition::CloseWithoutAction;
    bool IsDefaultAction = false; // the answer if the player can't be asked
    // Whether the device's back button presses this button, too. If no button has this flag, it only closes the box.
    bool AnswersBack = false;
    std::string ButtonClickEvent = "Play_ui_button_click";
};

class GenericMessageBoxIntent final : public Object, public IIntent {
public:
    std::string Title, Message, Message2;
    std::vector<GenericMessageBoxOption> Options; // up to three are shown
    bool ShowCloseButton = false;
};

class ErrorMessageIntent final : public Object, public IIntent {
public:
    std::string ExceptionString;
};

class InfoDialogIntent final : public Object, public IIntent {};

// The small bubble that explains what a finger rests on.
class GenericTapTipIntent : public Object, public IIntent {
public:
    std::string Title, Message;
};
class GenericTapTipAutoHideIntent final : public GenericTapTipIntent { // closes by itself
public:
    enum class Direction : int32_t { Up, Right, Down, Left };
    Vector3<float> Size;
    float LifeTime = 0; // seconds
    Direction ArrowDirection = Direction::Up;
    bool ActiveArrow = true;
};
void Describe(DescriptionOf<GenericTapTipAutoHideIntent::Direction>& type);

} // namespace Brackwen::Client
