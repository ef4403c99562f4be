#pragma once
// A data file that has been loaded into memory.
//
//     const Ref<DataAsset> rules = files.LoadStreamingAsset("rules.txt");
//     Parse(rules->text());
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <optional>
#include <vector>

namespace Brackwen::Client {

class DataAsset final : public Object {
public:
    explicit DataAsset(std::vector<uint8_t> byteData = {}) : bytes(std::move(byteData)) {}

    // Returns the bytes as valid UTF-8. The first call creates the string, and later calls return the same one.
    const std::string& text() const;

    std::vector<uint8_t> bytes;

private:
    mutable std::optional<std::string> _text;
};

} // namespace Brackwen::Client
