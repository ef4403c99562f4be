// Tests human-readable reports about serialized values and types.
#include "serialization/GameGraph.h"
#include "serialization/SerializationReports.h"
#include "serialization/Versioning.h"
#include "serialization/binary/Writer.h"
#include "serialization/tree/ISerializedData.h"
#include "serialization/tree/ITypeValue.h"

using namespace Game;

namespace {

struct Stored {
    explicit Stored(const Value& value) {
        Writer writer(context);
        writer.Serialize(value);
        reader.emplace(context, writer.ToArray());
    }
    std::string DifferenceTo(Stored other) {
        const auto left = ValueTree::Read(*reader), right = ValueTree::Read(*other.reader);
        EXPECT_EQ(left->IsEquivalentTo(*right), right->IsEquivalentTo(*left));
        const auto report = left->FindDifferences(*right);
        EXPECT_EQ(left->IsEquivalentTo(*right), !report);
        return report ? report->ToString() : "";
    }
    std::string Tree() { return SerializationUtil::CreateDataTree(*reader); }
    SerializationContext context;
    std::optional<Reader> reader;
};

} // namespace

TEST(SerializationReports, ShowDifferences) {
    const struct {
        Value left, right;
        const char* report;
    } cCases[] = {
        {5, 5, ""},
        {5, 6, "- System.Int32\n      - 5\n      - 6\n"},
        {5, int64_t{5}, "- type mismatch\n  - System.Int32\n  - System.Int64\n"},
        {Array<uint8_t>{1, 2, 3}, Array<uint8_t>{1, 9, 4},
         "- System.Byte[]\n    - built-in System.Byte[]\n        - [1]\n          - 2\n          - 9\n"
         "        - [2]\n          - 3\n          - 4\n"},
        {Array<uint8_t>{1}, Array<uint8_t>{1, 2},
         "- System.Byte[]\n    - built-in System.Byte[]: Length\n      - 1\n      - 2\n"},
        {Prize{5, "coins", true, {}}, Prize{5, "gold", true, 7},
         "- Game.Prize\n    - kind\n          - coins\n          - gold\n"
         "    - limit\n        - type mismatch\n          - built-in System.Object\n"
         "          - System.Nullable`1<System.Int64>\n"},
        {std::vector<std::string>{"a", "b"}, std::vector<std::string>{"a", "c"},
         "- System.Collections.Generic.List`1<System.String>\n    - [1]\n          - b\n          - c\n"},
        {std::vector<std::string>{"a"}, std::vector<std::string>{},
         "- System.Collections.Generic.List`1<System.String>\n"
         "  - left-hand value did not read its entire binary\n    - Count\n      - 1\n      - 0\n"},
    };
    for (const auto& [left, right, report] : cCases) EXPECT_EQ(Stored(left).DifferenceTo(Stored(right)), report);

    const Ref<Player> player = MakePlayer(), other = MakePlayer();
    EXPECT_EQ(Stored(player).DifferenceTo(Stored(other)), "");
    other->best = other->cards[2];
    EXPECT_NE(Stored(player).DifferenceTo(Stored(other)), "");
}

TEST(SerializationReports, ShowSizes) {
    const Ref<Card> card = New<Card>();
    card->name = "ace";
    card->suit = Suit::Spades;
    EXPECT_EQ(Stored(card).Tree(), "Game.Card: 21\n"
                                   "    -suit Game.Suit: 8\n"
                                   "        -Value: Spades\n"
                                   "    -name System.String: 3\n"
                                   "        -Value: ace\n");
    EXPECT_EQ(Stored(std::vector<Prize>{{5, "", true, 6}}).Tree(),
              "System.Collections.Generic.List`1<Game.Prize>: 53\n"
              "    -[0] Game.Prize: 29\n"
              "        -amount System.Int32: 32\n"
              "            -Value: 5\n"
              "        -limit System.Nullable`1<System.Int64>: 12\n"
              "            -Value System.Int64: 64\n"
              "                -Value: 6\n"
              "        -isShared System.Boolean: 1\n"
              "            -Value: True\n"
              "        -kind System.String: 0\n"
              "            -Value: \n");
    // The second string is stored as a reference to the first.
    EXPECT_EQ(Stored(std::vector<Value>{"ace", "ace"}).Tree(), "System.Collections.Generic.List`1<System.Object>: 36\n"
                                                               "    -[0] System.String: 12\n"
                                                               "        -Value: ace\n"
                                                               "    -[1] System.String: 3\n"
                                                               "        -Value: ace\n");
    EXPECT_THROW(SerializationUtil::CreateDataTree("nowhere.bytes"), IOException);
}

namespace {

// An object that contains a card in serialized form.
class Sleeve : public Object, public ISerializedData {
public:
    explicit Sleeve(std::string name = "") {
        const Ref<Card> card = New<Card>();
        card->name = std::move(name);
        SerializationContext context;
        Writer writer(context);
        writer.Serialize(card);
        _data.assign(writer.Bytes().begin(), writer.Bytes().end());
    }
    static void Describe(DescriptionOf<Sleeve>& type) {
        type.Implements<ISerializedData>().Mark(SerializedType());
        type.Constructor<>();
        type.Field("_data", &Sleeve::_data).Mark(SerializedField());
    }
    Reader GetReader(SerializationContext& context) const override { return Reader(context, _data); }

private:
    Array<uint8_t> _data;
};

} // namespace

TEST(SerializationReports, LookIntoSerializedData) {
    EXPECT_THAT(Stored(New<Sleeve>("ace")).Tree(), testing::HasSubstr("    -SERIALIZED DATA Game.Card: 21\n"
                                                                      "        -suit Game.Suit: 8\n"));
    const std::string difference = Stored(New<Sleeve>("ace")).DifferenceTo(Stored(New<Sleeve>("two")));
    EXPECT_THAT(difference, testing::HasSubstr("- Game.Card\n        - name\n"));
}

namespace Content {

struct Draft {
    int32_t number = 0;
    static void Describe(DescriptionOf<Draft>&);
};
QZ_SERIALIZED_RECORD(Draft, number)

struct Book {
    std::vector<Draft> drafts;
    static void Describe(DescriptionOf<Book>& type) {
        type.Mark(SerializedType().Versioning(SerializedTypeVersioning::Versioned));
        type.Field("drafts", &Book::drafts).Mark(SerializedField());
    }
};

class Types : public UnversionedNamespace::RegisteredType {};

} // namespace Content

TEST(SerializationReports, NameTypesThatArentVersioned) {
    TypeRegistry::Get(TypeOf<Content::Book>());
    EXPECT_TRUE(SerializationUtil::IsVersionedType(TypeOf<Content::Draft>()));
    New<Content::Types>()->OnRegistered();
    EXPECT_FALSE(SerializationUtil::IsVersionedType(TypeOf<Array<Content::Draft>>()));
    EXPECT_TRUE(SerializationUtil::IsVersionedType(TypeOf<Content::Book>()));
    std::vector<std::string> errors;
    EXPECT_FALSE(SerializationUtil::ValidateSerialization(errors));
    EXPECT_THAT(errors, testing::Contains("Content.Draft is not a versioned type\n"
                                          "  in System.Collections.Generic.List`1<Content.Draft> ElementType\n"
                                          "  in Content.Book Member drafts\n"));
}
