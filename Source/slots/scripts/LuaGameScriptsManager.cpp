#include "slots/scripts/LuaGameScriptsManager.h"

#include "runtime/text/Strings.h"
#include "slots/scripts/Globals.h"

namespace ZodaDerira2 {

namespace {

// A stage state that runs a function of a script.
class LuaState final : public IState {
public:
    LuaState(std::string name, const Ref<LuaScript>& script) : _name(std::move(name)), _script(script) {}
    std::string HasEventTransition(const std::string& event) const override { return event; }
    Routine OnEnter() override { return Enter(_script.Lock(), _name); }
    Routine OnExit() override { co_await NextFrame(); }

private:
    static Routine Enter(Ref<LuaScript> script, std::string name) {
        if (script) co_await script->DoState(name);
    }
    std::string _name;
    WeakRef<LuaScript> _script;
};

} // namespace

LuaGameScriptsManager::LuaGameScriptsManager(SlotGame& game) : _game(game), _events(game.Events) {
    _events.RegisterEvent(CoreEvents::ON_DESTROY, HandlerOf(this, &LuaGameScriptsManager::Handle_ON_DESTROY));
}

void LuaGameScriptsManager::Describe(DescriptionOf<LuaGameScriptsManager>& type) {
    type.Method("GetModel", &LuaGameScriptsManager::GetModel, {"script"});
    type.Method("ResetModel", &LuaGameScriptsManager::ResetModel, {"script"});
}

LuaScript& LuaGameScriptsManager::GetOrCreate(const std::string& name) {
    if (!_interpreter) _interpreter = New<Interpreter>(_game.Root());
    Ref<LuaScript>& script = _loadedScripts[name];
    if (!script) script = New<LuaScript>(_game, _interpreter, name);
    return *script;
}

Ref<LuaScript> LuaGameScriptsManager::GetScript(const std::string& name) const {
    if (const auto* script = _loadedScripts.Find(name)) return *script;
    QzLogger::LogError("LUA", "Trying to get non loaded script [{0}]", name);
    return {};
}

Ref<LuaScript> LuaGameScriptsManager::CallingScript() const { return RefTo(&LuaScript::CallingScript(Lua())); }
lua_State* LuaGameScriptsManager::Lua() const { return _interpreter->Main(); }

void LuaGameScriptsManager::ClearScript(const std::string& name) {
    const auto* found = _loadedScripts.Find(name);
    if (!found) return QzLogger::LogWarning("LUA", "Attempting to clear not loaded script [{0}]", name);
    const Ref<LuaScript> script = *found;
    _loadedScripts.Remove(name);
    script->End();
}

// If a script has ended the machine, that script is still running. It keeps the interpreter alive until it ends.
void LuaGameScriptsManager::Handle_ON_DESTROY() {
    for (const auto& [name, script] : std::exchange(_loadedScripts, {})) script->End();
    _interpreter = nullptr;
    _events.UnRegisterAll();
}

Value LuaGameScriptsManager::CallModel(const std::string& name, const char* function) const {
    const Ref<LuaScript> script = GetScript(name);
    return script ? script->Call(function) : Value();
}

// Files.

std::pair<std::string, std::string> LuaGameScriptsManager::ResolveInclude(const std::string& include,
                                                                          const std::string& bundle) {
    const auto segments = Split(include, '/');
    if (segments.size() == 1) return {bundle, include};
    size_t file = 2; // index of the first segment that belongs to the path instead of the bundle
    while (file < segments.size() && segments[file - 1].starts_with('_')) ++file;
    const std::vector<std::string> all(segments.begin(), segments.end());
    const auto split = all.begin() + static_cast<ptrdiff_t>(file);
    return {Join(std::vector(all.begin(), split), "/"), Join(std::vector(split, all.end()), "/")};
}

// Returns the ids of the files that a script includes. The includes end at the first line without the word `include`.
static std::vector<std::string> IncludesOf(const std::string& text) {
    std::vector<std::string> includes;
    for (const std::string_view whole : Split(text, '\n')) {
        const std::string_view line = whole.substr(0, whole.find_last_not_of(";\r ") + 1);
        if (line.find("include") == line.npos) break;
        const auto words = Split(line, ' ');
        if (words[0] != "include") continue;
        std::string path(words.size() > 1 ? words[1] : "");
        std::erase(path, '"');
        includes.push_back(std::move(path));
    }
    return includes;
}

Routine LuaGameScriptsManager::Download(File file, Ref<LuaScript> script,
                                        std::shared_ptr<std::set<std::string>> fetched) {
    if (!fetched->insert(file.id).second) co_return;
    std::optional<std::string> text;
    std::string why;
    co_await _game.GetText(file.bundle, file.path + ".lua", text, &why);
    if (!text) QzLogger::LogError("LUA", "Failed to Load {0}, {1}", file.id, why);
    for (const std::string& include : IncludesOf(text.value_or(""))) {
        const auto [bundle, path] = ResolveInclude(include, file.bundle);
        if (path.empty())
            co_return QzLogger::LogError("LUA", "{0} includes [{1}], which isn't a file.", file.id, include);
        co_await Download({include, bundle, path}, script, fetched);
    }
    script->LoadData(file.id, text.value_or(""));
}

Routine LuaGameScriptsManager::LoadShared() {
    const auto self = RefTo(this);
    if (!_game.Configuration.LuaShared) co_return;
    const LuaGameConfig shared = *_game.Configuration.LuaShared;
    for (const std::string& name : shared.Scripts) {
        const std::string* bundle = shared.ExternalLuaScriptsAndBundle.Find(name);
        std::optional<std::string> text;
        co_await _game.GetText(bundle ? *bundle : _game.Name, name + ".lua", text);
        if (text) _sharedScripts.emplace_back(name, *text);
    }
    if (!shared.Models) co_return;
    const auto script = RefTo(&GetOrCreate(cModelScript));
    for (const std::string& name : *shared.Models)
        co_await Download({_game.Name + "/" + name, _game.Name, name}, script,
                          std::make_shared<std::set<std::string>>());
    AddModelGlobals(_game, *script);
}

Routine LuaGameScriptsManager::LoadStage(StageConfig stage) {
    const auto self = RefTo(this);
    if (_loadedScripts.Contains(cGameScript)) ClearScript(cGameScript);
    const bool hasScripts = stage.LuaConfig && stage.LuaConfig->Scripts;
    if (!_game.Configuration.LuaShared && !hasScripts) co_return;

    const auto script = RefTo(&GetOrCreate(cGameScript));
    for (const auto& [id, text] : _sharedScripts) script->LoadData(id, text);
    if (!hasScripts) co_return;
    const auto& place = stage.LuaConfig->LuaScriptsBundleAndPath;
    const std::string bundle = place && !place->empty() ? place->front() : _game.Name;
    for (const std::string& name : *stage.LuaConfig->Scripts)
        co_await Download({bundle + "/" + name, bundle, name}, script, std::make_shared<std::set<std::string>>());
    for (const std::string& type : stage.LuaConfig->RegisterTypes) FindScriptType(type);
}

void LuaGameScriptsManager::OpenStage(StageView& view) {
    const auto* found = _loadedScripts.Find(cGameScript);
    if (!found) return;
    const Ref<LuaScript> script = *found;
    for (const auto& [name, strategy] : view.Strategies())
        if (strategy) script->SetGlobal(name, RefTo(strategy.Get()));
    AddGameGlobals(_game, *script);
    for (const auto& [name, loaded] : _loadedScripts)
        for (const std::string& function : loaded->FunctionNames())
            view.AddState(function, std::make_unique<LuaState>(function, loaded));
}

} // namespace ZodaDerira2
