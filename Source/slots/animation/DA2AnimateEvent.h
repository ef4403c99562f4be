#pragma once
// Performs actions on art in response to an event of the slot machine, such as a reel, symbol, win or button event.
//
//     {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_REEL_STOPPED", "OptionReels": "SINGLE", "currentReel": 2,
//      "SceneObjects": [{"go": "Spark", "goOptions": "DURATION", "goDuration": 0.5}]}                    // see ArtAction.h
//     {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_CUSTOM", "customEventName": "LampsOn", "RequireActive": false, …}
//     {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_BUTTON_PRESSED", "buttonEvent": "Chest:BaseButton",
//      "usingDevUtils": true, "WritableModelConditon": "Picks", "writableModelConditionInt": 0,          // Picks > 0
//      "WritableModelSave": "Picks", "writableModelSaveInt": -1, "soundEffect": "Creak", "EventName": "ChestOpen", …}
//
// A component on a symbol ignores the events of other symbols. Events of other reels are ignored unless OptionReels is
// ALL. `soundEffect` names a sound in the stage's SoundList.
#include "slots/animation/ArtAction.h"
#include "slots/controls/BaseButton.h"
#include "slots/scene/ArtComponent.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2 {

enum class writableModelLogic : int32_t { GREATER, LESS, BETWEEN, EQUAL };
enum class writableModelOperations : int32_t { ADD, SET, CLEAR };
enum class WinLevels : int32_t { ALL, SMALL, MEDIUM, HUGE, EPIC };
enum class ReelOptions : int32_t { SINGLE, CURRENT, ALL };
void Describe(DescriptionOf<writableModelLogic>& type);
void Describe(DescriptionOf<writableModelOperations>& type);
void Describe(DescriptionOf<WinLevels>& type);
void Describe(DescriptionOf<ReelOptions>& type);

class DA2AnimateEvent final : public ArtComponent {
public:
    struct SceneObjectInstance {
        static void Describe(DescriptionOf<SceneObjectInstance>& type);
        Handle<SceneObject> go;
        ArtAction action; // in templates, the action's fields are written next to `go`
    };
    static void Describe(DescriptionOf<DA2AnimateEvent>& type);
    void Enabled() override { InitOnce(); } // listens again after clearInit
    void Destroyed() override { DestroyFromExternal(); }
    void DestroyFromExternal() { _events.UnRegisterAll(); } // stops reacting to events, but not to its button
    void clearInit();                                       // stops all reactions until the next Init or Enabled

protected:
    void Init() override;

private:
    void HandleReelEvent(const Value& reel);
    void HandleSymbolEvent(const Value& place);
    void HandleWinCelebrationEvent(const Value& level);
    void HandleButtonEvent(Ref<BaseButton>) { HandleEvent(); }
    void HandleEvent(const Value& data = {}); // also called by clips

    const Strategies::SlotSymbolStrategy* Symbol() const; // the symbol that this component is on, or null
    bool MeetsCondition() const;
    void UpdateWritableModel() const;

    ArtEvent currentEvent = ArtEvent::TEST;
    std::string customEventName;
    bool RequireActive = true; // if true, events are ignored while the object is inactive
    Handle<BaseButton> buttonEvent;
    WinLevels winEventLevel = WinLevels::ALL;
    ReelOptions OptionReels = ReelOptions::SINGLE;
    int32_t currentReel = 0; // the reel to react to, if this component isn't on a symbol

    std::vector<SceneObjectInstance> SceneObjects;
    float StaggerDelay = 0; // delay between consecutive objects, in seconds

    bool usingDevUtils = false;                           // if false, the fields below are ignored
    std::string WritableModelConditon, WritableModelSave; // keys of integers in the writable model
    writableModelLogic writableModelConditionType = writableModelLogic::GREATER;
    int32_t writableModelConditionInt = 0, writableModelConditionInt2 = 0; // the second is only used by BETWEEN
    writableModelOperations writableModelSaveType = writableModelOperations::ADD;
    int32_t writableModelSaveInt = 0;
    std::string soundEffect;
    float soundDelay = 0;
    std::string EventName;

    EventsGroup _events;
    const WeakAction<Ref<BaseButton>> _onPressed{this, &DA2AnimateEvent::HandleButtonEvent};
};

// Performs an action on its own object when a clip, a timeline or a script calls Activate.
class DA2AnimateEventObject final : public Component {
public:
    static void Describe(DescriptionOf<DA2AnimateEventObject>& type);
    void Activate() { _action.Perform(&Owner()); }

private:
    ArtAction _action;
};

} // namespace ZodaDerira2
