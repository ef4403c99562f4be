#include "slots/scripts/Interpreter.h"

#include "slots/scripts/Libraries.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

static constexpr size_t cMostMemory = size_t{64} << 20;
static constexpr int64_t cMostWork = 20'000'000; // a fifth of a second
static constexpr int cWorkStep = 100;
static constexpr int64_t cHostWork = 200; // what a call of the game counts as
// One instruction may copy megabytes, so the clock counts, too. The sanitizers make everything several times slower.
#if __has_feature(address_sanitizer)
static constexpr std::chrono::milliseconds cMostTime{5000};
#else
static constexpr std::chrono::milliseconds cMostTime{500};
#endif
static constexpr int cDeepest = 5000; // calls within each other

Interpreter::Interpreter(SceneObject& root) : _root(&root) {
    _main = lua_newstate(&Allocate, this);
    if (!_main) throw std::bad_alloc();
    *static_cast<Interpreter**>(lua_getextraspace(_main)) = this; // all routines get a copy
    OpenLibraries(_main, &RaiseIfSpent);
    const auto count = [](lua_State* lua, lua_Debug* now) {
        CountWork(lua, cWorkStep);
        if (lua_getstack(lua, cDeepest, now)) luaL_error(lua, "too many calls within each other");
    };
    lua_sethook(_main, count, LUA_MASKCOUNT, cWorkStep);
}

Interpreter::~Interpreter() { lua_close(_main); }

Interpreter& Interpreter::Of(lua_State* lua) { return **static_cast<Interpreter**>(lua_getextraspace(lua)); }

void Interpreter::PushGlobals() const { ZodaDerira2::PushGlobals(_main); }

void* Interpreter::Allocate(void* interpreter, void* block, size_t oldSize, size_t size) {
    auto& self = *static_cast<Interpreter*>(interpreter);
    if (!block) oldSize = 0; // it says what the block is for
    if (size > oldSize && self._isLimited && self._memory + size - oldSize > cMostMemory) return nullptr;
    if (size == 0) {
        std::free(block);
        self._memory -= oldSize;
        return nullptr;
    }
    void* const moved = std::realloc(block, size);
    if (moved) self._memory += size - oldSize;
    return moved;
}

void Interpreter::CountWork(lua_State* lua, int64_t instructions) {
    int64_t& work = Of(lua)._work;
    const bool isStep = work / cWorkStep != (work + instructions) / cWorkStep; // the clock isn't for every letter
    work += instructions;
    if (isStep) RaiseIfSpent(lua);
}

// Only a script that runs can have an error.
int Interpreter::RaiseIfSpent(lua_State* lua) {
    const Interpreter& self = Of(lua);
    const bool isSpent = self._isLimited && (self._work > cMostWork || Clock::now() - self._begun > cMostTime);
    return isSpent ? luaL_error(lua, "the script runs for too long") : 0;
}

int Interpreter::Resume(lua_State* routine, int arguments, int& results) {
    const auto during = RefTo(this); // a script may end its machine
    if (!_running) {
        _work = 0;
        _begun = Clock::now();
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
    : _interpreter(Of(caller)), _before(_interpreter._running), _wasLimited(_interpreter._isLimited) {
    _interpreter._running = caller; // it may be a routine of the script's own
    _interpreter._isLimited = false;
    _interpreter._work += cHostWork;
}
Interpreter::HostWork::~HostWork() {
    _interpreter._running = _before;
    _interpreter._isLimited = _wasLimited;
}

} // namespace ZodaDerira2
