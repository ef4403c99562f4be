#include "expressions/EnumRegistry.h"

#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

#include <gtest/gtest.h>

using namespace Qz;
using namespace Qz::Express;

namespace Doors {

enum class State : uint8_t { Closed, Open = 200 };
QZ_ENUMERATION(State, Closed, Open)

class Door : public Object {
public:
    enum class State : int32_t { Ajar };
};
void Describe(DescriptionOf<Door::State>& type) { type.Inside<Door>().Enumerator("Ajar", Door::State::Ajar); }

enum class Hidden { A };
void Describe(DescriptionOf<Hidden>& type) { type.Mark(EnumRegistryIgnore{}); }
enum class Named { A };
void Describe(DescriptionOf<Named>& type) { type.Enumerator("A", Named::A).Mark(EnumRegistryName{"State"}); }

} // namespace Doors

TEST(EnumRegistry, FindsEnumerationsOfItsLibrariesByName) {
    Types::Register("Doors", {&TypeOf<Doors::State>(), &TypeOf<Doors::Door::State>(), &TypeOf<Doors::Hidden>(),
                              &TypeOf<Doors::Named>()});
    const Ref<EnumRegistry> enums = New<EnumRegistry>();
    EnumRegistry::Duplicates duplicates;
    const std::string libraries[] = {"Doors", "Windows"};
    enums->Initialize(libraries, &duplicates);
    EXPECT_EQ(enums->Count(), 2);
    EXPECT_EQ(duplicates, (EnumRegistry::Duplicates{{"Doors.Named", "Doors.State"}}));

    const Type* underlying = nullptr;
    EXPECT_EQ(enums->GetEnumValue("State", "Open", underlying), Value(Doors::State::Open));
    EXPECT_TRUE(enums->GetEnumValue("State", "open", underlying).IsEmpty());
    EXPECT_EQ(underlying, &TypeOf<uint8_t>());
    EXPECT_FALSE(enums->GetEnumValue("Door.State", "Ajar", underlying).IsEmpty());
    EXPECT_TRUE(enums->GetEnumValue("Hidden", "A", underlying).IsEmpty());
    EXPECT_EQ(underlying, nullptr);
}
