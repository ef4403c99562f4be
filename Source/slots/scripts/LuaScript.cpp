#include "slots/scripts/LuaScript.h"

#include "slots/scripts/Exchange.h"
#include "slots/scripts/Userdata.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

LuaScript::LuaScript(SlotGame& game, Ref<Interpreter> interpreter, std::string name)
    : _game(game), _interpreter(std::move(interpreter)), _name(std::move(name)) {
    _interpreter->PushGlobals();
    _globals = New<LuaValue>(_interpreter->Main(), -1);
    lua_pop(_interpreter->Main(), 1);
    for (const std::string& function : Functions()) _libraries.insert(function);
    for (const char* function : {"Log", "LogWarning", "LogError", "Pause", "__verify_include", "include"})
        SetGuest(function, RefTo(this), function);
    SetGuest("print", RefTo(this), "Print");
}

LuaScript& LuaScript::Calling(lua_State* lua) {
    LuaScript* const script = Interpreter::Of(lua).Script;
    if (!script) throw InvalidOperationException("No script is running.");
    return *script;
}

// --- globals

void LuaScript::SetGlobal(const std::string& name, const Value& value) {
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    Push(lua, value);
    lua_rawset(lua, -3); // raw, because the script may have given its globals a metatable
    lua_pop(lua, 1);
}

void LuaScript::SetGuest(const std::string& name, const Ref<Object>& object, const std::string& method) {
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    PushGuest(lua, object);
    if (!method.empty()) PushMember(lua, method);
    lua_rawset(lua, -3);
    lua_pop(lua, 1);
}

Ref<LuaValue> LuaScript::Function(const std::string& name) const {
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    lua_rawget(lua, -2);
    const Ref<LuaValue> function = lua_isfunction(lua, -1) ? New<LuaValue>(lua, -1) : nullptr;
    lua_pop(lua, 2);
    return function;
}

std::vector<std::string> LuaScript::Functions() const {
    std::vector<std::string> names;
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
        if (lua_type(lua, -2) != LUA_TSTRING || !lua_isfunction(lua, -1) || lua_iscfunction(lua, -1)) continue;
        if (const std::string name = lua_tostring(lua, -2); !_libraries.contains(name)) names.push_back(name);
    }
    lua_pop(lua, 1);
    std::ranges::sort(names); // a table has no order of its own
    return names;
}

// --- calls

void LuaScript::LoadData(const std::string& id, const std::string& text) {
    if (_hasEnded || IsScriptDataLoaded(id)) return;
    lua_State* const lua = _interpreter->Main();
    if (luaL_loadbufferx(lua, text.data(), text.size(), ("@" + id).c_str(), "t") != LUA_OK) {
        QzLogger::LogError("LUA", "{0}", lua_tostring(lua, -1));
        return lua_pop(lua, 1);
    }
    _globals->Push(lua);
    lua_setupvalue(lua, -2, 1);
    const auto chunk = New<LuaValue>(lua, -1);
    lua_pop(lua, 1);
    const Ref<LuaCall> call = Start(chunk);
    if (!call->HasFailed) _loadedData[id] = call->Result;
}

Ref<LuaCall> LuaScript::Start(const Ref<const LuaValue>& function, const std::vector<Value>& arguments,
                              bool isAwaited) {
    const auto call = New<LuaCall>();
    call->IsAwaited = isAwaited;
    if (_hasEnded || !function) {
        call->HasEnded = true;
        return call;
    }
    call->Function = function;
    lua_State* const lua = lua_newthread(_interpreter->Main());
    call->Thread = New<LuaValue>(_interpreter->Main(), -1);
    lua_pop(_interpreter->Main(), 1);
    _calls.push_back(call);
    lua_checkstack(lua, static_cast<int>(arguments.size()) + 1);
    function->Push(lua);
    for (const Value& argument : arguments) Push(lua, argument);
    GoOn(call->Thread, static_cast<int>(arguments.size()));
    return call;
}

bool LuaScript::IsAwaited() const {
    return std::ranges::any_of(_calls, [&](const Ref<LuaCall>& call) {
        return call->IsAwaited && call->Thread->AsRoutine() == _interpreter->Running();
    });
}

Value LuaScript::Call(const std::string& function, const std::vector<Value>& arguments) {
    const Ref<LuaValue> found = Function(function);
    if (!found) throw InvalidOperationException(_name + " has no function " + function + ".");
    const Ref<LuaCall> call = Start(found, arguments);
    if (call->HasFailed) throw InvalidOperationException(call->Failure);
    return call->Result;
}

