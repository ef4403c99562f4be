#include "content/ProtoParsingServices.h"

#include "ContentTestWorld.h"
#include "content/ProtoDescription.h"
#include "runtime/types/Types.h"

#include <gmock/gmock.h>

namespace Qz::DeferredSim {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Badge : ProtoObject {
    static void Describe(DescriptionOf<Badge>& type) { ProtoDescription b(type); }
};

struct ProtoParsingServicesTest : testing::Test {
    Ref<TestContent> content = New<TestContent>();
    RecordedErrors handler;
    ProtoParsingServices services{handler, New<Express::Compiler>(nullptr, nullptr), *content};
};

TEST_F(ProtoParsingServicesTest, PostProcessingErrorsNameTheProtoThatAddedTheStep) {
    std::vector<std::string> seen;
    handler.ProtoPath = "first";
    services.AddPostProcessingStep({"badges.a"}, [&](const std::vector<Ref<ProtoIdentifiable>>& protos) {
        seen.push_back(protos[0]->ProtoPath());
        throw InvalidOperationException("too late");
    });
    handler.ProtoPath = "second";
    services.AddPostProcessingStep({"badges.a", "badges.x", "badges.y"}, [&](const auto&) { seen.push_back("never"); });
    handler.ProtoPath = "now";
    services.CreateProto<Badge>("badges.a");
    services.ExecutePostProcessingSteps();
    EXPECT_THAT(seen, ElementsAre("badges.a"));
    EXPECT_THAT(handler.errors,
                ElementsAre(HasSubstr("too late"), "second: Failed to gather dependencies: badges.x,badges.y"));
    EXPECT_TRUE(handler.errors[0].starts_with("first: "));
    EXPECT_EQ(handler.ProtoPath, "now");
}

TEST_F(ProtoParsingServicesTest, RecordsExceptionsAsErrorsWithTheirPath) {
    handler.ProtoPath = "badge";
    EXPECT_FALSE(services.TryAction("badge.exp", [] { throw FormatException("what?"); }));
    EXPECT_TRUE(services.TryAction("badge.exp", [] {}));
    EXPECT_THAT(handler.errors, ElementsAre(HasSubstr("badge.exp: Exception: ")));
    EXPECT_EQ(handler.ProtoPath, "badge");
}

TEST_F(ProtoParsingServicesTest, FindsTypesByNameWithoutNamespace) {
    Types::Register({&TypeOf<Badge>()});
    EXPECT_EQ(services.GetTypeByName("Badge"), &TypeOf<Badge>());
    EXPECT_EQ(services.GetTypeByName("badge"), nullptr);
}

} // namespace
} // namespace Qz::DeferredSim
