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
    for (const std::string& function : FunctionNames()) _libraries.insert(function);
    for (const char* function : {"Log", "LogWarning", "LogError", "Pause", "__verify_include", "include"})
        SetWeakGlobal(function, RefTo(this), function);
    SetWeakGlobal("print", RefTo(this), "Print");
}

LuaScript& LuaScript::CallingScript(lua_State* lua) {
    LuaScript* const script = Interpreter::Of(lua).Script;
    if (!script) throw InvalidOperationException("No script is running.");
    return *script;
}

// Globals.

void LuaScript::SetGlobal(const std::string& name, const Value& value) {
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    Push(lua, value);
    lua_rawset(lua, -3); // raw, because the script may have given its globals a metatable
    lua_pop(lua, 1);
}

void LuaScript::SetWeakGlobal(const std::string& name, const Ref<Object>& object, const std::string& method) {
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    PushWeakObject(lua, object);
    if (!method.empty()) PushMethod(lua, method);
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

std::vector<std::string> LuaScript::FunctionNames() const {
    std::vector<std::string> names;
    lua_State* const lua = _interpreter->Main();
    _globals->Push(lua);
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1)) {
        if (lua_type(lua, -2) != LUA_TSTRING || !lua_isfunction(lua, -1) || lua_iscfunction(lua, -1)) continue;
        if (const std::string name = lua_tostring(lua, -2); !_libraries.contains(name)) names.push_back(name);
    }
    lua_pop(lua, 1);
    std::ranges::sort(names); // Lua tables are unordered
    return names;
}

// Calls.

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
    ResumeRoutine(call->Thread, static_cast<int>(arguments.size()));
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

void LuaScript::ResumeRoutine(const Ref<LuaValue>& routine, int arguments) {
    const auto self = RefTo(this); // kept alive, because a script may end itself
    lua_State* const lua = routine->AsRoutine();
    LuaScript* const caller = std::exchange(_interpreter->Script, this);
    int results = 0;
    const int status = _interpreter->Resume(lua, arguments, results);
    _interpreter->Script = caller;
    if (status != LUA_YIELD) return Finish(lua, status, results);
    // The coroutine has yielded. If the script called coroutine.yield, the script must also resume the coroutine. The
    // yielded values are dropped.
    lua_pop(lua, results);
}

bool LuaScript::HasEnded(const Ref<LuaCall>& call) {
    lua_State* const lua = call->HasEnded ? nullptr : call->Thread->AsRoutine();
    if (lua && lua_status(lua) == LUA_YIELD) return false;
    std::erase(_calls, call); // still listed if the script itself resumed the coroutine until it ended
    return call->HasEnded = true;
}

// Stores the result or the error of a coroutine that has ended. Coroutines that scripts create themselves aren't in
// `_calls`, because the game doesn't wait for them.
void LuaScript::Finish(lua_State* routine, int status, int results) {
    const auto found = std::ranges::find_if(_calls, [&](const auto& c) { return c->Thread->AsRoutine() == routine; });
    const Ref<LuaCall> call = found == _calls.end() ? New<LuaCall>() : *found;
    if (found != _calls.end()) _calls.erase(found);
    call->HasEnded = true;
    if (status == LUA_OK) {
        if (results > 0) call->Result = ReadValue(routine, -results);
    } else {
        call->HasFailed = true;
        if (_interpreter->HasRunTooLong()) {
            if (call->Function) call->Function->_hasRunTooLong = true;
            MarkFrameAsOverrun();
        }
        // The error may be any value. Only strings are read, because converting a table to a string could run the
        // script again.
        call->Failure = lua_type(routine, -1) == LUA_TSTRING ? lua_tostring(routine, -1) : luaL_typename(routine, -1);
        // Uses the main stack, because the coroutine's own stack is full after an infinite recursion.
        lua_State* const lua = _interpreter->Main();
        luaL_traceback(lua, routine, call->Failure.c_str(), 0);
        QzLogger::LogError("LUA", "{0}", lua_tostring(lua, -1));
        lua_pop(lua, 1);
    }
    lua_settop(routine, 0);
}

void LuaScript::MarkFrameAsOverrun() {
    const auto mark = [](Ref<Interpreter> interpreter) -> Routine {
        interpreter->IsFrameOverrun = true;
        co_await EndOfFrame();
        interpreter->IsFrameOverrun = false;
    };
    if (!_hasEnded && !_interpreter->IsFrameOverrun) _game.StartRoutine(mark(_interpreter));
}

// Waiting.