Routine LuaScript::Run(std::string name) {
    const auto self = RefTo(this);
    const Ref<LuaValue> function = Function(name);
    if (!function) {
        QzLogger::LogError("LUA", "The value passed is not a function: {0} of {1}", name, _name);
        co_return co_await NextFrame();
    }
    const Ref<LuaCall> call = Start(function, {}, !_game.IsStepUnawaited);
    while (!HasEnded(call)) co_await NextFrame();
}

void LuaScript::GoOn(const Ref<LuaValue>& routine, int arguments) {
    const auto self = RefTo(this); // kept alive, because a script may end itself
    lua_State* const lua = routine->AsRoutine();
    LuaScript* const caller = std::exchange(_interpreter->Script, this);
    int results = 0;
    const int status = _interpreter->Resume(lua, arguments, results);
    _interpreter->Script = caller;
    if (status != LUA_YIELD) return Finish(lua, status, results);
    // Drops the values that the script has passed to coroutine.yield. The script also resumes such a routine itself.
    lua_pop(lua, results);
}

bool LuaScript::HasEnded(const Ref<LuaCall>& call) {
    lua_State* const lua = call->HasEnded ? nullptr : call->Thread->AsRoutine();
    if (lua && lua_status(lua) == LUA_YIELD) return false;
    std::erase(_calls, call); // needed if the script itself has resumed the routine until its end
    return call->HasEnded = true;
}

// A routine that the script has created itself isn't in `_calls`, because nothing waits for its end.
void LuaScript::Finish(lua_State* routine, int status, int results) {
    const auto found = std::ranges::find_if(_calls, [&](const auto& c) { return c->Thread->AsRoutine() == routine; });
    const Ref<LuaCall> call = found == _calls.end() ? New<LuaCall>() : *found;
    if (found != _calls.end()) _calls.erase(found);
    call->HasEnded = true;
    if (status == LUA_OK) {
        if (results > 0) call->Result = Take(routine, -results);
    } else {
        call->HasFailed = true;
        if (_interpreter->HasRunTooLong()) {
            if (call->Function) call->Function->_hasRunTooLong = true;
            RestForThisFrame();
        }
        // The error may be any value, and converting a table to a string would run the script again.
        call->Failure = lua_type(routine, -1) == LUA_TSTRING ? lua_tostring(routine, -1) : luaL_typename(routine, -1);
        // Uses the main stack: after an endless recursion, the routine's own stack is full.
        lua_State* const lua = _interpreter->Main();
        luaL_traceback(lua, routine, call->Failure.c_str(), 0);
        QzLogger::LogError("LUA", "{0}", lua_tostring(lua, -1));
        lua_pop(lua, 1);
    }
    lua_settop(routine, 0);
}

void LuaScript::RestForThisFrame() {
    const auto rest = [](Ref<Interpreter> interpreter) -> Routine {
        interpreter->IsFrameSpent = true;
        co_await EndOfFrame();
        interpreter->IsFrameSpent = false;
    };
    if (!_hasEnded && !_interpreter->IsFrameSpent) _game.StartRoutine(rest(_interpreter));
}

// --- waiting

void LuaScript::Wait(lua_State* lua, const Ref<LuaWait>& wait) {
    if (_hasEnded) return; // the routine never continues
    const uint64_t number = ++_lastWait;
    _waiting[lua] = number;
    lua_pushthread(lua);
    const auto routine = New<LuaValue>(lua, -1);
    lua_pop(lua, 1);
    const auto isInCall = std::make_shared<bool>(true);
    const RoutineId id = _game.StartRoutine(GoOnAfter(RefTo(this), routine, number, wait, isInCall));
    *isInCall = false;
    if (_game.GetWorld().Routines.IsRunning(id)) _waits[number] = id;
}

Routine LuaScript::GoOnAfter(Ref<LuaScript> self, Ref<LuaValue> routine, uint64_t number, Ref<LuaWait> wait,
                             std::shared_ptr<bool> isInCall) {
    co_await SlotGame::Reported(std::move(wait->Action));
    if (*isInCall) co_await NextFrame();
    self->_waits.erase(number);
    lua_State* const lua = routine->AsRoutine();
    if (self->_hasEnded || !lua) co_return;
    if (wait->WhenDone) co_return wait->WhenDone();
    // The script may have resumed the routine itself, and the routine may already wait for something else.
    const auto latest = self->_waiting.find(lua);
    if (latest == self->_waiting.end() || latest->second != number) co_return;
    self->_waiting.erase(latest);
    if (lua_status(lua) != LUA_YIELD) co_return;
    Push(lua, wait->Result); // nil if there is none
    self->GoOn(routine, 1);
}

