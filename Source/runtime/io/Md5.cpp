#include "runtime/io/Md5.h"

#include "runtime/Exception.h"

#include <openssl/evp.h>

namespace Qz {

std::array<uint8_t, 16> Md5(std::span<const uint8_t> bytes) {
    std::array<uint8_t, 16> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw InvalidOperationException("The cryptography library of this machine offers no MD5.");
    return digest;
}

std::array<uint8_t, 16> Md5(std::string_view text) {
    return Md5(std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

} // namespace Qz
