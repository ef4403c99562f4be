#include "content/ProtoObject.h"

#include "ContentTestWorld.h"
#include "content/ProtoDescription.h"
#include "core/localization/LocalizedString.h"
#include "core/vectors/Vector2.h"
#include "runtime/text/Strings.h"
#include "runtime/text/TimeText.h"
#include "serialization/SerializationUtil.h"

#include <gmock/gmock.h>

namespace Qz::DeferredSim {
namespace {

using Core::LocalizedString;
using Core::Math::FixedPointNumber;
using Core::Math::Vector2;
using testing::ElementsAre;

enum class Size { Small, Large };
QZ_ENUMERATION(Size, Small, Large)

struct Price : ProtoComponent {
    ProtoRef<ProtoObject> resource, seller;
    int32_t amount = 1;

    static void Describe(DescriptionOf<Price>& type) {
        ProtoDescription b(type);
        QZ_KEY(resource, "resource").Required();
        QZ_KEY(seller, "seller").Required("who sells it?");
        QZ_KEY(amount, "amount");
    }
};

struct Chest : ProtoObject {
    Size size = Size::Large;
    float scale = 2;
    std::string icon;
    Ref<LocalizedString> title;
    Vector2<int32_t> place;
    std::optional<TimeSpan> wait;
    Ref<Price> price;
    std::vector<Ref<Price>> extras;
    Array<int32_t> odds{7};
    int32_t least = 1, most = 9;
    Array<ProtoRef<Chest>> others;
    Dictionary<std::string, std::string> texts;
    Dictionary<ProtoRef<Chest>, int32_t> weights;

    static void Describe(DescriptionOf<Chest>& type) {
        ProtoDescription b(type);
        QZ_KEY(size, "size");
        QZ_KEY(scale, "scale");
        QZ_KEY(icon, "icon").Required("icon, please");
        QZ_KEY(title, "title");
        QZ_KEY(place, "place");
        QZ_KEY(wait, "wait").Positive();
        QZ_KEY(price, "price").Validated();
        QZ_KEY(extras, "extras").Validated();
        QZ_KEY(odds, "odds").NotNegative();
        QZ_KEY(least, "least").Positive().UpTo("most");
        QZ_KEY(most, "most");
        QZ_KEY(others, "others").Resolved();
        QZ_KEY(texts, "texts");
        QZ_KEY(weights, "weights");
    }
};

struct Sticker : ProtoObject {
    static void Describe(DescriptionOf<Sticker>& type) { ProtoDescription b(type); }
};

struct ProtoObjectTest : testing::Test {
    Ref<TestContent> content = New<TestContent>();
    RecordedErrors handler;
    ProtoParsingServices services{handler, New<Express::Compiler>(nullptr, nullptr), *content};

    // Returns the message that lists the unread JSON, or an empty string if everything was read.
    template<class T> std::string Read(Ref<T>& proto, const char* path, std::string_view json) {
        const JsonValue document = JsonValue::Parse(json);
        JsonReading reading(&services);
        const JsonNode root(document, path, &reading);
        proto = services.CreateProto<T>(path);
        proto->InitFromJsonNode(services, root);
        try {
            reading.RequireAllUsed(root);
        } catch (const InvalidOperationException& failure) {
            return failure.Message();
        }
        return {};
    }
    void Validate(const Ref<IProtoValidated>& proto) {
        for (const auto& inner : proto->ProtosToValidate()) Validate(inner);
        proto->Validate(services);
    }
};

TEST_F(ProtoObjectTest, ReadsFieldsOfAllTypes) {
    Ref<Chest> chest;
    EXPECT_EQ(Read(chest, "chests.a", R"j({
        "_import_": "chests.z", "size": "small", "scale": 1, "icon": "x", "title": "^Open^", "place": "(1, -2)",
        "wait": "5s", "price": {"resource": "chests.b", "amount": 3}, "extras": [{"resource": "chests.a"}, {}],
        "odds": [1, "2"], "others": ["chests.a", {"icon": "inline"}], "texts": {"a": "b", "c": "d"},
        "weights": {"chests.a": 4}})j"),
              "");
    EXPECT_EQ(chest->size, Size::Small);
    EXPECT_EQ(chest->scale, 1);
    EXPECT_EQ(chest->title->ToString(), "Open");
    EXPECT_EQ(chest->place, (Vector2<int32_t>(1, -2)));
    EXPECT_EQ(chest->wait, TimeSpan::FromSeconds(5));
    EXPECT_EQ(chest->price->amount, 3);
    EXPECT_EQ(chest->price->resource.Find(), nullptr); // chests.b hasn't been created yet
    ASSERT_EQ(chest->extras.size(), 2u);
    EXPECT_EQ(chest->extras[0]->resource.Proto(), chest);
    EXPECT_THAT(chest->odds, ElementsAre(1, 2));
    ASSERT_EQ(chest->others.size(), 2u);
    EXPECT_EQ(chest->others[1]->icon, "inline");
    EXPECT_EQ(chest->others[1]->ProtoPath(), "chests.a.others[1]");
    EXPECT_EQ(chest->texts.At("c"), "d");
    EXPECT_EQ(chest->weights.At(chest), 4);

