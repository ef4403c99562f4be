#pragma once
// Runs the Lua scripts of one slot machine. Scripts may come with downloaded bundles, so they aren't trusted: they
// can't reach files, processes or native code, and one that never ends or takes more and more memory gets an error.
//
//     const auto interpreter = New<Interpreter>(machine.Root());
//     lua_State* lua = interpreter->Main();       // outside a script nothing fails: memory isn't limited there
//     interpreter->PushGlobals();                 // a new table with the libraries: each script has one of its own
//     interpreter->Resume(routine, 0, results);   // errors of a script end here
//
// Other code uses LuaScript.h.
#include "slots/game/KeptMemory.h"

#include <chrono>

struct lua_State;

namespace ZodaDerira2 {

class LuaScript;

class Interpreter final : public Object {
public:
    explicit Interpreter(SceneObject& root); // the root of the machine
    ~Interpreter() override;
    static Interpreter& Of(lua_State* lua);

    lua_State* Main() const noexcept { return _main; }
    void PushGlobals() const;

    LuaScript* Script = nullptr; // the one that runs now
    bool IsFrameSpent = false;   // whether a script has run for too long in this frame

    // Continues a routine until it waits, ends or fails. Returns what lua_resume returns.
    int Resume(lua_State* routine, int arguments, int& results);
    lua_State* Running() const noexcept { return _running; }                 // the routine, if any
    bool HasRunTooLong() const { return _work > cMaxWork || IsOutOfTime(); } // since the game last called a script

    // Adds to the work that the script has done since the game called it. If that is too much, raises an error in the
    // script.
    static void CountWork(lua_State* lua, int64_t instructions);
    // The same for work that the game does for the script, but this one throws an exception.
    static void CountHostWork(lua_State* lua, int64_t instructions);

    // Scripts see the objects of their machine, and not the rest of the screen. Objects that are in no world yet count
    // as the machine's.
    bool IsOfMachine(const EngineObject& object) const;

    // The memory that the game keeps for scripts.
    KeptMemory::Account& Kept() const noexcept { return *_kept; }

    using Clock = std::chrono::steady_clock;

    // Exists while the game works for a script: memory isn't limited then, and the work counts. The constructor raises
    // an error in the script if the script has already done too much work.
    class HostWork {
    public:
        explicit HostWork(lua_State* caller);
        ~HostWork();

    private:
        Interpreter& _interpreter;
        lua_State* _before;
        bool _wasLimited; // false inside other work of the game
        Clock::time_point _since = Clock::now();
        Clock::duration _excusedBefore;
        KeptMemory::Scope _keeping;
    };

private:
    static constexpr int64_t cMaxWork = 20'000'000; // instructions: a fifth of a second

    static void* Allocate(void* interpreter, void* block, size_t oldSize, size_t size);
    static int Count(lua_State* lua);
    static int RaiseIfSpent(lua_State* lua);
    bool IsOutOfTime() const;

    Handle<SceneObject> _root;
    lua_State* _main = nullptr;
    lua_State* _running = nullptr;        // the routine that runs now, if any
    size_t _memory = 0;                   // bytes
    int64_t _work = 0;                    // instructions since the game last called a script
    Clock::time_point _begun;             // when the game last called a script
    Clock::duration _threadTimeAtStart{}; // this thread's processor time by then
    Clock::duration _excused{};           // most of the time that the game has worked for the script since then
    bool _isLimited = false;              // true while a script runs, except while the game works for it
    const Ref<KeptMemory::Account> _kept = New<KeptMemory::Account>();
};

} // namespace ZodaDerira2
