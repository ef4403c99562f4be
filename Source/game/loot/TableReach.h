#pragma once
// Random tables lead to others: by their "ref", and by those of their entries. What that comes to is checked when all
// content is there.
//
//     void AnyProtoRandomTable::Validate(IValidationServices& services) { … ValidateReach(*this, services); }
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"

namespace Brackwen::Sim::Proto {

// Whether loot of that type is in the table, or in one to which it leads.
bool CanGive(const AnyProtoRandomTable& table, LootType type);

// Records an error if each roll leads back to the table itself, or can give a loot container where nobody opens it.
void ValidateReach(const AnyProtoRandomTable& table, IValidationServices& services);

} // namespace Brackwen::Sim::Proto
