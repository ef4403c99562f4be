#include "session/delivery/configuration/CirraLocal.h"

#include "runtime/io/Files.h"
#include "runtime/text/Format.h"
#include "session/delivery/configuration/CirraConfig.h"

namespace Brackwen::Client {

CirraLocal::CirraLocal(const std::string& environment)
    : _folder(Format("Assets/Config/CirraLocal/{0}/", environment.empty() ? "default" : environment)) {}

std::string CirraLocal::GetLocalFilePath(const Type& kind, std::string_view configId) const {
    return Format("{0}{1}.{2}", _folder, configId, &kind == &TypeOf<CirraLuaConfig>() ? "lua" : "json");
}

bool CirraLocal::IsLocalConfig(const Type& kind, std::string_view configId) const {
    return configId.find('/') == configId.npos && FileExists(GetLocalFilePath(kind, configId));
}

std::string CirraLocal::LoadConfig(const Type& kind, std::string_view configId) const {
    const std::string path = GetLocalFilePath(kind, configId);
    std::string text = ReadTextFile(path);
    if (text.empty()) throw IOException("[CIRRA] Failed to load json config file: " + path);
    return text;
}

std::string CirraNotLocal::LoadConfig(const Type&, std::string_view configId) const {
    throw InvalidOperationException(Format("{0} has no local file: there are none.", configId));
}

} // namespace Brackwen::Client