void LuaScript::StopRoutines() {
    for (const auto& [number, id] : std::exchange(_waits, {})) _game.GetWorld().Routines.Stop(id);
    _waiting.clear();
    for (const Ref<LuaCall>& call : std::exchange(_calls, {})) call->HasEnded = true; // so that nothing waits for them
}

void LuaScript::End() {
    _hasEnded = true;
    StopRoutines();
    for (const Listener& listener : std::exchange(_listeners, {}))
        _game.Events->UnRegisterEvent(listener.event, listener.handler);
}

// --- events

void LuaScript::RegisterForEvent(const std::string& event, const Ref<LuaValue>& callback, EventHandler handler) {
    for (const Listener& listener : _listeners)
        if (listener.event == event && *listener.callback == *callback)
            return QzLogger::LogWarning("LUA", "Trying to add duplicated callback to event: {0}", event);
    _listeners.push_back({event, callback, handler});
    _game.Events->RegisterEvent(event, std::move(handler));
}

void LuaScript::UnregisterFromEvent(const std::string& event, const LuaValue& callback) {
    std::erase_if(_listeners, [&](const Listener& listener) {
        if (listener.event != event || !(*listener.callback == callback)) return false;
        _game.Events->UnRegisterEvent(event, listener.handler);
        return true;
    });
}

void LuaScript::Tell(const std::string& event) {
    for (const Listener& listener : std::vector(_listeners)) // a copy, because a listener may unregister itself
        if (listener.event == event) listener.handler({});
}

// --- states

Routine LuaScript::DoState(std::string state) {
    const auto self = RefTo(this);
    if (!_nextState.empty() || state == _currentState) co_return;
    _nextState = std::move(state);
    if (std::exchange(_isProcessingState, true)) co_return;
    while (!_nextState.empty() && !_hasEnded) {
        _currentState = std::exchange(_nextState, {});
        const Ref<LuaValue> function = Function(_currentState);
        if (!function) continue;
        const Ref<LuaCall> call = Start(function, {}, true);
        while (!HasEnded(call)) co_await NextFrame();
    }
    _isProcessingState = false;
}

// --- functions that every script has

void LuaScript::Describe(DescriptionOf<LuaScript>& type) {
    type.Method("Log", &LuaScript::Log, {"format", "values"});
    type.Method("LogWarning", &LuaScript::LogWarning, {"format", "values"});
    type.Method("LogError", &LuaScript::LogError, {"format", "values"});
    type.Method("Print", &LuaScript::Print, {"values"});
    type.Method("Pause", &LuaScript::Pause);
    type.Method("__verify_include", &LuaScript::IsScriptDataLoaded, {"id"});
    type.Method("include", &LuaScript::Include, {"id"});
}

static std::vector<std::string> TextsOf(const Rest& values) {
    std::vector<std::string> texts;
    for (const Value& value : values.values) texts.push_back(value.IsEmpty() ? "nil" : value.ToString());
    return texts;
}

static void Write(LoggingLevel level, const std::string& format, const Rest& values) {
    const auto texts = TextsOf(values);
    const std::vector<TextArgument> arguments(texts.begin(), texts.end());
    QzLogger::Log("LUA", level, FormatOrRawWith(InvariantCulture(), format, arguments));
}

void LuaScript::Log(const std::string& format, const Rest& values) const {
    Write(LoggingLevel::Normal, format, values);
}
void LuaScript::LogWarning(const std::string& format, const Rest& values) const {
    Write(LoggingLevel::Warning, format, values);
}
void LuaScript::LogError(const std::string& format, const Rest& values) const {
    Write(LoggingLevel::Error, format, values);
}
void LuaScript::Print(const Rest& values) const {
    QzLogger::Log("LUA", LoggingLevel::Normal, Join(TextsOf(values), "\t"));
}

// Only checks the id: included files have been run before the file that includes them (LuaGameScriptsManager.h).
void LuaScript::Include(const std::string& id) const {
    if (!IsScriptDataLoaded(id)) QzLogger::LogError("LUA", "Include file: {0} not loaded", id);
}

} // namespace ZodaDerira2
