#include "runtime/Exception.h"
#include "runtime/io/Base64.h"
#include "runtime/io/Gzip.h"
#include "runtime/io/Md5.h"

#include "Precompiled.h"

namespace Qz {
namespace {

std::vector<uint8_t> BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

TEST(Base64, EncodesAndDecodes) {
    for (auto [plain, encoded] : {std::pair{"", ""},
                                  {"f", "Zg=="},
                                  {"fo", "Zm8="},
                                  {"foo", "Zm9v"},
                                  {"foob", "Zm9vYg=="},
                                  {"\xFF\xFF\xFF\xFF", "/////w=="},
                                  {"\xFB\xEF\xBE", "++++"}}) {
        EXPECT_EQ(EncodeBase64(BytesOf(plain)), encoded);
        EXPECT_EQ(DecodeBase64(encoded), BytesOf(plain));
    }
    EXPECT_EQ(DecodeBase64(" Zm9v\r\nYg =\t=\n"), BytesOf("foob"));
}

TEST(Base64, RejectsInvalidText) {
    for (const char* text : {"Z", "Zg", "Zg=", "Zg===", "Zm9v=", "Zm9vZ===", "Zg==Zg==", "Zm9-", "=", "Zm9\xC3"})
        EXPECT_THROW(DecodeBase64(text), FormatException) << text;
}

TEST(Gzip, CompressesAndDecompressesWithinALimit) {
    std::vector<uint8_t> bytes;
    for (uint32_t i = 0; i < 100'000; ++i) bytes.push_back(static_cast<uint8_t>(i * i >> 7));
    std::vector<uint8_t> packed = CompressGzip(bytes);
    EXPECT_LT(packed.size(), bytes.size());
    EXPECT_EQ(DecompressGzip(packed, bytes.size()), bytes);
    EXPECT_THROW(DecompressGzip(packed, bytes.size() - 1), FormatException);
    EXPECT_TRUE(DecompressGzip(CompressGzip({}), 0).empty());

    std::vector<uint8_t> broken = packed;
    broken.pop_back();
    EXPECT_THROW(DecompressGzip(broken, bytes.size()), FormatException);
    broken = packed;
    broken[broken.size() / 2] ^= 0xFF;
    EXPECT_THROW(DecompressGzip(broken, bytes.size()), FormatException);
    EXPECT_THROW(DecompressGzip({}, 10), FormatException);
}

TEST(Gzip, ReadsSeveralMembersAsOne) {
    std::vector<uint8_t> packed = CompressGzip(BytesOf("bin"));
    std::vector<uint8_t> second = CompressGzip(BytesOf("go"));
    packed.insert(packed.end(), second.begin(), second.end());
    EXPECT_EQ(DecompressGzip(packed, 10), BytesOf("bingo"));
}

TEST(Md5, MatchesAKnownDigest) {
    EXPECT_THAT(Md5("abc"), testing::ElementsAre(0x90, 0x01, 0x50, 0x98, 0x3C, 0xD2, 0x4F, 0xB0, 0xD6, 0x96, 0x3F, 0x7D,
                                                 0x28, 0xE1, 0x7F, 0x72));
}

} // namespace
} // namespace Qz
