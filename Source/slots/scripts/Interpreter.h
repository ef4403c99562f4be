#pragma once
// Runs the Lua scripts of one slot machine. Scripts may come from downloaded bundles, so they are untrusted: they have
// no access to files, processes or native code. A script that runs for too long or uses too much memory is stopped with
// an error.
//
//     const auto interpreter = New<Interpreter>(machine.Root());
//     lua_State* lua = interpreter->Main();       // memory is only limited while a script runs
//     interpreter->PushGlobals();                 // pushes a new table with the libraries, for one script
//     interpreter->Resume(routine, 0, results);   // returns an error status if the script fails
//
// Most code should use LuaScript.h instead.
#include "slots/game/KeptMemory.h"

#include <chrono>

struct lua_State;

namespace ZodaDerira2 {

class LuaScript;

class Interpreter final : public Object {
public:
    explicit Interpreter(SceneObject& root); // the root object of the machine
    ~Interpreter() override;
    static Interpreter& Of(lua_State* lua);

    lua_State* Main() const noexcept { return _main; }
    void PushGlobals() const;

    LuaScript* Script = nullptr; // the running script, or null
    bool IsFrameOverrun = false; // whether a script has run for too long in this frame

    // Runs a coroutine until it yields, ends or fails. Returns the status from lua_resume.
    int Resume(lua_State* routine, int arguments, int& results);
    lua_State* Running() const noexcept { return _running; } // null if no coroutine runs
    // Whether scripts have exceeded the work or time limit since the game last called one.
    bool HasRunTooLong() const { return _work > cMaxWork || IsOutOfTime(); }

    // Adds to the work that scripts have done since the game last called one. Raises a Lua error if the limit is
    // exceeded.
    static void CountWork(lua_State* lua, int64_t instructions);
    // Adds work that the game does for a script. Throws an exception if the limit is exceeded.
    static void CountHostWork(lua_State* lua, int64_t instructions);

    // Whether the object belongs to this machine. Scripts can't use other objects on the screen. Objects that aren't in
    // a world yet count as the machine's.
    bool IsOfMachine(const EngineObject& object) const;

    // Tracks the memory that the game allocates on behalf of scripts.
    KeptMemory::Account& Kept() const noexcept { return *_kept; }

    using Clock = std::chrono::steady_clock;

    // A scope in which the game works for a script. In this scope, Lua's memory isn't limited, but the call counts as
    // the script's work. The constructor raises a Lua error if the script has already exceeded a limit.
    class HostWork {
    public:
        explicit HostWork(lua_State* caller);
        ~HostWork();

    private:
        Interpreter& _interpreter;
        lua_State* _runningBefore;
        bool _wasLimited; // false inside another HostWork
        Clock::time_point _since = Clock::now();
        Clock::duration _excusedBefore;
        KeptMemory::Scope _keeping;
    };

private:
    static constexpr int64_t cMaxWork = 20'000'000; // instructions, about a fifth of a second

    static void* Allocate(void* interpreter, void* block, size_t oldSize, size_t size);
    static int CountFromLua(lua_State* lua);
    static int RaiseIfOverLimit(lua_State* lua);
    bool IsOutOfTime() const;

    Handle<SceneObject> _root;
    lua_State* _main = nullptr;
    lua_State* _running = nullptr;        // the running coroutine, or null
    size_t _memory = 0;                   // bytes allocated by Lua
    int64_t _work = 0;                    // instructions since the game last called a script
    Clock::time_point _begun;             // when the game last called a script
    Clock::duration _threadTimeAtStart{}; // this thread's processor time at `_begun`
    Clock::duration _excused{};           // extra time for the work that the game does for scripts
    bool _isLimited = false;              // true while a script runs, except while the game works for it
    const Ref<KeptMemory::Account> _kept = New<KeptMemory::Account>();
};

} // namespace ZodaDerira2
