#pragma once
// EnvConfig contains the settings that depend on the environment in which the game runs: development, testing or
// production.
//
//     env->Config = EnvConfig::FromJson(reply);          // from the first response of a session
//     "exp": "Env.Config.IsDebugEnv || Level > 5"                       // in content
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim {

struct EnvConfig {
    // The form in which the server records players' states, to investigate differences between client and server.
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