    Ref<Chest> other;
    Read(other, "chests.b", "{}");
    EXPECT_EQ(chest->price->resource.Proto(), other);
    EXPECT_EQ(other->scale, 2); // default value
    EXPECT_THAT(other->odds, ElementsAre(7));
}

TEST_F(ProtoObjectTest, ListsJsonThatWasNotRead) {
    Ref<Chest> chest;
    EXPECT_EQ(Read(chest, "chests.a", R"({"scale": 3, "sise": "small", "icon": [], "size": "tiny", "odds": [1, "x", 3],
                                          "place": [1, 2, 3], "price": {"amount": 2.5, "a": {"b": 1}}})"),
              "Some JSON data was not used:\nchests.a.sise\nchests.a.icon: it isn't a string\n"
              "chests.a.size: it isn't one of Small, "
              "Large\nchests.a.odds[1]: it isn't a whole number\nchests.a.odds[2]\n"
              "chests.a.place[0]\nchests.a.place[1]\nchests.a.place[2]\n"
              "chests.a.price.amount: it isn't a whole number\nchests.a.price.a\n");
    EXPECT_EQ(chest->size, Size::Large);
    EXPECT_TRUE(chest->odds.empty()); // a list is read entirely or not at all
    EXPECT_EQ(chest->price->amount, 1);
}

TEST_F(ProtoObjectTest, ValidatesRequiredFieldsAndReferences) {
    Ref<Chest> chest;
    Read(chest, "chests.a", R"({"price": {}, "extras": [{"resource": "chests.none", "seller": "chests.a"}],
                                "others": ["chests.a", "x.y"]})");
    Validate(chest);
    EXPECT_THAT(handler.errors,
                ElementsAre(": Missing proto reference: <unknown-path: 0>", ": Value for 'resource' must be defined.",
                            ": who sells it?", ": Missing proto reference: chests.none", ": icon, please",
                            ": Missing proto reference: x.y"));
}

TEST_F(ProtoObjectTest, RejectsNumbersOutOfBounds) {
    const std::pair<const char*, const char*> cCases[] = {
        {R"("wait": "1s", "odds": [0, 2], "least": 9)", ""},
        {R"("wait": "-1s")", "Value for 'wait' must be > 0."},
        {R"("odds": [4, -1])", "Value for 'odds' must be >= 0."},
        {R"("least": 0)", "Value for 'least' must be > 0."},
        {R"("least": 3, "most": 2)", "Value for 'least' must be <= 'most'."}};
    for (const auto& [fields, error] : cCases) {
        Ref<Chest> chest;
        Read(chest, "chests.a", Format(R"({{"icon": "x", {0}}})", fields));
        handler.errors.clear();
        Validate(chest);
        EXPECT_EQ(Join(handler.errors, ""), *error ? ": " + std::string(error) : "") << fields;
    }
}

TEST_F(ProtoObjectTest, StoredReferencesResolveToTheReadersContent) {
    Ref<Chest> chest;
    Read(chest, "chests.a", R"({"icon": "x", "odds": [5], "others": ["chests.a", "stickers.s"]})");
    const std::string stored = Serialization::SerializationUtil::SerializeToBase64(chest);

    const auto other = New<TestContent>();
    const Ref<Chest> readersChest = other->CreateProto(TypeOf<Chest>(), "chests.a").Cast<Chest>();
    other->CreateProto(TypeOf<Sticker>(), "stickers.s");
    const auto cache = Serialization::TypeHandler::Cache::Global()->CreateCache();
    ASSERT_TRUE(TryRegisterLoad(*cache, other));
    const auto loaded = Serialization::SerializationUtil::DeserializeFromBase64<Ref<Chest>>(stored, cache, true);
    EXPECT_EQ(loaded->ProtoPath(), "chests.a");
    EXPECT_EQ(loaded->icon, "x");
    EXPECT_THAT(loaded->odds, ElementsAre(5));
    EXPECT_EQ(loaded->others[0].Proto(), readersChest);
    // Content of another class counts as missing.
    EXPECT_EQ(loaded->others[1].ProtoID(), chest->others[1].ProtoID());
    EXPECT_EQ(loaded->others[1].Find(), nullptr);
}

} // namespace
} // namespace Qz::DeferredSim
