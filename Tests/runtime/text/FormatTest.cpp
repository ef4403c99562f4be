#include "runtime/text/Format.h"
#include "runtime/Exception.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Culture.h"

#include <gtest/gtest.h>

namespace Qz {
namespace {

struct Player : Object {
    std::string ToString() const override { return "Ann"; }
};
enum class Suit : uint8_t { Hearts = 3 };
struct Point {
    std::string ToString(std::string_view style, const Culture& culture) const {
        return "<" + TextOf(1.5, style, culture) + ">";
    }
};

TEST(Format, WritesEveryKindOfValue) {
    const char* missing = nullptr;
    EXPECT_EQ(Format("{0} {1} {2} {3} {4} {5}", true, u'é', "text", std::string("more"), Suit::Hearts, missing),
              "True é text more 3 ");
    EXPECT_EQ(Format("{0}|{1}|{2}|{3}", New<Player>(), Ref<Player>(), std::optional<int>(), std::optional(5)),
              "Ann|||5");
    EXPECT_EQ(Format(FindCulture("fr-FR"), "{0:F2}", Point()), "<1,50>");
    EXPECT_EQ(Format("{0}; {1}", InvalidOperationException("Closed."), std::make_exception_ptr(IOException("Lost."))),
              "Closed.; Lost.");
}

TEST(Format, FillsPlaceholders) {
    EXPECT_EQ(Format("{1}, {0}{1}", "a", "b"), "b, ab");
    EXPECT_EQ(Format("{0:X2}{1:X2}", 10, 255), "0AFF");
    EXPECT_EQ(Format("{0,4}|{0,-4}|{0,1}|{0, 4 :D2}", 12), "  12|12  |12|  12");
    EXPECT_EQ(Format("{0,3}", "é"), "  é");
    EXPECT_EQ(Format("{{{0}}} }}{{", 5), "{5} }{");
    EXPECT_EQ(Format("plain"), "plain");
    EXPECT_EQ(Format("{0:(###) ###}", 123456), "(123) 456");
}

TEST(Format, ThrowsIfTheFormatIsInvalid) {
    for (const char* format :
         {"{", "}", "a } b", "{0", "{}", "{x}", "{-1}", "{0:N", "{0,}", "{0 x}", "{0:{0}}", "{1000000}"}) {
        EXPECT_THROW(Format(format, 1), FormatException) << format;
        EXPECT_EQ(FormatOrRaw(format, 1), format);
    }
    try {
        Format("{1}", 1);
        FAIL();
    } catch (const FormatException& failure) {
        EXPECT_EQ(failure.Message(),
                  "Index (zero based) must be greater than or equal to zero and less than the size of "
                  "the argument list.");
    }
    EXPECT_EQ(FormatOrRaw("{0} {1}", 1), "{0} {1}");
    EXPECT_EQ(FormatOrRaw("{0:Q}", 1), "{0:Q}");
    EXPECT_EQ(FormatOrRaw("{0}", 1), "1");
}

} // namespace
} // namespace Qz