void LuaScript::Wait(lua_State* lua, const Ref<LuaWait>& wait) {
    if (_hasEnded) return; // the coroutine is never resumed
    const uint64_t number = ++_lastWait;
    _latestWaits[lua] = number;
    lua_pushthread(lua);
    const auto routine = New<LuaValue>(lua, -1);
    lua_pop(lua, 1);
    const auto isInCall = std::make_shared<bool>(true);
    const RoutineId id = _game.StartRoutine(ResumeAfter(RefTo(this), routine, number, wait, isInCall));
    *isInCall = false;
    if (_game.GetWorld().Routines.IsRunning(id)) _waitRoutines[number] = id;
}

Routine LuaScript::ResumeAfter(Ref<LuaScript> self, Ref<LuaValue> routine, uint64_t number, Ref<LuaWait> wait,
                               std::shared_ptr<bool> isInCall) {
    co_await SlotGame::CatchAndReport(std::move(wait->Action));
    if (*isInCall) co_await NextFrame();
    self->_waitRoutines.erase(number);
    lua_State* const lua = routine->AsRoutine();
    if (self->_hasEnded || !lua) co_return;
    if (wait->WhenDone) co_return wait->WhenDone();
    // The script may have resumed the coroutine itself, so the coroutine may already be waiting for something else.
    const auto latest = self->_latestWaits.find(lua);
    if (latest == self->_latestWaits.end() || latest->second != number) co_return;
    self->_latestWaits.erase(latest);
    if (lua_status(lua) != LUA_YIELD) co_return;
    Push(lua, wait->Result); // nil if there is no result
    self->ResumeRoutine(routine, 1);
}

void LuaScript::StopRoutines() {
    for (const auto& [number, id] : std::exchange(_waitRoutines, {})) _game.GetWorld().Routines.Stop(id);
    _latestWaits.clear();
    for (const Ref<LuaCall>& call : std::exchange(_calls, {})) call->HasEnded = true; // so that nothing waits for them
}

void LuaScript::End() {
    _hasEnded = true;
    StopRoutines();
    for (const Listener& listener : std::exchange(_listeners, {}))
        _game.Events->UnRegisterEvent(listener.event, listener.handler);
}

// Events.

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

void LuaScript::NotifyListeners(const std::string& event) {
    for (const Listener& listener : std::vector(_listeners)) // a copy, because a listener may unregister itself
        if (listener.event == event) listener.handler({});
}

// States.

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

// Functions that every script has.

void LuaScript::Describe(DescriptionOf<LuaScript>& type) {
    type.Method("Log", &LuaScript::Log, {"format", "values"});
    type.Method("LogWarning", &LuaScript::LogWarning, {"format", "values"});
    type.Method("LogError", &LuaScript::LogError, {"format", "values"});
    type.Method("Print", &LuaScript::Print, {"values"});
    type.Method("Pause", &LuaScript::Pause);
    type.Method("__verify_include", &LuaScript::IsScriptDataLoaded, {"id"});
    type.Method("include", &LuaScript::Include, {"id"});
}

static std::vector<std::string> TextsOf(const VariadicArguments& values) {
    std::vector<std::string> texts;
    for (const Value& value : values.values) texts.push_back(TextForScripts(value));
    return texts;
}

static void Write(LoggingLevel level, const std::string& format, const VariadicArguments& values) {
    const auto texts = TextsOf(values);
    std::vector<TextArgument> arguments(texts.begin(), texts.end());
    for (size_t i = 0; i < texts.size(); ++i)
        if (values.values[i].Is<double>()) arguments[i] = values.values[i]; // for formats such as {0:N2}
    QzLogger::Log("LUA", level, FormatOrRawWith(InvariantCulture(), format, arguments));
}

void LuaScript::Log(const std::string& format, const VariadicArguments& values) const {
    Write(LoggingLevel::Normal, format, values);
}
void LuaScript::LogWarning(const std::string& format, const VariadicArguments& values) const {
    Write(LoggingLevel::Warning, format, values);
}
void LuaScript::LogError(const std::string& format, const VariadicArguments& values) const {
    Write(LoggingLevel::Error, format, values);
}
void LuaScript::Print(const VariadicArguments& values) const {
    QzLogger::Log("LUA", LoggingLevel::Normal, Join(TextsOf(values), "\t"));
}

// Only checks that the file has been loaded, because included files run before the file that includes them (see
// LuaGameScriptsManager.h).
void LuaScript::Include(const std::string& id) const {
    if (!IsScriptDataLoaded(id)) QzLogger::LogError("LUA", "Include file: {0} not loaded", id);
}

} // namespace ZodaDerira2
