#pragma once
// What the economy was like when the player reached a step of a rolling offer: his rewards stay those he was promised.
//
//     const auto table = StoredEconEqMultiplierTable::Create(R"({"resources.stamina": {"offers": 1.5}})");
//     table.GetMultiplier("resources.stamina", "offers")             // 1.5; 1 for all that it doesn't know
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
