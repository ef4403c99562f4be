#pragma once
// A script of a slot machine. It consists of one or more files that share a table of globals.
//
//     script->LoadData("fruit/Bonus", text);                          // ignored if that id is already loaded
//     script->SetGlobal("Lamp1", lamp);
//     const auto call = script->Start(script->Function("Bonus"), {Value(5)});
//     while (!script->HasEnded(call)) co_await NextFrame();           // or simply: co_await script->Run("Bonus")
//
// An error in a script is logged and ends the current call. Callbacks don't keep their script alive: it ends with its
// stage.
#include "slots/game/SlotGame.h"
#include "slots/scripts/LuaValue.h"

#include <set>

namespace ZodaDerira2 {

struct VariadicArguments;

// Returned by game functions that make a script wait. The script continues when the action ends, even if the action
// fails.
class LuaWait final : public Object {
public:
    static void Describe(DescriptionOf<LuaWait>&) {}
    explicit LuaWait(Routine action = []() -> Routine { co_return; }()) : Action(std::move(action)) {}

    Routine Action;
    Value Result;                   // returned to the script; set by the action
    std::function<void()> WhenDone; // called instead of resuming the coroutine; the script must resume it itself
};

struct LuaCall final : Object {
    static void Describe(DescriptionOf<LuaCall>&) {}
    Ref<const LuaValue> Function; // null for a coroutine that the script created itself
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
    static LuaScript& CallingScript(lua_State* lua); // the script that called a function of the game

    const std::string& Name() const noexcept { return _name; }
    void LoadData(const std::string& id, const std::string& text);
    bool IsScriptDataLoaded(const std::string& id) const { return _loadedData.contains(id); }

    void SetGlobal(const std::string& name, const Value& value);
    // Sets a global to an object of the machine, or to the object's `method`. Scripts don't keep the object alive.
    void SetWeakGlobal(const std::string& name, const Ref<Object>& object, const std::string& method = {});
    Ref<LuaValue> Function(const std::string& name) const; // null if there is no such function
    std::vector<std::string> FunctionNames() const;        // the names of the script's own functions, sorted

    Ref<LuaCall> Start(const Ref<const LuaValue>& function, const std::vector<Value>& arguments = {},
                       bool isAwaited = false);
    bool HasEnded(const Ref<LuaCall>& call);
    bool HasEnded() const noexcept { return _hasEnded; } // whether the script itself has ended
    bool IsAwaited() const;                              // whether a sequence or state waits for the running call
    // Calls a function by name. Throws if the function fails. Returns an empty value if the function waits.
    Value Call(const std::string& function, const std::vector<Value>& arguments = {});
    // Runs a function until it has ended. If there is no such function, logs an error and waits for one frame.
    Routine Run(std::string function);
    void Wait(lua_State* routine, const Ref<LuaWait>& wait); // call this right before `routine` yields

    // Runs a function of the script as a state of the stage, until it has ended. Does nothing if the last state was the
    // same function. If another state is still running, returns immediately: the function runs next, and further calls
    // are ignored until then.
    Routine DoState(std::string state);

    // Calls `handler` whenever `event` is dispatched, until the script ends. If `callback` is already registered for
    // the event, only logs a warning.
    void RegisterForEvent(const std::string& event, const Ref<LuaValue>& callback, EventHandler handler);
    void UnregisterFromEvent(const std::string& event, const LuaValue& callback);
    void NotifyListeners(const std::string& event); // calls only the handlers of this script

    void StopRoutines(); // waiting coroutines are never resumed
    void End();          // stops the coroutines and removes the script's listeners

private:
    struct Listener {
        std::string event;
        Ref<LuaValue> callback;
        EventHandler handler;
    };
    static Routine ResumeAfter(Ref<LuaScript> self, Ref<LuaValue> routine, uint64_t number, Ref<LuaWait> wait,
                               std::shared_ptr<bool> isInCall);
    void ResumeRoutine(const Ref<LuaValue>& routine, int arguments);
    void Finish(lua_State* routine, int status, int results);
    void MarkFrameAsOverrun();

    void Log(const std::string& format, const VariadicArguments& values) const;
    void LogWarning(const std::string& format, const VariadicArguments& values) const;
    void LogError(const std::string& format, const VariadicArguments& values) const;
    void Print(const VariadicArguments& values) const;
    void Include(const std::string& id) const;
    void Pause() const {} // does nothing: there is no debugger

    SlotGame& _game;
    Ref<Interpreter> _interpreter;
    std::string _name;
    Ref<LuaValue> _globals;
    std::set<std::string> _libraries;            // names of the functions that every script has
    std::map<std::string, Value> _loadedData;    // the result of each file, by its id
    std::vector<Ref<LuaCall>> _calls;            // the calls that haven't ended
    std::map<lua_State*, uint64_t> _latestWaits; // the number of each coroutine's latest wait
    std::map<uint64_t, RoutineId> _waitRoutines; // the game's routine for each wait, by number
    uint64_t _lastWait = 0;
    std::vector<Listener> _listeners;
    std::string _currentState, _nextState;
    bool _isProcessingState = false, _hasEnded = false;
};

} // namespace ZodaDerira2
