#pragma once
// Logs configuration errors and events.
//
//     logger->LogError(CirraLogErrorCode::CIRRA_ERROR_CONFIG_PARSE_FAILURE, {.configId = "shop", .rawConfig = text});
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <cstdint>
#include <string>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Brackwen::Client {

enum class CirraLogErrorCode : int32_t {
    CIRRA_ERROR_EMPTY_RESPONSE,
    CIRRA_ERROR_CONFIG_PARSE_FAILURE,
    CIRRA_ERROR_MISSING_MANIFEST,
    CIRRA_ERROR_VERSION_MISMATCH,
    CIRRA_ERROR_MISSING_CONFIGMAP_ITEM,
    CIRRA_ERROR_PARSE_CONFIG_FAILED,
    CIRRA_ERROR_NULL_CONFIG_ID,
    CIRRA_ERROR_NON_EXISTENT_CONFIG,
    CIRRA_ERROR_CONFIG_NOT_FOUND,
    CIRRA_ERROR_CONFIG_DISCARD_MISMATCH,
    CIRRA_ERROR_CONFIG_BATCH_LOAD, // the response contains a configuration that wasn't requested
    CIRRA_ERROR_RAW_CONFIG,
    CIRRA_ERROR_LOCAL_CONFIG,
    CIRRA_ERROR_FAILED_CONFIG_LOAD, // all attempts have failed
};
void Describe(DescriptionOf<CirraLogErrorCode>& type);

enum class CirraLogInfo : int32_t {
    CIRRA_INFO_CONFIG_DOWNLOAD_START,
    CIRRA_INFO_CONFIG_LOADED,
    CIRRA_INFO_LOAD_LOCAL_CONFIG,
    CIRRA_INFO_LOAD_INFO_BATCH,
    CIRRA_INFO_LOAD_INFO_BATCH_CONFIG,
    CIRRA_INFO_REFRESH_MANIFEST_START,
    CIRRA_INFO_MANIFEST_REFRESHED,
    CIRRA_INFO_UNLOADING_CONFIG,
    CIRRA_INFO_REFRESH_MANIFEST_COMPLETE,
    CIRRA_INFO_CONFIGS_UNLOADED,
};
void Describe(DescriptionOf<CirraLogInfo>& type);

struct CirraLogDetails {
    std::string configId = {};
    std::string manifestItemCacheKey1 = {}; // version of the configuration
    std::string rawConfig = {};
    std::string manifestItemCacheKey2 = {}; // new version, if the configuration has changed
    bool isEmpty = false;                   // whether rawConfig was blank
    int32_t configsUnloadedCount = 0;
    bool logAsWarning = false;
};

class ICirraLogger {
public:
    virtual ~ICirraLogger() = default;
    virtual void LogError(CirraLogErrorCode errorCode, const CirraLogDetails& details) = 0;
    virtual void LogInfo(CirraLogInfo infoCode, const CirraLogDetails& details) = 0;
};

class EmptyCirraLogger final : public Object, public ICirraLogger {
public:
    void LogError(CirraLogErrorCode, const CirraLogDetails&) override {}
    void LogInfo(CirraLogInfo, const CirraLogDetails&) override {}
};

// Writes to the content patch log.
class CirraLogger_Zidor final : public Object, public ICirraLogger {
public:
    void LogError(CirraLogErrorCode errorCode, const CirraLogDetails& details) override;
    void LogInfo(CirraLogInfo infoCode, const CirraLogDetails& details) override; // ignores routine loading messages
};

} // namespace Brackwen::Client
