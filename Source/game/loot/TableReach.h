#pragma once
// Random tables lead to other tables, by their own "ref" and by those of their entries. These checks follow them once
// all content is loaded.
//
//     void AnyProtoRandomTable::Validate(IValidationServices& services) { … ValidateReach(*this, services); }
#include "game/loot/LootType.h"
#include "game/loot/ProtoRandomTable.h"

namespace Brackwen::Sim::Proto {

// Whether loot of that type is in the table, or in one to which it leads.
bool CanGive(const AnyProtoRandomTable& table, LootType type);

// Records an error if each roll leads back to the table itself, or if it can give a loot container but isn't for
// powerups: only powerups open those.
void ValidateReach(const AnyProtoRandomTable& table, IValidationServices& services);

} // namespace Brackwen::Sim::Proto
