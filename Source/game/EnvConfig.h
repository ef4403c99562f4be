#pragma once
// This configuration says what the game does in the environment that it runs in: a developer's, a tester's or the
// players'.
//
//     env->Config = EnvConfig::FromJson(reply);          // a session's first answer
//     "exp": "Env.Config.IsDebugEnv || Level > 5"                       // in content
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim {

struct EnvConfig {
    // Says what a server records of the players' states, to find out why client and server disagree.
    enum class State : int32_t { None, Hash, Data };

    std::string ProtoDataVersion;
    bool IsDebugEnv = false;
    bool UploadDebugState = false;
    State CollectState = State::None;
    int64_t AgreementsVersion = 0;

    static EnvConfig FromJson(const JsonValue& json);
    static std::string GetProtoDataVersion(const JsonValue& json);
    static void Describe(DescriptionOf<EnvConfig>& type);
};
void Describe(DescriptionOf<EnvConfig::State>& type);

namespace GlobalContexts {

class Env final : public Object {
public:
    static void Describe(DescriptionOf<Env>& type);

    EnvConfig Config;
};

} // namespace GlobalContexts

} // namespace Brackwen::Sim
