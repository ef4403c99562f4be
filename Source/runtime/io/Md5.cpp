#include "runtime/io/Md5.h"

// MD5() is deprecated, but its replacements use global data that OpenSSL frees at exit. Threads that are still running
// at that time would crash.
#define OPENSSL_SUPPRESS_DEPRECATED
#include <openssl/md5.h>

namespace Qz {

std::array<uint8_t, 16> Md5(std::span<const uint8_t> bytes) {
    std::array<uint8_t, 16> digest;
    ::MD5(bytes.data(), bytes.size(), digest.data());
    return digest;
}

std::array<uint8_t, 16> Md5(std::string_view text) {
    return Md5(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

} // namespace Qz
