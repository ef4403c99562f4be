#pragma once
// Finds the types of the program by name, even those that TypeOf wasn't used with yet.
//
//     void RegisterCoreTypes() { Types::Register({&TypeOf<Player>(), &TypeOf<Room>(), …}); }   // once, at start
//     const Type* type = Types::Find("Qz.Game.Player");
//     const Type* list = Types::FindGeneric(TypeOf<std::vector<Param<0>>>(), {&TypeOf<Player>()});
//
// Each library has one such function with the explicit, ordered list of its types; types that their members mention are
// added automatically. Generic instances and arrays are only found if some member or list mentions them. The table is
// constant after start-up.
#include "runtime/types/Type.h"

#include <initializer_list>

namespace Qz::Types {

void Register(std::initializer_list<const Type*> types);
void Register(std::span<const Type* const> types);
// The same for a library that configuration knows by name, such as "BrackwenSim".
void Register(std::string_view library, std::initializer_list<const Type*> types);

std::span<const Type* const> All(); // in the order of registration
std::span<const Type* const> In(std::string_view library);
const Type* Find(std::string_view fullName);
const Type* FindGeneric(const Type& definition, std::initializer_list<const Type*> arguments);
const Type* FindArray(const Type& element);

// Returns a type derived from `type`, in which `field`, a Ref, has the type `held`. So expressions also see the members
// of `held`. The same arguments always return the same type; its name is "Qz.Call<Qz.Game.Player>".
const Type& Narrow(const Type& type, std::string_view field, const Type& held);

} // namespace Qz::Types
