#pragma once
// Finds the program's types by name, even if TypeOf hasn't been used for them yet.
//
//     void RegisterCoreTypes() { Types::Register({&TypeOf<Player>(), &TypeOf<Room>(), …}); }   // once, at startup
//     const Type* type = Types::Find("Qz.Game.Player");
//     const Type* list = Types::FindGeneric(TypeOf<std::vector<Param<0>>>(), {&TypeOf<Player>()});
//
// Each library has one such function with an explicit, ordered list of its types. Types that their members mention are
// added automatically. Generic instances and arrays are only found if they are in such a list or a member mentions
// them. The table doesn't change after startup.
#include "runtime/types/Type.h"

#include <initializer_list>

namespace Qz::Types {

void Register(std::initializer_list<const Type*> types);
void Register(std::span<const Type* const> types);
// Registers the types of a library that configuration refers to by name, such as "BrackwenSim".
void Register(std::string_view library, std::initializer_list<const Type*> types);

std::span<const Type* const> All(); // in the order of registration
std::span<const Type* const> In(std::string_view library);
const Type* Find(std::string_view fullName);
const Type* FindGeneric(const Type& definition, std::initializer_list<const Type*> arguments);
const Type* FindArray(const Type& element);

// Returns a type derived from `type` in which the Ref `field` has the type `held`. This gives expressions access to the
// members of `held`. The same arguments always return the same type. Its name has the form "Qz.Call<Qz.Game.Player>".
const Type& Narrow(const Type& type, std::string_view field, const Type& held);

} // namespace Qz::Types
