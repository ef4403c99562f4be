#pragma once
// Logs the calls of its functions, and does in them what a test has set.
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
    int32_t State = 0;                        // not described
    std::map<char, std::function<void()>> On; // by the letter in the log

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

// With a Probe, and outside any world if it gets no parent.
Ref<SceneObject> MakeProbe(const char* name, SceneObject* parent = nullptr);

} // namespace Qz::Engine::Testing
