#include "toolkit/reflection/MemberReference.h"
#include "core/reflection/EnumTraits.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Array.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"
#include "toolkit/reflection/TargetInvoker.h"
#include "toolkit/reflection/TypeNames.h"

using namespace Qz;
using namespace Qz::Core;

namespace Zoo {

struct Note {
    std::string text;
    static void Describe(DescriptionOf<Note>&);
};
QZ_RECORD(Note, text)

class Animal : public Object {
public:
    int32_t Age() const { return _age; }
    void SetAge(int32_t age) {
        if (age < 0) throw ArgumentOutOfRangeException("age");
        _age = age;
    }
    std::string Greet(const std::string& whom, int32_t times) const {
        std::string text = _name;
        while (times-- > 0) text += " " + whom;
        return text;
    }
    std::string Greet() const { return _name; }
    void Sleep() {}
    void Split(int32_t& half) const { half /= 2; }
    static int32_t Legs() { return 4; }

    static void Describe(DescriptionOf<Animal>& type) {
        type.Field("_name", &Animal::_name).Mark(Note{"a field"});
        type.Property("Age", &Animal::Age, &Animal::SetAge);
        type.Property("Legs", &Animal::Legs);
        type.Method("Greet", static_cast<std::string (Animal::*)(const std::string&, int32_t) const>(&Animal::Greet))
            .Defaults({2});
        type.Method("Greet", static_cast<std::string (Animal::*)() const>(&Animal::Greet));
        type.Method("Sleep", &Animal::Sleep);
        type.Method("Split", &Animal::Split);
    }

private:
    std::string _name = "cat";
    int32_t _age = 1;
};

template<class T> class Cage : public Object {
public:
    struct Lock {
        static void Describe(DescriptionOf<Lock>& type) { type.template Inside<Animal>(); }
    };
};

enum class Empty : int8_t {};
enum class Size : int8_t { Small = -3, Large = 7, Medium = 2 };
void Describe(DescriptionOf<Size>&);
QZ_ENUMERATION(Size, Small, Large, Medium)

} // namespace Zoo
using namespace Zoo;

TEST(MemberReference, ReadsWritesAndCallsMembersByName) {
    const Value cat = New<Animal>();
    MemberReference name = MemberReference::Create(cat, "_name");
    name.Set<std::string>("tom");
    EXPECT_EQ(name.GetValue(), Value("tom"));
    EXPECT_THROW(name.Get<int32_t>(), ArgumentException);
    EXPECT_EQ(name.FindMarkup<Note>()->text, "a field");

    MemberReference age = MemberReference::Create(cat, "Age");
    age.Set(5);
    EXPECT_EQ(age.Get<int32_t>(), 5);
    EXPECT_EQ(MemberReference::Create(cat, "Age", {1}).Get<int32_t>(), 5)
        << "properties without indexes ignore arguments";
    try {
        age.Set(-5);
        FAIL();
    } catch (const Exception& failure) {
        EXPECT_EQ(failure.Message(), "Failed to set MemberRef Age (Int32) to -5");
        EXPECT_THROW(std::rethrow_exception(failure.Cause()), ArgumentOutOfRangeException);
    }

    EXPECT_EQ(MemberReference::Create(cat, "Greet", {"Ann"}).Get<std::string>(), "tom Ann Ann"); // twice by default
    EXPECT_EQ(MemberReference::Create(cat, "Greet", {"Ann", 1}).Get<std::string>(), "tom Ann");
    EXPECT_EQ(MemberReference::Create(cat, "Greet").Get<std::string>(), "tom");
    EXPECT_THROW(MemberReference::Create(cat, "Greet", {"Ann", "Bob"}), InvalidCastException);
    EXPECT_THROW(MemberReference::Create(cat, "Greet", {Value(), Value()}), InvalidCastException);
    EXPECT_THROW(MemberReference::Create(cat, "Split", {2}), InvalidCastException);

    MemberReference legs = MemberReference::Create<Animal>("Legs");
    EXPECT_EQ(legs.Get<int32_t>(), 4);
    EXPECT_FALSE(legs.CanWrite());
    EXPECT_THROW(legs.Set(5), NotSupportedException);
    EXPECT_THROW(MemberReference::Create(cat, "Sleep").GetValue(), NotSupportedException);

    EXPECT_FALSE(MemberReference::TryCreate(cat, "Wings"));
    EXPECT_THROW(MemberReference::Create(cat, "Wings"), ArgumentNullException);
    EXPECT_THROW(MemberReference::Create(Value(), "Age"), ArgumentException);
    EXPECT_THROW(MemberReference::Create(cat, ""), ArgumentException);
    EXPECT_FALSE(MemberReference().CanRead());
}

