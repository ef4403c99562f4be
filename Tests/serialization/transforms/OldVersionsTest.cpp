// Tests that the current build can read the data of three earlier builds (Shop.h).
#include "Shop.h"

#include "runtime/text/Format.h"
#include "runtime/types/Types.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"
#include "serialization/metadata/VersionData.h"
#include "serialization/registration/RegisterTypes.h"
#include "serialization/versions/TypeNames.h"

#include <thread>

using namespace Qz;
using namespace Qz::Serialization;

class OldVersions : public testing::Test {
protected:
    OldVersions() { TypeRegistry::Clear(); }
    ~OldVersions() override { TypeRegistry::Clear(); }

    // Records all types in version `number`, and returns a merchant that was serialized in this version.
    template<class Merchant, class Coin, class Metal, class Marks> std::vector<uint8_t> WriteIn(int32_t number) {
        TypeRegistry::Clear();
        const Type* const types[] = {
            &TypeOf<First::Pouch>(), &TypeOf<First::Person>(), &TypeOf<First::Shelf<Param<0>>>(),
            &TypeOf<Merchant>(),     &TypeOf<Coin>(),          &TypeOf<Metal>(),
            &TypeOf<Marks>()};
        for (const Type* type : types) {
            TypeRecord& record = TypeRegistry::FindOrAdd(type->FullName());
            record.versions = {&TypeRegistry::AddVersion(record, number)}; // gives the current version this number
        }
        auto merchant = New<Merchant>();
        merchant->First::Person::id = 1;
        merchant->id = 2;
        merchant->level = 3;
        merchant->marks = static_cast<Marks>(static_cast<int>(Marks::Scratched) | static_cast<int>(Marks::Signed));
        merchant->coins = {{4, Metal::Gold}, {5, Metal::Tin}, {6, Metal::Iron}};
        merchant->prices = {{"rope", 10}, {"lamp", 20}};
        merchant->stock = {{Metal::Gold, 7}, {Metal::Tin, 8}, {Metal::Iron, 9}};
        merchant->pouch = New<First::Pouch>();
        merchant->pouch->color = "red";
        merchant->pouch->owner = Ref<Object>(merchant);
        merchant->spare = merchant->pouch;
        merchant->shelf = {merchant->coins[0], merchant->coins, merchant->coins[2]};
        merchant->best = merchant->coins[1];
        SerializationContext context;
        Writer writer(context);
        writer.Serialize(merchant);

        for (const Type* type : types)
            recorded[type->FullName()].push_back(DescribeVersion(TypeRegistry::CurrentVersion(*type)));
        return writer.ToArray();
    }
    void RegisterShop() {
        Types::Register({&TypeOf<Shop::Merchant>()});
        const JsonObject document =
            ToDocument(VersionData(recorded.begin(), recorded.end()), VersionDataFormat::Verbose);
        TypeRegistry::RegisterSerializedTypes(&document);
    }
    // Records another release that renamed Pouch to Sack. That release wrote no data, and the next one renamed the type
    // again.
    void AddReleaseWithSacks() {
        VersionRecord sack = recorded["Shop.Pouch"].back(), merchant = recorded["Shop.Merchant"].back();
        sack.typeName = sack.assemblyQualifiedName = "Shop.Sack";
        sack.typeID = TypeNames::IdOf("Shop.Sack");
        sack.typeVersion = 1;
        recorded["Shop.Sack"] = {sack};
        ++*merchant.typeVersion;
        for (MemberRecord& member : merchant.members)
            if (member.typeVersion->name == "Shop.Pouch") member.typeVersion = TypeReference::Parse("Shop.Sack:1");
        recorded["Shop.Merchant"].push_back(merchant);
    }
    static Ref<Shop::Merchant> Read(const std::vector<uint8_t>& bytes) {
        SerializationContext context;
        Reader reader(context, bytes);
        return reader.Deserialize<Ref<Shop::Merchant>>();
    }

    std::map<std::string, std::vector<VersionRecord>> recorded;
};

static std::string Describe(const Shop::Coin& coin) {
    return Format("{0} {1} {2}", coin.worth, Value(coin.metal).ToString(), coin.isFake ? "fake" : "good");
}

static std::string Describe(Shop::Merchant& merchant) {
    std::string text =
        Format("{0} {1} level {2}, mood {3}, lost {4}, added {5}, marks {6}", merchant.Person::id, merchant.id,
               merchant.level, merchant.mood, merchant.lost, merchant.added, static_cast<int32_t>(merchant.marks));
    for (const Shop::Coin& coin : merchant.coins) text += ", " + Describe(coin);
    for (const auto& [name, price] : merchant.prices) text += Format(", {0} {1}", name, price);
    return text + Format(", {0} {1}", merchant.pouch->color, merchant.pouch->size);
}

TEST_F(OldVersions, AreConvertedToTheCurrentVersion) {
    const std::pair<std::vector<uint8_t>, const char*> cases[] = {
        {WriteIn<First::Merchant, First::Coin, First::Metal, First::Marks>(1),
         "1 2 level 3, mood 7, lost 3, added 9, marks 6, 4 Gold fake, 5 Tin fake, 6 Tin fake, rope 10, lamp 20, red 5"},
        {WriteIn<Second::Merchant, Second::Coin, Second::Metal, First::Marks>(2),
         "1 2 level 3, mood 7, lost 3, added 9, marks 6, 4 Gold fake, 5 Tin fake, 6 Gold fake, rope 10, lamp 20, red "
         "5"},
        {WriteIn<Third::Merchant, Second::Coin, Second::Metal, Third::Marks>(3),
         "1 2 level 3, mood 8, lost 3, added 9, marks 6, 4 Gold fake, 5 Tin fake, 6 Gold fake, rope 10, lamp 20, red "
         "5"},
    };
    recorded["Shop.Pouch"].back().nextTypeVersion = TypeReference::Parse("Shop.Bag:1");
    AddReleaseWithSacks();
    RegisterShop();

    // Reads the merchants on several threads at the same time, as a server does during startup.
    std::vector<Ref<Shop::Merchant>> merchants(2 * std::size(cases));
    std::vector<std::thread> threads;
    for (size_t i = 0; i < merchants.size(); ++i)
        threads.emplace_back([&, i] { merchants[i] = Read(cases[i / 2].first); });
    for (std::thread& thread : threads) thread.join();

    for (size_t i = 0; i < merchants.size(); ++i) {
        Shop::Merchant& merchant = *merchants[i];
        EXPECT_EQ(Describe(merchant), cases[i / 2].second);
        // Iron was removed from the enumeration. Its entry must not prevent the others from loading.
        EXPECT_EQ(merchant.stock, (Dictionary<Shop::Metal, int32_t>{{Shop::Metal::Gold, 7}, {Shop::Metal::Tin, 8}}));
        EXPECT_EQ(merchant.spare, merchant.pouch);
        EXPECT_EQ(merchant.pouch->owner, merchants[i]);
        EXPECT_EQ(Describe(*merchant.best), "5 Tin fake");
        EXPECT_EQ(Describe(merchant.shelf.first), "4 Gold fake");
        EXPECT_EQ(Describe(merchant.shelf.last), "0 Silver good");
        EXPECT_EQ(Describe(merchant.shelf.others.at(1)), "5 Tin fake");
        EXPECT_EQ(merchant.shelf.gift.value().worth, 6);
    }
}
