#pragma once
// A component that logs the calls to its hooks. Tests can assign functions that the hooks run.
#include "engine/frame/World.h"

#include <map>

namespace Qz::Engine::Testing {

class Probe : public Component {
public:
    static void Describe(DescriptionOf<Probe>& type);
    static inline std::string sLog;
    static std::string TakeLog() { return std::exchange(sLog, {}); }

    Handle<Probe> Friend;
    std::vector<Handle<SceneObject>> Friends;
    int32_t State = 0;                        // not listed in Describe(), so Instantiate() doesn't copy it
    std::map<char, std::function<void()>> On; // functions that the hooks run, by the logged letter

    void LogAndRun(char letter) {
        sLog += Owner().Name + letter + ' ';
        if (const auto found = On.find(letter); found != On.end()) std::function(found->second)();
    }
    void Created() override { LogAndRun('+'); }
    void Enabled() override { LogAndRun('e'); }
    void Start() override { LogAndRun('s'); }
    void Update() override { LogAndRun('u'); }
    void LateUpdate() override { LogAndRun('l'); }
    void Disabled() override { LogAndRun('d'); }
    void Destroyed() override { LogAndRun('-'); }
};

// Creates an object with a Probe. Without a parent, the object doesn't belong to a world.
Ref<SceneObject> MakeProbe(const char* name, SceneObject* parent = nullptr);

} // namespace Qz::Engine::Testing
