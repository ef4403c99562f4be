#pragma once
// A LuaScript is one script of a slot machine: one or more files that share their own table of globals.
//
//     script->LoadData("fruit/Bonus", text);                          // once for each id
//     script->SetGlobal("Lamp1", lamp);
//     const auto call = script->Start(script->Function("Bonus"), {Value(5)});
//     while (!script->HasEnded(call)) co_await NextFrame();           // waits, as co_await script->Run("Bonus") does
//
// Errors of a script are logged, and end its call. Callbacks don't keep their script alive: it ends with its stage.
#include "slots/game/SlotGame.h"
#include "slots/scripts/LuaValue.h"

#include <set>

namespace ZodaDerira2 {

struct Rest;

// Returned by functions of the game that make a script wait. The script continues once the action has ended, even if
// the action has failed.
class LuaWait final : public Object {
public:
    static void Describe(DescriptionOf<LuaWait>&) {}
    explicit LuaWait(Routine action = []() -> Routine { co_return; }()) : Action(std::move(action)) {}

    Routine Action;
    Value Result;                   // what the script's call returns; the action sets it
    std::function<void()> WhenDone; // called instead of resuming the routine: the script has to resume it itself
};

struct LuaCall final : Object {
    static void Describe(DescriptionOf<LuaCall>&) {}
    Ref<const LuaValue> Function; // null for a routine that the script has made itself
    Ref<LuaValue> Thread;
    bool HasEnded = false, HasFailed = false;
    bool IsAwaited = false; // whether a sequence or a state waits for the end of this call
    Value Result;
    std::string Failure;
};

class LuaScript final : public Object {
public:
    static void Describe(DescriptionOf<LuaScript>& type);
    LuaScript(SlotGame& game, Ref<Interpreter> interpreter, std::string name);
    static LuaScript& Calling(lua_State* lua); // the script that called a function of the game

    const std::string& Name() const noexcept { return _name; }
    void LoadData(const std::string& id, const std::string& text);
    bool IsScriptDataLoaded(const std::string& id) const { return _loadedData.contains(id); }

    void SetGlobal(const std::string& name, const Value& value);
    // Sets a global to an object of the machine, or to the object's `method`. Scripts don't keep the object alive.
    void SetGuest(const std::string& name, const Ref<Object>& object, const std::string& method = {});
    Ref<LuaValue> Function(const std::string& name) const; // null if there is none of that name
    std::vector<std::string> Functions() const;            // the names of the script's own functions, sorted

    Ref<LuaCall> Start(const Ref<const LuaValue>& function, const std::vector<Value>& arguments = {},
                       bool isAwaited = false);
    bool HasEnded(const Ref<LuaCall>& call);
    bool HasEnded() const noexcept { return _hasEnded; } // whether the script itself has ended
    bool IsAwaited() const;                              // whether a sequence or state waits for the running call
    // Calls a function by its name. Throws if it fails, and returns an empty value if it waits.
    Value Call(const std::string& function, const std::vector<Value>& arguments = {});
    // Runs a function until it has ended. If there is no such function, logs an error and waits a frame.
    Routine Run(std::string function);
    void Wait(lua_State* routine, const Ref<LuaWait>& wait); // `routine` has yielded, or is about to

    // Runs a function of a script as a state of the stage. These functions run one at a time: the next one waits until
    // the current one has ended.
    Routine DoState(std::string state);

    // Calls the function for each event, until the script ends. Registering it again for the same event logs a warning.
    void RegisterForEvent(const std::string& event, const Ref<LuaValue>& callback, EventHandler handler);
    void UnregisterFromEvent(const std::string& event, const LuaValue& callback);
    void Tell(const std::string& event); // sends it to this script only

    void StopRoutines(); // routines that are waiting never continue
    void End();          // also removes its listeners

private:
    struct Listener {
        std::string event;
        Ref<LuaValue> callback;
        EventHandler handler;
    };
    static Routine GoOnAfter(Ref<LuaScript> self, Ref<LuaValue> routine, uint64_t number, Ref<LuaWait> wait,
                             std::shared_ptr<bool> isInCall);
    void GoOn(const Ref<LuaValue>& routine, int arguments);
    void Finish(lua_State* routine, int status, int results);
    void RestForThisFrame();

    void Log(const std::string& format, const Rest& values) const;
    void LogWarning(const std::string& format, const Rest& values) const;
    void LogError(const std::string& format, const Rest& values) const;
    void Print(const Rest& values) const;
    void Include(const std::string& id) const;
    void Pause() const {} // does nothing: there is no debugger

    SlotGame& _game;
    Ref<Interpreter> _interpreter;
    std::string _name;
    Ref<LuaValue> _globals;
    std::set<std::string> _libraries;         // the functions that every script has
    std::map<std::string, Value> _loadedData; // what the files have returned
    std::vector<Ref<LuaCall>> _calls;         // the calls that haven't ended
    std::map<lua_State*, uint64_t> _waiting;  // the number of each routine's latest wait
    std::map<uint64_t, RoutineId> _waits;
    uint64_t _lastWait = 0;
    std::vector<Listener> _listeners;
    std::string _currentState, _nextState;
    bool _isProcessingState = false, _hasEnded = false;
};

} // namespace ZodaDerira2
