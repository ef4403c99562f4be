#pragma once
// The service that manages a slot machine's scripts by name. "gamescript" is recreated for each stage.
// "servermodelscript" exists as long as the machine, and receives each reply from the host before the models do.
//
//     "LuaShared": {"Scripts": ["common"], "Models": ["replies"]},                  // files in the machine's bundle
//     "Stages": {"Bonus": {"LuaConfig": {"Scripts": ["bonus"]}, …}}                 // bonus.lua
//
//     auto& scripts = game.Service<LuaGameScriptsManager>();
//     if (const auto script = scripts.GetScript("gamescript")) co_await script->Run("Intro");
//
// A file can include others with lines such as `include "util"` at its very top. Included files run first, and each
// file runs only once. A path with folders also specifies the bundle: "common/slots/util" is util.lua in the bundle
// common/slots.
//
// Code outside of functions can't use the machine's globals (see Globals.h), because it runs before they are defined.
//
// Each function of a script is also a state of the stage, unless the stage's configuration has a state of that name.
// When the state is entered, the function runs to its end. Such a state has no transitions. To leave it, send
// CHANGE_STATE with the name of the next state.
#include "slots/scripts/LuaScript.h"
#include "slots/stages/StageView.h"

namespace ZodaDerira2 {

class LuaGameScriptsManager : public Object {
public:
    static constexpr const char *cGameScript = "gamescript", *cModelScript = "servermodelscript";

    static void Describe(DescriptionOf<LuaGameScriptsManager>& type);
    explicit LuaGameScriptsManager(SlotGame& game);

    Ref<LuaScript> GetScript(const std::string& name) const; // returns null and logs an error if not found
    void ClearScript(const std::string& name);
    Ref<LuaScript> CallingScript() const; // the running script; throws if no script is running
    lua_State* Lua() const;               // throws once the machine has ended

    Routine LoadShared();                 // called once, after the machine's configuration has been read
    Routine LoadStage(StageConfig stage); // called while the stage's art loads, so scripts can't use the stage yet
    void OpenStage(StageView& view);      // called before the stage enters its first state

    // Calls the function of the same name in another script, and returns its result.
    Value GetModel(const std::string& script) const { return CallModel(script, "GetModel"); }
    Value ResetModel(const std::string& script) const { return CallModel(script, "ResetModel"); }

    // Returns the bundle and the path of an included file: "a/_b/c/d" is d in the bundle a/_b/c. A name without folders
    // refers to the bundle of the file that includes it.
    static std::pair<std::string, std::string> ResolveInclude(const std::string& include, const std::string& bundle);

private:
    struct File {
        std::string id, bundle, path;
    };
    LuaScript& GetOrCreate(const std::string& name);
    Routine Download(File file, Ref<LuaScript> script, std::shared_ptr<std::set<std::string>> fetched);
    Value CallModel(const std::string& script, const char* function) const;
    void Handle_ON_DESTROY();

    SlotGame& _game;
    EventsGroup _events;
    Ref<Interpreter> _interpreter; // created with the first script
    Dictionary<std::string, Ref<LuaScript>> _loadedScripts;
    std::vector<std::pair<std::string, std::string>> _sharedScripts; // ids and source texts
};

} // namespace ZodaDerira2
