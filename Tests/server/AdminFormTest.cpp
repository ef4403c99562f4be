#include "server/admin/AdminForm.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Brackwen::Server::AdminForm {
namespace {

TEST(AdminFormTest, DescribesEachEntryAsJson) {
    const std::vector<Option> colors{{"r", "Red"}, {"b", "Blue"}};
    const std::pair<JsonObject, const char*> cCases[] = {
        {Text(nullptr, {.name = "Body"}, true), R"({"type":"text","value":null,"name":"Body","multiline":true})"},
        {ReadOnlyText(5), R"({"type":"text","value":"5","disabled":true})"},
        {Number(2, {.max = 7}), R"({"type":"number","value":2,"min":0,"max":7,"step":1})"},
        {Duration(5, 0, 9), R"({"type":"timespan","value":5,"min":0,"max":9})"},
        {Collection({{"Send", Action({{"File", Upload()}})}}, {.disabled = true, .name = "N", .description = "D"}),
         R"({"type":"collection","data":{"Send":{"type":"action","data":{"File":{"type":"upload"}}}},)"
         R"("disabled":true,"name":"N","description":"D"})"},
        {Select(colors),
         R"({"type":"select","options":[{"id":"r","name":"Red"},{"id":"b","name":"Blue"}],"value":"r"})"},
        {List({"Ann"}), R"({"value":["Ann"]})"},
    };
    for (const auto& [entry, json] : cCases) EXPECT_EQ(JsonValue(entry).ToJson(), json);
    EXPECT_EQ(Select(colors, "b")["value"], "b");
    EXPECT_THROW(Select({}), ArgumentException);
    EXPECT_THROW(Collection({{"a", Upload()}, {"a", Upload()}}), ArgumentException);
}

} // namespace
} // namespace Brackwen::Server::AdminForm
