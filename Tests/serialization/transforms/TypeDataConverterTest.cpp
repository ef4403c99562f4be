#include "serialization/transforms/TypeDataConverter.h"

#include "RecordedVersion.h"
#include "Shop.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "serialization/SerializationException.h"
#include "serialization/versions/BuiltinTypes.h"

using namespace Qz;
using namespace Qz::Serialization;
using Core::Math::FixedPointNumber;
using Core::Math::Vector2;
using Core::Math::Vector3;

class TypeDataConverterTest : public testing::Test {
protected:
    ~TypeDataConverterTest() override { TypeRegistry::Clear(); }

    ITypeValue& Leaf(const Value& value) {
        return tree->MakeLeaf(TypeRegistry::CurrentVersion(value.GetType()), value);
    }
    template<class T> Value Convert(const Value& value) {
        return TypeDataConverter::Convert(Leaf(value), VersionOf<T>()).GetValue();
    }

    SerializationContext context;
    std::shared_ptr<ValueTree> tree = std::make_shared<ValueTree>(context);
};

TEST_F(TypeDataConverterTest, NumbersAndEnumerationsConvertByValue) {
    EXPECT_EQ(Convert<int64_t>(7), Value(int64_t{7}));
    EXPECT_EQ(Convert<Vector2<float>>(Vector2<int32_t>{3, -4}), Value(Vector2<float>{3, -4}));
    EXPECT_EQ(Convert<uint8_t>(FixedPointNumber(5)), Value(uint8_t{5}));
    EXPECT_EQ(Convert<FixedPointNumber>(uint8_t{5}), Value(FixedPointNumber(0))); // not convertible, so the result is 0
    EXPECT_EQ(Convert<int32_t>(true), Value(0));
    EXPECT_EQ(Convert<std::string>(7), Value());

    EXPECT_EQ(Convert<int64_t>(Shop::Metal::Tin), Value(int64_t{2}));
    EXPECT_EQ(Convert<Shop::Metal>(uint8_t{1}), Value(Shop::Metal::Gold));
    EXPECT_EQ(Convert<Shop::Marks>(Shop::Metal::Tin), Value(Shop::Marks::Scratched)); // matched by number
    EXPECT_EQ(Convert<Shop::Metal>(u'a'), Value(Shop::Metal::Silver));
    EXPECT_THROW(Convert<uint8_t>(static_cast<Shop::Metal>(300)), OverflowException);
    EXPECT_THROW(Convert<Shop::Metal>(int64_t{1} << 40), OverflowException);
}

TEST_F(TypeDataConverterTest, CustomTransformsReplaceTheDefault) {
    TypeDataConverter::AddTransform("Shop.Metal:1", "System.Int16:1",
                                    [](ITypeValue& value, const TypeVersionInfo& target) -> ITypeValue& {
                                        return value.Tree().MakeLeaf(target, int16_t{100});
                                    });
    EXPECT_EQ(Convert<int16_t>(Shop::Metal::Tin), Value(int16_t{100}));
}

TEST_F(TypeDataConverterTest, MostNumberTypesCanBeConverted) {
    int32_t transforms = 0;
    for (const BuiltinType& source : BuiltinTypes())
        for (const BuiltinType& target : BuiltinTypes())
            transforms += source.type != target.type && target.type != &TypeOf<Object>() &&
                          TypeDataConverter::FindTransform(TypeRegistry::CurrentVersion(*source.type),
                                                           TypeRegistry::CurrentVersion(*target.type));
    EXPECT_EQ(transforms, 3 * 151); // for single numbers, Vector2 and Vector3
}

TEST_F(TypeDataConverterTest, ItemsOfCollectionsAreConverted) {
    ITypeValue* const items[] = {&Leaf(1), &Leaf(2)};
    ITypeValue& stored = tree->Make(VersionOf<std::vector<int32_t>>(), items);
    EXPECT_EQ(TypeDataConverter::Convert(stored, VersionOf<std::vector<int64_t>>()).GetValue(),
              Value(std::vector<int64_t>{1, 2}));
}

// The keys may become equal, or be impossible to convert.
TEST_F(TypeDataConverterTest, DictionariesCanBeReadWithOtherKeys) {
    std::vector<ITypeValue*> entries;
    for (int32_t key : {1, 257, 2}) {
        entries.push_back(&tree->Make(TypeRegistry::PairVersion(VersionOf<int32_t>(), VersionOf<int32_t>())));
        entries.back()->SetItem(0, Leaf(key));
        entries.back()->SetItem(1, Leaf(key * 10));
    }
    ITypeValue& stored = tree->Make(VersionOf<Dictionary<int32_t, int32_t>>(), entries);
    EXPECT_EQ(TypeDataConverter::Convert(stored, VersionOf<Dictionary<uint8_t, int32_t>>()).GetValue(),
              Value(Dictionary<uint8_t, int32_t>{{1, 10}, {2, 20}}));
    EXPECT_TRUE(TypeDataConverter::Convert(stored, VersionOf<Dictionary<std::string, int32_t>>()).IsNull());
}

