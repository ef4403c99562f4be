#include "slots/scripts/Interpreter.h"

#include "slots/scripts/Libraries.h"

#include <ctime>
#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

static constexpr size_t cMaxMemory = size_t{64} << 20;
static constexpr int cWorkStep = 100;
static constexpr int64_t cHostWork = 200; // a script's call to a game function counts as this many instructions
static constexpr size_t cBytesPerInstruction = 32; // allocating this many bytes takes as long as one instruction
// A script's work is counted in instructions, so that an endless script is stopped at the same point on every computer.
// The time limit is for work that isn't counted, such as comparing long strings. It is longer in sanitizer builds,
// because they are many times slower on a busy computer.
#if __has_feature(address_sanitizer)
static constexpr std::chrono::milliseconds cMaxTime{10'000};
#else
static constexpr std::chrono::milliseconds cMaxTime{500};
#endif
static constexpr int cMaxNestedCalls = 1000;

// Returns the processor time that this thread has used. Time in which the thread didn't run doesn't count, for example
// while the game was in the background.
static std::chrono::steady_clock::duration WorkOfThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

Interpreter::Interpreter(SceneObject& root) : _root(&root) {
    _main = lua_newstate(&Allocate, this);
    if (!_main) throw std::bad_alloc();
    *static_cast<Interpreter**>(lua_getextraspace(_main)) = this; // Lua copies this pointer into each new coroutine
    OpenLibraries(_main, &CountFromLua);
    const auto count = [](lua_State* lua, lua_Debug*) { CountWork(lua, cWorkStep); };
    lua_sethook(_main, count, LUA_MASKCOUNT, cWorkStep);
}

Interpreter::~Interpreter() { lua_close(_main); }

Interpreter& Interpreter::Of(lua_State* lua) { return **static_cast<Interpreter**>(lua_getextraspace(lua)); }

void Interpreter::PushGlobals() const { ZodaDerira2::PushGlobals(_main); }

void* Interpreter::Allocate(void* interpreter, void* block, size_t oldSize, size_t size) {
    auto& self = *static_cast<Interpreter*>(interpreter);
    if (!block) oldSize = 0; // for a new block, Lua passes the type of the object instead
    if (size > oldSize && self._isLimited && self._memory + size - oldSize > cMaxMemory) return nullptr;
    if (size == 0) {
        std::free(block);
        self._memory -= oldSize;
        return nullptr;
    }
    void* const moved = std::realloc(block, size);
    if (!moved) return nullptr;
    self._memory += size - oldSize;
    if (self._isLimited && size > oldSize) self._work += static_cast<int64_t>(size / cBytesPerInstruction);
    return moved;
}

void Interpreter::CountWork(lua_State* lua, int64_t instructions) {
    int64_t& work = Of(lua)._work;
    // The limits aren't checked in every call, because reading the clock is slow.
    const bool isCheckDue = work / cWorkStep != (work + instructions) / cWorkStep;
    work += instructions;
    if (isCheckDue) RaiseIfOverLimit(lua);
}

int Interpreter::CountFromLua(lua_State* lua) {
    Of(lua)._work += std::max<lua_Integer>(luaL_optinteger(lua, 1, 0), 0);
    return RaiseIfOverLimit(lua);
}

void Interpreter::CountHostWork(lua_State* lua, int64_t instructions) {
    Interpreter& self = Of(lua);
    self._work += instructions;
    if (self._running && self._work > cMaxWork) throw InvalidOperationException("The script runs for too long.");
}

bool Interpreter::IsOutOfTime() const {
    const auto max = cMaxTime + _excused;
    return Clock::now() - _begun > max && WorkOfThread() - _threadTimeAtStart > max; // the slower check comes last
}

// Raises a Lua error if the script has exceeded a limit. Does nothing while the game works for the script.
int Interpreter::RaiseIfOverLimit(lua_State* lua) {
    const Interpreter& self = Of(lua);
    if (!self._isLimited) return 0;
    if (self.HasRunTooLong()) return luaL_error(lua, "the script runs for too long");
    if (lua_Debug call; lua_getstack(lua, cMaxNestedCalls, &call)) return luaL_error(lua, "too many nested calls");
    if (self._kept->bytes <= cMaxMemory) return 0;
    lua_gc(lua, LUA_GCCOLLECT); // Lua's garbage may keep much of this memory alive
    return self._kept->bytes > cMaxMemory ? luaL_error(lua, "not enough memory for what the game keeps") : 0;
}

int Interpreter::Resume(lua_State* routine, int arguments, int& results) {
    const auto keepAlive = RefTo(this); // a script may end its machine
    if (!_running) {
        _work = 0;
        _begun = Clock::now();
        _threadTimeAtStart = WorkOfThread();
        _excused = {};
    }
    lua_State* const caller = std::exchange(_running, routine);
    const bool wasLimited = std::exchange(_isLimited, true);
    const int status = lua_resume(routine, caller, arguments, &results);
    _isLimited = wasLimited;
    _running = caller;
    return status;
}

bool Interpreter::IsOfMachine(const EngineObject& object) const {
    const auto* component = dynamic_cast<const Component*>(&object);
    const auto* at = component ? &component->Owner() : dynamic_cast<const SceneObject*>(&object);
    return !at || !at->GetWorld() || (_root && at->IsBelow(*_root));
}

Interpreter::HostWork::HostWork(lua_State* caller)
    : _interpreter((RaiseIfOverLimit(caller), Of(caller))), _runningBefore(_interpreter._running),
      _wasLimited(_interpreter._isLimited), _excusedBefore(_interpreter._excused), _keeping(_interpreter.Kept()) {
    _interpreter._running = caller; // may be a coroutine that the script has created
    _interpreter._isLimited = false;
    _interpreter._work += cHostWork;
}
Interpreter::HostWork::~HostWork() {
    _interpreter._running = _runningBefore;
    _interpreter._isLimited = _wasLimited;
    _interpreter._excused = _excusedBefore + (Clock::now() - _since) * 3 / 4;
}

} // namespace ZodaDerira2
