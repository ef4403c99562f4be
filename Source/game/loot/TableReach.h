#pragma once
// Checks where random tables lead. A table can refer to other tables through its own "ref" and through its entries. The
// checks require that all content is loaded.
//
//     void AnyProtoRandomTable::Validate(IValidationServices& services) { … ValidateReach(*this, services); }
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"

namespace Brackwen::Sim::Proto {

// Returns whether the table, or any table that it leads to, contains loot of the given type.
bool CanGive(const AnyProtoRandomTable& table, LootType type);

// Records an error if every roll leads back to the table itself. Also records an error if the table can yield a loot
// container but isn't for powerups, because only powerups open loot containers.
void ValidateReach(const AnyProtoRandomTable& table, IValidationServices& services);

} // namespace Brackwen::Sim::Proto
