#pragma once
// The reward multipliers from when the player reached a step of a rolling offer: its rewards stay as promised.
//
//     const auto table = StoredEconEqMultiplierTable::Create(R"({"resources.stamina": {"offers": 1.5}})");
//     table.GetMultiplier("resources.stamina", "offers")             // 1.5; 1 for anything unknown
#include "game/store/EconModifiers.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

class StoredEconEqMultiplierTable final : public IResourceMultiplierTable {
public:
    static StoredEconEqMultiplierTable Create(std::string_view json); // what can't be read is left out
    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;

private:
    Dictionary<std::string, Dictionary<std::string, FixedPointNumber>> _multipliers; // by resource and source
};

} // namespace Brackwen::Client