TEST_F(TypeDataConverterTest, OptionalAndPlainValuesConvertToEachOther) {
    const TypeVersionInfo& optional = TypeRegistry::DeclaredVersion(TypeOf<int64_t>(), Hold::Optional);
    ITypeValue& made = TypeDataConverter::Convert(Leaf(7), optional);
    EXPECT_EQ(made.GetValue(), Value(int64_t{7}));
    EXPECT_EQ(TypeDataConverter::Convert(made, VersionOf<int32_t>()).GetValue(), Value(7));
    EXPECT_EQ(TypeDataConverter::Convert(tree->MakeLeaf(optional, {}), VersionOf<int32_t>()).GetValue(), Value(0));
}

// In a new version, a strong reference may have become weak, and its declared type may have changed.
TEST_F(TypeDataConverterTest, ReferencesMayChangeTheirTypeAndBecomeWeak) {
    const Ref<Shop::Person> person = New<Shop::Person>();
    const TypeVersionInfo& toAnything = TypeRegistry::DeclaredVersion(TypeOf<Object>(), Hold::Weakly);
    const TypeVersionInfo& toPerson = TypeRegistry::DeclaredVersion(TypeOf<Shop::Person>(), Hold::Weakly);
    ITypeValue& weak = TypeDataConverter::Convert(Leaf(person), toPerson);
    EXPECT_EQ(&weak.SerializedType(), &toPerson);
    ITypeValue& other = TypeDataConverter::Convert(weak, toAnything);
    EXPECT_EQ(&other.SerializedType(), &toAnything);
    EXPECT_EQ(TypeDataConverter::Convert(other, VersionOf<Object>()).GetValue(), Value(person));
}

TEST_F(TypeDataConverterTest, LogsImpossibleConversionsOnce) {
    auto logger = New<Utils::BufferedChannelLogger>();
    Core::QzLogger::DefaultLogger = logger;
    ITypeValue& stored = tree->Make(VersionOf<std::vector<bool>>());
    for (int32_t i = 0; i < 2; ++i) // the second attempt must not be logged
        EXPECT_TRUE(TypeDataConverter::Convert(stored, VersionOf<std::vector<std::string>>()).IsNull());
    Core::QzLogger::DefaultLogger = {};
    std::vector<std::string> messages;
    logger->Foreach([&](const auto& entry) { messages.push_back(entry.Message); });
    const std::string items = "version 1 of type System.Boolean to version 1 of type System.String";
    EXPECT_THAT(messages, testing::ElementsAre(testing::AllOf(testing::StartsWith(
                                                   "unable to convert " + items + "\nat transform of " + items +
                                                   "\nin transform of version 1 of type System.Coll")),
                                               testing::HasSubstr("List`1<System.String>\nat transform of ")));
}

// Purse was replaced with Person, and Person has changed since then.
TEST_F(TypeDataConverterTest, ReplacedTypesRequireACustomTransform) {
    const TypeVersionInfo& number = VersionOf<int32_t>();
    TypeVersionInfo& oldest = AddRecordedVersion("Shop.Purse", {{"content", &number}});
    TypeVersionInfo& purse = AddRecordedVersion("Shop.Purse", {{"content", &number}});
    TypeVersionInfo& person = AddRecordedVersion("Shop.Person", {{"id", &number}});
    purse.next = &person;
    person.next = &VersionOf<Shop::Person>();

    ITypeValue& stored = tree->Make(oldest);
    stored.SetItem(0, Leaf(5));
    EXPECT_THROW(stored.GetValue(), SerializationException);
    TypeDataConverter::AddTransform("Shop.Purse:2", "Shop.Person:1",
                                    [](ITypeValue& value, const TypeVersionInfo& target) -> ITypeValue& {
                                        ITypeValue& made = value.Tree().Make(target);
                                        made.SetItem(0, value.Item(0));
                                        return made;
                                    });
    EXPECT_EQ(stored.GetValue().As<Ref<Shop::Person>>()->id, 5);
}

TEST_F(TypeDataConverterTest, RemovedTypesCantBeRead) {
    ITypeValue& stored = tree->Make(AddRecordedVersion("Shop.Gone", {}));
    EXPECT_EQ(TypeDataConverter::ToCurrent(stored), nullptr);
    EXPECT_THROW(stored.GetValue(), SerializationException);
}
