#pragma once
// The scripts of a slot machine, by name: "gamescript" is created again for each stage, "servermodelscript" lasts as
// long as the machine and sees each reply of the host before the models do. A service of the machine.
//
//     "LuaShared": {"Scripts": ["common"], "Models": ["replies"]},                  // files of the machine's bundle
//     "Stages": {"Bonus": {"LuaConfig": {"Scripts": ["bonus"]}, …}}                 // bonus.lua
//
//     auto& scripts = game.Service<LuaGameScriptsManager>();
//     if (const auto script = scripts.GetScript("gamescript")) co_await script->Run("Intro");
//
// A file names the files that it needs at its very top, each in a line `include "util"`. They are run before it, and
// only once. A path with folders names its bundle, too: "common/slots/util" is util.lua of common/slots.
//
// Code outside of functions runs before the machine's names are defined (Globals.h), so it can't use them.
//
// Each function of a script is also a state of the stage, unless the stage's configuration has a state of that name.
// When the state is entered, the function runs to its end. These states have no transitions: to leave one, send
// CHANGE_STATE with the name of the next state.
#include "slots/scripts/LuaScript.h"
#include "slots/stages/StageView.h"

namespace ZodaDerira2 {

class LuaGameScriptsManager : public Object {
public:
    static constexpr const char *cGameScript = "gamescript", *cModelScript = "servermodelscript";

    static void Describe(DescriptionOf<LuaGameScriptsManager>& type);
    explicit LuaGameScriptsManager(SlotGame& game);

    Ref<LuaScript> GetScript(const std::string& name) const; // null if there is none, which is logged
    void ClearScript(const std::string& name);
    Ref<LuaScript> Calling() const; // the script that runs now; throws if there is none
    lua_State* Lua() const;         // throws once the machine has ended

    Routine LoadShared();                 // called once, after the machine's configuration has been read
    Routine LoadStage(StageConfig stage); // called while the stage's art is loading, so files can't use the stage yet
    void OpenStage(StageView& view);      // called before the stage's states begin

    // Calls the function of the same name in another script, and returns its result.
    Value GetModel(const std::string& script) const { return CallModel(script, "GetModel"); }
    Value ResetModel(const std::string& script) const { return CallModel(script, "ResetModel"); }

    // Returns bundle and path: "a/_b/c/d" is d in the bundle a/_b/c. A name without folders is in the bundle of the
    // file that includes it.
    static std::pair<std::string, std::string> Locate(const std::string& include, const std::string& bundle);

private:
    struct File {
        std::string id, bundle, path;
    };
    LuaScript& Make(const std::string& name);
    Routine Download(File file, Ref<LuaScript> script, std::shared_ptr<std::set<std::string>> fetched);
    Value CallModel(const std::string& script, const char* function) const;
    void Handle_ON_DESTROY();

    SlotGame& _game;
    EventsGroup _events;
    Ref<Interpreter> _interpreter; // created with the first script
    Dictionary<std::string, Ref<LuaScript>> _loadedScripts;
    std::vector<std::pair<std::string, std::string>> _sharedScripts; // ids and texts
};

} // namespace ZodaDerira2
