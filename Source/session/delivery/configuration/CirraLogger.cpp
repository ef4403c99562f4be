#include "session/delivery/configuration/CirraLogger.h"

#include "content/patches/Logger.h"
#include "runtime/text/Format.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Client {

QZ_ENUMERATION(CirraLogErrorCode, CIRRA_ERROR_EMPTY_RESPONSE, CIRRA_ERROR_CONFIG_PARSE_FAILURE,
               CIRRA_ERROR_MISSING_MANIFEST, CIRRA_ERROR_VERSION_MISMATCH, CIRRA_ERROR_MISSING_CONFIGMAP_ITEM,
               CIRRA_ERROR_PARSE_CONFIG_FAILED, CIRRA_ERROR_NULL_CONFIG_ID, CIRRA_ERROR_NON_EXISTENT_CONFIG,
               CIRRA_ERROR_CONFIG_NOT_FOUND, CIRRA_ERROR_CONFIG_DISCARD_MISMATCH, CIRRA_ERROR_CONFIG_BATCH_LOAD,
               CIRRA_ERROR_RAW_CONFIG, CIRRA_ERROR_LOCAL_CONFIG, CIRRA_ERROR_FAILED_CONFIG_LOAD)
QZ_ENUMERATION(CirraLogInfo, CIRRA_INFO_CONFIG_DOWNLOAD_START, CIRRA_INFO_CONFIG_LOADED, CIRRA_INFO_LOAD_LOCAL_CONFIG,
               CIRRA_INFO_LOAD_INFO_BATCH, CIRRA_INFO_LOAD_INFO_BATCH_CONFIG, CIRRA_INFO_REFRESH_MANIFEST_START,
               CIRRA_INFO_MANIFEST_REFRESHED, CIRRA_INFO_UNLOADING_CONFIG, CIRRA_INFO_REFRESH_MANIFEST_COMPLETE,
               CIRRA_INFO_CONFIGS_UNLOADED)

template<class Code> static std::string Write(std::string_view kind, Code code, const CirraLogDetails& details) {
    static const std::string sIndent = ",\n" + std::string(20, ' ');
    return Format("{0}:{1}", kind, code) + sIndent + "configId:" + details.configId + sIndent +
           "manifestItemCacheKey1:" + details.manifestItemCacheKey1 + sIndent + "rawConfig:" + details.rawConfig +
           sIndent + "manifestItemCacheKey2:" + details.manifestItemCacheKey2 + sIndent +
           Format("isEmpty:{0}", details.isEmpty) + sIndent +
           Format("configsUnloadedCount:{0}", details.configsUnloadedCount) + sIndent +
           Format("logAsWarning:{0}", details.logAsWarning) + sIndent + "stackTrace:"; // stack traces aren't available
}

void CirraLogger_Zidor::LogError(CirraLogErrorCode errorCode, const CirraLogDetails& details) {
    DCC::Shared::Logger::LogError(Write("errorCode", errorCode, details));
}

void CirraLogger_Zidor::LogInfo(CirraLogInfo infoCode, const CirraLogDetails& details) {
    using enum CirraLogInfo;
    if (infoCode == CIRRA_INFO_CONFIG_LOADED || infoCode == CIRRA_INFO_LOAD_INFO_BATCH ||
        infoCode == CIRRA_INFO_LOAD_INFO_BATCH_CONFIG)
        return;
    DCC::Shared::Logger::Log(Write("infoCode", infoCode, details));
}

} // namespace Brackwen::Client
