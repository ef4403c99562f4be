#pragma once
// The scripts of a slot machine, by name: "gamescript" is made anew for each stage, "servermodelscript" lasts as long
// as the machine and sees each reply of the host before the models do. A service of the machine.
//
//     "LuaShared": {"Scripts": ["common"], "Models": ["replies"]},                  // files of the machine's bundle
//     "Stages": {"Bonus": {"LuaConfig": {"Scripts": ["bonus"]}, …}}                 // bonus.lua
//
//     auto& scripts = game.Service<LuaGameScriptsManager>();
//     if (const auto script = scripts.GetScript("gamescript")) co_await script->Run("Intro");
//
// Files that one needs stand at its very top, each in a line `include "util"`: they are run first, and once. A path
// with folders names its bundle, too: "common/slots/util" is util.lua of common/slots.
//
// What stands outside of functions runs before the machine's names are there (Globals.h): it may only prepare.
//
// Each function of a script is also a state of the stage, unless its configuration has one of that name. Entered, it
// runs to its end; from there CHANGE_STATE names the next state itself.
#include "slots/scripts/LuaScript.h"
#include "slots/stages/StageView.h"

namespace ZodaDerira2 {

class LuaGameScriptsManager : public Object {
public:
    static constexpr const char *cGameScript = "gamescript", *cModelScript = "servermodelscript";

    static void Describe(DescriptionOf<LuaGameScriptsManager>& type);
    explicit LuaGameScriptsManager(SlotGame& game);

    Ref<LuaScript> GetScript(const std::string& name) const; // empty, and a line in the log, if there is none
    void ClearScript(const std::string& name);
    Ref<LuaScript> Calling() const; // the one that runs now; raises if there is none
    lua_State* Lua() const;         // raises once the machine has ended

    Routine LoadShared();                 // once, with the machine's configuration
    Routine LoadStage(StageConfig stage); // while its art is loaded: the files see nothing of the stage yet
    void OpenStage(StageView& view);      // before its states begin

    // What the functions of that name of another script give.
    Value GetModel(const std::string& script) const { return CallModel(script, "GetModel"); }
    Value ResetModel(const std::string& script) const { return CallModel(script, "ResetModel"); }

    // Pairs of bundle and path: "a/_b/c/d" is d of a/_b/c. Without folders, in the bundle of who includes it.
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
    Ref<Interpreter> _interpreter; // made for the first script
    Dictionary<std::string, Ref<LuaScript>> _loadedScripts;
    std::vector<std::pair<std::string, std::string>> _sharedScripts; // ids and texts
};

} // namespace ZodaDerira2
