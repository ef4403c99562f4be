#pragma once
// A component that logs the calls of its hooks, and runs the functions that a test has set for them.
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
    int32_t State = 0;                        // not described, so it isn't copied
    std::map<char, std::function<void()>> On; // run by the hook that logs this letter

    void Say(char moment) {
        sLog += Owner().Name + moment + ' ';
        if (const auto found = On.find(moment); found != On.end()) std::function(found->second)();
    }
    void Created() override { Say('+'); }
    void Enabled() override { Say('e'); }
    void Start() override { Say('s'); }
    void Update() override { Say('u'); }
    void LateUpdate() override { Say('l'); }
    void Disabled() override { Say('d'); }
    void Destroyed() override { Say('-'); }
};

// Creates an object with a Probe. Without a parent, it is outside any world.
Ref<SceneObject> MakeProbe(const char* name, SceneObject* parent = nullptr);

} // namespace Qz::Engine::Testing
