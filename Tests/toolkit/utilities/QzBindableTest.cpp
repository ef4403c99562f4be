#include "core/utilities/QzBindable.h"
#include "runtime/text/Format.h"
#include "toolkit/utilities/LazyJsonStringify.h"

using namespace Qz;
using namespace Qz::Core;
using testing::ElementsAre;

namespace {

struct Listener : Object {
    void OnModified() { heard.push_back("modified"); }
    void OnChange(int32_t value) { heard.push_back(std::to_string(value)); }
    std::vector<std::string> heard;
};

TEST(QzBindable, NotifiesListenersWithAndWithoutParameter) {
    Ref<QzBindable<int32_t>> value = New<QzBindable<int32_t>>(5);
    Ref<Listener> listener = New<Listener>();
    Ref<WeakToken> token = New<WeakToken>();
    value->AddOnChangeCallback({listener, &Listener::OnChange}, token);
    value->AddOnChangeCallback({listener, &Listener::OnModified}, token);
    value->SetValue(5);
    value->SetValue(6);
    EXPECT_THAT(listener->heard, ElementsAre("modified", "6"));
    EXPECT_EQ(*value + 1, 7);
    token->Invoke();
    value->SetValue(7);
    EXPECT_EQ(listener->heard.size(), 2u);
    EXPECT_EQ(TypeOf<QzBindable<int32_t>>().FindField("_value")->Read(*value), Value(7));
}

TEST(BindableGetter, NotifyChangedCallsAllListeners) {
    int32_t stored = 3;
    Ref<BindableGetter<int32_t>> getter = New<BindableGetter<int32_t>>([&stored] { return stored; });
    Ref<Listener> listener = New<Listener>();
    getter->AddOnChangeCallback({listener, &Listener::OnChange});
    getter->AddOnChangeCallback({listener, &Listener::OnModified});
    getter->NotifyChanged();
    getter->NotifyChanged();
    EXPECT_THAT(listener->heard, ElementsAre("modified", "3", "modified", "3"));
}

TEST(LazyJsonStringify, CreatesItsTextOnDemand) {
    int32_t runs = 0;
    LazyJsonStringify wrapped(std::string("a"), [&runs](const std::string& text) {
        ++runs;
        return JsonValue(JsonObject{{text, JsonObject{{"b", JsonArray{1, 2}}, {"c", JsonObject()}}}, {"d", "}\n"}});
    });
    EXPECT_EQ(runs, 0);
    EXPECT_EQ(Format("{0}", wrapped), R"({"a":{"b":[1,2],"c":{}},"d":"}\n"})");
    EXPECT_EQ(runs, 1);

    wrapped.PrettyPrint = true;
    EXPECT_EQ(wrapped.ToString(), wrapped.ToString());
    wrapped.NumPrettyPrintLevels = 1;
    EXPECT_EQ(wrapped.ToString(), "{\n  \"a\": {\"b\": [1,2],\"c\": {}},\n  \"d\": \"}\\n\"\n}");
    wrapped.NumPrettyPrintLevels = 2;
    EXPECT_EQ(wrapped.ToString(), "{\n  \"a\": {\n    \"b\": [1,2],\n    \"c\": {}\n  },\n  \"d\": \"}\\n\"\n}");
    wrapped.NumPrettyPrintLevels = 9;
    EXPECT_EQ(wrapped.ToString(), JsonValue::Parse(wrapped.ToString()).ToJson(true));

    EXPECT_EQ(LazyJsonStringify(5, [](int32_t) { return JsonValue(); }).ToString(), "5");
}

} // namespace