TEST(TypeNames, FormatDeclarationsAndFindTypes) {
    struct Case {
        const Type& type;
        const char* name;
        const char* fullName;
    } cases[] = {
        {TypeOf<Array<std::string>>(), "string[]", "string[]"},
        {TypeOf<Dictionary<std::string, Array<int32_t>>>(), "Dictionary<string, int[]>",
         "System.Collections.Generic.Dictionary<string, int[]>"},
        {TypeOf<Cage<Ref<Animal>>>(), "Cage<Animal>", "Zoo.Cage<Zoo.Animal>"},
        {TypeOf<Cage<float>::Lock>(), "Lock", "Zoo.Animal.Lock"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(DeclarationName(c.type), c.name);
        EXPECT_EQ(DeclarationName(c.type, true), c.fullName);
    }

    Types::Register({&TypeOf<Dictionary<std::string, Array<std::vector<Ref<Animal>>>>>()});
    const Type& expected = TypeOf<Dictionary<std::string, Array<std::vector<Ref<Animal>>>>>();
    for (std::string_view name :
         {std::string_view(expected.FullName()),
          std::string_view("System.Collections.Generic.Dictionary`2[[System.String, core, Version=4.0.0.0],"
                           "[System.Collections.Generic.List`1[[Zoo.Animal, Zoo]][], core]], core, Version=4.0.0.0")})
        EXPECT_EQ(FindTypeByName(name), &expected) << name;
    for (const char* name : {"", "[[", "Zoo.Cage`1[[", "Zoo.Cage`1[[Zoo.Animal", "Zoo.Cage`1[[Zoo.Animal, Zoo]", "]"})
        EXPECT_EQ(FindTypeByName(name), nullptr) << name;
}

TEST(EnumTraits, ReturnTheRangeOfTheDeclaredValues) {
    EXPECT_EQ(EnumTraits<Size>::MinValue(), -3);
    EXPECT_EQ(EnumTraits<Size>::MaxValue(), 7);
    EXPECT_TRUE(EnumTraits<Empty>::IsEmpty());
    EXPECT_EQ(EnumTraits<Empty>::MaxValue(), 0);
}

TEST(TargetInvoker, CallsDelegatesThatValuesHold) {
    const Ref<Animal> cat = New<Animal>();
    const Value setAge = Delegate<void(Ref<Animal>, int32_t)>([](const Ref<Animal>& animal, int32_t age) {
        if (animal) animal->SetAge(age);
    });
    TargetInvoker<Animal, int32_t>::Singleton(cat, setAge, 3);
    EXPECT_EQ(cat->Age(), 3);
    TargetInvoker<Animal, int32_t>::Singleton({}, setAge, 4);
    using ByValue = TargetInvoker<Animal, Value>::Rebind<int32_t>;
    ByValue::Singleton(cat, setAge, 5);
    EXPECT_EQ(cat->Age(), 5);
    EXPECT_THROW(ByValue::Singleton(cat, setAge, "6"), InvalidCastException);
    EXPECT_THROW(TargetInvoker<Animal>::Singleton(cat, setAge), InvalidCastException);
    EXPECT_THROW((TargetInvoker<Animal, int32_t>::Singleton(New<Cage<int32_t>>(), setAge, 6)), InvalidCastException);

    const Value isOld = Delegate<bool(Ref<Animal>)>([](const Ref<Animal>& animal) { return animal->Age() > 4; });
    EXPECT_TRUE((TargetReturnInvoker<bool, Animal>::Singleton(cat, isOld)));
}
