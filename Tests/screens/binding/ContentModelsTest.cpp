#include "client/fixtures/BindingFixtures.h"
#include "client/fixtures/ContentFixture.h"
#include "game/HardCodedProtoIDs.h"
#include "runtime/text/Culture.h"
#include "screens/binding/models/ResourceModels.h"
#include "screens/binding/models/TimeModels.h"
#include "screens/binding/models/ValueModels.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

constexpr std::string_view cContent = R"j({
    "resources": {"gold": {"sprite_index": 3, "soft_limit": 9, "hard_limit": 9},
                  "voucher": {"sprite_index": 7, "soft_limit": 9, "hard_limit": 9}},
    "strings": {"relative_time_now": "^now^", "relative_time_soon": "^soon^",
                "relative_time_ago": "^{{0}} ago^", "relative_time": "^in {{0}}^"}
})j";

const Ref<ProtoDataRoot>& Content() {
    static const Ref<ProtoDataRoot> sContent = CompileContent(cContent);
    return sContent;
}

Ref<ProtoResource> Resource(const std::string& name) {
    return Content()->GetByID<ProtoResource>(ProtoIDGen::FromPath("resources." + name));
}

struct Purse final : Object, ISpendable {
    explicit Purse(const char* resource) : id(Resource(resource)->ProtoID()) {}
    std::string GetName() const override { return ""; }
    int32_t GetProtoId() const override { return id; }
    int32_t GetAmount() const override { return 0; }
    bool CanSpend(int32_t) const override { return false; }
    void Spend(int32_t) override {}
    int32_t id;
};

struct Price final : AnyCostModel {
    explicit Price(int32_t quantity) : AnyCostModel(Content(), quantity, "+") {}
    static void Describe(DescriptionOf<Price>& type) { type.Base<AnyCostModel>(); }
    using AnyCostModel::Show;
};

} // namespace

TEST(ContentModels, ShowCostsWithPictures) {
    const CultureScope scope(FindCulture("en-US"));
    const auto price = New<Price>(2);
    price->Show({{New<Purse>("gold"), 6250}, {New<Purse>("voucher"), 5}});
    EXPECT_EQ(price->Value(), "<sprite=3> 12,500+<sprite=7> 10");
    price->Show({});
    EXPECT_EQ(price->Value(), "");
}

TEST(ContentModels, HoldResources) {
    const auto model = New<ProtoResourcesModel>();
    EXPECT_EQ(model->AsString(), "");
    EXPECT_EQ(model->AsInt(), 0);
    model->SetUntyped(Resource("gold"));
    EXPECT_EQ(model->AsString(), "resources.gold");
    LogWatch log;
    model->SetUntyped(nullptr);
    model->SetUntyped(5);
    EXPECT_THAT(log.Messages(), ElementsAre("ProtoResourcesModel :: value is null",
                                            "ProtoResourcesModel :: value is not type ProtoResource"));
    EXPECT_TRUE(model->AsBool());
}

TEST(ContentModels, ShowRelativeTimes) {
    ManualClock clock(DateTime({2024, 5, 1, 12, 0, 30}, DateTimeKind::Utc));
    const Ref<ITimeProvider> time = New<SystemTimeProvider>(clock);
    const auto shown = [&](double secondsAhead, bool usePastTense) {
        const DateTime at = clock.UtcNow() + TimeSpan::FromSeconds(secondsAhead);
        return New<DateTimeModel>(at, Content(), time, usePastTense)->RelativeTimeModel->Value();
    };
    EXPECT_EQ(shown(320, false), "in 5m");
    EXPECT_EQ(shown(40, false), "soon");
    EXPECT_EQ(shown(-10'800, false), "now");
    EXPECT_EQ(shown(-10'800, true), "3h ago");
    EXPECT_EQ(shown(-10, true), "now");

    const auto model = New<DateTimeModel>(clock.UtcNow() + TimeSpan::FromMinutes(10), Content(), time, false);
    model->SetRefreshInterval(TimeSpan::FromMinutes(1));
    const auto after = [&](double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        model->Update();
        return model->RelativeTimeModel->Value();
    };
    EXPECT_EQ(after(20), "in 10m");
    EXPECT_EQ(after(140), "in 7m"); // it is 12:03:10, and the text is next refreshed at 12:04
    EXPECT_EQ(after(45), "in 7m");
    EXPECT_EQ(after(10), "in 6m");
    EXPECT_THROW(model->SetRefreshInterval(TimeSpan::Zero), ArgumentOutOfRangeException);
}

TEST(ContentModels, LinksWithoutARequirementAreOpen) {
    const auto link = New<ProtoLink>();
    link->Uri = "zidor://shop";
    const auto model = New<LinkModel>(link, nullptr);
    EXPECT_TRUE(model->Requirement->Value());
    EXPECT_EQ(model->TryGetModel<StringModel>(DataKey{"URI"})->Value(), "zidor://shop");
}

} // namespace Brackwen::Client
