#pragma once
// The reward multipliers that were in effect when the player reached a step of a rolling offer. They are stored so that
// the step's rewards don't change afterwards.
//
//     const auto table = StoredEconEqMultiplierTable::Create(R"({"resources.stamina": {"offers": 1.5}})");
//     table.GetMultiplier("resources.stamina", "offers")             // 1.5; 1 for anything unknown
#include "game/store/EconModifiers.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

class StoredEconEqMultiplierTable final : public IResourceMultiplierTable {
public:
    static StoredEconEqMultiplierTable Create(std::string_view json); // skips invalid entries
    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;

private:
    Dictionary<std::string, Dictionary<std::string, FixedPointNumber>> _multipliers; // by resource and source
};

} // namespace Brackwen::Client
